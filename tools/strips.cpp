// Film strips of what figures do in a run, as large as there: strips PACKED OUT.png SCENE...
// Each scene has a row. Of the hero: idle run attack hurt fall. Of a monster, by its id: stand:3001 hit:3001 die:3001
// words:3001 (shots, fire and poison at once) burn:3001 freeze:3001. Those of hits begin one frame before the first.
// acts:3012 is what it does by itself, from the moment when it neither stands nor walks; Call:3012 or another state of
// its body is that state's clip.
//   EVERY=2 FRAMES=12 SIZE=150 strips ...        a picture every second frame, twelve of them, so many pixels wide
//   CHAPTER=3 strips ... acts:3012*4             on other ground; this one goes on for four rows
// A monster stands above the hero and looks at it; BACK=1: below it, so that it is seen from behind.
#include <algorithm>
#include <cctype>
#include <cstdio>
#include <cstring>

#include "app/driver.h"
#include "battle/animator_base.h"
#include "battle/attack_control.h"
#include "battle/battle_module_data.h"
#include "battle/doors.h"
#include "battle/entity_call_base.h"
#include "battle/game_logic.h"
#include "battle/hp_slider.h"
#include "core/game_node.h"
#include "engine/graphics/camera.h"
#include "engine/numbers.h"
#include "modes/map_creator.h"
#include "player/empty_room.h"
#include "save/local_save.h"
#include "tools/sheet.h"

using namespace engine;

namespace {

constexpr int kWidth = 720, kHeight = 1280, kGap = 3;
constexpr int64_t kUnhurt = 1'000'000'000;

const char* State(EntityBase& entity) {
  for (const char* one :
       {"Idle", "Run", "Hitted", "AttackPrev", "AttackEnd", "Dead", "Call", "Skill", "Continuous", "Dizzy"}) {
    if (entity.m_AniCtrl->IsCurrentState(one)) return one;
  }
  return "SkillEnd";
}

// What is filmed: "die:3001".
class Performance {
 public:
  Performance(const std::string& content, std::string name)
      : name_(std::move(name)), play_({content, {}, false, kWidth, kHeight}) {
    size_t colon = name_.find(':');
    what_ = name_.substr(0, colon);
    if (colon != name_.npos) id_ = ParseNumber(name_.substr(colon + 1, name_.find('*') - colon - 1), 0);
    shoots_ = what_ == "attack" || what_ == "hit" || what_ == "die" || what_ == "words";
  }

  // In an empty room; false, and a word about it, when nobody comes.
  bool Begin() {
    play_.Frames(5);
    const int chapter = int(Setting("CHAPTER", 1));
    LocalSave::mStage().CurrentStage = std::max(LocalSave::mStage().CurrentStage, chapter);
    BattleModuleData::Get().SetLevel_CurrentStage(chapter);
    LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(1010101, 1));
    if (!BeginRun(play_)) return std::fprintf(stderr, "the run does not begin\n"), false;
    EnterEmptyRoom(play_);
    play_.Frames(60);
    hero_ = GameLogic::Self();
    if ((id_ || shoots_ || what_ == "hurt") && !PlaceMonster()) {
      return std::fprintf(stderr, "%s: nobody to show\n", name_.c_str()), false;
    }
    return true;
  }

  // What is asked for is about to happen.
  void Await() {
    const bool acts = what_ == "acts";
    // Who runs does not shoot.
    if (id_ && !shoots_)
      play_.Slide({120, 90}, !acts ? Vec2{40, 90} : behind_ ? Vec2{200, 100} : Vec2{120, 10}, 2, false);
    if (acts) {
      hero_->m_EntityData->CurrentHP = hero_->m_EntityData->MaxHP = kUnhurt;
      hero_->m_HPSlider->ShowHP(false);
      play_.Until(900, [&] {
        if (!monster_) return true;
        auto is = [&](const char* state) { return monster_->m_AniCtrl->IsCurrentState(state); };
        return !is("Idle") && !is("Run") && !is("Hitted");
      });
    } else if (!shoots_) {
      play_.Frames(40);
    }
    if (what_ == "run") play_.Slide({360, 300}, {360, 380}, 2, false);
    place_ = hero_->position();
    if (!shoots_ || !id_) return;
    const int64_t whole = monster_->m_EntityData->CurrentHP;
    play_.Until(300, [&] {
      if (!monster_) return true;  // it has split
      place_ = monster_->position();
      return monster_->m_EntityData->CurrentHP < whole;
    });
  }

  // Prints each change of its state, with the frame.
  void Film(int every, int frames, int rows, int size, Picture& strips, int top) {
    const Ref<EntityBase> subject = id_ ? monster_ : hero_;
    for (int i = int(Setting("FROM")); i > 0; --i) play_.Frames(1);
    const char* state = nullptr;
    std::printf("%s:", name_.c_str());
    for (int picture = 0; picture < frames * rows; ++picture) {
      if (subject) place_ = subject->position();
      Vec3 at = GameNode::m_Camera->Get<Camera>()->WorldToScreen(place_);
      Picture seen = Cut(play_.TakePicture(), int(at.x) - size / 2, kHeight - int(at.y) - size * 3 / 4, size, size);
      Paste(seen, strips, picture % frames * (size + kGap), top + picture / frames * (size + kGap));
      for (int frame = picture * every; frame < (picture + 1) * every; ++frame) {
        Act(frame);
        play_.Frames(1);
        const char* now = subject ? State(*subject) : "gone";
        if (now != state) std::printf(" %d %s", frame, state = now);
      }
    }
    std::printf("\n");
    for (const std::string& fault : play_.TakeFaults()) std::printf("%s: %s\n", name_.c_str(), fault.c_str());
  }

 private:
  bool PlaceMonster() {
    if (behind_) hero_->SetPosition(hero_->position() + Vec3{0, 0, 5});
    const Vec3 place = hero_->position() + Vec3{0, 0, behind_ ? -4.f : 4.f};
    if (what_ == "acts") {
      GameLogic::Release()->MapCreatorCtrl().CreateEntityOneWorld({.entityid = id_, .x = place.x, .y = place.z});
      const auto& all = GameLogic::Release()->Entity().GetEntities();
      if (!all.empty()) monster_ = all[0];
    } else {
      monster_ = core::Ask<battle::Newcomers>().CreateEntityCall(id_ ? id_ : 3001, place.x, place.z);
    }
    if (!monster_) return false;
    monster_->m_AttackCtrl->SetRotate(behind_ ? 0.f : 180.f);
    auto* called = dynamic_cast<EntityCallBase*>(monster_.get());
    if (called && called->GetAI() && what_ != "acts") called->GetAI()->DeInit();  // no plans of its own
    monster_->m_EntityData->CurrentHP = what_ == "die" ? 1 : monster_->m_EntityData->MaxHP = kUnhurt;
    return true;
  }

  void Act(int frame) const {
    if (what_ == "words" && frame % 30 == 10)
      GameLogic::SendHit_Buff(monster_.get(), hero_.get(), -40, EElementType::eFire, 0);
    if (what_ == "words" && frame % 30 == 20)
      GameLogic::SendHit_Buff(monster_.get(), hero_.get(), -25, EElementType::ePoison, 0);
    if (frame % 60 == 1 && (what_ == "burn" || what_ == "freeze"))
      GameLogic::SendBuff(monster_.get(), hero_.get(), what_ == "burn" ? 1001 : 1004);
    if (frame != 1) return;
    if (monster_ && std::isupper(what_[0])) monster_->m_AniCtrl->SendEvent(what_, true);
    if (what_ == "hurt") GameLogic::SendHit_Body(hero_.get(), monster_.get(), -hero_->m_EntityData->MaxHP / 4);
    if (what_ == "fall") hero_->ChangeHPMust(monster_.get(), -kUnhurt * 2);
  }

  const bool behind_ = Setting("BACK") > 0;
  std::string name_, what_;
  int id_ = 0;
  bool shoots_ = false;
  Driver play_;
  Ref<EntityBase> hero_, monster_;
  Vec3 place_;
};

}  // namespace

int main(int count, char** arguments) {
  if (count < 4) return std::fprintf(stderr, "usage: strips PACKED OUT.png SCENE...\n"), 2;
  int every = std::max(1, int(Setting("EVERY", 2))), frames = std::max(1, int(Setting("FRAMES", 12)));
  int size = int(Setting("SIZE", 150)), all = 0;
  std::vector<int> rows;
  for (int i = 3; i < count; ++i) {
    const char* more = std::strchr(arguments[i], '*');
    all += rows.emplace_back(more ? std::max(1, ParseNumber(more + 1, 1)) : 1);
  }
  Picture strips = Sheet(frames * (size + kGap), all * (size + kGap));
  for (int i = 3, top = 0; i < count; ++i) {
    int height = rows[size_t(i) - 3];
    Performance scene(arguments[1], arguments[i]);
    if (scene.Begin()) scene.Await(), scene.Film(every, frames, height, size, strips, top);
    top += height * (size + kGap);
  }
  return Save(arguments[2], strips);
}

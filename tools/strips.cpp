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
#include "save/local_save.h"
#include "tests/harness/empty_room.h"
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

struct Scene {
  std::string what;  // happens
  Ref<EntityBase> hero, monster;

  void Act(int frame) const {
    if (what == "words" && frame % 30 == 10)
      GameLogic::SendHit_Buff(monster.get(), hero.get(), -40, EElementType::eFire, 0);
    if (what == "words" && frame % 30 == 20)
      GameLogic::SendHit_Buff(monster.get(), hero.get(), -25, EElementType::ePoison, 0);
    if (frame % 60 == 1 && (what == "burn" || what == "freeze"))
      GameLogic::SendBuff(monster.get(), hero.get(), what == "burn" ? 1001 : 1004);
    if (frame != 1) return;
    if (monster && std::isupper(what[0])) monster->m_AniCtrl->SendEvent(what, true);
    if (what == "hurt") GameLogic::SendHit_Body(hero.get(), monster.get(), -hero->m_EntityData->MaxHP / 4);
    if (what == "fall") hero->ChangeHPMust(monster.get(), -kUnhurt * 2);
  }
};

void Film(const std::string& content, const std::string& name, int every, int frames, int rows, Picture& strips,
          int size, int top) {
  size_t colon = name.find(':');
  int id = colon == name.npos ? 0 : ParseNumber(name.substr(colon + 1, name.find('*') - colon - 1), 0);
  Driver play({content, {}, false, kWidth, kHeight});
  play.Frames(5);
  int chapter = int(Setting("CHAPTER", 1));
  LocalSave::mStage().CurrentStage = std::max(LocalSave::mStage().CurrentStage, chapter);
  BattleModuleData::Get().SetLevel_CurrentStage(chapter);
  LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(1010101, 1));
  if (!BeginRun(play)) return void(std::fprintf(stderr, "the run does not begin\n"));
  EnterEmptyRoom(play);
  play.Frames(60);
  EntityBase* hero = GameLogic::Self();
  Scene scene{name.substr(0, colon), hero, nullptr};
  bool shoots = scene.what == "attack" || scene.what == "hit" || scene.what == "die" || scene.what == "words";
  bool behind = Setting("BACK", 0) > 0;
  if (id || shoots || scene.what == "hurt") {
    if (behind) hero->SetPosition(hero->position() + Vec3{0, 0, 5});
    Vec3 place = hero->position() + Vec3{0, 0, behind ? -4.f : 4.f};
    EntityManager& all = GameLogic::Release()->Entity();
    if (scene.what == "acts") {
      GameLogic::Release()->MapCreatorCtrl().CreateEntityOneWorld({.entityid = id, .x = place.x, .y = place.z});
      if (!all.GetEntities().empty()) scene.monster = all.GetEntities()[0];
    } else {
      scene.monster = core::Ask<battle::Newcomers>().CreateEntityCall(id ? id : 3001, place.x, place.z);
    }
    if (!scene.monster) return void(std::fprintf(stderr, "%s: nobody to show\n", name.c_str()));
    scene.monster->m_AttackCtrl->SetRotate(behind ? 0.f : 180.f);
    auto* called = dynamic_cast<EntityCallBase*>(scene.monster.get());
    if (called && called->GetAI() && scene.what != "acts") called->GetAI()->DeInit();  // no plans of its own
    scene.monster->m_EntityData->CurrentHP = scene.what == "die" ? 1 : scene.monster->m_EntityData->MaxHP = kUnhurt;
  }
  // Who runs does not shoot.
  if (id && !shoots)
    play.Slide({120, 90}, scene.what == "acts" ? behind ? Vec2{200, 100} : Vec2{120, 10} : Vec2{40, 90}, 2, false);
  if (scene.what == "acts") {
    hero->m_EntityData->CurrentHP = hero->m_EntityData->MaxHP = kUnhurt;
    hero->m_HPSlider->ShowHP(false);
    play.Until(900, [&] {
      if (!scene.monster) return true;
      auto is = [&](const char* state) { return scene.monster->m_AniCtrl->IsCurrentState(state); };
      return !is("Idle") && !is("Run") && !is("Hitted");
    });
  } else if (!shoots) {
    play.Frames(40);
  }
  if (scene.what == "run") play.Slide({360, 300}, {360, 380}, 2, false);
  Vec3 place = hero->position();
  if (shoots && id) {
    int64_t whole = scene.monster->m_EntityData->CurrentHP;
    play.Until(300, [&] {
      if (!scene.monster) return true;  // it has split
      place = scene.monster->position();
      return scene.monster->m_EntityData->CurrentHP < whole;
    });
  }
  Ref<EntityBase> subject = id ? scene.monster : hero;
  for (int i = int(Setting("FROM", 0)); i > 0; --i) play.Frames(1);
  const char* state = nullptr;  // each change is printed, with its frame
  std::printf("%s:", name.c_str());
  for (int picture = 0; picture < frames * rows; ++picture) {
    int column = picture % frames, row = picture / frames;
    if (subject) place = subject->position();
    Vec3 at = GameNode::m_Camera->Get<Camera>()->WorldToScreen(place);
    int left = int(at.x) - size / 2, up = kHeight - int(at.y) - size * 3 / 4;
    Paste(Cut(play.TakePicture(), left, up, size, size), strips, column * (size + kGap), top + row * (size + kGap));
    for (int i = 0; i < every; ++i) {
      scene.Act(picture * every + i);
      play.Frames(1);
      const char* now = subject ? State(*subject) : "gone";
      if (now != state) std::printf(" %d %s", picture * every + i, state = now);
    }
  }
  std::printf("\n");
  for (const std::string& fault : play.TakeFaults()) std::printf("%s: %s\n", name.c_str(), fault.c_str());
}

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
    Film(arguments[1], arguments[i], every, frames, height, strips, size, top);
    top += height * (size + kGap);
  }
  return Save(arguments[2], strips);
}

// Film strips of what figures do in a run, as large as there: strips PACKED OUT.png SCENE...
// Each scene has a row. Of the hero: idle run attack hurt fall. Of a monster, by its id: stand:3001 hit:3001 die:3001
// words:3001 (shots, fire and poison at once). Those of hits begin one frame before the first. acts:3012 is what it does by
// itself, from the moment when it neither stands nor walks; Call:3012 or another state of its body is that state's clip.
//   EVERY=2 FRAMES=12 SIZE=150 strips ...        a picture every second frame, twelve of them, so many pixels wide
//   CHAPTER=3 strips ...                         on other ground
#include <algorithm>
#include <cctype>
#include <cstdio>
#include <cstdlib>

#include "app/driver.h"
#include "battle/animator_base.h"
#include "battle/attack_control.h"
#include "battle/battle_module_data.h"
#include "battle/doors.h"
#include "battle/entity_call_base.h"
#include "battle/game_logic.h"
#include "core/game_node.h"
#include "engine/files.h"
#include "engine/graphics/camera.h"
#include "engine/numbers.h"
#include "save/local_save.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

constexpr int kWidth = 720, kHeight = 1280, kGap = 3;
constexpr int64_t kUnhurt = 1'000'000'000;

float Setting(const char* name, float usual) {
  const char* text = std::getenv(name);
  return text ? ParseNumber(text, usual) : usual;
}

struct Scene {
  std::string what;  // happens
  EntityBase *hero, *monster;

  void Act(int frame) const {
    if (what == "words" && frame % 30 == 10) GameLogic::SendHit_Buff(monster, hero, -40, EElementType::eFire, 0);
    if (what == "words" && frame % 30 == 20) GameLogic::SendHit_Buff(monster, hero, -25, EElementType::ePoison, 0);
    if (frame != 1) return;
    if (monster && std::isupper(what[0])) monster->m_AniCtrl->SendEvent(what, true);
    if (what == "hurt") GameLogic::SendHit_Body(hero, monster, -hero->m_EntityData->MaxHP / 4);
    if (what == "fall") hero->ChangeHPMust(monster, -kUnhurt * 2);
  }
};

void Film(const std::string& content, const std::string& name, int every, int frames, Picture& strips, int size, int top) {
  size_t colon = name.find(':');
  int id = colon == name.npos ? 0 : ParseNumber(name.substr(colon + 1), 0);
  Driver play({content, {}, false, kWidth, kHeight});
  play.Frames(5);
  BattleModuleData::Get().SetLevel_CurrentStage(int(Setting("CHAPTER", 1)));
  LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(1010101, 1));
  play.Tap("Play");
  if (!play.Until(1200, [] { return GameLogic::Self() && !WindowUI::IsWindowOpened(WindowID_BattleLoad); })) {
    return void(std::fprintf(stderr, "the run does not begin\n"));
  }
  play.Frames(240);
  EntityBase* hero = GameLogic::Self();
  Scene scene{name.substr(0, colon), hero, nullptr};
  bool shoots = scene.what == "attack" || scene.what == "hit" || scene.what == "die" || scene.what == "words";
  if (id || shoots || scene.what == "hurt") {
    Vec3 place = hero->position() + Vec3{0, 0, 4};
    scene.monster = core::Ask<battle::Newcomers>().CreateEntityCall(id ? id : 3001, place.x, place.z);
    if (!scene.monster) return void(std::fprintf(stderr, "%s: nobody to show\n", name.c_str()));
    auto* called = dynamic_cast<EntityCallBase*>(scene.monster);
    if (called && called->GetAI() && scene.what != "acts") called->GetAI()->DeInit();  // no plans of its own
    scene.monster->m_EntityData->CurrentHP = scene.what == "die" ? 1 : scene.monster->m_EntityData->MaxHP = kUnhurt;
  }
  if (scene.what == "acts") {
    hero->m_EntityData->CurrentHP = hero->m_EntityData->MaxHP = kUnhurt;
    play.Slide({360, 300}, {360, 220}, 2, false);  // who runs does not shoot
    play.Until(900, [&] {
      auto is = [&](const char* state) { return scene.monster->m_AniCtrl->IsCurrentState(state); };
      return !is("Idle") && !is("Run") && !is("Hitted");
    });
  } else if (!shoots) {
    play.Frames(40);
  }
  if (scene.what == "run") play.Slide({360, 300}, {360, 380}, 2, false);
  if (shoots && id) {
    int64_t whole = scene.monster->m_EntityData->CurrentHP;
    play.Until(300, [&] { return scene.monster->m_EntityData->CurrentHP < whole; });
  }
  Ref<EntityBase> subject = id ? scene.monster : hero;
  Vec3 at;
  for (int column = 0; column < frames; ++column) {
    if (subject) at = GameNode::m_Camera->Get<Camera>()->WorldToScreen(subject->position());
    int left = int(at.x) - size / 2, up = kHeight - int(at.y) - size * 3 / 4;
    Picture picture = play.TakePicture();
    for (int y = 0; y < size; ++y) {
      for (int x = 0; x < size; ++x) {
        if (left + x < 0 || left + x >= kWidth || up + y < 0 || up + y >= kHeight) continue;
        strips.At(column * (size + kGap) + x, top + y) = picture.At(left + x, up + y);
      }
    }
    for (int i = 0; i < every; ++i) {
      scene.Act(column * every + i);
      play.Frames(1);
    }
  }
  for (const std::string& fault : play.TakeFaults()) std::printf("%s: %s\n", name.c_str(), fault.c_str());
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 4) return std::fprintf(stderr, "usage: strips PACKED OUT.png SCENE...\n"), 2;
  int every = std::max(1, int(Setting("EVERY", 2))), frames = std::max(1, int(Setting("FRAMES", 12)));
  int size = int(Setting("SIZE", 150)), scenes = count - 3;
  Picture strips;
  strips.width = frames * (size + kGap);
  strips.height = scenes * (size + kGap);
  strips.pixels.assign(size_t(strips.width) * size_t(strips.height), 0xff000000);
  for (int i = 0; i < scenes; ++i) Film(arguments[1], arguments[i + 3], every, frames, strips, size, i * (size + kGap));
  if (auto fault = WriteFile(arguments[2], ToPng(strips))) {
    return std::fprintf(stderr, "%s: %s\n", arguments[2], fault.message().c_str()), 1;
  }
  return 0;
}

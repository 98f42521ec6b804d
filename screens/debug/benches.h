// Benches: components that try one thing out in a scene made for it. The game itself places none of them.
#pragma once

#include <string>
#include <vector>

#include "engine/clip_player.h"
#include "engine/http.h"
#include "engine/ui/controls.h"
#include "ui/infinity_scroll_group.h"

class EntityBase;

// Plays two clips after each other at half speed, whenever the key A goes down.
class AnimationTest : public engine::Component {
 public:
  std::string AniString, AniString2;
  engine::Ref<engine::ClipPlayer> ani;  // on the same object
  float time = 0;                       // from the first clip to the second, in seconds

  void Created() override;
  void FrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(AniString, AniString2)); }
};

// A button that signs in at a game server and logs what comes back: sizes and the frame's head, never its content.
class Samples : public engine::Component {
 public:
  // The stored setting that names the server. Empty: nothing is sent.
  static constexpr const char* kHost = "LoginBenchHost";

  static std::string LoginFrame();
  static std::string Describe(std::string_view reply);

  void Created() override;
  void FrameStep() override;

 private:
  void Send();
  engine::HttpCall call_;
  bool waits_ = false;
};

// A long list of numbered buttons. The buttons ScrollTo, Refresh, ItemCountPlus and ItemCountMinus below it change it.
class Test_GridInfinity : public engine::Component {
 public:
  engine::Ref<Vyx::UI::InfinityScrollGroup> infinity;
  engine::Ref<engine::Object> copyItem;
  int initItemCount = 0, initDisplayCount = 0;
  engine::Ref<engine::InputField> inputItemIndex;

  void OnClickScrollTo();  // to the number that was typed
  void OnClickRefresh() { infinity->RefreshAll(); }
  void OnClickItemCountPlus() { infinity->SetItemCount(infinity->itemCount + 1); }
  void OnClickItemCountMinus() { infinity->SetItemCount(infinity->itemCount - 1); }

  void Created() override;
  void Fields(engine::Fields& f) {
    f(FIELDS(infinity, copyItem, initItemCount, initDisplayCount))("inputItemIndex", inputItemIndex,
                                                                   engine::Need::Optional);
  }

 private:
  void UpdateChildCallbak(int index, engine::Object& item);
};

// Sends the entity on the same object straight to the first thing of the battle, for as long as it has a health bar.
class Navtest : public engine::Component {
 public:
  float speed = 2;  // units a second
  engine::Ref<engine::Object> target;
  engine::Ref<EntityBase> entity;

  void Created() override;
  void FrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(speed)); }
};

// Writes the list of all rooms, each as not reached, unless the file is there: "{chapter}_{room}_0".
class txtTest : public engine::Component {
 public:
  std::vector<int> levelCount;             // rooms of each chapter
  std::string _txtPath = "bestLevel.txt";  // in the folder of the game's files

  void Created() override;
  void Fields(engine::Fields& f) { f(FIELDS(levelCount, _txtPath)); }
};

// Gives the hero the skill whose number is typed.
class SkillTest_Ctrl : public engine::Component {
 public:
  engine::Ref<engine::InputField> mInput;
  engine::Ref<engine::Button> Button_Sure;
  int skillid = 0;  // the last one that was a number

  void Created() override;
  void FrameStep() override;
  void Fields(engine::Fields& f) { f("InputField", mInput)(FIELDS(Button_Sure)); }

 private:
  void Learn();
};

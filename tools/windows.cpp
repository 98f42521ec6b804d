// One window on a tall, a usual and a wide screen, in several languages:
//
//   windows OUT.png NAME [LANGUAGE...]      windows out/mail.png Mail EN CN_s ALB
//
// NAME is the window's number or the name of its panel, with or without "UIPanel". CHAPTER=3: so far has the player come;
// WIDTH=540: on that screen alone (it is 960 high).
#include <cstdio>
#include <cstdlib>

#include "app/driver.h"
#include "battle/battle_module_data.h"
#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "battle/play_battle.h"
#include "battle/release_manager.h"
#include "engine/files.h"
#include "engine/graphics/graphics.h"
#include "engine/numbers.h"
#include "engine/resources.h"
#include "media/language_manager.h"
#include "modes/activity_rooms.h"
#include "modes/release_mode_manager.h"
#include "save/equips.h"
#include "save/stage.h"
#include "save/user_info.h"
#include "screens/main/level_up_window.h"
#include "screens/main/stage_windows.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

constexpr int kHeight = 960;

int Setting(const char* name) {
  const char* text = std::getenv(name);
  return text ? std::atoi(text) : 0;
}

const UIResourceDefine::WindowData* FindWindow(const std::string& name) {
  for (auto& row : UIResourceDefine::All()) {
    if (ToText(int(row.id)) == name || (row.panel && (name == row.panel || name + "UIPanel" == row.panel))) return &row;
  }
  return nullptr;
}

// A window of a run lies over one, with a hero that has learned something.
void BeginRun(Driver& play) {
  WindowUI::GameBegin();
  GameLogic::Release()->Mode().Init();
  play.Until(300, [] { return GameLogic::Release()->Game().roomState == RoomState::Runing; });
  for (int skill = 1000001; skill <= 1000012; ++skill) GameLogic::Self()->AddSkill(skill);
  play.Frames(60);
}

// Those that are nothing without what they are opened with.
void Open(WindowID id) {
  const char* words = "There is a run that you have not finished yet. Do you want to go on with it?";
  if (id == WindowID_PopWindow) return WindowUI::ShowPopWindowUI("A question", words, {});
  if (id == WindowID_PopWindowOne) return WindowUI::ShowPopWindowOneUI("A question", words, "Go on", true, {});
  if (id == WindowID_ServerAssert) return WindowUI::ShowServerAssert(0);
  if (id == WindowID_NetDoing) return WindowUI::ShowNetDoing(true);
  if (id == WindowID_AdInside) return WindowUI::ShowAdInsideUI(AdInsideProxy::EnterSource::eKey, {});
  if (id == WindowID_ChangeAccount) LocalSave::SetUserTemp("2", "Marigold");
  if (id == WindowID_UnlockStage) {
    WindowUI::Show<UnlockStageProxy>(id, {2});
    return;
  }
  if (id == WindowID_StageList || id == WindowID_LayerBox) {
    LocalSave::mStage().CurrentStage = 2;
    LocalSave::mStage().MaxLevel = 8;
  }
  if (id == WindowID_LevelUp) {
    LocalSave::SetLevel(3);
    WindowUI::Show<LevelUpProxy>(id, {3, {}});
    return;
  }
  using TableTool::PropType;
  const WindowUI::Drops rewards{{PropType::eCurrency, TableTool::Gold, 1200},
                                {PropType::eCurrency, TableTool::Key, 5},
                                {PropType::eEquip, 1010101, 1},
                                {PropType::eEquip, 30101, 4},
                                {PropType::eEquip, 30102, 2}};
  if (id == WindowID_RewardSimple) return WindowUI::ShowRewardSimple(rewards);
  if (id == WindowID_RewardShow) return WindowUI::ShowRewardUI(rewards);
  if (id == WindowID_GameOver) {
    auto& run = BattleModuleData::Get();
    LocalSave::SetLevel(12);
    run.SetLayer(14), run.AddGold(1284);
    for (int item : {30101, 30102, 1010101, 30103}) run.AddEquip(LocalSave::GetNewEquipByID(item, 3));
  }
  if (id == WindowID_EventChect1) Facade::Instance().RegisterProxy<EventChest1Proxy>({"1601", "1611"});
  WindowUI::ShowWindow(id);
}

void Paste(Picture& sheet, const Picture& one, int left, int top) {
  for (int y = 0; y < one.height; ++y) {
    std::copy_n(&one.pixels[size_t(y) * size_t(one.width)], one.width, &sheet.At(left, top + y));
  }
}

}  // namespace

int main(int count, char** arguments) {
  const auto* row = count < 3 ? nullptr : FindWindow(arguments[2]);
  if (!row) return std::fprintf(stderr, "usage: windows OUT.png NAME [LANGUAGE...]\n"), 2;
  std::vector<std::string> languages(arguments + 3, arguments + count);
  if (languages.empty()) languages = {"EN", "CN_s", "ALB"};
  std::vector<int> widths = {443, 540, 720};
  if (int only = Setting("WIDTH")) widths = {only};
  int across = 0;
  for (int width : widths) across += width;
  Picture sheet{across, kHeight * int(languages.size()), {}};
  sheet.pixels.resize(size_t(sheet.width) * size_t(sheet.height));
  int left = 0;
  for (int width : widths) {
    Driver play({Resources::UsualFolder(), {}, false, width, kHeight});
    play.Frames(2);
    if (int chapter = Setting("CHAPTER")) {
      LocalSave::mStage().CurrentStage = chapter;
      BattleModuleData::Get().SetLevel_CurrentStage(chapter);
    }
    if (row->id == WindowID_Battle) {
      GameLogic::PlayBattle_Main();
    } else {
      if (row->State == UIResourceDefine::InBattle) BeginRun(play);
      Open(row->id);
    }
    for (size_t i = 0; i < languages.size(); ++i) {
      LanguageManager::Get().ChangeLanguage(languages[i]);
      play.Frames(i ? 4 : row->id == WindowID_GameOver ? 480 : 150);
      Paste(sheet, play.TakePicture(), left, int(i) * kHeight);
    }
    std::printf("%d: %d draw calls\n", width, Graphics::Get().LastPicture().drawCalls);
    for (const std::string& fault : play.TakeFaults()) std::fprintf(stderr, "%s\n", fault.c_str());
    left += width;
  }
  return WriteFile(arguments[1], ToPng(sheet)) ? 1 : 0;
}

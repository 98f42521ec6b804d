// One window on a tall, a usual and a wide screen, in several languages:
//
//   windows OUT.png NAME [LANGUAGE...]      windows out/mail.png Mail EN CN_s ALB
//
// NAME is the window's number or the name of its panel, with or without "UIPanel". CHAPTER=3: so far has the player
// come; WIDTH=540: on that screen alone (it is 960 high); FRAMES=20: so soon; TAP=Heal/Button,closebutton: after these
// taps; WORN=150: for somebody rich who wears gear of that level; FILES=FOLDER: for who owns what was saved there;
// ACTIVITY=3002: BattleUI in that run. STRIP=1: every second frame of how it opens (FRAMES=240: so long) and closes
// instead, and every frame of a tap between; AFTER=120: and of so many frames more every second one, SKIP=600: first
// without these.
#include <cstdio>
#include <cstdlib>

#include "app/driver.h"
#include "battle/battle_module_data.h"
#include "battle/game_logic.h"
#include "battle/play_battle.h"
#include "engine/graphics/graphics.h"
#include "engine/numbers.h"
#include "engine/resources.h"
#include "media/language_manager.h"
#include "player/activity.h"
#include "player/sample_windows.h"
#include "player/worn.h"
#include "save/purse.h"
#include "save/stage.h"
#include "tools/files_folder.h"
#include "tools/sheet.h"
#include "ui/window_table.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

constexpr int kHeight = 960;

const UIResourceDefine::WindowData* FindWindow(const std::string& name) {
  for (auto& row : UIResourceDefine::All()) {
    if (ToText(int(row.id)) == name || (row.panel && (name == row.panel || name + "UIPanel" == row.panel))) return &row;
  }
  return nullptr;
}

void Tap(Driver& play) {
  for (const std::string& name : SettingList("TAP")) {
    if (!play.Tap(name)) std::fprintf(stderr, "%s cannot be tapped\n", name.c_str());
    play.Frames(100);
  }
}

// A third as large, in rows of twelve.
class Strip {
 public:
  void Take(Driver& play) { pictures_.push_back(Smaller(play.TakePicture(), kWidth)); }
  void Take(Driver& play, int frames) {
    for (int i = 0; i < frames; i += 2) play.Frames(2), Take(play);
  }
  Picture Join() const {
    constexpr int kAcross = 12;
    int height = pictures_[0].height, count = int(pictures_.size());
    Picture sheet = Sheet(kWidth * kAcross, height * ((count + kAcross - 1) / kAcross));
    for (int i = 0; i < count; ++i) Paste(pictures_[size_t(i)], sheet, i % kAcross * kWidth, i / kAcross * height);
    return sheet;
  }

 private:
  static constexpr int kWidth = 180;
  std::vector<Picture> pictures_;
};

int OpenAndClose(const char* file, const UIResourceDefine::WindowData& row) {
  Driver play({Resources::UsualFolder(), {}, false, 540, kHeight});
  play.Frames(60);
  if (row.State == UIResourceDefine::InBattle) BeginSampleRun(play);
  Strip strip;
  OpenSample(row.id);
  strip.Take(play, int(Setting("FRAMES", 24)));
  play.Frames(300);
  if (const char* button = std::getenv("TAP")) {
    play.onFrame = [&] { strip.Take(play); };
    play.Tap(button);
    play.Frames(12);
    play.onFrame = {};
    play.Frames(int(Setting("SKIP")));
    strip.Take(play, int(Setting("AFTER")));
  }
  WindowUI::CloseWindow(row.id);
  strip.Take(play, 24);
  return Save(file, strip.Join());
}

}  // namespace

int main(int count, char** arguments) {
  const auto* row = count < 3 ? nullptr : FindWindow(arguments[2]);
  if (!row) return std::fprintf(stderr, "usage: windows OUT.png NAME [LANGUAGE...]\n"), 2;
  if (Setting("STRIP") > 0) return OpenAndClose(arguments[1], *row);
  std::vector<std::string> languages(arguments + 3, arguments + count);
  if (languages.empty()) languages = {"EN", "CN_s", "ALB"};
  std::vector<int> widths = {443, 540, 720};
  if (int only = int(Setting("WIDTH"))) widths = {only};
  int across = 0;
  for (int width : widths) across += width;
  Picture sheet = Sheet(across, kHeight * int(languages.size()));
  int left = 0;
  for (int width : widths) {
    const char* owned = std::getenv("FILES");
    const FilesCopy files(owned ? owned : "");
    Driver play({Resources::UsualFolder(), files.folder, false, width, kHeight});
    play.Frames(2);
    if (int chapter = int(Setting("CHAPTER"))) {
      LocalSave::mStage().CurrentStage = chapter;
      BattleModuleData::Get().SetLevel_CurrentStage(chapter);
    }
    if (int level = int(Setting("WORN"))) {
      for (int id : {1010303, 1020103, 1050303, 1050403, 1060103, 1060303}) Wear(id, level);
      FillBag();
      LocalSave::UserInfo_SetGold(1'284'650);
      LocalSave::UserInfo_SetDiamond(38'400);
      LocalSave::SetLevel(21);
    }
    if (int activity = int(Setting("ACTIVITY")); activity && row->id == WindowID_Battle) {
      ChooseActivity(activity);
      WindowUI::ShowWindow(WindowID_Battle);
    } else if (row->id == WindowID_Battle) {
      GameLogic::PlayBattle_Main();
    } else {
      if (row->State == UIResourceDefine::InBattle) BeginSampleRun(play);
      if (owned && row->State == UIResourceDefine::InMenu)
        WindowUI::ShowWindow(row->id);
      else
        OpenSample(row->id);
    }
    for (size_t i = 0; i < languages.size(); ++i) {
      LanguageManager::Get().ChangeLanguage(languages[i]);
      play.Frames(i ? 4 : int(Setting("FRAMES", row->id == WindowID_GameOver ? 480 : 150)));
      if (!i) Tap(play);
      Paste(play.TakePicture(), sheet, left, int(i) * kHeight);
    }
    std::printf("%d: %d draw calls\n", width, Graphics::Get().LastPicture().drawCalls);
    for (const std::string& fault : play.TakeFaults()) std::fprintf(stderr, "%s\n", fault.c_str());
    left += width;
  }
  return Save(arguments[1], sheet);
}

// One window on a tall, a usual and a wide screen, in several languages:
//
//   windows OUT.png NAME [LANGUAGE...]      windows out/mail.png Mail EN CN_s ALB
//
// NAME is the window's number or the name of its panel, with or without "UIPanel". CHAPTER=3: so far has the player
// come; WIDTH=540: on that screen alone (it is 960 high); FRAMES=20: so soon; TAP=Heal/Button,closebutton: after these
// taps; WORN=150: for somebody rich who wears gear of that level; ACTIVITY=3002: BattleUI in that run. STRIP=1: every
// second frame of how it opens (FRAMES=240: so long) and closes instead, and every frame of a tap between; AFTER=120:
// and of so many frames more every second one, SKIP=600: first without these.
#include <cstdio>
#include <cstdlib>
#include <sstream>

#include "app/driver.h"
#include "battle/battle_module_data.h"
#include "battle/game_logic.h"
#include "battle/play_battle.h"
#include "engine/files.h"
#include "engine/graphics/graphics.h"
#include "engine/numbers.h"
#include "engine/resources.h"
#include "media/language_manager.h"
#include "player/activity.h"
#include "save/purse.h"
#include "save/stage.h"
#include "tests/harness/sample_windows.h"
#include "tests/harness/worn.h"
#include "ui/window_table.h"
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

void Tap(Driver& play) {
  std::stringstream names(std::getenv("TAP") ? std::getenv("TAP") : "");
  for (std::string name; std::getline(names, name, ',');) {
    if (!play.Tap(name)) std::fprintf(stderr, "%s cannot be tapped\n", name.c_str());
    play.Frames(100);
  }
}

void Paste(Picture& sheet, const Picture& one, int left, int top) {
  for (int y = 0; y < one.height; ++y) {
    std::copy_n(&one.pixels[size_t(y) * size_t(one.width)], one.width, &sheet.At(left, top + y));
  }
}

// One of three pixels, in rows of twelve.
class Strip {
 public:
  void Take(Driver& play) { pictures_.push_back(play.TakePicture()); }
  void Take(Driver& play, int frames) {
    for (int i = 0; i < frames; i += 2) play.Frames(2), Take(play);
  }
  Picture Sheet() const {
    constexpr int kAcross = 12, kStep = 3;
    int width = pictures_[0].width / kStep, height = pictures_[0].height / kStep, count = int(pictures_.size());
    Picture sheet{width * kAcross, height * ((count + kAcross - 1) / kAcross), {}};
    sheet.pixels.resize(size_t(sheet.width) * size_t(sheet.height), 0xff000000);
    for (int i = 0; i < count; ++i) {
      for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
          sheet.At(i % kAcross * width + x, i / kAcross * height + y) = pictures_[size_t(i)].At(x * kStep, y * kStep);
        }
      }
    }
    return sheet;
  }

 private:
  std::vector<Picture> pictures_;
};

int OpenAndClose(const char* file, const UIResourceDefine::WindowData& row) {
  Driver play({Resources::UsualFolder(), {}, false, 540, kHeight});
  play.Frames(60);
  if (row.State == UIResourceDefine::InBattle) BeginSampleRun(play);
  Strip strip;
  OpenSample(row.id);
  strip.Take(play, Setting("FRAMES") ? Setting("FRAMES") : 24);
  play.Frames(300);
  if (const char* button = std::getenv("TAP")) {
    play.onFrame = [&] { strip.Take(play); };
    play.Tap(button);
    play.Frames(12);
    play.onFrame = {};
    play.Frames(Setting("SKIP"));
    strip.Take(play, Setting("AFTER"));
  }
  WindowUI::CloseWindow(row.id);
  strip.Take(play, 24);
  return WriteFile(file, ToPng(strip.Sheet())) ? 1 : 0;
}

}  // namespace

int main(int count, char** arguments) {
  const auto* row = count < 3 ? nullptr : FindWindow(arguments[2]);
  if (!row) return std::fprintf(stderr, "usage: windows OUT.png NAME [LANGUAGE...]\n"), 2;
  if (Setting("STRIP")) return OpenAndClose(arguments[1], *row);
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
    if (int level = Setting("WORN")) {
      for (int id : {1010303, 1020103, 1050303, 1050403, 1060103, 1060303}) Wear(id, level);
      FillBag();
      LocalSave::UserInfo_SetGold(1'284'650);
      LocalSave::UserInfo_SetDiamond(38'400);
      LocalSave::SetLevel(21);
    }
    if (int activity = Setting("ACTIVITY"); activity && row->id == WindowID_Battle) {
      ChooseActivity(activity);
      WindowUI::ShowWindow(WindowID_Battle);
    } else if (row->id == WindowID_Battle) {
      GameLogic::PlayBattle_Main();
    } else {
      if (row->State == UIResourceDefine::InBattle) BeginSampleRun(play);
      OpenSample(row->id);
    }
    for (size_t i = 0; i < languages.size(); ++i) {
      LanguageManager::Get().ChangeLanguage(languages[i]);
      play.Frames(i ? 4 : Setting("FRAMES") ? Setting("FRAMES") : row->id == WindowID_GameOver ? 480 : 150);
      if (!i) Tap(play);
      Paste(sheet, play.TakePicture(), left, int(i) * kHeight);
    }
    std::printf("%d: %d draw calls\n", width, Graphics::Get().LastPicture().drawCalls);
    for (const std::string& fault : play.TakeFaults()) std::fprintf(stderr, "%s\n", fault.c_str());
    left += width;
  }
  return WriteFile(arguments[1], ToPng(sheet)) ? 1 : 0;
}

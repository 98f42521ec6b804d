// The first minutes of a new player by pictures: newcomer PACKED FOLDER
// From a fresh save on: the opening film, the first run with its talk, the menu, and runs of chapter 1, with what was
// won spent between them. Leaves sheets in FOLDER, each named after its first second, and prints what happens when.
//   EVERY=30 SIZE=180 ACROSS=8 DOWN=4 newcomer ...   a picture every 30 frames, so many pixels wide, so many on a sheet
//   FROM=95 TO=99 EVERY=3 newcomer ...               only these seconds, closer: every time the same game is played
//   RUNS=3 SEED=1 CLUMSY=1 newcomer ...              after the first one; by somebody else; by a clumsy hand
//   CHAPTER=4 newcomer ...                           by somebody who has just reached that one
//   CHAPTER=4 STRONG=4.8 newcomer ...                by a hero of that chapter's last days; 4 is its middle
//   TONGUE=DE newcomer ...                           in that language
#include <cstdio>
#include <cstdlib>
#include <set>

#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "engine/files.h"
#include "engine/numbers.h"
#include "engine/picture.h"
#include "media/language_manager.h"
#include "modes/release_mode_manager.h"
#include "player/player.h"
#include "player/spender.h"
#include "player/strength.h"
#include "save/stage.h"
#include "ui/window_table.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

constexpr int kHour = 216000;  // frames

int Setting(const char* name, int usual, float scale = 1) {
  const char* text = std::getenv(name);
  return text ? int(ParseNumber(text, float(usual)) * scale) : usual;
}

class Album {
 public:
  Album(Driver& play, std::string folder) : play_(play), folder_(std::move(folder)) {}
  ~Album() { Write(); }

  void Frame() {
    Tell();
    int frame = frame_++;
    if (frame < from_ || frame >= to_ || frame % every_ != 0) return;
    Picture screen = play_.TakePicture();
    int height = screen.height * size_ / screen.width;
    if (count_ == 0) {
      first_ = frame;
      sheet_.width = (size_ + kGap) * across_, sheet_.height = (height + kGap) * down_;
      sheet_.pixels.assign(size_t(sheet_.width) * size_t(sheet_.height), 0xff000000);
    }
    int left = count_ % across_ * (size_ + kGap), top = count_ / across_ * (height + kGap);
    for (int y = 0; y < height; ++y) {
      for (int x = 0; x < size_; ++x) sheet_.At(left + x, top + y) = Mean(screen, x, y, height);
    }
    if (++count_ == across_ * down_) Write();
  }

 private:
  static constexpr int kGap = 4;

  uint32_t Mean(const Picture& screen, int x, int y, int height) const {
    uint32_t sum[4] = {}, all = 0;
    for (int v = y * screen.height / height; v < (y + 1) * screen.height / height; ++v) {
      for (int u = x * screen.width / size_; u < (x + 1) * screen.width / size_; ++u, ++all) {
        for (uint32_t i = 0; i < 4; ++i) sum[i] += screen.At(u, v) >> (8 * i) & 255;
      }
    }
    return sum[0] / all | sum[1] / all << 8 | sum[2] / all << 16 | sum[3] / all << 24;
  }
  void Write() {
    if (count_ == 0) return;
    char name[32];
    std::snprintf(name, sizeof name, "/%05.1f.png", first_ / 60.0);
    if (auto fault = WriteFile(folder_ + name, ToPng(sheet_)))
      std::fprintf(stderr, "%s: %s\n", name, fault.message().c_str());
    count_ = 0;
  }
  // Windows and rooms, as they come.
  void Tell() {
    std::set<std::string> now;
    for (const auto& row : UIResourceDefine::All()) {
      if (WindowUI::IsWindowOpened(row.id) && row.panel) now.insert(row.panel);
    }
    RoomGenerateBase* rooms = GameLogic::Release() ? GameLogic::Release()->Mode().RoomGenerate() : nullptr;
    if (rooms && GameLogic::Self()) {
      now.insert("room " + std::to_string(rooms->GetCurrentRoomID()) + (rooms->IsDoorOpen() ? ", door open" : ""));
      now.insert("level " + std::to_string(GameLogic::Self()->m_EntityData->Level));
    }
    if (now == seen_) return;
    std::printf("%6.1f ", frame_ / 60.0);
    for (auto& one : now) {
      if (!seen_.count(one)) std::printf(" +%s", one.c_str());
    }
    for (auto& one : seen_) {
      if (!now.count(one)) std::printf(" -%s", one.c_str());
    }
    std::printf("\n");
    seen_ = now;
  }

  Driver& play_;
  std::string folder_;
  Picture sheet_;
  int frame_ = 0, first_ = 0, count_ = 0;
  int from_ = Setting("FROM", 0, 60), to_ = Setting("TO", kHour, 60), every_ = std::max(Setting("EVERY", 30), 1);
  int size_ = Setting("SIZE", 180), across_ = Setting("ACROSS", 8), down_ = Setting("DOWN", 4);
  std::set<std::string> seen_;
};

// Those along the road, as a finger does it.
void OpenChests(Driver& play) {
  if (!play.Tap("Button_Layer")) return;
  play.Frames(60);
  for (int chests = 0; chests < 6 && play.Tap("Button_Get"); ++chests) play.Frames(150);
  play.Tap("LayerBoxUIPanel/Button_Close");
  play.Frames(60);
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 3) return std::fprintf(stderr, "usage: newcomer PACKED FOLDER\n"), 2;
  if (auto fault = MakeFolders(arguments[2])) return std::fprintf(stderr, "%s\n", fault.message().c_str()), 1;
  int chapter = Setting("CHAPTER", 0);
  Driver play({arguments[1], {}, false, 720, 1280}, chapter ? Game::Opening::Skipped : Game::Opening::Shown);
  if (const char* language = std::getenv("TONGUE")) LanguageManager::Get().ChangeLanguage(language);
  Album album(play, arguments[2]);
  int enough = Setting("TO", kHour, 60), frame = 0;
  play.onFrame = [&] { album.Frame(), ++frame; };
  TestPlayer player(play, Setting("CLUMSY", 0) ? TestPlayer::Clumsy : TestPlayer::Good, unsigned(Setting("SEED", 1)));
  player.stop = [&] { return frame > enough; };
  auto tell = [](const TestPlayer::Room& room) {
    std::printf("        room %d: fight %.1f s, %.1f s in all, level %d, %d%% health %s\n", room.id, double(room.fight),
                double(room.total), room.level, room.health, room.end.c_str());
  };
  if (chapter > 0) {
    play.Frames(5);
    LocalSave::mStage().CurrentStage = chapter;
    LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(1010101, 1));
    const char* strong = std::getenv("STRONG");
    bool grown = false;
    player.onFrame = [&](const TestPlayer::Room&, int) {
      if (std::exchange(grown, true)) return;
      Strength::At(strong ? ParseNumber(strong, float(chapter)) : float(chapter) - 0.5f).Give();
    };
    player.PlayRun(chapter, tell);
    player.onFrame = nullptr;
  } else {
    play.Until(3600, [&] { return GameLogic::Self() || frame > enough; });  // the film
    if (frame < enough) player.PlayOn(tell);
  }
  for (int run = Setting("RUNS", 3); run > 0 && frame < enough; --run) {
    play.Frames(240);
    play.FollowHand();
    OpenChests(play);
    std::string bought = Spender::Spend().Text();  // before it tells what is left
    std::printf("        %s, %s\n", bought.c_str(), Spender::Owned().c_str());
    player.PlayRun(tell);
  }
  for (const std::string& fault : play.TakeFaults()) std::printf("%s\n", fault.c_str());
  return 0;
}

// The first minutes of a new player by pictures: newcomer PACKED FOLDER
// From a fresh save on: the opening film, the first run with its talk, the menu, and runs of chapter 1, with what was
// won spent between them. Leaves sheets in FOLDER, each named after its first second, and prints what happens when.
//   EVERY=30 SIZE=180 ACROSS=8 DOWN=4 newcomer ...   a picture every 30 frames, so many pixels wide, so many on a sheet
//   FROM=95 TO=99 EVERY=3 newcomer ...               only these seconds, closer: every time the same game is played
//   ROOM=20 newcomer ...                             from that room on
//   RUNS=3 SEED=1 CLUMSY=1 newcomer ...              after the first one; by somebody else; by a clumsy hand
//   CHAPTER=4 newcomer ...                           by somebody who has just reached that one
//   CHAPTER=4 STRONG=4.8 newcomer ...                by a hero of that chapter's last days; 4 is its middle
//   FILES=FOLDER newcomer ...                        by who owns what was saved there; CHAPTER=2: in that one
//   TONGUE=DE newcomer ...                           in that language
#include <cstdio>
#include <cstdlib>
#include <set>

#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "engine/files.h"
#include "engine/picture.h"
#include "media/language_manager.h"
#include "modes/release_mode_manager.h"
#include "player/player.h"
#include "player/spender.h"
#include "player/strength.h"
#include "save/stage.h"
#include "tools/files_folder.h"
#include "tools/sheet.h"
#include "ui/window_table.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

constexpr int kHour = 216000;  // frames

int Seconds(const char* name, int usual) { return int(Setting(name, float(usual) / 60) * 60); }  // in frames

class Album {
 public:
  Album(Driver& play, std::string folder) : play_(play), folder_(std::move(folder)) {}
  ~Album() { Write(); }

  void Frame() {
    Tell();
    int frame = frame_++;
    if (!there_ || frame < from_ || frame >= to_ || frame % every_ != 0) return;
    Picture screen = Smaller(play_.TakePicture(), size_);
    int height = screen.height + kGap;
    if (count_ == 0) {
      first_ = frame;
      sheet_ = Sheet((size_ + kGap) * across_, height * down_);
    }
    Paste(screen, sheet_, count_ % across_ * (size_ + kGap), count_ / across_ * height);
    if (++count_ == across_ * down_) Write();
  }

 private:
  static constexpr int kGap = 4;

  void Write() {
    if (count_ == 0) return;
    char name[32];
    std::snprintf(name, sizeof name, "/%05.1f.png", first_ / 60.0);
    Save(folder_ + name, sheet_);
    count_ = 0;
  }
  // Windows and rooms, as they come.
  void Tell() {
    std::set<std::string> now;
    for (const auto& row : UIResourceDefine::All()) {
      if (WindowUI::IsWindowOpened(row.id) && row.panel) now.insert(row.panel);
    }
    RoomGenerateBase* rooms = GameLogic::Release() ? GameLogic::Release()->Mode().RoomGenerate() : nullptr;
    there_ = there_ || (rooms && rooms->GetCurrentRoomID() >= room_);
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
  int from_ = Seconds("FROM", 0), to_ = Seconds("TO", kHour), every_ = std::max(int(Setting("EVERY", 30)), 1);
  int size_ = int(Setting("SIZE", 180)), across_ = int(Setting("ACROSS", 8)), down_ = int(Setting("DOWN", 4));
  int room_ = int(Setting("ROOM"));
  bool there_ = room_ == 0;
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
  int chapter = int(Setting("CHAPTER"));
  const char* owned = std::getenv("FILES");
  FilesCopy files(owned ? owned : "");
  Driver play({arguments[1], files.folder, false, 720, 1280},
              chapter || owned ? Game::Opening::Skipped : Game::Opening::Shown);
  if (const char* language = std::getenv("TONGUE")) LanguageManager::Get().ChangeLanguage(language);
  Album album(play, arguments[2]);
  int enough = Seconds("TO", kHour), frame = 0;
  play.onFrame = [&] { album.Frame(), ++frame; };
  TestPlayer player(play, Setting("CLUMSY") > 0 ? TestPlayer::Clumsy : TestPlayer::Good, unsigned(Setting("SEED", 1)));
  player.stop = [&] { return frame > enough; };
  auto tell = [](const TestPlayer::Room& room) {
    std::printf("        room %d: fight %.1f s, %.1f s in all, level %d, %d%% health %s\n", room.id, double(room.fight),
                double(room.total), room.level, room.health, room.end.c_str());
  };
  if (chapter > 0) {
    play.Frames(5);
    LocalSave::mStage().CurrentStage = chapter;
    if (!owned) LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(1010101, 1));
    bool grown = owned;
    player.onFrame = [&](const TestPlayer::Room&, int) {
      if (std::exchange(grown, true)) return;
      Strength::At(Setting("STRONG", float(chapter) - 0.5f)).Give();
    };
    player.PlayRun(chapter, tell);
    player.onFrame = nullptr;
  } else if (!owned) {
    play.Until(3600, [&] { return GameLogic::Self() || frame > enough; });  // the film
    if (frame < enough) player.PlayOn(tell);
  }
  for (int run = int(Setting("RUNS", 3)); run > 0 && frame < enough; --run) {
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

// Builds rooms of a run as the game does, prints what stands in them and takes a picture of all side by side:
//   rooms PACKED OUT.png c1r01_1 c1r01_2 ...
// Before them: --chapter 2, --activity 2101 for the rooms of one, and --open for rooms whose door is open.
#include <cstdio>

#include "actors/camera_control.h"
#include "app/driver.h"
#include "battle/battle_module_data.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/game_mode.h"
#include "core/game_node.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "engine/picture.h"
#include "engine/resources.h"
#include "engine/template.h"
#include "modes/map_creator.h"
#include "save/local_save.h"
#include "tables/activities.h"
#include "tables/characters.h"
#include "tables/registry.h"
#include "tools/sheet.h"

using namespace engine;

namespace {

// Size in pixels of one room's picture. The sheet in main is this wide times the number of rooms,
// and the camera's size follows from the same proportions.
constexpr int kWidth = 480, kHeight = 853;

// Stone #, water ~, other obstacles +, monsters M, everything else that is there o.
void Print(const std::string& id, const RoomMap& map) {
  // Goods by id, so the list under the drawing comes out in order of id. An id of 0 or less is an
  // empty place and is not counted.
  std::map<int, int> count;
  std::printf("%s: %d x %d\n", id.c_str(), map.Width(), map.Height());
  for (int y = 0; y < map.Height(); ++y) {
    for (int x = 0; x < map.Width(); ++x) {
      // Two sources for one place: the good that was put there, and what the path finder takes for
      // an obstacle.
      int good = map.GetGoodID(x, y), blocked = map.GetFindPathRect()[{x, y}];
      MapGoodType kind = GetGoodType(good);
      bool lives = kind == MapGoodType::Soldier || kind == MapGoodType::Boss || kind == MapGoodType::Tower;
      if (good > 0) ++count[good];
      // The obstacle wins over the good: a place that blocks the way shows #, ~ or + whatever its
      // id is. So M and o appear only where the path finder sees nothing.
      std::putchar(blocked == MapGoods::Stone   ? '#'
                   : blocked == MapGoods::Water ? '~'
                   : blocked                    ? '+'
                   : lives                      ? 'M'
                   : good > 0                   ? 'o'
                                                : '.');
    }
    std::putchar('\n');
  }
  for (auto [good, times] : count) std::printf("  %d x %d\n", times, good);
}

// Builds one room under GameNode::m_Room and prints it. EnterRoom has to come first, as the room's
// number is taken from the run.
void Show(const std::string& id, bool open) {
  MapCreator& creator = GameLogic::Release()->MapCreatorCtrl();
  const BattleModuleData& run = BattleModuleData::Get();
  int number = run.GetCurrentRoomID();
  // The room shown before must go, or both would stand in the same picture.
  DestroyChildren(*GameNode::m_Room);
  int size = creator.GetRoomResourceID(id);
  // The template's name is put together from chapter and size: chapter 2 with size 7 gives
  // Game/Map/Map020107.
  auto original = Resources::Get().Load<Template>("Game/Map/Map0" + std::to_string(run.Level_CurrentStage()) + "010" +
                                                  std::to_string(size));
  // Without a template nothing is built or printed, yet main still takes a picture for this place
  // in the sheet.
  if (!original) return;
  auto* room = original->Instantiate(GameNode::m_Room).Get<RoomControlBase>();
  RunRoom now{.RoomID = number,
              .ResourcesID = size,
              .RoomHeight = creator.GetRoomHeight("room", id),
              .TMXID = id,
              .RoomType = CheckTmxID(id)};
  // Each fifth room is a boss's: in room 4 the next is 5, 5 % 5 is 0, so it is eBoss; in room 5
  // the next is 6 and eNormal.
  RunRoom next{.RoomID = number + 1, .RoomType = (number + 1) % 5 ? RoomType::eNormal : RoomType::eBoss};
  creator.CreateMap({.roomctrl = room, .roomid = number, .resourcesid = size, .tmxid = id});
  room->Init({now, next});
  if (open) room->OpenDoor(true);
  Print(id, GameLogic::Map());
}

}  // namespace

int main(int count, char** arguments) {
  int chapter = 1, activity = 0;
  bool open = false;
  std::vector<std::string> words(arguments + 1, arguments + count), ids;
  for (size_t i = 0; i < words.size(); ++i) {
    if (words[i] == "--open") {
      open = true;
    } else if (words[i] == "--chapter" && i + 1 < words.size()) {
      chapter = std::atoi(words[++i].c_str());
    } else if (words[i] == "--activity" && i + 1 < words.size()) {
      activity = std::atoi(words[++i].c_str());
    } else {
      // The order counts: first the packed content, then the picture to write, then the rooms.
      // --chapter or --activity as the very last word has no value and lands here too.
      ids.push_back(words[i]);
    }
  }
  if (ids.size() < 3)
    return std::fprintf(stderr, "usage: rooms [--chapter N] [--activity ID] [--open] PACKED OUT.png ID...\n"), 2;
  Driver play(EngineOptions{ids[0], {}, false, 720, 1280});
  play.Frames(3);
  GameNode::m_Root->SetActive(false);
  GameLogic::SetInGame(true);
  BattleModuleData& run = BattleModuleData::Get();
  LocalSave::mStage().CurrentStage = chapter;
  run.SetLevel_CurrentStage(chapter);
  // The id is set before ActiveData is asked for the mode's type below. With activity 0 the mode
  // stays as it is.
  run.SetActiveID(activity);
  if (activity) run.SetMode(run.ActiveData()->Type, BattleSource::eActivity);
  int rooms = int(ids.size()) - 2;
  Picture sheet = Sheet(kWidth * rooms, kHeight);
  for (int i = 0; i < rooms; ++i) {
    const std::string& id = ids[size_t(i) + 2];
    // The room's number is read from its id: c1r01_2 has "01" at place 3, so room 1. An id of four
    // characters or fewer has no such digits and keeps the present number, but at least 1.
    run.EnterRoom(id.size() > 4 ? std::atoi(id.substr(3, 2).c_str()) : std::max(run.GetCurrentRoomID(), 1));
    Show(id, open);
    Object* eye = GameNode::m_Camera;
    Camera* camera = eye ? eye->Get<Camera>() : nullptr;
    // High maps are shown whole with a margin of 2; low ones keep a least size of 6.4 * 853 / 480,
    // about 11.4. A map 21 high gets 12.5, one 13 high would get 8.5 and so gets 11.4.
    if (camera) camera->size = std::max(0.5f * float(GameLogic::Map().Height()) + 2, 6.4f * kHeight / kWidth);
    play.Frames(20);
    (void)Graphics::Get().TakePicture(kWidth, kHeight);  // letters that are new are there from the second picture on
    Paste(Graphics::Get().TakePicture(kWidth, kHeight), sheet, i * kWidth, 0);
  }
  // Faults are printed but do not change the exit code, which is what Save returns.
  for (const std::string& fault : play.TakeFaults()) std::printf("%s\n", fault.c_str());
  return Save(ids[1], sheet);
}

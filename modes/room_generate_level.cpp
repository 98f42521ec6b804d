/*
 * Fills in the rules of a chapter for RoomGenerateBase. OnStartGame sets the limits before the
 * first room is built, OnGetTmxID supplies the maps one room ahead, and OnOpenDoor may place a
 * shop. The shop flag is restored from the record, so a run that goes on does not get a second
 * one.
 */
#include "modes/room_generate_level.h"

#include "battle/battle_module_data.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/run_doors.h"
#include "media/language_manager.h"
#include "save/battle_in.h"
#include "save/extra.h"
#include "tables/chapters.h"
#include "tables/registry.h"
#include "tables/shop.h"

namespace {

constexpr int kMysticShop = 9004, kFirstGold = 9013;  // events

BattleModuleData& Run() { return BattleModuleData::Get(); }
MapCreator& Maps() { return GameLogic::Release()->MapCreatorCtrl(); }

}  // namespace

void RoomGenerateLevel::OnStartGame() {
  // Replaces the limit that StartGame took from the mode's data.
  maxRoomID_ = Tables().Stage_Level_stagechapter().GetCurrentMaxLevel(Run().Level_CurrentStage());
  // Rooms 0 and 1: the entrance and the boss.
  maxRoomIDtest_ = 1;
  // Older records know only of one who still stands there.
  bShowMysticShop_ =
      LocalSave::BattleIn_GetIn() &&
      (LocalSave::BattleIn_GetMerchant() ||
       std::ranges::any_of(LocalSave::BattleIn_GetFigures(), [](auto& one) { return one.id == kMysticShop; }));
  if (Tables().Stage_Level_stagechapter().is_wave_room()) Maps().waveroom_battlecache_init();
}

void RoomGenerateLevel::OnStartGameEnd() {
  // OnEnterDoorAfter does not run for the room a run starts in, so its label is set here.
  room_update();
  if (Run().GetMode() == GameMode::eLevel && GetCurrentRoomID() == 0 && Run().Level_CurrentStage() >= 2 &&
      !LocalSave::BattleIn_GetIn()) {
    Maps().CreateGoodExtra(kFirstGold, 5, 1);
  }
}

// The number over the door.
void RoomGenerateLevel::room_update() {
  if (!GetRoomCtrl()) return;
  int room = GetCurrentRoomID();
  GetRoomCtrl()->SetText(room == 0                ? ""
                         : GameLogic::Challenge() ? LanguageManager::Get().GetLanguageByTID("关卡_退出")
                                                  : std::to_string(room));
}

std::string RoomGenerateLevel::OnGetTmxID(int roomid) {
  int passed = LocalSave::SaveExtra().GetLayerCount(Run().Level_CurrentStage(), roomid);
  return RandomTmx(Run().ModeData().GetTmxIds(roomid, passed));
}

// At most one shop a run; after it, the chance of the next run grows.
void RoomGenerateLevel::OnOpenDoor() {
  int room = GetCurrentRoomID(), chapter = Run().Level_CurrentStage();
  // The exchange notes the room even when it returns. Room 0 and every fifth room, such as 5 or
  // 10, have no shop.
  if (std::exchange(bossdeadecentid_, room) == room || room <= 0 || room % 5 == 0) return;
  if (LocalSave::BattleIn_GetIn()) return;  // it has been drawn when the door opened for the first time
  auto& shop = Tables().Shop_MysticShop();
  if (bShowMysticShop_) {
    shop.AddRatio(chapter);
  } else if (shop.RandomShop(chapter, room, int(GetRoom(room)->RoomType))) {
    bShowMysticShop_ = true;
    // Kept apart from the figures, so the record still knows of the shop after its room has been
    // left.
    LocalSave::BattleIn_UpdateMerchant();
    Maps().CreateOneGoods(kMysticShop, 5, 1);
  }
}

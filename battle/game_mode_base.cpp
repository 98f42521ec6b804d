/*
 * Answers from the tables what the rooms of a run contain, for a chapter or for an activity. The
 * chapter's side asks Here() whose numbers apply, which need not be the room being played; the
 * activity's side mostly reads columns of the current row through RoomOfActivity. Nothing is
 * stored here, so each answer follows the present state of the run.
 */
#include "battle/game_mode_base.h"

#include "battle/battle_module_data.h"
#include "battle/doors.h"
#include "core/ask.h"
#include "core/run_doors.h"
#include "save/extra.h"
#include "save/wanted.h"
#include "tables/activities.h"
#include "tables/chapters.h"
#include "tables/registry.h"

namespace {

BattleModuleData& Run() { return BattleModuleData::Get(); }

// Whose numbers the room that is played has. A wanted boss is as strong for everybody, whatever chapter is chosen.
struct Place {
  int chapter, room;
};
// The first case that fits wins. A challenge takes room 5 of the wanted chapter; while the guide
// is needed, room 3 counts as room 23 of chapter 1. The entrance, room 0, is never shifted.
Place Here() {
  constexpr int kFirstBoss = 5, kBeforeTutorial = 20;  // rooms of the first chapter
  if (GameLogic::Challenge()) return {LocalSave::mWanted().Chapter(), kFirstBoss};
  const int room = Run().GetCurrentRoomID();
  if (room > 0 && core::Ask<battle::Guide>().GetNeedGuide()) return {1, kBeforeTutorial + room};
  return {Run().Level_CurrentStage(), room};
}

// Without a row it gives an empty list or 0, according to the column's type.
template <class T>
T RoomOfActivity(T TableTool::Stage_Level_activitylevel::*column) {
  auto* row = Run().ActiveLevelData();
  return row ? row->*column : T();
}

}  // namespace

// --- chapters ---

int GameModeLevel::GetMaxLayer() const {
  // A main challenge has its length in the activity's row, not in the chapter's.
  if (Run().Challenge_ismainchallenge()) {
    auto* row = Run().ActiveData();
    return row ? row->MaxLayer : 0;
  }
  return Tables().Stage_Level_stagechapter().GetCurrentMaxLevel(Run().Level_CurrentStage());
}
std::vector<std::string> GameModeLevel::GetTmxIds(int roomid, int roomcount) const {
  // Uses the chosen chapter and the given room, not Here(): the guide and a challenge change the
  // numbers, not this choice of maps.
  return Tables().Stage_Level_chapter1().GetStageLevel_RoomIds(Run().Level_CurrentStage(), roomid, roomcount);
}
std::vector<std::string> GameModeLevel::GetMonsterTmxAttributes() const {
  if (!Run().HasRooms()) return {};
  return Tables().Stage_Level_chapter1().GetStageLevel_Attributes(Here().chapter, Here().room);
}
std::vector<std::string> GameModeLevel::GetMapAttributes() const {
  if (!Run().HasRooms()) return {};
  return Tables().Stage_Level_stagechapter().GetStageLevelMapAttributes(Here().chapter, Here().room);
}
int64_t GameModeLevel::GetMapStandardDefence() const {
  if (!Run().HasRooms()) return 0;
  return Tables().Stage_Level_stagechapter().GetStageLevelStandardDefence(Here().chapter, Here().room);
}

// --- activities ---

int GameModeGold1::GetMaxLayer() const { return Tables().Stage_Level_activitylevel().GetMaxLayer(Run().ActiveID()); }
// Looks up the row of the room asked for, not the current one; how often it was passed doesn't
// matter here.
std::vector<std::string> GameModeGold1::GetTmxIds(int roomid, int) const {
  auto* row = Run().GetActiveLevelData(roomid);
  return row ? row->RoomIDs : std::vector<std::string>();
}
std::vector<std::string> GameModeGold1::GetMonsterTmxAttributes() const {
  return RoomOfActivity(&TableTool::Stage_Level_activitylevel::Attributes);
}
std::vector<std::string> GameModeGold1::GetMapAttributes() const {
  return RoomOfActivity(&TableTool::Stage_Level_activitylevel::MapAttributes);
}
int64_t GameModeGold1::GetMapStandardDefence() const {
  return RoomOfActivity(&TableTool::Stage_Level_activitylevel::StandardDefence);
}

// The chapters and their rooms.
#pragma once

#include <array>
#include <map>

#include "engine/math.h"
#include "tables/model.h"
#include "tables/piles.h"

namespace TableTool {

struct Stage_Level_stagechapter : LocalBean {
  int ID = 0;  // 100 + chapter
  std::string Notes;
  int TiledID = 0;                         // map folder
  int GameType = 0;                        // 1: rooms fill in waves
  std::vector<int> GameArgs;               // then: waves and their seconds in a normal room, the same in a boss room
  std::vector<std::string> StyleSequence;  // one style for ten rooms, again from the start after the last
  std::string StageLevel, OpenCondition;
  int ArgsOpen = 0;  // the room of the chapter before that opens this one
  float GoldRate = 0;
  int EquipDropID = 0;  // first row of the chapter's Drop_FakeDrop chain; 0 for none
  int EquipProb = 0;
  float IntegralRate = 0;
  int ExpBase = 0, ExpAdd = 0;        // for a run, and for each room of it
  std::vector<std::string> GoldTurn;  // turntable prizes: "kind, amount"
  std::vector<int> DropAddCond;       // first and last room that may bring a bonus
  int DropAddProb = 0;                // percent
  int AdProb = 0;
  std::vector<std::string> AdTurn;
  std::vector<std::string> ScrollRate, ScrollRateBoss;  // equipment experience: "count, weight, min, max"

  void Columns(ColumnList& c) {
    c("ID", ID)("Notes", Notes)("TiledID", TiledID)("GameType", GameType)("GameArgs", GameArgs)(
        "StyleSequence", StyleSequence)("StageLevel", StageLevel)("OpenCondition", OpenCondition)("ArgsOpen", ArgsOpen)(
        "GoldRate", GoldRate)("EquipDropID", EquipDropID)("EquipProb", EquipProb)("IntegralRate", IntegralRate)(
        "ExpBase", ExpBase)("ExpAdd", ExpAdd)("GoldTurn", GoldTurn)("DropAddCond", DropAddCond)(
        "DropAddProb", DropAddProb)("AdProb", AdProb)("AdTurn", AdTurn)("ScrollRate", ScrollRate)("ScrollRateBoss",
                                                                                                  ScrollRateBoss);
  }
};

// A room of a chapter; its number is its place in the table.
struct Stage_Level_chapter : LocalBean {
  using Key = std::string_view;
  std::string RoomID, Notes;
  std::vector<std::string> Attributes;     // modifiers of the monsters
  std::vector<std::string> MapAttributes;  // of goods and traps
  int64_t StandardDefence = 0;
  std::vector<std::string> RoomIDs;   // maps, one is drawn
  std::vector<std::string> RoomIDs1;  // those of the first visit, if any

  void Columns(ColumnList& c) {
    c("RoomID", RoomID)("Notes", Notes)("Attributes", Attributes)("MapAttributes", MapAttributes)(
        "StandardDefence", StandardDefence)("RoomIDs", RoomIDs)("RoomIDs1", RoomIDs1);
  }
};

// The one chapter whose file has no notes.
struct Stage_Level_chapter4 : Stage_Level_chapter {
  void Columns(ColumnList& c) {
    c("RoomID", RoomID)("Attributes", Attributes)("MapAttributes", MapAttributes)("StandardDefence", StandardDefence)(
        "RoomIDs", RoomIDs)("RoomIDs1", RoomIDs1);
  }
};

// The rooms of chapters 1 to 12, from all their tables. A room that does not exist has no attributes.
class Stage_Level_chapter1Model : public LocalModel<Stage_Level_chapter> {
 public:
  void Init() override;

  int GetStageLevel_MaxLevel(int stage) const;  // rooms of the chapter
  const std::vector<std::string>& GetStageLevel_Attributes(int stage, int level) const;
  const std::vector<std::string>& GetStageLevel_MapAttributes(int stage, int level) const;
  int64_t GetStageLevel_Defence(int stage, int level) const;
  // The maps to draw from, by how often the room has been passed.
  std::vector<std::string> GetStageLevel_RoomIds(int stage, int level, int count) const;

 private:
  const Stage_Level_chapter& Room(int stage, int level) const;

  std::array<const TableModel*, 12> chapters_{};
};

// What there is to know about chapters. Without a chapter the one of the run is meant.
class Stage_Level_stagechapterModel : public LocalModel<Stage_Level_stagechapter> {
 public:
  void Init() override;

  const Stage_Level_stagechapter* GetBeanByChapter(int chapter) const { return GetBeanById(chapter + 100); }
  const Stage_Level_stagechapter& GetCurrentStageLevel() const;  // an empty row, and a report, when there is none

  int GetMaxChapter() const { return 6; }  // those that can be played
  int GetMaxChapter_Hero() const;          // the first that the list shows as not yet there
  int GetCurrentMaxLevel(int chapter) const;
  int GetAllMaxLevel(int chapter) const;  // rooms of all chapters up to this one
  bool IsMaxLevel(int chapter, int room) const { return room >= GetCurrentMaxLevel(chapter); }

  std::string GetChapterFullName(int chapter) const;
  engine::Colour GetChapterColor(int chapter) const;
  int GetTiledID(int chapter) const;
  int GetEquipDropID(int chapter) const;

  float GetGoldRate() const { return GetCurrentStageLevel().GoldRate; }
  float GetScoreRate() const { return GetCurrentStageLevel().IntegralRate; }
  int GetExp() const;  // of the chapter run so far

  bool is_wave_room() const;  // of this run
  bool is_wave_room(int chapter) const;
  int waveroom_get_monsterwave() const { return WaveNumber(0); }
  int waveroom_get_monsterwave_time() const { return WaveNumber(1); }
  int waveroom_get_bosswave() const { return WaveNumber(2); }
  int waveroom_get_bosswave_time() const { return WaveNumber(3); }

  const std::vector<std::string>& GetStageLevelAttributes(int room) const;
  const std::vector<std::string>& GetStageLevelAttributes(int chapter, int room) const;
  const std::vector<std::string>& GetStageLevelMapAttributes(int chapter, int room) const;
  int64_t GetStageLevelStandardDefence(int chapter, int room) const;
  float GetGoldDropPercent(int room) const;  // a factor

  // Amounts of equipment experience that a killed monster drops; `type` is its EntityType.
  std::vector<int> GetEquipExpDrop(int type) const;

  // The look of a room: a style string begins with two digits, the style's number.
  std::string GetStyleString(int room) const;
  static std::string GetStyleStringInternal(const std::vector<std::string>& sequence, int room);
  int GetStyleID() const;

 private:
  int WaveNumber(size_t index) const;

  std::map<int, Piles> soldiers_, bosses_;  // by chapter
};

}  // namespace TableTool

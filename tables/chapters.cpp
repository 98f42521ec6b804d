/*
 * Answers what the game asks about chapters, their rooms, styles and drops, often for the chapter
 * that the run state names. Room data comes from twelve tables whose addresses one Init gathers;
 * lookups of a single room's data go through Room, which falls back to a shared default row. The
 * chapter model passes its room questions on to that model and keeps its own piles of equipment
 * experience, filled by its Init. Both Init methods must run before the lookups, as the table
 * pointers start out null and the piles empty.
 */
#include "tables/chapters.h"

#include <algorithm>

#include "core/const_string.h"
#include "core/game_mode.h"
#include "core/report.h"
#include "core/run_doors.h"
#include "core/screen_doors.h"
#include "core/text.h"
#include "engine/numbers.h"
#include "tables/activities.h"
#include "tables/config.h"
#include "tables/doors.h"
#include "tables/goods.h"
#include "tables/registry.h"

namespace TableTool {

using Vyx::Util::Utils::FormatString;

namespace {

constexpr int kBoss = 21;  // EntityType

core::RunState& Run() { return core::Ask<core::RunState>(); }
const Stage_Level_chapter1Model& Rooms() { return Tables().Stage_Level_chapter1(); }

}  // namespace

// --- rooms ---

void Stage_Level_chapter1Model::Init() {
  auto& tables = Tables();
  // The order matters: chapter n is found at place n - 1.
  chapters_ = {&tables.Stage_Level_chapter1(),  &tables.Stage_Level_chapter2(),  &tables.Stage_Level_chapter3(),
               &tables.Stage_Level_chapter4(),  &tables.Stage_Level_chapter5(),  &tables.Stage_Level_chapter6(),
               &tables.Stage_Level_chapter7(),  &tables.Stage_Level_chapter8(),  &tables.Stage_Level_chapter9(),
               &tables.Stage_Level_chapter10(), &tables.Stage_Level_chapter11(), &tables.Stage_Level_chapter12()};
}

const Stage_Level_chapter& Stage_Level_chapter1Model::Room(int stage, int level) const {
  // Being static, the row can be handed out by reference. Its defence is 100 where a plain row
  // would have 0, and its lists are empty.
  static const Stage_Level_chapter none = [] {
    Stage_Level_chapter row;
    row.StandardDefence = 100;
    return row;
  }();
  // Chapters and rooms count from 1. Testing for less than 1 first keeps a negative number from
  // becoming a huge size_t.
  if (stage < 1 || size_t(stage) > chapters_.size()) return none;
  const TableModel& chapter = *chapters_[size_t(stage - 1)];
  if (level < 1 || size_t(level) > chapter.Size()) return none;
  // The cast relies on each of the twelve tables having rows that are a Stage_Level_chapter or
  // derive from it, as Stage_Level_chapter4 does.
  return *static_cast<const Stage_Level_chapter*>(chapter.Row(size_t(level - 1)));
}

int Stage_Level_chapter1Model::GetStageLevel_MaxLevel(int stage) const {
  // Chapter 1 answers 20 whatever the size of its table, while Room still goes by the table.
  // Unknown chapters have 0 rooms.
  if (stage == 1) return 20;
  return stage < 1 || size_t(stage) > chapters_.size() ? 0 : int(chapters_[size_t(stage - 1)]->Size());
}
const std::vector<std::string>& Stage_Level_chapter1Model::GetStageLevel_Attributes(int stage, int level) const {
  return Room(stage, level).Attributes;
}
const std::vector<std::string>& Stage_Level_chapter1Model::GetStageLevel_MapAttributes(int stage, int level) const {
  return Room(stage, level).MapAttributes;
}
int64_t Stage_Level_chapter1Model::GetStageLevel_Defence(int stage, int level) const {
  return Room(stage, level).StandardDefence;
}

std::vector<std::string> Stage_Level_chapter1Model::GetStageLevel_RoomIds(int stage, int level, int count) const {
  const Stage_Level_chapter& room = Room(stage, level);
  // A count of 0 is the first visit. Without maps of its own it draws from the usual ones, as
  // later visits do.
  if (count == 0 && !room.RoomIDs1.empty()) return room.RoomIDs1;
  std::vector<std::string> maps = room.RoomIDs;
  // Blanks and line breaks inside the cells would otherwise become part of the map names.
  for (std::string& map : maps) std::erase_if(map, [](char c) { return c == ' ' || c == '\n'; });
  return maps;
}

// --- chapters ---

void Stage_Level_stagechapterModel::Init() {
  for (const Stage_Level_stagechapter& row : GetAllBeans()) {
    // Row 103 is kept under 3, the number by which GetEquipExpDrop looks it up.
    soldiers_[row.ID - 100] = Piles(row.ScrollRate);
    bosses_[row.ID - 100] = Piles(row.ScrollRateBoss);
  }
}

const Stage_Level_stagechapter& Stage_Level_stagechapterModel::GetCurrentStageLevel() const {
  static const Stage_Level_stagechapter none;
  int chapter = Run().Level_CurrentStage();
  if (const Stage_Level_stagechapter* row = GetBeanByChapter(chapter)) return *row;
  // Callers still get a row, with rates of 0 and empty lists, so they need no check for null.
  core::Reported("Stage_Level_stagechapterModel_Extra", "there is no chapter {0}", chapter);
  return none;
}

int Stage_Level_stagechapterModel::GetMaxChapter_Hero() const {
  return core::Ask<Player>().Stage_GetStage() < 7 ? 7 : GetMaxChapter();
}
int Stage_Level_stagechapterModel::GetCurrentMaxLevel(int chapter) const {
  return Rooms().GetStageLevel_MaxLevel(chapter);
}
int Stage_Level_stagechapterModel::GetAllMaxLevel(int chapter) const {
  int rooms = 0;
  // Tables end at chapter 12, so higher numbers give the same sum as 12; 0 and below give 0.
  for (int i = std::min(chapter, 12); i >= 1; --i) rooms += GetCurrentMaxLevel(i);
  return rooms;
}

std::string Stage_Level_stagechapterModel::GetChapterFullName(int chapter) const {
  auto& texts = core::Ask<core::Texts>();
  // The chapter's own name is looked up first and then put, with its number, into the text for the
  // whole.
  return texts.GetLanguageByTID(
      chapter > GameConfig::HeroModeStage ? "Chapter_HeroMode" : "Chapter_FullName",
      {engine::ToText(chapter), texts.GetLanguageByTID(FormatString("ChapterName_{0}", chapter))});
}
engine::Colour Stage_Level_stagechapterModel::GetChapterColor(int chapter) const {
  return chapter > GameConfig::HeroModeStage ? engine::Colour::Hex(0xff3b53) : engine::Colour::White();
}
int Stage_Level_stagechapterModel::GetTiledID(int chapter) const {
  const Stage_Level_stagechapter* row = GetBeanByChapter(chapter);
  return row ? row->TiledID : 0;
}
int Stage_Level_stagechapterModel::GetEquipDropID(int chapter) const {
  const Stage_Level_stagechapter* row = GetBeanByChapter(chapter);
  return row ? row->EquipDropID : 0;
}

int Stage_Level_stagechapterModel::GetExp() const {
  if (Run().GetMode() != GameMode::eLevel) return 0;
  const Stage_Level_stagechapter& row = GetCurrentStageLevel();
  // With ExpBase 10 and ExpAdd 2, layer 5 gives 20.
  return row.ExpBase + Run().GetLayer() * row.ExpAdd;
}

// Activities have rooms of their own and a wanted boss comes alone, whatever chapter is chosen.
bool Stage_Level_stagechapterModel::is_wave_room() const {
  bool ofChapter = Run().GetMode() == GameMode::eLevel || Run().Challenge_ismainchallenge();
  // ofChapter comes first so that other modes never look up the chapter, which would report a
  // missing one.
  return ofChapter && GetCurrentStageLevel().GameType == 1 && !GameLogic::Challenge();
}
bool Stage_Level_stagechapterModel::is_wave_room(int chapter) const {
  const Stage_Level_stagechapter* row = GetBeanByChapter(chapter);
  return row && row->GameType == 1;
}
int Stage_Level_stagechapterModel::WaveNumber(size_t index) const {
  const std::vector<int>& numbers = GetCurrentStageLevel().GameArgs;
  // A chapter whose GameArgs are too short gets 0 for the rest.
  return index < numbers.size() ? numbers[index] : 0;
}

const std::vector<std::string>& Stage_Level_stagechapterModel::GetStageLevelAttributes(int room) const {
  return GetStageLevelAttributes(Run().Level_CurrentStage(), room);
}
const std::vector<std::string>& Stage_Level_stagechapterModel::GetStageLevelAttributes(int chapter, int room) const {
  return Rooms().GetStageLevel_Attributes(chapter, room);
}
const std::vector<std::string>& Stage_Level_stagechapterModel::GetStageLevelMapAttributes(int chapter, int room) const {
  return Rooms().GetStageLevel_MapAttributes(chapter, room);
}
int64_t Stage_Level_stagechapterModel::GetStageLevelStandardDefence(int chapter, int room) const {
  return Rooms().GetStageLevel_Defence(chapter, room);
}

float Stage_Level_stagechapterModel::GetGoldDropPercent(int room) const {
  for (const std::string& text : GetStageLevelAttributes(room)) {
    Goods_goods::GoodData data = Goods_goods::GetGoodData(text);
    // A value of 25 gives the factor 1.25. The first such attribute decides; further ones are not
    // added.
    if (data.goodType == ConstString::GoodsType::Monster_GoldDrop) return float(data.value) / 100 + 1;
  }
  return 1;
}

// --- equipment experience ---

std::vector<int> Stage_Level_stagechapterModel::GetEquipExpDrop(int type) const {
  int chapter = Run().Level_CurrentStage();
  // Only the boss type draws from the boss piles; every other type counts as a soldier.
  auto& pickers = type == kBoss ? bosses_ : soldiers_;
  auto found = pickers.find(chapter);
  // A chapter may have a row but no piles, so both cases are tested before drawing.
  if (found != pickers.end() && !found->second.IsEmpty()) return found->second.Draw();
  return core::Reported("Stage_Level_stagechapterModel_Extra", "chapter {0} drops no equipment experience", chapter);
}

// --- styles ---

std::string Stage_Level_stagechapterModel::GetStyleStringInternal(const std::vector<std::string>& sequence, int room) {
  // Rooms 1 to 10 take the first style and 11 to 20 the second; with three styles room 31 is back
  // at the first. The max keeps room 0 and below from giving a negative index, and the empty test
  // comes before the division by the size.
  return sequence.empty() ? "" : sequence[size_t(std::max(room - 1, 1) / 10) % sequence.size()];
}

std::string Stage_Level_stagechapterModel::GetStyleString(int room) const {
  if (Run().GetMode() == GameMode::eLevel) return GetStyleStringInternal(GetCurrentStageLevel().StyleSequence, room);
  // Outside the chapter mode the styles come from the active activity's row; without one the style
  // is empty.
  const Stage_Level_activity* row = Tables().Stage_Level_activity().GetBeanById(Run().ActiveID());
  return row ? GetStyleStringInternal(row->StyleSequence, room) : "";
}

int Stage_Level_stagechapterModel::GetStyleID() const {
  if (!Run().HasRooms()) return 1;
  std::string style = GetStyleString(Run().GetCurrentRoomID());
  // A style that begins with "07" gives 7. An empty one is caught before and gives 1, the same as
  // a run without rooms.
  return style.empty() ? 1 : engine::ParseNumber<int>(std::string_view(style).substr(0, 2), 0);
}

}  // namespace TableTool

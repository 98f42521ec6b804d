/*
 * Turns the count of rooms over all chapters into a chapter and a layer, and moves the player's
 * progress on: best room, open chapters and the boxes along the road. The chapter table gives the
 * running totals that the conversions compare with. Changes end in Stage::Refresh, which raises
 * bRefresh and marks the save file. Chapters open in two ways: through a new best room in
 * SetMaxLevel, or at the end of a run in Stage_CheckUnlockNext.
 */
#include "save/stage.h"

#include "core/debugger.h"
#include "core/notify_const.h"
#include "core/run_doors.h"
#include "core/screen_doors.h"
#include "save/daily_tasks.h"
#include "save/local_save.h"
#include "tables/chapters.h"
#include "tables/drops.h"
#include "tables/registry.h"

namespace LocalSave {
namespace {

constexpr int kFirstChapterRooms = 20;

auto& Chapters() { return Tables().Stage_Level_stagechapter(); }

// The first chapter that ends after this many rooms, else the last one.
int ChapterAfter(int rooms) {
  int chapter = 1;
  while (chapter < Chapters().GetMaxChapter() && rooms >= Chapters().GetAllMaxLevel(chapter)) ++chapter;
  return chapter;
}

Stage::Place PlaceOf(int rooms, int currentlayer) {
  int chapter = ChapterAfter(rooms);
  // Past the end of the last chapter the place stays at its last layer instead of growing on.
  if (rooms >= Chapters().GetAllMaxLevel(chapter)) return {chapter, Chapters().GetCurrentMaxLevel(chapter)};
  return {chapter, currentlayer - Chapters().GetAllMaxLevel(chapter - 1)};
}

}  // namespace

Stage& mStage() { return Data().mStage; }

void Stage::Refresh() {
  // The base's Refresh is not virtual: a call through a LocalSaveBase would mark the file but
  // leave this flag alone.
  bRefresh = true;
  LocalSaveBase::Refresh();
}

Stage::Place Stage::GetStageLayer(int currentlayer) { return PlaceOf(currentlayer, currentlayer); }
// With 20 rooms in the first chapter, 20 is layer 20 of chapter 1 here, but layer 0 of chapter 2
// in GetStageLayer.
Stage::Place Stage::GetLayerBoxStageLayer(int currentlayer) { return PlaceOf(currentlayer - 1, currentlayer); }

void Stage::SetMaxLevel(int max, int lowestStage) {
  MaxLevel = max;
  // InitMaxLevel passes 1, so the server's number may close chapters again; UpdateMaxLevel passes
  // the current one, so a run cannot.
  CurrentStage = std::max(ChapterAfter(max), lowestStage);
  auto& run = core::Ask<core::RunState>();
  run.InitState();
  Debugger::LogFormat("stage {0} stagemax {1} currentmax {2} current show {3}", CurrentStage,
                      Chapters().GetAllMaxLevel(CurrentStage), MaxLevel, run.Level_CurrentStage());
  Refresh();
  core::Ask<core::Screens>().SendNotification(NotifyConst::MainUI::LayerUpdate);
}

void Stage::InitMaxLevel(int max) { SetMaxLevel(max, 1); }
void Stage::UpdateMaxLevel(int max) {
  if (MaxLevel >= max) return;
  bNewBestLevel = true;
  SetMaxLevel(max, CurrentStage);
}

std::string Stage::ToString() const {
  return Vyx::Util::Utils::FormatString("Stage:{0}, FirstIn:{1}, MaxLevel:{2}", CurrentStage, FirstIn, MaxLevel);
}

int Stage_GetStage() { return mStage().CurrentStage; }
bool Stage_GetFirstIn() { return mStage().FirstIn; }
void Stage_SetFirstIn() {
  mStage().FirstIn = false;
  mStage().Refresh();
}
void Stage_InitNextID(int id) {
  mStage().BoxLayerID = id;
  mStage().Refresh();
}
int Stage_GetNextID() {
  int id = mStage().BoxLayerID;
  // Works on a copy: asking for the next box does not take it.
  AddTo(id, 1);
  return id;
}
void Stage_GetNextEnd() { Stage_InitNextID(Stage_GetNextID()); }

bool Stage_LayerBoxReached(int box) { return mStage().MaxLevel >= Tables().Box_ChapterBox().GetNextLevel(box); }

std::optional<Got> Stage_OpenLayerBox(int box, int times) {
  // Once a box is taken the next id has moved on, so a second call for it gives nothing.
  if (box != Stage_GetNextID() || !Stage_LayerBoxReached(box)) return {};
  Drops holds = Tables().Box_ChapterBox().GetDrops(box);
  for (TableTool::DropData& one : holds) one.count *= times;
  Stage_GetNextEnd();
  DailyTasks::UpdateTaskProgress(DailyTasks::LayerBoxes, 1);
  return Give(holds);
}

void Stage_CheckUnlockNext(int roomID) {
  Stage& stage = mStage();
  auto& run = core::Ask<core::RunState>();
  int chapter = run.Level_CurrentStage();
  // Only a run in the highest open chapter can open another, and the last chapter has none after
  // it.
  if (chapter >= Chapters().GetMaxChapter() || chapter != stage.CurrentStage) return;
  int needed = kFirstChapterRooms;
  if (chapter > 1) {
    auto* next = Chapters().GetBeanByChapter(chapter + 1);
    if (!next) return;
    // The room needed stands in the row of the chapter to be opened, not of the one just played.
    needed = next->ArgsOpen;
  }
  if (roomID < needed) return;
  ++stage.CurrentStage;
  stage.FirstIn = true;
  stage.Refresh();
  run.SetLevel_CurrentStage(stage.CurrentStage);
}

}  // namespace LocalSave

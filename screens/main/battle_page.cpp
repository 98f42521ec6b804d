/*
 * Drives the page that leads into a run: the chapter picture, the way to the next box, the side
 * buttons and PLAY. UpdateLayer takes the chosen chapter from BattleModuleData, MainSelectStage
 * changes it by the arrows, and both end in UpdateBest, which derives the texts, the lock and the
 * arrows from showStageIndex_. That index may point to a closed chapter, which is shown but not
 * stored as chosen. FrameStep picks up progress flagged in LocalSave and keeps the badges current,
 * while notifications refresh the side buttons and the way to the box.
 */
#include "screens/main/battle_page.h"

#include "battle/battle_hub.h"
#include "battle/battle_module_data.h"
#include "battle/game_logic.h"
#include "battle/play_battle.h"
#include "core/error_reports.h"
#include "core/notify_const.h"
#include "core/player_prefs.h"
#include "core/text.h"
#include "engine/clip_player.h"
#include "engine/settings.h"
#include "engine/template.h"
#include "media/language_manager.h"
#include "media/resource_manager.h"
#include "save/add_log.h"
#include "save/cards.h"
#include "save/daily_tasks.h"
#include "save/guide.h"
#include "save/harvest.h"
#include "save/local_save.h"
#include "save/mail.h"
#include "save/stage.h"
#include "save/user_info.h"
#include "screens/guide/guide_manager.h"
#include "screens/hero/hero_figure.h"
#include "screens/main/main_window.h"
#include "screens/main/menu_queue.h"
#include "screens/main/stage_windows.h"
#include "sdk/pay_and_ad_utils.h"
#include "tables/chapters.h"
#include "tables/drops.h"
#include "tables/registry.h"
#include "ui/grid.h"
#include "ui/tips_ui_manager.h"
#include "ui/window_ui.h"

using namespace engine;
using LocalSave::Tours;
using Vyx::Util::Utils::FormatString;

namespace {

constexpr int kChapters = 6;
// GetNextLevel answers with this or more when no box is left, so real room numbers have to stay
// below it.
constexpr int kNoBox = 1'000'000;  // rooms to the next one: all have been taken

const TableTool::Stage_Level_stagechapterModel& Chapters() { return Tables().Stage_Level_stagechapter(); }
const TableTool::Box_ChapterBoxModel& Boxes() { return Tables().Box_ChapterBox(); }
template <class... Args>
std::string Say(std::string_view id, const Args&... arguments) {
  return LanguageManager::Get().GetLanguageByTID(id, arguments...);
}

void Tell(std::string_view page) { SDKTool::CountPage(SDKTool::kOutsideRun, page); }

}  // namespace

// --- the picture of a chapter ---

void MainUILevelItem::Created() {
  if (Button_Click) Button_Click->onClick = {this, [this] { OnButtonClick(); }};
}
void MainUILevelItem::Init(int stageId) {
  // Asking for the chapter already shown costs nothing, so callers may repeat Init freely.
  // stageId_ starts at 0, which lets the first real chapter through.
  if (std::exchange(stageId_, stageId) == stageId) return;
  for (auto& child : stageparent->Children()) Destroy(child.get());
  // D2 pads to two digits: chapter 3 loads ".../Stage03".
  std::string path = FormatString("UIPanel/MainUI/Stage/Stage{0:D2}", stageId);
  auto made = ResourceManager::Load<Template>(path);
  if (!made)
    return SdkManager::Bugly_Report("MainUILevelitem", "error1", "path:[" + path + "] ResourceManager.Load is null");
  // Now and then the boss shows itself.
  Object* boss = made->Instantiate(stageparent.get()).FindDeep("Boss");
  // A chapter without an object named "Boss" simply keeps its still picture.
  if (!boss) return;
  SettleFigure(*boss);
  auto* body = boss->FindDeep("AnimatorBodyObj")->Get<ClipPlayer>();
  // Each clip the boss has gets 4 s of rest, then plays, then fades back to "Idle". The extra 0.1
  // s makes up for the fade into the clip: one of 1.5 s starts at 4 s and gives way at 5.6 s.
  // Clips it lacks are passed over.
  Sequence& all = Sequence::Make(body);
  for (const char* clip : {"Call", "Jump"}) {
    if (!body->Has(clip)) continue;
    all.Wait(4).Call([body, clip] { body->CrossFade(clip, 0.1f); });
    all.Wait(body->GetState(clip)->Length() + 0.1f).Call([body] { body->CrossFade("Idle", 0.2f); });
  }
  all.Loop();
}

// --- the next box ---

void MainUIBattleLayerCtrl::Created() {
  Button_Layer->onClick = {this, [this] { OnLayerClick(); }};
}
void MainUIBattleLayerCtrl::SetLayer(int current, int max) {
  // Has to be set before UpdateStageCount, which reads it.
  mMax_ = max;
  int claimed = LocalSave::mStage().BoxLayerID, ready = Boxes().GetOpenCount(current, claimed);
  ready > 0 ? Text_StageCount->Set("Main_ChestReady") : UpdateStageCount();
  int before = claimed > 0 ? Boxes().GetNextLevel(claimed) : 0;
  // The bar runs from the last claimed box to the next one: with before 10, max 20 and current 14
  // it stands at 0.4. A player at 23 would give 1.3, which the clamp cuts to 1. The inner max
  // keeps the divisor from being zero.
  float way = max >= kNoBox ? 1 : float(current - before) / float(std::max(max - before, 1));
  mProgress->SetValue(std::clamp(way, 0.f, 1.f));
  mRedCtrl->SetType(RedNodeType::eRedCount);
  mRedCtrl->SetValue(ready);
  // The old loop is stopped before the box is set upright; otherwise it would go on turning it,
  // and each call would add another loop.
  if (shake_) shake_->Kill();
  BoxTran->SetLocalRotation({});
  if (ready <= 0) return;
  shake_ = &Sequence::Make(this).Wait(0.8f).Append(ShakeTurn(*BoxTran, 0.6f, 14)).Loop();
}
void MainUIBattleLayerCtrl::UpdateStageCount() {
  if (mMax_ >= kNoBox) return Text_StageCount->Set("ClearedAllLevels");
  auto place = LocalSave::Stage::GetLayerBoxStageLayer(mMax_);
  Text_StageCount->Set("Main_StageCount", place.stage, place.layer);
}

// --- the page ---

// Buttons that lead to other windows. One whose window is not there is hidden.
struct MainUIPageBattleCtrl::SideButton {
  // Must be the name of an object below the page: it is looked up by FindDeep and used without a
  // test.
  const char* name;
  WindowID window;
  // Null means that a click is not counted.
  const char* log = nullptr;
  bool guided = false;         // appears when the tour of the equipment has begun
  // Null means that the button gets no badge.
  int (*waiting)() = nullptr;  // how many things wait there, for its badge
  bool (*available)() = [] { return true; };
};
// The click handlers keep references to these entries, which works because the table is static and
// outlives the page.
const MainUIPageBattleCtrl::SideButton MainUIPageBattleCtrl::kSides[] = {
    {"Button_Set", WindowID_Setting},
    {"Button_Mail", WindowID_Mail, "playerVip_button", true, [] { return LocalSave::Data().mMail.GetRedCount(); }},
    {"Button_DailyTask", WindowID_DailyTask, "playerDailytask_button", true,
     [] { return LocalSave::Data().mDailyTasks.JredCount(); }},
    {"Button_Harvest", WindowID_AdHarvest, nullptr, false, [] { return int(LocalSave::mHarvest().can_reward()); },
     LocalSave::Card_GetHarvestAvailable},
    {"Button_Events", WindowID_Active},
    {"Button_Ladder", WindowID_Challenge},
    {"Button_GameBook", WindowID_Book, "playBook_button"},
    {"Button_Strengthen", WindowID_Strengthen, "player_Powerbutton"},
};

void MainUIPageBattleCtrl::OnInit() {
  for (const SideButton& side : kSides) {
    Object& button = *GetObject().FindDeep(side.name);
    button.Get<ButtonCtrl>()->onClick = [&side] {
      if (side.log) Tell(side.log);
      WindowUI::ShowWindow(side.window);
    };
    if (!side.waiting) continue;
    // A button with a count needs a RedNodeCtrl below it. The badge is filled by FrameStep, not
    // here.
    badges_.push_back({button.GetBelow<RedNodeCtrl>(), side.waiting});
    badges_.back().first->SetType(RedNodeType::eRedCount);
  }
  mStageItem->OnButtonClick = [] { WindowUI::ShowWindow(WindowID_StageList); };
  mLayerCtrl->OnLayerClick = [] { WindowUI::ShowWindow(WindowID_LayerBox); };
  GetObject().FindDeep("Button_ModeTest")->Get<ButtonCtrl>()->onClick = {this, [this] { Activity(3001); }};
  GetObject().FindDeep("Button_Change")->Get<ButtonCtrl>()->onClick = {this, [this] { Activity(3002); }};
  Button_Start->onClick = {this, &MainUIPageBattleCtrl::OnClickPlay};
  auto turn = [this](int by) {
    // At either end the clamp gives back the same index, and nothing is rebuilt.
    int next = std::clamp(showStageIndex_ + by, 1, kChapters);
    if (next != showStageIndex_) MainSelectStage(next);
  };
  ButtonCtrl_Left->onClick = {this, [turn] { turn(-1); }};
  ButtonCtrl_Right->onClick = Bound(this, [this, turn] {
    // On the last chapter the message is all that happens, since turn(1) stays at 6. Coming from 5
    // to 6 shows no message.
    if (showStageIndex_ == kChapters) TipsUIManager::Get().Show(Say("Main_CommingSoon"));
    turn(1);
  });
  mActiveCtrl->Init(WindowID_Active);
}

void MainUIPageBattleCtrl::OnOpen() {
  mKeyCtrl->SetCurrencyType(TableTool::Key);
  // When a run costs no keys, the key counter is hidden.
  mKeyCtrl->GetObject().SetActive(GameLogic::KeysForRun() > 0);
  mKeyCtrl->SetValue(GameLogic::KeysForRun());
  ShowSides();
  UpdateLayer();
  // Comes after UpdateLayer because it may choose a newly opened chapter and then refresh the page
  // once more.
  CheckUnlockStage();
  Tell("playMain_button");
  // Only a stored 1 shows the activities; any other value shows the battle face.
  bool activities = PlayerPrefsEncrypt::GetInt("mainui_battle_state") == 1;
  battleui->SetActive(!activities);
  activeui->SetActive(activities);
  if (activities) mActiveCtrl->Open();
}
void MainUIPageBattleCtrl::OnClose() {
  if (mActiveCtrl->IsOpen()) mActiveCtrl->Close();
}
void MainUIPageBattleCtrl::OnLanguageChange() {
  UpdateBest();
  if (mActiveCtrl->IsOpen()) mActiveCtrl->OnLanguageChange();
}

void MainUIPageBattleCtrl::ShowSides() {
  // All three conditions must hold: the tour has begun if the button waits for it, the entry
  // itself is available, and its window can be shown.
  bool toured = LocalSave::mGuideData().IsOpen(Tours::Equipment);
  for (const SideButton& side : kSides) {
    GetObject().FindDeep(side.name)->SetActive((toured || !side.guided) && side.available() &&
                                               WindowUI::CanShow(side.window));
  }
}

// The game server may say that the player has come further.
void MainUIPageBattleCtrl::FrameStep() {
  // Reading the flag also clears it, so one change from the server causes one refresh and not one
  // in each frame.
  if (std::exchange(LocalSave::mStage().bRefresh, false)) UpdateLayer();
  for (auto& [badge, waiting] : badges_) badge->SetValue(waiting());
}

void MainUIPageBattleCtrl::OnHandleNotification(const Notification& notification) {
  using namespace NotifyConst;
  if (notification == MainUI::UpdatePage || notification == MainUI::HarvestUpdate) ShowSides();
  if (notification == MainUI::LayerUpdate) UpdateLayer();
}

// --- chapters ---

void MainUIPageBattleCtrl::UpdateLayer() {
  // Goes back to the stored choice, so a closed chapter that was only being looked at is left.
  showStageIndex_ = BattleModuleData::Get().Level_CurrentStage();
  mStageItem->Init(showStageIndex_);
  mLayerCtrl->SetLayer(LocalSave::mStage().MaxLevel, Boxes().GetNextLevel(LocalSave::Stage_GetNextID()));
  UpdateBest();
}

void MainUIPageBattleCtrl::UpdateBest() {
  int highest = LocalSave::Stage_GetStage(), shown = showStageIndex_;
  Text_BestScore->GetObject().SetActive(LocalSave::GetScore() > 0);
  Text_BestScore->SetText(Say("最高得分", LocalSave::GetScore()));
  Text_ChapterIndex->SetText(Chapters().GetChapterFullName(shown));
  MainModuleCtrl::ShowPlace(shown);
  Lock->SetActive(shown > highest);
  Button_Start->SetGray(shown <= highest);
  constexpr Colour kFree{1, 1, 1, 1}, kEnd = Colour::Hex(0x9a8ba3);  // nothing lies beyond
  ButtonCtrl_Left->Get<Image>()->SetColour(shown > 1 ? kFree : kEnd);
  ButtonCtrl_Right->Get<Image>()->SetColour(shown < kChapters ? kFree : kEnd);
  // Three cases: with chapter 3 the highest, chapter 2 reads as passed, chapter 3 shows the layer
  // reached out of its maximum, and chapter 4 shows 0 out of its maximum.
  if (shown < highest) return Text_BestStage->SetText(Say("Main_PassStage"));
  int layer = shown == highest ? LocalSave::mStage().GetCurrentMaxLevel() : 0;
  Text_BestStage->SetText(Say("最高层数", layer, Chapters().GetCurrentMaxLevel(shown)));
}

// Those that are still closed can be looked at, not chosen.
void MainUIPageBattleCtrl::MainSelectStage(int index) {
  // BattleModuleData keeps the last open chapter when a closed one is shown, so UpdateLayer can
  // return to it.
  if (index <= LocalSave::Stage_GetStage()) BattleModuleData::Get().SetLevel_CurrentStage(index);
  showStageIndex_ = index;
  mStageItem->Init(index);
  Sequence::Make(this).Append(Pop(*mStageItem->stageparent, 1.05f, 1, 0.2f));
  UpdateBest();
}

void MainUIPageBattleCtrl::CheckUnlockStage() {
  if (!LocalSave::Stage_GetFirstIn()) return;
  int stage = LocalSave::Stage_GetStage();
  BattleModuleData::Get().SetLevel_CurrentStage(stage);
  LocalSave::Stage_SetFirstIn();
  UpdateLayer();
  // The window may come later, when the menu is free, so the chapter is captured by value.
  WhenMenuIsFree([stage] { WindowUI::Show<UnlockStageProxy>(WindowID_UnlockStage, {stage}); });  // the gold has landed
}

// --- into a run ---

void MainUIPageBattleCtrl::OnClickPlay() {
  if (!GameLogic::CanPlayBattle()) return;
  if (AddLog* shared = AddLog::Instance()) shared->disper = false;
  // Refused before the challenge state is touched, so a press on a closed chapter leaves that as
  // it was.
  if (LocalSave::Stage_GetStage() < showStageIndex_) return TipsUIManager::Get().Show(ETips::Tips_StageUnlock);
  // An ordinary run has to clear the challenge in both places, the hub and the settings. The run
  // does not start here: the hero window comes first.
  BattleHub::Get().challenge = false;
  Settings::Get().SetInt("challenge", 0);
  GuideManager::Get().mChallenge.CurrentOver(1);
  WindowUI::ShowWindow(WindowID_Hero);
}

// The id reaches the run through the callback, which sets its mode on the BattleModuleData it is
// handed.
void MainUIPageBattleCtrl::Activity(int id) {
  GameLogic::PlayBattle_Chosen([id](BattleModuleData& run) { run.Challenge_UpdateMode(id); });
}

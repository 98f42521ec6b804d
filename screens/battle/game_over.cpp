/*
 * Shows what a run has brought and leads back to the menu. The mediator holds the time, picks a
 * panel by the kind of run, keeps it for later and opens it. GameOverLevelCtrl settles the run
 * with PayRun when it opens, and everything after that reads the same prize_: UpdateUI queues the
 * parts one after another, OnLanguageChange writes the words, and Leave decides which windows
 * follow the menu. OnOpen therefore has to come before the others.
 */
#include "screens/battle/game_over.h"

#include "battle/battle_module_data.h"
#include "battle/game_logic.h"
#include "battle/tips_manager.h"
#include "core/chance.h"
#include "core/notify_const.h"
#include "core/report.h"
#include "core/run_doors.h"
#include "engine/numbers.h"
#include "engine/template.h"
#include "media/language_manager.h"
#include "media/resource_manager.h"
#include "media/sound_manager.h"
#include "modes/challenge/achieve_condition.h"
#include "modes/run_prize.h"
#include "save/achieve.h"
#include "save/add_log.h"
#include "save/extra.h"
#include "save/user_info.h"
#include "save/wanted.h"
#include "screens/doors.h"
#include "screens/main/currency_fly.h"
#include "screens/main/menu_queue.h"
#include "skills/change_energy_manager.h"
#include "tables/activities.h"
#include "tables/chapters.h"
#include "tables/characters.h"
#include "tables/registry.h"
#include "tables/tasks.h"
#include "ui/grid.h"
#include "ui/label.h"
#include "ui/ui_resource_creator.h"
#include "ui/window_ui.h"

using namespace engine;
using core::Ask;

namespace {

BattleModuleData& Run() { return BattleModuleData::Get(); }

// None, and a report, for a run that nobody has thought of.
const char* PanelOfRun() {
  int mode = Run().GetMode();
  BattleSource source = Run().GetSource();
  // The source is asked before the mode: a run of the world or of a match has its panel whatever
  // its mode is.
  if (source == BattleSource::eWorld) return "GameOverLevel";
  if (source == BattleSource::eMatch || mode == GameMode::eMatchDefenceTime) return "GameOverMatchDefenceTime";
  for (int known : {GameMode::eLevel, GameMode::eGold1, GameMode::eChest1, GameMode::eBombRun, GameMode::eBombDodge,
                    GameMode::eFlyDodge, GameMode::eChallenge101, GameMode::eChallenge102, GameMode::eChallenge103,
                    GameMode::eChallenge104}) {
    if (mode == known) return "GameOverLevel";
  }
  return core::Reported("GameOverModuleMediator", "OnRegisterOnce In {0} the GameNode.{1} is not achieve!",
                        "GameOverModuleMediator", mode);
}

// What the result sounds like.
constexpr int kOpens = 1000013, kBest = 1000011, kNumber = 1000006, kGold = 1000008, kItem = 1000007,
              kStruckOff = 5000005;
// The sound is queued at the present end of the sequence, so it is heard when the steps before it
// are over.
void Sound(Sequence& sequence, int id) {
  sequence.Call([id] { SoundManager::Get().PlayUI(id); });
}

// Who needs several runs for it has lost nothing by this one.
std::string ChallengeNote(int achieve) {
  auto& texts = LanguageManager::Get();
  AchieveCondition condition(achieve);
  // A finished one is sorted out first, or one with a limit would be called failed in spite of it.
  if (LocalSave::Achieve_IsFinish(achieve)) return condition.GetConditionString();
  if (condition.HasLimit()) return texts.GetLanguageByTID("挑战失败...");
  return texts.GetLanguageByTID("achieve_so_far", condition.GetCurrent(), condition.GetMax());
}

// What it was: a chapter, a boss, an achievement, an event or a step of the ladder.
std::string PlaceOf(const RunPrize& prize) {
  auto& texts = LanguageManager::Get();
  if (prize.wanted) return texts.GetLanguageByTID("BossName_" + ToText(LocalSave::mWanted().Hunted()));
  if (prize.achieve > 0) return AchieveCondition(prize.achieve).GetName();
  auto& activities = Tables().Stage_Level_activity();
  auto* row = activities.GetBeanById(prize.activity);
  if (row && !row->Notes.empty()) return texts.GetLanguageByTID(row->Notes);
  const auto& steps = activities.GetChallengeList();
  // Without a row, or with one that is no step of the ladder, the search ends at the end and the
  // chapter gives the name. The first step has index 0 and is shown as 1.
  auto step = std::ranges::find(steps, row);
  return step == steps.end() ? texts.GetLanguageByTID("ChapterIndex_x", prize.chapter)
                             : texts.GetLanguageByTID("Challenge_Title", int(step - steps.begin()) + 1);
}

// All rooms of a chapter.
bool Won(const RunPrize& prize) {
  // Bosses, achievements and events are never a won chapter, however many rooms were passed.
  return !prize.wanted && !prize.achieve && !prize.activity &&
         prize.layer >= Tables().Stage_Level_stagechapter().GetCurrentMaxLevel(prize.chapter);
}

// The game has no more chapters.
bool WonAll(const RunPrize& prize) {
  return Won(prize) && prize.chapter == Tables().Stage_Level_stagechapter().GetMaxChapter();
}
// What there is to do then; empty when all is done.
std::string WhatIsLeft() {
  int achievements = 0, wanted = 0;
  for (int chapter = Tables().Stage_Level_stagechapter().GetMaxChapter(); chapter >= 1; --chapter) {
    achievements += int(Tables().Achieve_Achieve().GetStageList(chapter, true).size()) -
                    LocalSave::Achieve_get_finish_count(chapter);
  }
  for (int boss = 0; boss < LocalSave::WantedData::kBosses; ++boss) wanted += !LocalSave::mWanted().IsBeaten(boss);
  // Both counts go into one text, which is left out only when neither has anything open.
  if (achievements + wanted <= 0) return {};
  return LanguageManager::Get().GetLanguageByTID("gameover_left", achievements, wanted);
}

// The caller's step is handed to the loading screen and not called here, so the menu is opened
// behind the curtain.
void ToMenu(Callback<void()> then) {
  ChangeEnergyManager::Get().ClearEnergy();
  WindowUI::ShowLoading(std::move(then), {}, {}, BattleLoadProxy::LoadingType::eMiss);
}

}  // namespace

// --- the window ---

void GameOverModuleMediator::OnRegisterEvery() {
  // The fight stands still until OnRemoveAfter lets go of this.
  time_ = GameLogic::HoldTime();
  TipsManager::Clear();  // nothing that was learned lies over the result
  const char* name = PanelOfRun();
  if (!name) name = "GameOverLevel";  // nobody is to be locked in
  Object* panel = MonoView()->Find(name);
  if (!panel) {
    panel = &ResourceManager::Load<Template>(std::string("UIPanel/GameOverUI/") + name)->Instantiate(MonoView());
    // Find looks for this name at the next opening; without it a second panel would be made.
    panel->name = name;
    panel->GetBelow<MediatorCtrlBase>()->Init(row.id);
  }
  panel->SetActive(true);
  panel->SetLast();
  mCurrentModeCtrl_ = panel->GetBelow<MediatorCtrlBase>();
  mCurrentModeCtrl_->Open();
  ++LocalSave::SaveExtra().overopencount;
  LocalSave::SaveExtra().Refresh();
}
void GameOverModuleMediator::OnLanguageChange() {
  if (mCurrentModeCtrl_) mCurrentModeCtrl_->OnLanguageChange();
}
void GameOverModuleMediator::OnHandleNotification(const Notification& notification) {
  if (mCurrentModeCtrl_) mCurrentModeCtrl_->OnHandleNotification(notification);
}
void GameOverModuleMediator::OnRemoveAfter() {
  Run().PutBack();  // also when no battle has closed with it: a run that ended with the game before
  GameLogic::SetInGame(false);
  time_.reset();
  if (!mCurrentModeCtrl_) return;
  mCurrentModeCtrl_->Close();
  mCurrentModeCtrl_->GetObject().SetActive(false);
}

// --- a run through rooms ---

void GameOverLevelCtrl::OnInit() {
  Button_Close->onClick = [this] { ToMenu({this, &GameOverLevelCtrl::Leave}); };
}

void GameOverLevelCtrl::OnOpen() {
  if (AddLog* shared = AddLog::Instance()) shared->disper = true;
  // The panel is used again for later runs, and Leave does nothing while this is set.
  left_ = false;
  // This settles the run, so it belongs to the opening and not to UpdateUI or a change of
  // language, which only read the result.
  prize_ = PayRun();
  // UpdateUI does not hide this text with the other parts. For an achievement it is there from the
  // start; after the last chapter it is switched off here and pops up later with what is left to
  // do.
  Text_Challenge->GetObject().SetActive(prize_->achieve > 0);
  // This has to be known before UpdateUI, which decides by it whether the text pops up.
  left_to_do_ = WonAll(*prize_) ? WhatIsLeft() : "";
  UpdateUI();
}

// Everything pops up in its turn; the button comes last.
void GameOverLevelCtrl::UpdateUI() {
  mLevelCtrl->Show(prize_->got.level, prize_->got.exp);
  const bool none = !prize_->wanted && (prize_->layer == 0 || prize_->reached);  // no room to count
  Object* parts[] = {NewBest.get(),
                     Stars.get(),
                     Title.get(),
                     &Text_ReachLevel->GetObject(),
                     &Text_Layer->GetObject(),
                     &showBossIcon->GetObject(),
                     killedIcon.get(),
                     &mLevelCtrl->GetObject(),
                     &Text_Beat->GetObject(),
                     getparent.get(),
                     &Road->GetObject(),
                     &Next->GetObject(),
                     &Button_Close->GetObject()};
  // The panel may still show the last run. What is not queued below stays hidden this time.
  for (Object* part : parts) part->SetActive(false);
  for (auto& cell : cells_) cell->GetObject().SetActive(false);
  // It stands low as long as there are no prizes to show; AddItems lifts it to -22 to make room
  // for them.
  topnode->GetRect()->SetAnchoredPosition({0, -200});

  Sequence& sequence = Timeline();
  Sound(sequence, kOpens);
  auto pop = [&](Component& part, float seconds) {
    sequence.Append(Pop(part.GetObject(), 0.3f, 1, seconds).Ease(Ease::OutBack));
  };
  sequence.Wait(0.2f).Append(Pop(*Title, 0.3f, 1, 0.4f).Ease(Ease::OutBack));
  // A won chapter is celebrated even when it is no new best.
  if ((prize_->best || Won(*prize_)) && !none) {
    Sound(sequence, kBest);
    sequence.Append(Pop(*NewBest, 0.3f, 1, 0.3f).Ease(Ease::OutBack));
    if (Won(*prize_)) sequence.Append(Pop(*Stars, 0.3f, 1, 0.3f).Ease(Ease::OutBack));
  }
  if (!none) pop(*Text_ReachLevel, 0.2f);
  if (prize_->wanted) {
    // A beaten boss is shown pale, and then the mark comes down on it, shrinking from 1.8 to its
    // full size in 0.12 seconds.
    showBossIcon->Show(LocalSave::mWanted().Hunted(), prize_->killed ? BossFigure::Pale : BossFigure::Alive);
    pop(*showBossIcon, 0.2f);
    if (prize_->killed) {
      sequence.Append(Pop(*killedIcon, 1.8f, 1, 0.12f).Ease(Ease::InQuad));
      Sound(sequence, kStruckOff);
    }
  } else {
    Sound(sequence, kNumber);
    pop(*Text_Layer, 0.3f);
  }
  // Called from the sequence, so that the walk begins only after the boss or the number has been
  // shown.
  sequence.Call([this] { Road->Walk(prize_->chapter, prize_->layer); });
  pop(*mLevelCtrl, 0.2f);
  sequence.Wait(0.1f);
  mLevelCtrl->AddExpAnimation(prize_->got, sequence);
  const bool compared = !none && !prize_->wanted && !prize_->achieve && !prize_->activity;  // by chapters
  // What is left to do takes the place of the comparison with others, since both would be due
  // after the last chapter.
  if (!left_to_do_.empty()) {
    pop(*Text_Challenge, 0.2f);
  } else if (compared) {
    pop(*Text_Beat, 0.2f);
  }
  sequence.Wait(0.1f);
  Next->GetObject().GetRect()->SetAnchoredPosition({0, -200});  // below the rest, which moves up for prizes alone
  if (prize_->gold > 0 || !prize_->finds.empty()) AddItems(sequence);
  // Fill tells whether there is anything to show; otherwise neither the sound nor the part is
  // queued.
  if (Next->Fill()) {
    Sound(sequence, kItem);
    pop(*Next, 0.2f);
  }
  sequence.Wait(0.2f);
  pop(*Button_Close, 0.3f);
}

void GameOverLevelCtrl::AddItems(Sequence& sequence) {
  constexpr float kSize = 0.8f, kRow = 120, kSeen = 273;  // a third row peeps out
  sequence.Append(AnchoredMoveTo(*topnode, {0, -22}, 0.2f).Ease(Ease::Linear));
  sequence.Append(Pop(*getparent, 1.5f, 1, 0.15f));
  // Five columns, 130 apart, reach from -260 to 260 and so lie around the middle.
  Grid grid{5, {130, kRow}, {-260, -kRow / 2}};
  int gold = prize_->gold > 0 ? 1 : 0, count = gold + int(prize_->finds.size());
  mScrollRect->content->SetSize({650, kRow * float(grid.Rows(count))});
  mScrollRect->SetVerticalPosition(1);
  RectTransform& list = *mScrollRect->GetObject().GetRect();  // a row that is not full stands in the middle
  // Three prizes leave two columns empty, and the list moves by 65 * 2 = 130: they stand at -130,
  // 0 and 130. From five prizes on nothing is moved.
  list.SetAnchoredPosition({grid.step.x / 2 * float(std::max(grid.columns - count, 0)), list.AnchoredPosition().y});
  // One row makes the frame 86 + 120 = 206 high. Three rows would need 360 and are cut to 273, two
  // rows and 33 units of the third; the rest is reached by scrolling.
  getparent->GetRect()->SetSize({684, 86 + std::min(kRow * float(grid.Rows(count)), kSeen)});
  // The part follows 16 units below the frame, at -222 for a single row.
  Next->GetObject().GetRect()->SetAnchoredPosition({0, -16 - getparent->GetRect()->Size().y});
  for (int i = 0; i < count; ++i) {
    // Cells are kept from one result to the next. As i grows by one, a single new cell is enough
    // whenever they run out.
    if (size_t(i) == cells_.size()) {
      cells_.push_back(UIResourceCreator::GetPropOneEquip(&mScrollRect->content->GetObject()));
      // The grid counts its places from the top and the middle of the content, so a cell has to be
      // anchored there.
      cells_.back()->GetObject().GetRect()->SetAnchors({0.5f, 1}, {0.5f, 1});
      // It must not be seen before its turn; the older cells were hidden by UpdateUI.
      cells_.back()->GetObject().SetActive(false);
    }
    PropOneEquip& cell = *cells_[size_t(i)];
    if (i < gold) {
      cell.InitCurrency(TableTool::Gold, prize_->gold);
    } else {
      // Gold takes the first place if there is any, and the finds move up by one: cell 1 then
      // shows find 0.
      const LocalSave::EquipOne& one = prize_->finds[size_t(i - gold)];
      cell.InitEquip(one.EquipID, one.Count);
    }
    cell.SetButtonEnable(false);
    grid.Place(cell.GetObject(), i);
    Sound(sequence, i < gold ? kGold : kItem);
    sequence.Append(Pop(cell.GetObject(), 0.2f, kSize, 0.12f).Ease(Ease::OutBack));  // larger, its row would cut it
  }
}

void GameOverLevelCtrl::OnLanguageChange() {
  auto& texts = LanguageManager::Get();
  auto& tables = Tables();
  Text_Stage->SetText(PlaceOf(*prize_));
  // A boss has words of its own for being beaten or not; all other runs speak of what was reached.
  Text_ReachLevel->SetText(texts.GetLanguageByTID(!prize_->wanted  ? "GameOver_Reach"
                                                  : prize_->killed ? "KilledSuccedText"
                                                                   : "KilledFailText"));
  // A goal that was reached counts before the room, and a run that passed no room at all gets
  // words in place of a number.
  Text_Layer->SetText(prize_->reached     ? texts.GetLanguageByTID("挑战成功...")
                      : prize_->layer > 0 ? ToText(prize_->room)
                                          : texts.GetLanguageByTID("GameOver_Close"));
  constexpr float kLeast = 50, kNumbers = 92, kWords = 60;  // letters as high as a number would cover the line above
  Text_Layer->SetBestFit(kLeast, WonAll(*prize_) ? kWords : kNumbers);
  // After the last chapter these texts replace the ones just set, so this has to come after them.
  if (WonAll(*prize_)) {
    Text_ReachLevel->SetText(texts.GetLanguageByTID("gameover_all"));
    Text_Layer->SetText(texts.GetLanguageByTID("gameover_chapters", prize_->chapter));
    // The text is kept as a finished string and has to be made again in the new language.
    left_to_do_ = WhatIsLeft();
    Text_Challenge->SetText(left_to_do_);
  }
  Text_Beat->SetText(texts.GetLanguageByTID("击败", tables.Beat_beat().GetBeat(prize_->rooms)));
  if (prize_->achieve > 0) Text_Challenge->SetText(ChallengeNote(prize_->achieve));
  // Winning everything is also winning a chapter, so it has to be asked first.
  NewBest->Get<Label>()->Set(WonAll(*prize_) ? "gameover_won_all"
                             : Won(*prize_)  ? "Main_PassStage"
                                             : "GameOver_NewBest");
  Next->Fill();
  const bool empty = prize_->gold <= 0 && prize_->finds.empty();
  // The button has other words when there is neither gold nor a find to take along.
  Button_Close->GetObject().GetBelow<Label>()->Set(empty ? "继续游戏" : "gameover_go");
}

// Behind the curtain, once.
void GameOverLevelCtrl::Leave() {
  // A second tap may have called for the curtain again; the menu, the gold and the windows after
  // it must come only once.
  if (std::exchange(left_, true)) return;
  // The menu comes first, because the gold and the keys are shown in it.
  WindowUI::ShowWindow(WindowID_Main);
  if (prize_->gold >= 1) WindowUI::SendNotification(NotifyConst::MainUI::GetGold, prize_->gold);
  if (prize_->got.keys > 0) CurrencyFlyCtrl::PlayGet(TableTool::Key, prize_->got.keys);
  if (prize_->wanted) WhenMenuIsFree([] { WindowUI::ShowWindow(WindowID_Wanted); });
  // An achievement leads back to its own window and ends here, so neither a reward of the ladder
  // nor a red bag follows.
  if (prize_->achieve > 0) return WhenMenuIsFree([] { WindowUI::ShowWindow(WindowID_Achieve); });
  if (!prize_->climbed.empty()) {
    WindowUI::ShowWindow(WindowID_Challenge);
    return WindowUI::ShowRewardSimple(prize_->climbed);
  }
  // A red bag needs a draw below 50 and a player of at least level 4.
  if (GameLogic::Random(0, 100) >= 50 || LocalSave::GetLevel() <= 3) return;
  int luck = GameLogic::Random(0, 100);
  using Type = AddLog::RedBagType;
  // The limits add up: below 10 is Legend, 10 to 29 Epic, 30 to 59 Rare and the rest Common. A
  // draw of 25 gives Epic. The type is set before the window is asked for.
  AddLog::Instance()->redBagType = luck < 10   ? Type::Legend
                                   : luck < 30 ? Type::Epic
                                   : luck < 60 ? Type::Rare
                                               : Type::Common;
  WhenMenuIsFree([] { WindowUI::ShowWindow(WindowID_RedBag); });
}

#include "screens/battle/game_over.h"

#include "battle/battle_module_data.h"
#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "battle/tips_manager.h"
#include "core/chance.h"
#include "core/report.h"
#include "core/run_doors.h"
#include "engine/template.h"
#include "media/language_manager.h"
#include "media/resource_manager.h"
#include "media/sound_manager.h"
#include "media/sprite_manager.h"
#include "save/achieve.h"
#include "save/add_log.h"
#include "save/challenges.h"
#include "save/extra.h"
#include "save/guide.h"
#include "save/purse.h"
#include "save/stage.h"
#include "save/user_info.h"
#include "screens/doors.h"
#include "screens/main/currency_fly.h"
#include "sdk/sdk_manager.h"
#include "server/net_manager.h"
#include "skills/change_energy_manager.h"
#include "tables/activities.h"
#include "tables/chapters.h"
#include "tables/characters.h"
#include "tables/config.h"
#include "tables/registry.h"
#include "ui/grid.h"
#include "ui/notify_const.h"
#include "ui/ui_resource_creator.h"
#include "ui/window_ui.h"

using namespace engine;
using core::Ask;

namespace {

BattleModuleData& Run() { return BattleModuleData::Get(); }
core::Wanted& Board() { return Ask<core::Wanted>(); }

// None, and a report, for a run that nobody has thought of.
const char* PanelOfRun() {
  int mode = Run().GetMode();
  BattleSource source = Run().GetSource();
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

// Whoever has won the step of the ladder that was next comes to the one after it, and gets what the first promised.
TableTool::Drops ClimbLadder() {
  auto* row = Run().Win() && Run().ActiveID() == LocalSave::Challenge_GetID() ? Run().ActiveData() : nullptr;
  if (!row) return {};
  LocalSave::ChallengeSucceed();
  if (row->Reward.size() < 3) return {};
  return LocalSave::Give({{TableTool::PropType(row->Reward[0]), row->Reward[1], row->Reward[2]}}).list;
}

// What the result sounds like.
constexpr int kOpens = 1000013, kBest = 1000011, kNumber = 1000006, kGold = 1000008, kItem = 1000007;
void Sound(Sequence& sequence, int id) {
  sequence.Call([id] { SoundManager::Get().PlayUI(id); });
}

void ToMenu(Callback<void()> then) {
  ChangeEnergyManager::Get().ClearEnergy();
  WindowUI::ShowLoading(std::move(then), {}, {}, BattleLoadProxy::LoadingType::eMiss);
}

}  // namespace

void TellRunEnd(BattleEndType how, bool best) {
  int levels = GameLogic::Self() ? GameLogic::Self()->m_EntityData->Level - 1 : 0;  // of the hero, in this run
  SdkManager::send_event_game_end(Run().GetGameTime(), Run().GetSource(), how, ToInt(Run().GetGold()),
                                  int(Run().GetEquips().size()), Run().Level_CurrentStage(), Run().GetLayer(), best,
                                  TableTool::LocalModelManager::Get().Stage_Level_stagechapter().GetExp(), levels,
                                  LocalSave::GetLevel());
}

// --- the window ---

void GameOverModuleMediator::OnRegisterEvery() {
  GameLogic::SetPause(true);
  TipsManager::Clear();  // nothing that was learned lies over the result
  const char* name = PanelOfRun();
  if (!name) name = "GameOverLevel";  // nobody is to be locked in
  Object* panel = MonoView()->Find(name);
  if (!panel) {
    panel = &ResourceManager::Load<Template>(std::string("UIPanel/GameOverUI/") + name)->Instantiate(MonoView());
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
  Run().SetActiveID(0);
  Run().Challenge_DeInit();
  GameLogic::SetInGame(false);
  GameLogic::SetPause(false);
  if (!mCurrentModeCtrl_) return;
  mCurrentModeCtrl_->Close();
  mCurrentModeCtrl_->GetObject().SetActive(false);
}

// --- a run through rooms ---

GameOverLevelCtrl::Factors GameOverLevelCtrl::Multiplied(TurnTableType reward) {
  switch (reward) {
    case TurnTableType::Reward_Gold2:
      return {2, 1};
    case TurnTableType::Reward_Gold3:
      return {3, 1};
    case TurnTableType::Reward_Item2:
      return {1, 2};
    case TurnTableType::Reward_Item3:
      return {1, 3};
    case TurnTableType::Reward_All2:
      return {2, 2};
    case TurnTableType::Reward_All3:
      return {3, 3};
    default:
      return {};
  }
}

void GameOverLevelCtrl::OnInit() {
  Button_Close->onClick = [this] { ToMenu({this, &GameOverLevelCtrl::Leave}); };
}

void GameOverLevelCtrl::OnOpen() {
  auto& chapters = TableTool::LocalModelManager::Get().Stage_Level_stagechapter();
  if (AddLog* shared = AddLog::Instance()) shared->disper = true;
  left_ = false;
  wanted_ = GameLogic::Challenge();
  killed_ = wanted_ && GameLogic::Release() && GameLogic::Release()->Entity().GetActiveEntityCount() == 0;
  bool challenge = Run().Challenge_ismainchallenge();
  if (challenge) LocalSave::Achieve_ExcuteCurrentStage();
  Text_Challenge->GetObject().SetActive(challenge);

  // Other runs go through rooms of their own.
  bool chapter = Run().GetMode() == GameMode::eLevel;
  gochapter_ = Run().Level_CurrentStage();
  gostage_ = Run().GetLayer();
  getexp_ = chapters.GetExp();
  getgold_ = int(Run().GetGold());
  alllayer_ = chapters.GetAllMaxLevel(gochapter_ - 1) + gostage_;
  if (chapter) {
    LocalSave::Stage_CheckUnlockNext(gostage_);
    LocalSave::mStage().UpdateMaxLevel(alllayer_);
  }
  bNewBest_ = std::exchange(LocalSave::mStage().bNewBestLevel, false) && !wanted_;
  mEquipDatas_ = Run().GetEquips();
  excute_reward();
  SendGameOver();
  TellRunEnd(BattleEndType::EMAIN_GAMEOVER, bNewBest_);
  if (wanted_) Board().Finished(killed_);
  climbed_ = ClimbLadder();
  UpdateUI();
}

// Stacks grow, single pieces come several times.
void GameOverLevelCtrl::excute_reward() {
  Factors times = Multiplied(Run().GetRewardType());
  getgold_ *= times.gold;
  std::vector<LocalSave::EquipOne> all;
  for (LocalSave::EquipOne& one : mEquipDatas_) {
    if (one.Overlying()) one.Count *= times.items;
    all.insert(all.end(), size_t(one.Overlying() ? 1 : times.items), one);
  }
  mEquipDatas_ = std::move(all);
}

void GameOverLevelCtrl::SendGameOver() {
  using TableTool::PropType, Vyx::Net::NetManager;
  if (!mEquipDatas_.empty()) LocalSave::mGuideData().check_diamondbox_first_open();
  TableTool::Drops won;
  if (getgold_ > 0) won.emplace_back(PropType::eCurrency, TableTool::Gold, getgold_);
  if (getexp_ > 0) won.emplace_back(PropType::eCurrency, TableTool::LevelExp, getexp_);
  for (const LocalSave::EquipOne& one : mEquipDatas_) {
    won.emplace_back(PropType::eEquip, one.EquipID, one.Count);
    SdkManager::send_event_equipment("GET", one.EquipID, one.Count, 1, EquipSource::EMain_battle, 0);
  }
  got_ = LocalSave::Give(won);
  auto packet = NetManager::GetItemPacket(got_);
  packet.m_nPacketType = packet.EBattleType;
  packet.m_nExtraInfo = uint32_t(alllayer_);
  NetManager::SendInternal(std::move(packet), Vyx::Net::SendType::eCache);
}

// Everything pops up in its turn; the button comes last.
void GameOverLevelCtrl::UpdateUI() {
  mLevelCtrl->Show(got_.level, got_.exp);
  Text_Layer->SetText(ToText(gostage_));
  Object* parts[] = {NewBest.get(),
                     Title.get(),
                     &Text_ReachLevel->GetObject(),
                     &Text_Layer->GetObject(),
                     &showBossIcon->GetObject(),
                     &mLevelCtrl->GetObject(),
                     &Text_Beat->GetObject(),
                     getparent.get(),
                     &Road->GetObject(),
                     &Button_Close->GetObject()};
  for (Object* part : parts) part->SetActive(false);
  for (auto& cell : cells_) cell->GetObject().SetActive(false);
  topnode->GetRect()->SetAnchoredPosition({0, -200});

  Sequence& sequence = whileOpen.Kill(Sequence::Make(this).Unscaled());
  Sound(sequence, kOpens);
  auto pop = [&](Component& part, float seconds) {
    sequence.Append(Pop(part.GetObject(), 0.3f, 1, seconds).Ease(Ease::OutBack));
  };
  sequence.Wait(0.2f).Append(Pop(*Title, 0.3f, 1, 0.4f).Ease(Ease::OutBack));
  if (bNewBest_) {
    Sound(sequence, kBest);
    sequence.Append(Pop(*NewBest, 0.3f, 1, 0.3f).Ease(Ease::OutBack));
  }
  pop(*Text_ReachLevel, 0.2f);
  if (wanted_) {
    showBossIcon->SetSprite(SpriteManager::GetSkillIcon(Board().BossIcon()));
    pop(*showBossIcon, 0.2f);
  } else {
    Sound(sequence, kNumber);
    pop(*Text_Layer, 0.3f);
  }
  sequence.Call([this] { Road->Walk(); });
  pop(*mLevelCtrl, 0.2f);
  sequence.Wait(0.1f);
  mLevelCtrl->AddExpAnimation(got_, sequence);
  if (!wanted_) pop(*Text_Beat, 0.2f);
  sequence.Wait(0.1f);
  if (HaveReward()) AddItems(sequence);
  sequence.Wait(0.2f);
  pop(*Button_Close, 0.3f);
}

void GameOverLevelCtrl::AddItems(Sequence& sequence) {
  constexpr float kSize = 0.8f;
  sequence.Append(AnchoredMoveTo(*topnode, {0, -22}, 0.2f).Ease(Ease::Linear));
  sequence.Append(Pop(*getparent, 1.5f, 1, 0.15f));
  Grid grid{5, {130, 130}, {-260, -65}};
  int gold = getgold_ > 0 ? 1 : 0, count = gold + int(mEquipDatas_.size());
  mScrollRect->content->SetSize({650, 130 * float(grid.Rows(count))});
  mScrollRect->SetVerticalPosition(1);
  getparent->GetRect()->SetSize({684, 86 + 130 * std::min(float(grid.Rows(count)), 2.6f)});  // a third row peeps out
  for (int i = 0; i < count; ++i) {
    if (size_t(i) == cells_.size()) {
      cells_.push_back(UIResourceCreator::GetPropOneEquip(&mScrollRect->content->GetObject()));
      cells_.back()->GetObject().GetRect()->SetAnchors({0.5f, 1}, {0.5f, 1});
      cells_.back()->GetObject().SetActive(false);
    }
    PropOneEquip& cell = *cells_[size_t(i)];
    if (i < gold) {
      cell.InitCurrency(TableTool::Gold, getgold_);
    } else {
      const LocalSave::EquipOne& one = mEquipDatas_[size_t(i - gold)];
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
  auto& tables = TableTool::LocalModelManager::Get();
  Text_Stage->SetText(texts.GetLanguageByTID("ChapterIndex_x", gochapter_));
  Text_ReachLevel->SetText(texts.GetLanguageByTID(!wanted_  ? "GameOver_Reach"
                                                  : killed_ ? "KilledSuccedText"
                                                            : "KilledFailText"));
  Text_Beat->SetText(texts.GetLanguageByTID("击败", tables.Beat_beat().GetBeat(alllayer_)));
  bool won = Text_Challenge->GetObject().ActiveSelf() && LocalSave::Achieve_IsFinish(Run().ActiveID());
  Text_Challenge->SetText(texts.GetLanguageByTID(won ? "挑战成功..." : "挑战失败..."));
}

// Behind the curtain, once.
void GameOverLevelCtrl::Leave() {
  if (std::exchange(left_, true)) return;
  WindowUI::ShowWindow(WindowID_Main);
  if (getgold_ >= 1) WindowUI::SendNotification(NotifyConst::MainUI::GetGold, getgold_);
  if (got_.keys > 0) CurrencyFlyCtrl::PlayGet(TableTool::Key, got_.keys);
  if (wanted_) Board().ShowAgain();
  if (!climbed_.empty()) {
    WindowUI::ShowWindow(WindowID_Challenge);
    return WindowUI::ShowRewardSimple(std::exchange(climbed_, {}));
  }
  if (GameLogic::Random(0, 100) >= 50 || LocalSave::GetLevel() <= 3) return;
  int luck = GameLogic::Random(0, 100);
  using Type = AddLog::RedBagType;
  AddLog::Instance()->redBagType = luck < 10   ? Type::Legend
                                   : luck < 30 ? Type::Epic
                                   : luck < 60 ? Type::Rare
                                               : Type::Common;
  WindowUI::ShowWindow(WindowID_RedBag);
}

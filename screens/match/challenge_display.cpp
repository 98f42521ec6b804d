#include "screens/match/challenge_display.h"

#include "actors/entity_hero.h"
#include "battle/battle_module_data.h"
#include "battle/game_logic.h"
#include "core/game_node.h"
#include "core/heading.h"
#include "core/notify_const.h"
#include "core/platform_helper.h"
#include "engine/numbers.h"
#include "engine/template.h"
#include "modes/match/match_client.h"
#include "modes/match/match_mode.h"
#include "save/purse.h"
#include "ui/window_ui.h"

using engine::Sequence;

void ChallengeHideCtrl::AfterFrameStep() {
  if (EntityBase* hero = GameLogic::Self()) GetObject().SetPosition(Vyx::Util::Utils::World2Screen(hero->position()));
}

void BattleChallengeUICtrl101::OnOpen() {
  BattleModuleData& run = BattleModuleData::Get();
  mExpCtrl->SetDropExp(run.Rules().DropExp);
  BattleLevelUICtrl::OnOpen();
  int mode = run.GetMode();
  bool moves = mode == GameMode::eChallenge101 || mode == GameMode::eChallenge104 || mode == GameMode::eBombRun;
  mExpCtrl->Text_ReachLevel->GetObject().SetActive(moves);  // one room is not counted
  // The challenge shows what it counts; what another one has counted is hidden.
  for (const char* shown : {"Text_Value", "Condition1/Text_Value", "Condition2/Text_Value"}) {
    if (engine::Object* value = parent->Find(shown)) value->SetActive(false);
  }
  if (battle::Challenge* challenge = run.GetChallenge()) challenge->SetUIParent(*parent);
  // Under everything else that the screen shows, but over the room.
  bool hides = run.Rules().MonsterHide;
  if (hides && !dark_) dark_ = engine::MakeFrom("UIPanel/BattleUI/ChallengeHide", &GetObject());
  if (!dark_) return;
  dark_->SetActive(hides);
  dark_->SetFirst();
}

// --- the match ---

void BattleMatchDefenceTime_DeadCtrl::Show(bool show) {
  clock_.End();
  child->SetActive(show);
  if (show) clock_.Keep(GameLogic::HoldTime());
}
void BattleMatchDefenceTime_DeadCtrl::SetTime(int seconds, engine::Callback<void()> callback) {
  Show(true);
  mCurrentTime_ = seconds;
  mCallback_ = std::move(callback);
  Text_DeadTime->SetText(engine::ToText(seconds));
  clock_.Kill(
      Sequence::Make(this).Wait(1).Call({this, &BattleMatchDefenceTime_DeadCtrl::Tick}).Loop(seconds).Unscaled());
}
void BattleMatchDefenceTime_DeadCtrl::Tick() {
  if (--mCurrentTime_ > 0) return Text_DeadTime->SetText(engine::ToText(mCurrentTime_));
  auto callback = std::exchange(mCallback_, {});
  Show(false);
  if (callback) callback();
}

void BattleMatchDefenceTimeCtrl::OnInit() {
  BattleLevelUICtrl::OnInit();
  engine::Object* bar = engine::MakeFrom("UIPanel/BattleUI/BattleMatchDefenceTime_Condition", parent.get());
  if (bar) bar->GetRect()->SetAnchoredPosition({0, -PlatformHelper::GetFringeHeight()});
  mDeadCtrl->Show(false);
}
// Banners come below the scores and what the other one does.
void BattleMatchDefenceTimeCtrl::OnOpen() {
  constexpr float kBanner = 156, kLine = 306;  // its upper edge, and the lower one of that line, from the screen's
  engine::Object& banners = *GameNode::m_Tips;
  auto lower = [&banners](float by) { banners.GetRect()->SetAnchoredPosition({0, -by}); };
  match_.While(
      banners, [&] { lower(kLine * GetObject().LocalScale().y - kBanner); }, [lower] { lower(0); });
  BattleChallengeUICtrl101::OnOpen();
  TimeUp->SetActive(false);
  if (ChallengeMode106* match = ChallengeMode106::Now()) match->OnStop = {this, &BattleMatchDefenceTimeCtrl::Stop};
}
// Whoever was to come back has nowhere to come to; the other one is told.
void BattleMatchDefenceTimeCtrl::OnClose() {
  match_.End();
  MatchDefenceTimeSocketCtrl::Get().Close();
  mDeadCtrl->Show(false);
  BattleChallengeUICtrl101::OnClose();
}

void BattleMatchDefenceTimeCtrl::OnHandleNotification(const Notification& notification) {
  BattleChallengeUICtrl101::OnHandleNotification(notification);
  if (notification == NotifyConst::BATTLE_GET_GOLD) {
    int score = engine::ToInt(BattleModuleData::Get().GetGold());
    battle::Challenge* challenge = BattleModuleData::Get().GetChallenge();
    if (challenge) challenge->SendEvent(NotifyConst::MatchDefenceTime::me_updatescore, score);
  } else if (notification == NotifyConst::MatchDefenceTime::me_dead) {
    constexpr float kUntilCountdown = 0.6f;
    match_.Kill(Sequence::Make(this).Wait(kUntilCountdown).Call([this] {
      constexpr int kSeconds = 10;
      mDeadCtrl->SetTime(kSeconds, {this, &BattleMatchDefenceTimeCtrl::Revive});
    }));
  }
}
// Whoever is dead may leave, too.
bool BattleMatchDefenceTimeCtrl::CanPause() const {
  return mDeadCtrl->child->ActiveSelf() || BattleLevelUICtrl::CanPause();
}
void BattleMatchDefenceTimeCtrl::Revive() {
  if (auto* hero = GameLogic::Hero()) hero->DoRebornInternal();
}

// Nobody comes back any more, and whatever is open closes: the result is next. What speaks of the whole game stays.
void BattleMatchDefenceTimeCtrl::Stop() {
  mDeadCtrl->Show(false);
  for (auto& row : UIResourceDefine::All()) {
    bool ofRun = row.State == UIResourceDefine::InBattle || row.isPop == UIResourceDefine::kPopUp;
    if (!ofRun || row.id == WindowID_Battle || row.LayerType == UIResourceDefine::eFrontMask) continue;
    if (WindowUI::IsWindowOpened(row.id)) WindowUI::CloseWindow(row.id);
  }
  ChallengeMode106* match = ChallengeMode106::Now();
  TimeUp->SetActive(match && match->GetOutcome() == ChallengeMode106::Outcome::None);
  match_.Keep(GameLogic::HoldTime());  // to the display's end
}

/*
 * Offers a dead hero another life, for diamonds or, in a wanted run, for a video. OnOpen sets the
 * price and the buttons, draws a skill and starts the clock. From there Buy leads to Revive, while
 * the close button, the shadow and the end of the clock lead to GiveUp. They share bDealed_, so
 * that one offer gets one answer.
 */
#include "screens/battle/reborn_window.h"

#include "actors/entity_hero.h"
#include "ads/play_ad.h"
#include "battle/battle_module_data.h"
#include "battle/game_logic.h"
#include "core/chance.h"
#include "core/notify_const.h"
#include "core/run_doors.h"
#include "core/text.h"
#include "engine/settings.h"
#include "media/language_manager.h"
#include "media/resource_manager.h"
#include "media/sound_manager.h"
#include "media/sprite_manager.h"
#include "save/battle_in.h"
#include "save/purse.h"
#include "save/user_info.h"
#include "save/wanted.h"
#include "screens/battle/next_steps.h"
#include "screens/doors.h"
#include "sdk/pay_and_ad_utils.h"
#include "ui/grid.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

constexpr int kLifeForVideo = -12;

LocalSave::WantedData& Board() { return LocalSave::mWanted(); }

}  // namespace

// Free up to 1, then doubling: 2 costs 5, 3 costs 10, 4 costs 20. The shift stops at 24, which
// holds the price at 83,886,080 and within the int it is cast to.
int64_t BattleRebornUICtrl::Price(int revive) { return revive <= 1 ? 0 : int64_t(5) << std::min(revive - 2, 24); }

void BattleRebornUICtrl::OnInit() {
  Button_Close->onClick = {this, &BattleRebornUICtrl::GiveUp};
  Button_Shadow->onClick = {this, &BattleRebornUICtrl::GiveUp};
  Button_Buy->onClick = {this, &BattleRebornUICtrl::Buy};
}

void BattleRebornUICtrl::OnOpen() {
  WindowUI::ShowCurrency(WindowID_Currency);
  bDealed_ = false;
  needdiamond_ = Price(LocalSave::battleInrebornNumber());
  // An ordinary run always has an offer, a wanted one only while the board has lives left. With
  // none left the window still opens, with a grey button.
  const bool wanted = GameLogic::Challenge(), offered = !wanted || Board().challgenRebornTimes > 0;
  Film->SetActive(wanted);
  rebornTime->GetObject().SetActive(wanted);
  rebornText->GetObject().SetActive(wanted && offered);
  Button_Buy->SetEnable(offered);
  const bool dear = !wanted && needdiamond_ > 0;  // blue costs diamonds, everywhere
  const char* look = !offered ? "button_grey" : dear ? "button_blue" : "button_green";
  Button_Buy->Get<Image>()->SetSprite(ResourceManager::GetSprite("ui", look));
  Text_Free->GetObject().SetActive(!wanted && needdiamond_ == 0);
  mDiamondCtrl->GetObject().SetActive(dear);
  mDiamondCtrl->SetCurrencyType(TableTool::Diamond);
  mDiamondCtrl->SetValue(int(needdiamond_));
  mDiamondCtrl->UseTextRed();
  InitReBornSkill();
  Road->Walk();
  // A finger that still steers must not give the hero up.
  Button_Shadow->SetEnabled(false);
  Timeline().Wait(0.5f).Call([this] { Button_Shadow->SetEnabled(true); });
  CountDown();
}

void BattleRebornUICtrl::InitReBornSkill() {
  std::vector<int> rare, usual;
  for (size_t i = 0; i < skillIDList.size(); ++i) {
    bool known = GameLogic::Self() && GameLogic::Self()->HasLearned(skillIDList[i]);
    // The place in skillIDList decides, not what is left over: when the hero knows the first, the
    // second still counts as rare.
    if (!known) (i < 2 ? rare : usual).push_back(skillIDList[i]);
  }
  // A number is drawn here only when both lists have something: 0, 1 or 2 out of ten picks the
  // rare one. With both empty, skillid_ becomes 0 and the new life brings no skill.
  const std::vector<int>& from = usual.empty() || (!rare.empty() && GameLogic::Random(0, 10) <= 2) ? rare : usual;
  skillid_ = from.empty() ? 0 : from[size_t(GameLogic::Random(0, int(from.size())))];
  skillIcon->GetObject().SetActive(skillid_ > 0);
  if (skillid_ > 0) skillIcon->SetSprite(SpriteManager::GetSkillIconByID(skillid_));
}

void BattleRebornUICtrl::CountDown() {
  constexpr int kSeconds = 10;
  // Buy can start the clock again, and two clocks would both end in GiveUp.
  if (countdown_) countdown_->Kill();
  Sequence& sequence = Timeline();
  // Each number takes 0.3 + 0.7 seconds, and 10 down to 0 makes eleven numbers, so GiveUp comes
  // after about 11 seconds.
  for (int second = kSeconds; second >= 0; --second) {
    sequence
        .Call([this, second] {
          Text_Time->SetText(ToText(second));
          SoundManager::Get().PlayUI(SoundUIType::eRebornSecond);
        })
        .Append(Pop(Text_Time->GetObject(), 1.4f, 1, 0.3f))
        .Wait(0.7f);
  }
  countdown_ = &sequence.Call({this, &BattleRebornUICtrl::GiveUp});
}

void BattleRebornUICtrl::OnLanguageChange() {
  auto& texts = LanguageManager::Get();
  Text_Boss->SetText(GameLogic::Challenge() ? "" : BossWasLeft());
  rebornTime->SetText(texts.GetLanguageByTID("rebornTime", Board().challgenRebornTimes));
}

void BattleRebornUICtrl::Buy() {
  if (bDealed_) return;
  if (GameLogic::Challenge()) {
    if (Board().challgenRebornTimes <= 0) return;
    if (countdown_) countdown_->Kill();
    playAd(kLifeForVideo, "playADBOSS_button", [this, me = Self<BattleRebornUICtrl>()] {
      // The answer to the video comes later: by then the window may be gone or the offer settled,
      // and no life may be taken off the board.
      if (!me || bDealed_) return;
      --Board().challgenRebornTimes;
      Revive();
    });
    return;
  }
  if (!LocalSave::Pay({LocalSave::Diamonds(int(needdiamond_))})) {
    TipsUIManager::Get().Show(ETips::Tips_DiamondNotEnough);
    return CountDown();  // time to get some, or to think again
  }
  Revive();
}

void BattleRebornUICtrl::Revive() {
  // Set first: paying with diamonds leaves the clock running, and its GiveUp then does nothing.
  bDealed_ = true;
  LocalSave::AddbattleInrebornNumber();
  auto* hero = GameLogic::Hero();
  if (hero && skillid_ > 0) {
    hero->LearnSkill(skillid_);
    LocalSave::BattleIn_UpdateLearnSkill(skillid_);
    WindowUI::SendNotification(NotifyConst::BATTLE_CHOOSESKILL_SKILL_CHOOSE, skillid_);
  }
  if (hero) LocalSave::BattleIn_AddRebornUI();
  CloseWindow();
  if (hero) hero->DoReborn();
  const BattleModuleData& run = BattleModuleData::Get();
  int chapter = run.Level_CurrentStage(), room = run.GetCurrentRoomID();
  SDKTool::CountPage(SDKTool::kInRun,
                     Vyx::Util::Utils::FormatString("playerReborn_levelPosition_{0}_{1}", chapter, room));
}

void BattleRebornUICtrl::GiveUp() {
  if (std::exchange(bDealed_, true)) return;
  CloseWindow();
  if (auto* hero = GameLogic::Hero()) hero->Reborn_DeadEnd();
}

void BattleRebornUICtrl::OnClose() {
  // However the window closes, a late video then finds the offer settled.
  bDealed_ = true;
  WindowUI::CloseCurrency();
}

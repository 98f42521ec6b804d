/*
 * Runs the windows built around a wheel, from laying out prizes to closing. Offer() asks the
 * subclass for its Slots() and fills the wheel; the start button leads through Press() to Spin(),
 * and the wheel calls End() when it has stopped, which notes the result and closes. The wheel
 * gives the prizes itself, so these windows only choose them and decide when it may turn. The
 * video window delays the spin until its reward arrives, and the skill window replaces the closing
 * with a second wheel that has its own end.
 */
#include "screens/events/wheel_windows.h"

#include "actors/entity_hero.h"
#include "ads/play_ad.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/chance.h"
#include "core/report.h"
#include "engine/numbers.h"
#include "engine/sequence.h"
#include "engine/ui/rect_transform.h"
#include "media/language_manager.h"
#include "modes/activity_rooms.h"
#include "modes/game_form_manager.h"
#include "save/add_log.h"
#include "save/battle_in.h"
#include "save/user_info.h"
#include "sdk/pay_and_ad_utils.h"
#include "tables/chapters.h"
#include "tables/drops.h"
#include "tables/general.h"
#include "tables/goods.h"
#include "tables/registry.h"
#include "tables/rooms.h"
#include "tables/skills.h"
#include "ui/tips_ui_manager.h"
#include "ui/window_ui.h"

using namespace engine;
using enum TurnTableType;

namespace {

// May be null. Callers then pass parseTurnList() no entries, which makes six empty slots.
const TableTool::Stage_Level_stagechapter* Chapter() {
  return Tables().Stage_Level_stagechapter().GetBeanByChapter(BattleModuleData::Get().Level_CurrentStage());
}

}  // namespace

// --- any ---

void WheelWindow::OnInit() {
  mTurnCtrl->TurnEnd = {this, &WheelWindow::End};
  Button_Start->onClick = [this] {
    // A press during a spin would start it afresh, so it is ignored.
    if (!mTurnCtrl->Spinning()) Press();
  };
}
void WheelWindow::Offer() {
  mTurnCtrl->InitGood(Slots());
  ShowButtons(true);
}
void WheelWindow::Spin() {
  ShowButtons(false);
  mTurnCtrl->Init();
}
void WheelWindow::End(const TurnTableData& won) {
  result_ = int(won.type);
  CloseWindow();
}
void LeavableWheel::ShowButtons(bool show) {
  WheelWindow::ShowButtons(show);
  Button_Close->GetObject().SetActive(show);
}

// --- gold; what the end is worth ---

void EventFirstGoldUICtrl::Offer() {
  LocalSave::BattleIn_UpdateGoldTurn();
  WheelWindow::Offer();
}
std::vector<TurnTableData> EventFirstGoldUICtrl::Slots() {
  // The qualities go by position in the chapter's list: the fourth and fifth prizes get 3, the
  // sixth 4. InitGood() shuffles only afterwards, so each prize keeps its colour.
  return parseTurnList(Chapter() ? Chapter()->GoldTurn : std::vector<std::string>(), {1, 1, 1, 3, 3, 4});
}

std::vector<TurnTableData> EventRewardTurnUICtrl::Slots() {
  // The type alone says what is multiplied and by how much; the second number is just the quality,
  // and value stays 0.
  return {{Reward_Gold2}, {Reward_Gold3}, {Reward_Item2}, {Reward_Item3, 2}, {Reward_All2, 2}, {Reward_All3, 3}};
}

// --- for a video ---

std::vector<TurnTableData> EventAdTurnTableUICtrl::Slots() {
  return parseTurnList(Chapter() ? Chapter()->AdTurn : std::vector<std::string>(), {1, 1, 1, 2, 2, 3});
}
void EventAdTurnTableUICtrl::Press() {
  auto& videos = AdsRequestHelper::getRewardedAdapter();
  if (!videos.isLoaded()) return TipsUIManager::Get().Show(ETips::Tips_AdNotReady);
  LocalSave::BattleAd_Use();
  ShowButtons(false);
  // Set before Show(), since the callbacks act only while it is true.
  owes_ = true;
  // Removed first, so that a second try does not leave the window registered twice.
  videos.RemoveCallback(*this);
  videos.AddCallback(*this);
  if (!videos.Show(this)) Again();
}
void EventAdTurnTableUICtrl::onReward(AdsRequestHelper::AdsAdapter&, const std::string&) {
  // Clearing the flag makes one video worth one spin. It also keeps Again() from bringing the
  // buttons back when the video closes after its reward.
  if (std::exchange(owes_, false) && IsOpen()) Spin();
}
void EventAdTurnTableUICtrl::Again() {
  if (owes_ && IsOpen()) ShowButtons(true);
}

// --- chests ---

std::vector<TurnTableData> EventChest1UICtrl::Slots() {
  const auto* drops = Arguments<EventChest1Proxy>();
  std::optional<int> ids[2];
  for (size_t i = 0; drops && i < 2 && i < drops->size(); ++i) ids[i] = ParseNumber<int>((*drops)[i]);
  // Both ids are needed. With no arguments at all the window just closes; arguments that are too
  // few or not numbers are reported as well.
  if (!ids[0] || !ids[1]) {
    if (drops) core::Reported("EventChest1UICtrl", "OnOpen proxy.Data is not all int.");
    CloseSoon();  // and the door opens
    return {};
  }
  auto chest = [](int drop) { return Tables().Drop_Drop().GetDropList(drop, 1); };
  // The second id fills the big chest, the first the small one. Their contents are drawn here,
  // before the spin, so the thing shown on the wheel is the one that is won.
  return {{Boss}, {Boss}, {Boss}, {BigEquip, 1, 0, chest(*ids[1])}, {SmallEquip, 1, 0, chest(*ids[0])}, {Hitted}};
}

// --- skills, then the chapter's prizes ---

namespace {

// Neither weapons nor what changes how the hero shoots.
bool Suits(int skill) {
  auto* row = Tables().Skill_skill().GetBeanById(skill);
  if (!row || TableTool::Skill_slotinModel::IsWeaponSkillID(skill)) return false;
  for (const std::string& attribute : row->Attributes) {
    std::string type = TableTool::Goods_goods::GetGoodData(attribute).goodType;
    for (const char* shots : {"BulletForward", "BulletBackward", "BulletContinue", "BulletForSide", "BulletSide"}) {
      // The whole name has to match, not just its beginning.
      if (type == shots) return false;
    }
  }
  return true;
}

}  // namespace

void GameTurnTableUICtrl::OnInit() {
  WheelWindow::OnInit();
  // The second wheel needs its own handler: End() would bring it in once more instead of closing.
  mAdTurnCtrl->TurnEnd = {this, &GameTurnTableUICtrl::AdEnd};
  Button_Cancel->onClick = {this, &GameTurnTableUICtrl::CloseWindow};
  Button_TenAd->onClick = [this] {
    // Holds the button and not the window, for the tenfold counts even if the window has gone by
    // the time the video ends. TakeTenfold() uses it up at the next gold or diamonds.
    playAd(-24, "", [button = Button_TenAd] {
      SDKTool::CountPage(SDKTool::kInRun, "GameTurnAD_button_10");  // only those that were seen
      if (AddLog* log = AddLog::Instance()) log->tenAd = true;
      if (button) button->GetObject().SetActive(false);
    });
  };
  Button_Ad->onClick = [this] {
    if (mAdTurnCtrl->Spinning()) return;
    // This one does need the window, so it checks that it still exists and is open before it
    // spins.
    playAd(-6, "playerfreeAD_button", [me = Self<GameTurnTableUICtrl>()] {
      if (!me || !me->IsOpen()) return;
      me->ShowSecond(false);
      me->mAdTurnCtrl->Init();
    });
  };
}

void GameTurnTableUICtrl::Offer() {
  gameturnparent->SetActive(true);
  Second->SetActive(false);
  WheelWindow::Offer();
  // Filled now, while still hidden, so that it is ready when it slides in.
  mAdTurnCtrl->InitGood(parseTurnList(Chapter() ? Chapter()->AdTurn : std::vector<std::string>(), {1, 1, 1, 3, 3, 4}));
}

std::vector<TurnTableData> GameTurnTableUICtrl::Slots() {
  constexpr int kTries = 100;
  auto* hero = GameLogic::Hero();
  if (!hero) return {};
  auto* level = Tables().Exp_exp().GetBeanById(hero->m_EntityData->Level);
  // If the level needs 200 experience, the big prize is 80 to 120 and each small one 20 to 60.
  // Without a row for the level they are all 0.
  float all = level ? float(level->Exp) : 0;
  auto some = [all](float least, float most) { return ToLong(GameLogic::Random(least * all, most * all)); };
  std::vector<TurnTableData> list{{ExpBig, 1, some(0.4f, 0.6f)},
                                  {ExpSmall, 1, some(0.1f, 0.3f)},
                                  {ExpSmall, 1, some(0.1f, 0.3f)},
                                  {HPAdd, 1, 1100001}};
  int event = GameLogic::Release()->Form().GetRandomID(GameFormManager::GameTurntable);
  auto* other = Tables().Room_eventgameturn().GetBeanById(event);
  auto fits = [&](int skill) { return Suits(skill) && (!other || skill != other->GetID); };  // it may spin twice
  int skill = hero->GetRandomSkill();
  // At most 100 draws, the first included. If none fits, the last is used as it is, and one
  // without a row becomes an empty slot.
  for (int i = 1; i < kTries && !fits(skill); ++i) skill = hero->GetRandomSkill();
  list.push_back(Tables().Skill_skill().GetBeanById(skill) ? TurnTableData{PlayerSkill, 1, skill} : TurnTableData());
  list.push_back(event ? TurnTableData{EventSkill, 1, event} : TurnTableData());
  return list;
}

// The first wheel makes room for the second.
void GameTurnTableUICtrl::End(const TurnTableData& won) {
  constexpr float kAway = 800, kSlide = 0.5f;
  // The result is that of the first wheel; AdEnd() does not change it.
  result_ = int(won.type);
  auto& rect = *Second->GetRect();
  auto slide = [this, &rect] {
    gameturnparent->SetActive(false);
    Second->SetActive(true);
    rect.SetAnchoredPosition({kAway, rect.AnchoredPosition().y});
    ShowSecond(true);
    WindowUI::ShowCurrency(WindowID_Currency);
    showcurrency_ = true;
  };
  // Half a second to see the prize, then the second wheel comes in from 800 to the right.
  Timeline().Wait(0.5f).Call(slide).Append(AnchoredMoveTo(*Second, Axis::X, 0, kSlide).Ease(Ease::OutBack));
}

void GameTurnTableUICtrl::ShowSecond(bool buttons) {
  for (auto& button : {Button_Ad, Button_Cancel}) button->GetObject().SetActive(buttons);
  // Stays hidden while a tenfold is still waiting to be used.
  Button_TenAd->GetObject().SetActive(buttons && !(AddLog::Instance() && AddLog::Instance()->tenAd));
}

void GameTurnTableUICtrl::AdEnd(const TurnTableData& won) {
  constexpr float kSeen = 1.8f;  // the diamonds, on their way
  LocalSave::BattleAd_Use();
  // Only diamonds are waited for; after any other prize the window closes at once.
  if (won.type != Diamond) return CloseWindow();
  Timeline().Wait(kSeen).Call({this, &GameTurnTableUICtrl::CloseWindow});
}

void GameTurnTableUICtrl::Left() {
  // Closes the currency bar only if the slide opened it, and only once.
  if (std::exchange(showcurrency_, false)) WindowUI::CloseCurrency();
}

void GameTurnTableUICtrl::OnLanguageChange() {
  Text_Last->GetObject().SetActive(LocalSave::BattleAd_Get() > 0);
  Text_Last->SetText(LanguageManager::Get().GetLanguageByTID("key_ad_count", LocalSave::BattleAd_Get()));
}

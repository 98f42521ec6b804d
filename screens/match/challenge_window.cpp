/*
 * Shows the ladder of challenges with a card for one step, and the button that looks for an
 * opponent in a match. Filling the card sets that challenge up in the shared BattleModuleData,
 * because its texts are read from there; leaving takes it back, while beginning keeps it for the
 * battle. A step just reached is shown in two stages: first the one before, then a scroll to the
 * new one. The match button follows the state of a shared client, which can outlive the window.
 */
#include "screens/match/challenge_window.h"

#include "battle/battle_module_data.h"
#include "battle/play_battle.h"
#include "core/report.h"
#include "engine/numbers.h"
#include "engine/settings.h"
#include "engine/template.h"
#include "engine/tween.h"
#include "media/language_manager.h"
#include "media/sprite_manager.h"
#include "modes/match/match_client.h"
#include "save/challenges.h"
#include "tables/activities.h"
#include "tables/equipment.h"
#include "tables/registry.h"
#include "tables/reward.h"
#include "tables/skills.h"
#include "ui/window_ui.h"

using namespace engine;
using TableTool::PropType;
using Vyx::Util::Utils::FormatString;

namespace {

// Ids count on from here: 2101 is step 1 and stands on page 0.
constexpr int kBeforeFirst = 2100;

// Whoever has climbed them all can do the last one again, for nothing.
int Next() {
  int steps = int(Tables().Stage_Level_activity().GetChallengeList().size());
  // After the last step the saved id is one too high: with 5 steps, 2106 becomes 2105. Elsewhere a
  // difference between this and the saved id means that all are done.
  return std::min(LocalSave::Challenge_GetID(), kBeforeFirst + steps);
}

// Grey below the level that its monsters are made for; then it says which.
void Lock(ButtonCtrl& button, int activity) {
  auto* row = Tables().Stage_Level_activity().GetBeanById(activity);
  // For an unknown activity the button stays as it was.
  if (!row) return;
  button.SetEnable(row->Unlock());
  button.SetDisableTips(LanguageManager::Get().GetLanguageByTID("active_unlock", row->LevelCondition));
}

}  // namespace

// --- the card ---

void ChallengeInfoCtrl::Init(int id) {
  BattleModuleData& run = BattleModuleData::Get();
  // Must come before GetChallenge, which hands out what is set up here. It changes the run's data
  // even if the player is only looking; Leave undoes it.
  run.Challenge_Init(id);
  Text_Title->Set("Challenge_Title", id - kBeforeFirst);
  const battle::Challenge* challenge = run.GetChallenge();
  Text_Success->SetText(challenge ? challenge->GetSuccessString() : "");
  std::string conditions;
  if (challenge) {
    for (const std::string& one : challenge->GetConditions()) conditions += (conditions.empty() ? "" : "\n") + one;
  }
  Conditions->SetActive(!conditions.empty());
  Text_Condition->SetText(conditions);
  // The prize is shown only while steps remain; a repeat of the last one brings none.
  Prize->SetActive(Next() == LocalSave::Challenge_GetID());
  if (auto* row = run.ActiveData()) ShowReward(row->Reward);
}

void ChallengeInfoCtrl::ShowReward(const std::vector<int>& reward) {
  // A reward is three numbers: kind, id and amount. A shorter row is reported and its icon and
  // count are hidden, so nothing is read past its end.
  bool whole = reward.size() >= 3;
  Text_RewardCount->GetObject().SetActive(whole);
  Image_RewardIcon->GetObject().SetActive(whole);
  if (!whole) {
    core::Reported("ChallengeUICtrl", "ActiveData[{0}] reward.length < 3", BattleModuleData::Get().ActiveID());
    return;
  }
  PropType type = PropType(reward[0]);
  Text_RewardCount->SetText(type == PropType::eCurrency ? engine::ToText(reward[2])
                                                        : LanguageManager::Get().GetLanguageByTID(
                                                              "Challenge_Count", {engine::ToText(reward[2])}));
  // At most one of the two lookups is made, by the kind. If the table does not know the id, the
  // icon keeps its former picture.
  auto* card = type == PropType::eCard ? Tables().Skill_slotout().GetBeanById(reward[1]) : nullptr;
  auto* equip = type == PropType::eEquip ? Tables().Equip_equip().GetBeanById(reward[1]) : nullptr;
  if (type == PropType::eCurrency) {
    Image_RewardIcon->SetSprite(SpriteManager::GetUICommonCurrency(TableTool::CurrencyType(reward[1])));
  }
  if (card) Image_RewardIcon->SetSprite(SpriteManager::GetCard(card->GroupID));
  if (equip) Image_RewardIcon->SetSprite(SpriteManager::GetEquip(equip->EquipIcon));
}

// --- the window ---

void ChallengeUICtrl::OnInit() {
  mMatchCtrl->Init(WindowID_Challenge);
  Button_Close->onClick = {this, &ChallengeUICtrl::Leave};
  Button_Shadow->onClick = {this, &ChallengeUICtrl::Leave};
  Button_Challenge->onClick = {this, &ChallengeUICtrl::Begin};
  // The ladder stays as it is: the tables do not change.
  auto& list = Tables().Stage_Level_activity().GetChallengeList();
  Object& content = mScrollRect->content->GetObject();
  for (size_t i = 0; i < list.size(); ++i) {
    Object* step = MakeFrom("Game/UI/ChallengeStep", &content);
    if (!step) return;
    step->FindDeep("Text_ID")->Get<Text>()->SetText(ToText(list[i]->ID - kBeforeFirst));
    // The dots lead to the next step, so the last has none.
    step->FindDeep("dots")->SetActive(i + 1 < list.size());
  }
  if (auto* grid = content.Get<GridLayout>()) mScrollRect->SetWhole(*grid, int(list.size()));
  mScrollRect->DragDisableForce = true;
}

// One that has just been reached comes after a look at the one before.
void ChallengeUICtrl::OnOpen() {
  mMatchCtrl->Open();
  // The last condition keeps a finished ladder out: there Next() is a step already done, and no
  // new one waits to be moved to.
  bool fresh = LocalSave::Challenge_IsFirstIn() && LocalSave::Challenge_GetPassCount() > 0 &&
               Next() == LocalSave::Challenge_GetID();
  int id = Next() - (fresh ? 1 : 0);
  mScrollRect->SetPage(id - kBeforeFirst - 1, false);
  Fill(id);
  PlayInfo(true);
  if (!fresh) return;
  constexpr float kSeen = 0.5f;
  // The mask stays up while the old step is seen. It is tied to whileOpen, so it also goes if the
  // window closes before MoveToNext.
  whileOpen.While(
      *this, [] { WindowUI::ShowMask(true); }, [] { WindowUI::ShowMask(false); });
  Timeline().Wait(kSeen).Call({this, &ChallengeUICtrl::MoveToNext});
}
void ChallengeUICtrl::OnLanguageChange() {
  Fill(shown_);
  mMatchCtrl->OnLanguageChange();
}
void ChallengeUICtrl::MoveToNext() {
  // Takes the mask away before the scroll begins.
  whileOpen.End();
  LocalSave::Challenge_SetFirstIn();
  PlayInfo(false);
  int id = Next();
  mScrollRect->SetPage(id - kBeforeFirst - 1, true, Bound(this, [this, id] {
                         // The scroll may end after the window has closed, or when this step is
                         // already on the card; filling it then would set the challenge up again
                         // for nothing.
                         if (!IsOpen() || shown_ == id) return;
                         Fill(id);
                         PlayInfo(true);
                       }));
}

void ChallengeUICtrl::Fill(int id) {
  // shown_ is set here alone, so the language change and Begin work with the step that is on the
  // card.
  mInfoCtrl->Init(shown_ = id);
  // What lies behind is ticked, what is to come is pale.
  constexpr float kToCome = 0.5f;
  const auto& steps = mScrollRect->content->GetObject().Children();
  for (int i = 0; i < int(steps.size()); ++i) {
    const int step = i + 1 + kBeforeFirst;
    Object& ball = *steps[size_t(i)]->Find("Back");
    ball.Get<Image>()->SetColour(Colour::White().WithAlpha(step > id ? kToCome : 1));
    const float size = step == id ? 1.12f : 0.86f;
    ball.SetLocalScale({size, size, 1});
    // Ticks follow the saved progress, while size and paleness follow the card. With 2103 just
    // reached and 2102 still shown, 2102 is large and already ticked, and 2103 is pale.
    ball.Find("Done")->SetActive(step < LocalSave::Challenge_GetID());
  }
  Lock(*Button_Challenge, id);
}
void ChallengeUICtrl::PlayInfo(bool show) {
  constexpr float kSeconds = 0.25f;
  Object& card = mInfoCtrl->GetObject();
  // Sets the starting size outright, so the animation runs in full even if the one before was cut
  // off.
  card.SetLocalScale(show ? Vec3{0, 0, 0} : Vec3{1, 1, 1});
  Timeline().Append(ScaleTo(card, show ? 1.f : 0.f, kSeconds).Ease(show ? Ease::OutBack : Ease::InBack));
}

// Who only looks has chosen nothing.
void ChallengeUICtrl::Leave() {
  // Takes back what filling the card has set up, so that no later run starts with this challenge.
  BattleModuleData::Get().Challenge_DeInit();
  BattleModuleData::Get().SetActiveID(0);
  CloseWindow();
}
void ChallengeUICtrl::Begin() {
  // The id is copied at the press, so the start does not depend on shown_ any more. The window is
  // closed directly and not through Leave, which would drop the challenge about to be played.
  GameLogic::PlayBattle_Chosen([this, id = shown_](BattleModuleData& run) {
    CloseWindow();
    run.Challenge_UpdateMode(id);
  });
}

// --- the match ---

void MatchDefenceTimeUICtrl::OnInit() {
  Button_Match->onClick = {this, &MatchDefenceTimeUICtrl::Press};
  MatchDefenceTimeSocketCtrl::Get().OnEnd.Add(Bound(this, [this] {
    // The client is shared and may end while this window is closed; then there is no tip.
    if (!IsOpen()) return;
    Show(false);
    TipsUIManager::Get().Show(ETips::Tips_NetError);
  }));
}
// Without a server nobody can be found.
void MatchDefenceTimeUICtrl::OnOpen() {
  Button_Match->GetObject().SetActive(!Settings::Get().GetText(MatchDefenceTimeSocketCtrl::kHost).empty());
  // The label is taken from the client, since this window keeps no state of the search itself.
  Show(MatchDefenceTimeSocketCtrl::Get().State() != ConnectState::eClose);
}
void MatchDefenceTimeUICtrl::OnLanguageChange() { Lock(*Button_Match, MatchDefenceTimeSocketCtrl::kActivity); }
// Who leaves the window no longer looks, and neither does a phone in a pocket: the other one would play alone.
void MatchDefenceTimeUICtrl::OnClose() {
  // Once the match has started the connection belongs to it and must survive the closing of this
  // window.
  if (!MatchDefenceTimeSocketCtrl::Get().Started()) MatchDefenceTimeSocketCtrl::Get().Close();
}
void MatchDefenceTimeUICtrl::AppPaused(bool paused) {
  // Coming back does not resume the search; the player has to press again.
  if (!paused || !IsOpen()) return;
  MatchDefenceTimeSocketCtrl::Get().Close();
  Show(false);
}
// One button starts and cancels. While the client is neither closed nor connected, a press does
// nothing.
void MatchDefenceTimeUICtrl::Press() {
  auto& client = MatchDefenceTimeSocketCtrl::Get();
  if (client.State() == ConnectState::eClose) {
    // Comes before Connect, so that if the attempt ends at once, the handler's Show(false) has the
    // last word.
    Show(true);
    client.Connect();
  } else if (client.IsConnected()) {
    Show(false);
    client.Close();
  }
}
void MatchDefenceTimeUICtrl::Show(bool searching) {
  match_obj->SetActive(searching);
  Text_Match->Set(searching ? "取消匹配" : "匹配");
}

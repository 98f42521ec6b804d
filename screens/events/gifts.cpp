/*
 * Runs the three windows in which the hero is given a skill or a heal. Offer draws an entry from a
 * list of the run and notes which skill it stands for; the button handlers copy both numbers and
 * end in TakeSkill, which teaches the skill and strikes the entry from the list. The angel gives
 * one gift free and the other for a video, the demon takes something unless a video is watched,
 * and the last one always asks for a video. An entry or skill of 0 stands for nothing drawn.
 */
#include "screens/events/gifts.h"

#include <algorithm>

#include "actors/entity_hero.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "battle/tips_manager.h"
#include "core/chance.h"
#include "core/report.h"
#include "engine/numbers.h"
#include "engine/sequence.h"
#include "engine/ui/rect_transform.h"
#include "media/language_manager.h"
#include "modes/game_form_manager.h"
#include "save/battle_in.h"
#include "screens/battle/choose_skill.h"
#include "sdk/pay_and_ad_utils.h"
#include "tables/goods.h"
#include "tables/registry.h"
#include "tables/rooms.h"
#include "ui/window_ui.h"

using engine::Ref;

namespace {

constexpr int kHeal = 1100001;  // the skill that shows it

GameFormManager* Forms() { return GameLogic::Release() ? &GameLogic::Release()->Form() : nullptr; }
int Draw(const char* list) { return Forms() ? Forms()->GetRandomID(list) : 0; }

// In game time, which stands still while this window is open.
void ChooseOneMore(EntityBase& hero) {
  constexpr float kUntilChoice = 0.3f;
  engine::Sequence::Make(&hero).Wait(kUntilChoice).Call([&hero] {
    // A choice cannot open over another one or for a dead hero, so the wait starts again, each
    // time for another 0.3 seconds.
    if (hero.GetIsDead() || WindowUI::IsWindowOpened(WindowID_ChooseSkill)) return ChooseOneMore(hero);
    ChooseSkillProxy::Open(ChooseSkillProxy::eOneMore);
  });
}

// The list loses it, so that it is not offered again in this run.
void TakeSkill(const char* list, int entry, int skill) {
  EntityBase* hero = GameLogic::Self();
  if (!hero) return;
  auto& places = hero->m_EntityData->attribute.ExtraSkill;
  // Read before AddSkill, since the skill itself may raise this number; only a rise earns the
  // additional choice.
  const int64_t before = places.Value();
  hero->AddSkill(skill);
  if (places.Value() > before) {
    // Drawn and kept now: a phone may end the game before the choice is open.
    if (auto* learner = GameLogic::Hero()) {
      LocalSave::BattleIn_UpdateLevelUpSkills(ChooseSkillProxy::eOneMore, learner->GetSkill9());
    }
    ChooseOneMore(*hero);
  }
  // The list is kept by entry, not by skill, so the drawn entry is what has to be struck off.
  if (Forms() && entry) Forms()->RemoveID(list, entry);
  TipsManager::ShowSkill(skill);
}

// One that is alone stands in the middle.
void PlaceRight(const EventSkillCard& left, EventSkillCard& right) {
  engine::RectTransform& place = *right.GetObject().GetRect();
  // Mirrors the left card: at -150 it puts the right one at 150. The left card must have been
  // shown or hidden before this is called.
  float aside = left.GetObject().ActiveSelf() ? -left.GetObject().GetRect()->AnchoredPosition().x : 0;
  place.SetAnchoredPosition({aside, place.AnchoredPosition().y});
}

// A share of what the hero has without bonuses, which says little to somebody who has many: it is told as so much.
constexpr int kHeals = 30;  // percent

std::string HealText() {
  int64_t base = GameLogic::Self() ? GameLogic::Self()->m_EntityData->attribute.GetHPBase() : 0;
  // Rounded up: a base of 101 gives 30.3 percent points of health, told as 31, while a base of 0
  // stays 0.
  return LanguageManager::Get().GetLanguageByTID("event_heal", (base * kHeals + 99) / 100);
}
void TakeHeal() {
  if (EntityBase* hero = GameLogic::Self()) {
    hero->m_EntityData->ExcuteAttributes("HPRecoverFixed% + " + engine::ToText(kHeals));
  }
  // After the heal, so that the run is kept with the health it gave.
  KeepGift();
  TipsManager::Show(LanguageManager::Get().GetSkillName(kHeal), HealText());
}

}  // namespace

// --- the angel ---

void EventAngelUICtrl::OnInit() {
  Skill->Button->onClick = [this] {
    // Entry and skill are copied now, because a video may end after a later opening has drawn
    // others.
    auto gift = [entry = mFormid_, skill = mGetid_] { TakeSkill(GameFormManager::AngelSkill, entry, skill); };
    Take(*Skill, *Heal, gift, "playerADGetSkill9003_leftbutton");
  };
  Heal->Button->onClick = [this] { Take(*Heal, *Skill, TakeHeal, "playerADGetSkill9003_Rightbutton"); };
  closebutton->onClick = [this] {
    SDKTool::CountPage(SDKTool::kInRun, "player9006off_button");
    CloseWindow();
  };
}

void EventAngelUICtrl::Offer() {
  isSelectSkilled_ = false;
  Text_CloseButton->GetObject().SetActive(false);
  closebutton->GetObject().SetActive(false);
  mFormid_ = Draw(GameFormManager::AngelSkill);
  auto* row = mFormid_ ? Tables().Room_eventangelskill().GetBeanById(mFormid_) : nullptr;
  mGetid_ = row ? row->GetID : 0;
  // Hidden or shown before PlaceRight, which looks at it to place the heal.
  Skill->GetObject().SetActive(row);  // once the hero has them all, there is only the heal
  PlaceRight(*Skill, *Heal);
  Skill->skill = mGetid_;
  Heal->skill = kHeal;
  for (EventSkillCard* card : {Skill.get(), Heal.get()}) {
    card->SetTaken(false);
    card->SetAd(false);
  }
}

void EventAngelUICtrl::OnLanguageChange() {
  EventWindow::OnLanguageChange();
  // Must follow the base, whose Show writes the skill's general text into this card; the amount
  // then replaces it.
  Heal->Text_Info->SetText(HealText());
}

void EventAngelUICtrl::Take(EventSkillCard& mine, EventSkillCard& other, std::function<void()> gift, const char* page) {
  // The first gift falls through and is free; the second finds the flag set, costs a video, and
  // Film closes the window after it. Offer clears the flag.
  if (std::exchange(isSelectSkilled_, true)) return Film(-16, page, std::move(gift));
  gift();
  mine.SetTaken(true);
  other.SetAd(true);
  // Offer has hidden the close button, so the way out appears only after the first gift and these
  // three seconds.
  CloseIn(3, *Text_CloseButton, {closebutton});
}

// --- the demon ---

void EventDemonUICtrl::OnInit() {
  Skill->Button->onClick = [this] {
    Film(-17, "playADGetSkill9008_button",
         [entry = mFormid_, skill = mGetid_] { TakeSkill(GameFormManager::DemonSkill, entry, skill); });
  };
  buttonClose->onClick = [this] {
    // Signing gives the same skill as the video above, but the loss follows it.
    TakeSkill(GameFormManager::DemonSkill, mFormid_, mGetid_);
    if (GameLogic::Self()) GameLogic::Self()->GetGoods(mLoseid_);
    CloseWindow();
  };
  ButtonCtrl_close->onClick = [this] {
    SDKTool::CountPage(SDKTool::kInRun, "player9009off_button");
    CloseWindow();
  };
}

void EventDemonUICtrl::Offer() {
  CloseIn(PanelTime, *Text_CloseButton, {buttonClose, ButtonCtrl_close});
  mFormid_ = Draw(GameFormManager::DemonSkill);
  // Set both ways, so that an opening with an offer shows again what an empty one had hidden.
  GetObject().SetActive(mFormid_ > 0);
  if (!mFormid_) return CloseSoon();  // the hero knows all that it could teach: nothing is to be seen
  auto* row = Tables().Room_eventdemontext2skill().GetBeanById(mFormid_);
  // A row without losses is caught first, as there would be no index to draw.
  auto* loss = row && !row->Loses.empty() ? Tables().Room_eventdemontext2lose().GetBeanById(
                                                row->Loses[size_t(GameLogic::Random(0, int(row->Loses.size())))])
                                          : nullptr;
  if (!loss) {
    core::Reported("EventDemonUICtrl", "the demon has nothing to offer: {0}", mFormid_);
    return CloseSoon();
  }
  Skill->skill = mGetid_ = row->GetID;
  mLoseid_ = loss->LoseID;
  lossText_ = loss->Content1;
}

void EventDemonUICtrl::OnLanguageChange() {
  EventWindow::OnLanguageChange();
  text_content1->SetText(Loss());
}

// Lost hit points are told as so many; for all else the text knows how much it is.
std::string EventDemonUICtrl::Loss() const {
  auto& texts = LanguageManager::Get();
  auto* goods = Tables().Goods_food().GetBeanById(mLoseid_);
  if (!goods || goods->Values.empty()) return texts.GetLanguageByTID(lossText_);
  auto change = TableTool::Goods_goods::GetGoodData(goods->Values[0]);
  if (change.goodType != "HPMax%") return texts.GetLanguageByTID(lossText_);
  const ValueBase now = GameLogic::Self() ? GameLogic::Self()->m_EntityData->attribute.HPValue : ValueBase();
  // The loss is worked out on a copy, so the hero keeps the health until the bargain is signed. If
  // 1000 would become 800, the text is given 200.
  ValueBase then = now;
  then.UpdateValuePercent(change.value);  // of what the hero has without bonuses
  return texts.GetLanguageByTID(lossText_, now.Value() - then.Value());
}

// --- the angel with the videos ---

void EventAdUICtrl::OnInit() {
  Left_->Button->onClick = [this] { Take(skills_[0]); };
  Right_->Button->onClick = [this] { Take(skills_[1]); };
}

void EventAdUICtrl::Take(int skill) {
  Film(-7, "playerADangel_button", [entry = mFormid_, skill] { TakeSkill(GameFormManager::AngelSkill, entry, skill); });
}

void EventAdUICtrl::Offer() {
  auto* hero = GameLogic::Hero();
  std::vector<int> nine = hero ? hero->GetFirstSkill9() : std::vector<int>();
  // Without a hero the list is empty, so the lambda that asks the hero is not run.
  std::erase_if(nine, [&](int skill) { return hero->HasLearned(skill); });
  mFormid_ = Draw(GameFormManager::AngelSkill);
  // Each side draws from its own half. Of five skills the left gets one of the first two and the
  // right one of the last three; a single skill goes to the right, the left card is hidden and the
  // right one moves to the middle.
  int count = int(nine.size()), half = count / 2;
  skills_[0] = half > 0 ? nine[size_t(GameLogic::Random(0, half))] : 0;
  skills_[1] = count > 0 ? nine[size_t(GameLogic::Random(half, count))] : 0;
  for (int side : {0, 1}) {
    EventSkillCard& card = side ? *Right_ : *Left_;
    card.GetObject().SetActive(skills_[side] > 0);
    card.skill = skills_[side];
  }
  PlaceRight(*Left_, *Right_);
}

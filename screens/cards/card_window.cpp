/*
 * Lays out the cards and plays the draw of one. InitUI fills the grid; OnClickUpgrade asks for the
 * price and Draw then changes the saved cards at once and builds the whole light show as one
 * sequence. While that runs, the cells still hold the old cards and randomcard_ the new one, which
 * is how Reveal can tell a first draw. draw_ holds what must be undone, and ends when the show is
 * over or the window closes. The level-up window follows, and DrawIsOver brings the table up to
 * date.
 */
#include "screens/cards/card_window.h"

#include <algorithm>

#include "core/chance.h"
#include "core/notify_const.h"
#include "core/platform_helper.h"
#include "core/report.h"
#include "core/text.h"
#include "engine/numbers.h"
#include "media/sound_manager.h"
#include "save/growth.h"
#include "screens/cards/card_level_up.h"
#include "screens/guide/guide_manager.h"
#include "screens/main/currency_fly.h"
#include "screens/main/purse.h"
#include "tables/characters.h"
#include "tables/registry.h"
#include "tables/skills.h"
#include "ui/grid.h"
#include "ui/ui_resource_creator.h"
#include "ui/window_ui.h"

using namespace engine;
using LocalSave::Refusal;
using Vyx::Util::Utils::FormatString;

namespace {

constexpr size_t kMostCards = 16;
constexpr int kColumns = 3, kTour = 2;
constexpr float kAcross = 214, kDown = 201, kMostDown = 236;  // from one card to the next

// The light stays so long after its move number `step`: twelve quick ones, then it slows down.
constexpr int kMoves = 20, kQuick = 12, kCurve = 100022;
float StaysFor(int step) {
  constexpr float kLeast = 0.07f, kMore = 0.2f;
  if (step < kQuick) return kLeast;
  const Curve& curve = Tables().Curve_curve().GetCurve(kCurve);
  // Step 12 reads the curve at 0 and step 19, the last, at 0.875. A curve value of 0.5 gives 0.17
  // seconds; a negative one can't go below kLeast.
  return std::max(curve.At(float(step - kQuick) * 0.125f) * kMore + kLeast, kLeast);
}

}  // namespace

void CardUICtrl::OnInit() {
  Button_Upgrade->onClick = {this, &CardUICtrl::OnClickUpgrade};
  mGoldCtrl->SetCurrencyType(TableTool::Gold);
  for (Object* part : {Title.get(), cardparent.get()}) {
    // The shift is taken from the present position, so it must be done once: from OnOpen the parts
    // would sink further each time.
    part->GetRect()->SetAnchoredPosition(part->GetRect()->AnchoredPosition() -
                                         Vec2{0, PlatformHelper::GetFringeHeight()});
  }
}

void CardUICtrl::OnOpen() {
  HideLight();
  mInfoCtrl->Show(false);
  UpdateButton();
  InitUI();
}

void CardUICtrl::OnHandleNotification(const Notification& note) {
  if (note == NotifyConst::PUB_UI_UPDATE_CURRENCY) UpdateButton();
}

// --- the table ---

void CardUICtrl::InitUI() {
  constexpr float kApart = 0.02f, kUntilTour = 0.5f;
  std::vector<LocalSave::CardOne*> cards = LocalSave::GetCardsList();
  // Cards beyond the sixteenth get no cell. CellOf does not find them, and its callers go on
  // without one.
  shown_ = std::min(cards.size(), kMostCards);
  while (mCardList_.size() < shown_) {
    auto* made = UIResourceCreator::Get<CardOneCtrl>(CardOneCtrl::kTemplate, cardparent.get());
    made->GetObject().name = "Card" + ToText(mCardList_.size());
    made->Event_Click = {this, &CardUICtrl::OnClickCard};
    mCardList_.push_back(made);
  }
  Grid grid{kColumns, {kAcross, kDown}, {-kAcross, 0}};
  // At least one row, so that an empty list does not divide by zero.
  float rows = float(std::max(grid.Rows(int(shown_)), 1)), room = cardparent->GetRect()->Height() / rows;
  // The rows share the height, but stand between 201 and 236 apart. Three rows in 660 get 220
  // each, and the first lies 220 above the middle.
  grid.step.y = std::clamp(room, kDown, kMostDown);
  grid.first.y = (rows - 1) * grid.step.y / 2;
  // Where even 201 is too much, the table shrinks: with room for 150 a row the scale is about
  // 0.75.
  float scale = std::min(1.f, room / kDown);
  cardparent->SetLocalScale({scale, scale, 1});
  for (size_t i = 0; i < mCardList_.size(); ++i) {
    CardOneCtrl& cell = *mCardList_[i];
    cell.GetObject().SetActive(i < shown_);
    if (i >= shown_) continue;
    grid.Place(cell.GetObject(), int(i));
    // A draw that was broken off by closing can leave a card grown, as ShowDrawn did not get to
    // set it back.
    cell.GetObject().SetLocalScale({1, 1, 1});
    cell.InitCard(*cards[i]);
    cell.Deal(kApart * float(i));
  }
  // Until the timeline sets this, a touch on the upgrade button only hides the bubble.
  bInitOver_ = false;
  Timeline().Wait(kApart * float(shown_)).Call([this] { bInitOver_ = true; }).Wait(kUntilTour).Call([this] {
    GuideManager::Get().mCard.GoNext(kTour, *Button_Upgrade->GetObject().GetRect());
  });
}

void CardUICtrl::OnClickCard(CardOneCtrl& cell) {
  const LocalSave::CardOne& card = cell.carddata();
  const Object& below = cell.Text_Name->GetObject();  // so that the bubble leaves the card free
  auto& texts = LanguageManager::Get();
  if (!card.Unlock()) {
    cell.Shake();
    return mInfoCtrl->Init(below, "?", texts.GetLanguageByTID("CardUI_Lock"));
  }
  std::vector<std::string> values;
  // HasNumbers is asked before data() is read and is false without a row. The text then gets no
  // values.
  for (size_t i = 0; HasNumbers(card) && i < card.data()->BaseAttributes.size(); ++i) {
    values.push_back(card.GetNextAttribute(int(i)));
  }
  mInfoCtrl->Init(below, texts.GetLanguageByTID(FormatString("宝物名称{0}", card.CardID)),
                  texts.GetLanguageByTID(FormatString("宝物描述{0}", card.CardID), values));
}

CardOneCtrl* CardUICtrl::CellOf(int cardid) const {
  // Only the shown cells are searched: the hidden ones keep the card that they had last.
  for (size_t i = 0; i < shown_; ++i) {
    if (mCardList_[i]->carddata().CardID == cardid) return mCardList_[i].get();
  }
  return core::Reported("CardUICtrl", "GetCardIndex[{0}] is not found.", cardid);
}

// --- the counter ---

// The next price stands there once all is over.
void CardUICtrl::UpdateButton() {
  // A notice about the currency can come in the middle of a draw. It is passed over, and
  // DrawIsOver calls this again.
  if (!draw_.Empty()) return;
  Refusal why = LocalSave::CanDrawCard();
  // Too little gold leaves the button in place, for Afford to deal with on a touch. The other
  // refusals put the notice there instead.
  bool open = why == Refusal::None || why == Refusal::Price;
  Text_UpgradeCount->Set("CardUI_UpgradeCount", LocalSave::Card_GetRandomCount());
  Text_Content->GetObject().SetActive(why != Refusal::Highest);
  Text_Notice->GetObject().SetActive(!open);
  Button_Upgrade->GetObject().SetActive(open);
  if (why == Refusal::Highest) Text_Notice->Set("equip_max");
  if (why == Refusal::Level) Text_Notice->Set("CardUI_UpgradeLevel", LocalSave::Card_GetNeedLevel());
  mGoldCtrl->SetValue(LocalSave::Card_GetRandomGold());
  mGoldCtrl->UseTextRed();
}

void CardUICtrl::OnClickUpgrade() {
  mInfoCtrl->Show(false);
  if (bInitOver_) Afford(LocalSave::CardPrice(), {this, &CardUICtrl::Draw});
}

// --- a draw ---

void CardUICtrl::Draw() {
  // Draw is handed to Afford as a callback, so the window and the draw are looked at afresh when
  // it is called.
  if (!IsOpen() || !draw_.Empty()) return;
  GuideManager::Get().mCard.CurrentOver(kTour);
  // Read before DrawCard, because the price belongs to the state of the cards and the flying gold
  // has to show what this draw cost.
  int price = LocalSave::Card_GetRandomGold();
  WindowUI::ShowMask(true);
  // From here draw_ is not empty, which holds back both a second draw and UpdateButton. It must be
  // filled before DrawCard changes anything.
  draw_.Add([] { WindowUI::ShowMask(false); });
  draw_.Add(*this, {[this] { HideLight(); }});
  const LocalSave::CardOne* card = LocalSave::DrawCard();
  // End comes first: it lifts the mask, and UpdateButton does nothing while draw_ still holds a
  // step.
  if (!card) return draw_.End(), UpdateButton();
  randomcard_ = *card;
  CurrencyFlyCtrl::UseCurrency(TableTool::Gold, price, Button_Upgrade->GetObject().Position(), {});

  constexpr int kBlinks = 6;
  constexpr float kBlink = 0.2f, kSeen = 0.5f;
  // Handed to draw_, so that closing the window also stops the steps that are still to come.
  Sequence& run = draw_.Kill(Sequence::Make(this).Unscaled());
  for (int step = 0; step < kMoves; ++step) run.Call({this, &CardUICtrl::MoveLight}).Wait(StaysFor(step));
  run.Call({this, &CardUICtrl::Land});
  // The number of blinks is even, so after 1.2 seconds the light is on again, as Land left it.
  for (int i = 0; i < kBlinks; ++i) run.Wait(kBlink).Call({this, &CardUICtrl::Blink});
  run.Call({this, &CardUICtrl::Reveal}).Wait(kSeen).Call({this, &CardUICtrl::ShowDrawn});
}

void CardUICtrl::HideLight() {
  for (Object* part : {Shade.get(), randomobj.get(), Sparks.get()}) part->SetActive(false);
}

void CardUICtrl::MoveLight() {
  constexpr int kTick = 1000005;
  SoundManager::Get().PlayUI(kTick);
  // Each stop is picked by chance without regard to the drawn card, and the same card may come
  // twice in a row. Land is what shows the result.
  CardOneCtrl& cell = *mCardList_[size_t(GameLogic::Random(0, int(shown_)))];
  LightUp(cell);
  cell.Rise();
}

// Above the shade lies the light, and on it the card.
void CardUICtrl::LightUp(CardOneCtrl& cell) {
  randomobj->GetRect()->SetAnchoredPosition(cell.GetObject().GetRect()->AnchoredPosition());
  for (Object* part : {Shade.get(), randomobj.get()}) part->SetActive(true), part->SetLast();
  cell.GetObject().SetLast();
}

// A card that has no place on the table leaves the light where it is.
void CardUICtrl::Land() {
  constexpr int kLands = 1000007;
  constexpr float kGrown = 1.05f, kGrows = 0.12f;
  SoundManager::Get().PlayUI(kLands);
  CardOneCtrl* cell = CellOf(randomcard_.CardID);
  if (!cell) return;
  LightUp(*cell);
  Sparks->GetRect()->SetAnchoredPosition(cell->GetObject().GetRect()->AnchoredPosition());
  // After LightUp, which has put the card on top; otherwise the card would cover the sparks.
  Sparks->SetLast();
  Sequence& grows = draw_.Kill(Sequence::Make(this).Unscaled());
  grows.Append(Pop(cell->GetObject(), 1, kGrown, kGrows)).Join(Pop(*Sparks, 0.4f, 1, kGrows).Ease(Ease::OutBack));
}

void CardUICtrl::Blink() { randomobj->SetActive(!randomobj->Active()); }

// A new card turns over alone: the light would shine through it.
void CardUICtrl::Reveal() {
  CardOneCtrl* cell = CellOf(randomcard_.CardID);
  // The cell still has the card from before the draw, so an open one was owned already and needs
  // no turning.
  if (!cell || cell->carddata().Unlock()) return;
  randomobj->SetActive(false);
  cell->TurnOver(randomcard_);
}

void CardUICtrl::ShowDrawn() {
  CardOneCtrl* cell = CellOf(randomcard_.CardID);
  if (cell) cell->GetObject().SetLocalScale({1, 1, 1});
  // Ended before the next window opens, or the mask would still block touches and the light would
  // stay on.
  draw_.End();
  WindowUI::Show<CardLevelUpProxy>(WindowID_CardLevelUp, {randomcard_}, {this, &CardUICtrl::DrawIsOver});
}
void CardUICtrl::DrawIsOver() {
  UpdateButton();
  // The cell gets its new level only now, so the number on the table does not change behind the
  // light. A new card has it since Reveal and just repeats the jump.
  if (CardOneCtrl* cell = CellOf(randomcard_.CardID)) cell->RaiseLevel(randomcard_);
}

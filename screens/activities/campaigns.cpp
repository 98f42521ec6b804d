/*
 * Runs the two campaign windows: one with a card for each kind of campaign, and one with a tab for
 * each kind, where gifts are taken and things exchanged. A card stores its type in the saved
 * activity data and opens the second window, which reads it from there to choose the tab. Show
 * then picks one of three pages: the gift panel for downloads and logins, the list of chapter
 * prizes, or the list of exchanges. Taking something changes the saved data first; the page is
 * then drawn from it again, and the reward window follows.
 */
#include "screens/activities/campaigns.h"

#include <algorithm>

#include "engine/numbers.h"
#include "engine/sequence.h"
#include "media/resource_manager.h"
#include "media/sound_manager.h"
#include "save/equips.h"
#include "save/gifts.h"
#include "save/stage.h"
#include "screens/equip/equip_row.h"
#include "ui/grid.h"
#include "ui/rows.h"
#include "ui/window_ui.h"

using namespace engine;
using LocalSave::Campaigns, LocalSave::mActivity;
using State = ActivityRewardDrawState;

namespace {

std::shared_ptr<Sprite> PictureOf(const ActivityItemData& data) {
  // Splits "sheet/name" at the first slash. Without a slash the whole text is the sheet and the
  // name is empty; the min keeps substr from starting past the end.
  size_t slash = std::min(data.Image.find('/'), data.Image.size());
  return ResourceManager::GetSprite(data.Image.substr(0, slash),
                                    data.Image.substr(std::min(slash + 1, data.Image.size())));
}

// The thing that stands for it in cells and in the window that tells what it is.
LocalSave::EquipOne ThingOf(const ActivityItemData& data, ActivityDrawItem::Side side) {
  constexpr int kDiamonds = 10000, kGold = 10001, kKeys = 10002, kLargeChest = 10003;
  switch (data.Type) {
    case ActivityItemType::Coin:
      return LocalSave::GetNewEquipByID(kGold, data.Count);
    case ActivityItemType::Gem:
      return LocalSave::GetNewEquipByID(kDiamonds, data.Count);
    // A key means different things on the two sides: as a cost it is shown as keys, as a prize as
    // the large chest.
    case ActivityItemType::Key:
      return LocalSave::GetNewEquipByID(side == ActivityDrawItem::Side::Cost ? kKeys : kLargeChest, data.Count);
    // A hero is shown by its seal, and as one piece whatever the count says.
    case ActivityItemType::Role:
      return LocalSave::GetNewEquipByID(LocalSave::SealOf(data.Id), 1);
    default:
      return LocalSave::GetNewEquipByID(data.Id, data.Count);
  }
}

// What has been taken is the player's already.
void ShowTaken(const ActivityItemData& prize, Callback<void()> then) {
  WindowUI::Show<GiftRewardProxy>(WindowID_ActivityDrawItem, {{ThingOf(prize, ActivityDrawItem::Side::Prize)}},
                                  std::move(then));
}

}  // namespace

// --- a cell ---

void ActivityDrawItem::Init(const ActivityItemData& data, Side side) {
  Cell->NewInit(std::make_shared<LocalSave::EquipOne>(ThingOf(data, side)));
  // Picture and count are set after NewInit, so that the campaign's own picture stands in the cell
  // and not the one of the thing it was filled with.
  Cell->Image_Icon->SetSprite(PictureOf(data));
  Cell->Image_Type->SetEnabled(false);
  Cell->Text_Level->SetText("x" + ToText(data.Count));
  // A cost shows its number even when it is 1; a prize only from 2 up.
  Cell->ShowLevel(side == Side::Cost || data.Count > 1);
  Cell->OnClickEvent = [](EquipOneCtrl& cell) {
    using Proxy = EquipInfoModuleProxy;
    WindowUI::Show<Proxy>(WindowID_EquipInfo, {cell.equipdata, Proxy::InfoType::ePrize});
  };
  // Remembered once, at the first Init: a later one may find the text still in the colour of
  // SetShort. SetShort reads this value, so it must not be called before Init.
  if (!countColour_) countColour_ = Cell->Text_Level->GetColour();
  SetShort(false);
  SetState(State::CanDraw);
  SetChosen(false, false);
}

void ActivityDrawItem::SetState(State state) {
  // Indexed by the value of the state, so the three numbers have to follow the order of the enum.
  constexpr float kPale[] = {0.42f, 1, 0.62f};
  const bool taken = state == State::HasDraw;
  Cell->mCanvasGroup->alpha = kPale[size_t(state)];
  if (taken) Cell->ShowLevel(false);
  // Not each cell has the mark for what has been taken. Where it is there, its scale is reset, in
  // case a Stamp was broken off halfway.
  if (!Taken) return;
  Taken->SetActive(taken);
  Taken->SetLocalScale({1, 1, 1});
}

void ActivityDrawItem::SetChosen(bool next, bool waits) {
  if (Chosen) Chosen->SetActive(next);
  Cell->mRedCtrl->SetType(RedNodeType::eRedEmpty);
  Cell->mRedCtrl->SetValue(waits);
}

void ActivityDrawItem::SetShort(bool lacking) {
  Cell->Text_Level->SetColour(lacking ? Colour::Hex(0xff8f9d) : *countColour_);
}

void ActivityDrawItem::Stamp() {
  constexpr int kThud = 5000005;
  // The mark falls from 1.8 times its size to 1 in 0.12 seconds; the sound comes as it lands, and
  // then the whole cell gives way to 0.9 and springs back. Unlike SetState, this needs Taken to be
  // there.
  Taken->SetLocalScale({1.8f, 1.8f, 1});
  Sequence::Make(this)
      .Append(ScaleTo(*Taken, 1, 0.12f).Ease(Ease::InQuad))
      .Call([] { SoundManager::Get().PlayUI(kThud); })
      .Append(ScaleTo(GetObject(), 0.9f, 0.05f))
      .Append(ScaleTo(GetObject(), 1, 0.16f).Ease(Ease::OutBack))
      .Unscaled();
}

// --- window 97 ---

namespace {

constexpr int kExchangeLevel = 3;  // until then nobody has anything to give

// What calls a player there: a hero that is still to be had, else what comes next, else the last.
const ActivityItemData* BestOf(ActivityType type) {
  // Sorts the prizes of a kind into those left and those taken, then chooses. The result points
  // into the campaign tables and is null only when the kind has no prizes. Exchange offers all
  // count as left, even those that are used up.
  const ActivityRewardConfig& all = Campaigns();
  std::vector<const ActivityItemData*> left, taken;
  if (type == ActivityType::Exchange) {
    for (const ActivityExchangeData& offer : all.ExchangeItems) left.push_back(&offer.item3);
  } else if (type == ActivityType::Challenge) {
    for (const ActivityItemData& prize : all.ChanllengeRewards) {
      auto [chapter, level] = prize.GetRoom();
      (mActivity().ChapterCanDraw(chapter, level) == State::HasDraw ? taken : left).push_back(&prize);
    }
  } else {
    const bool login = type == ActivityType::Login;
    // The first download gift counts as taken from the start, so the number is 1, or 2 once
    // hasDrawDiamond is 1. ActivityPanel::Next counts in the same way, and the two have to agree.
    const size_t had =
        login ? size_t(std::max(mActivity().loginCount, 0)) : 1 + size_t(mActivity().hasDrawDiamond == 1);
    const auto& prizes = login ? all.LoginRewards : all.DownloadRewards;
    for (size_t i = 0; i < prizes.size(); ++i) (i < had ? taken : left).push_back(&prizes[i]);
  }
  // With a coin, a gem and a hero left, the hero is chosen although it comes last; without the
  // hero it would be the coin.
  auto hero = std::ranges::find(left, ActivityItemType::Role, &ActivityItemData::Type);
  if (hero != left.end()) return *hero;
  return !left.empty() ? left.front() : !taken.empty() ? taken.back() : nullptr;
}

}  // namespace

void ActivityMainUICtrl::OnInit() {
  for (size_t i = 0; i < ways.size(); ++i) {
    // The place in ways is the type, so the buttons must be in the order of ActivityType. The type
    // is stored before the window opens, because its OnOpen chooses the tab by it.
    ways[i]->onClick = [type = ActivityType(i)] {
      mActivity().type = type;
      WindowUI::ShowWindow(WindowID_ActivePanel);
    };
  }
}

void ActivityMainUICtrl::OnOpen() {
  constexpr float kCard = 206, kTitle = 103, kEach = 0.04f;
  const bool trades = LocalSave::GetLevel() >= kExchangeLevel;
  // Four cards need 103 + 824 + 16 = 943; without the exchange three need 737.
  Panel->GetRect()->SetSize({Panel->GetRect()->Width(), kTitle + kCard * float(trades ? 4 : 3) + 16});
  Sequence& drop = Timeline();
  for (size_t i = 0; i < ways.size(); ++i) {
    Object& card = ways[i]->GetObject();
    card.SetActive(trades || ActivityType(i) != ActivityType::Exchange);
    if (const ActivityItemData* best = BestOf(ActivityType(i))) {
      card.Find("Card/Picture")->Get<Image>()->SetSprite(PictureOf(*best));
    }
    Object& shown = *card.Find("Card");
    // Each card unfolds from no height, 0.04 seconds after the one before: at 0.06, 0.10, 0.14 and
    // so on.
    shown.SetLocalScale({0.8f, 0, 1});
    drop.Insert(0.06f + kEach * float(i), ScaleTo(shown, 1, 0.22f).Ease(Ease::OutBack));
  }
}

// --- window 98: gifts ---

namespace {

constexpr float kPanel = 984, kTabs = 126;

}  // namespace

const std::vector<ActivityItemData>& ActivityPanel::Rewards() const {
  // Just two kinds come to this panel; ActivityUICtrl::Show sends the other two to their own
  // lists.
  return type_ == ActivityType::Login ? Campaigns().LoginRewards : Campaigns().DownloadRewards;
}

size_t ActivityPanel::Next() const {
  const LocalSave::ActivityData& kept = mActivity();
  size_t taken =
      type_ == ActivityType::Login ? size_t(std::max(kept.loginCount, 0)) : 1 + size_t(kept.hasDrawDiamond == 1);
  // The index of the gift that is next, which is also how many have been taken. It equals the size
  // of the list when all are gone, so check it before indexing.
  return std::min(taken, Rewards().size());
}

size_t ActivityPanel::Waits() const {
  // How many gifts can be taken now, counted from the next one on: none at the end of the list,
  // one for a download or for the first login gift of a day, else as many as the gathered power
  // pays for.
  if (Next() >= Rewards().size()) return 0;
  LocalSave::ActivityData& kept = mActivity();
  return type_ != ActivityType::Login || kept.IsBeforeDay() ? 1 : size_t(kept.CanGetAwardTime());
}

bool ActivityPanel::EndsWithHero() const {
  return !Rewards().empty() && Rewards().back().Type == ActivityItemType::Role;
}

// A phone that was put away with it open comes back on another day.
void ActivityPanel::LookAgain() {
  // Runs twice a second while the window is open, so it draws anew only when the number differs
  // from the one ShowState kept.
  if (Active() && Waits() != waits_) ShowState();
}

// Two rows of gifts stand on it; more of them scroll.
float ActivityPanel::Height() const { return Rewards().size() > 5 ? kPanel : kPanel - 114; }

void ActivityPanel::Open(ActivityType type, Callback<void()> close) {
  type_ = type;
  close_ = std::move(close);
  const bool login = type == ActivityType::Login;
  btn_draw_active->onClick = {this, &ActivityPanel::Draw};
  text_content->Set(login ? "activity_login_content" : "activity_download_content");
  text_tip->Set(login ? "activity_login_tip" : "activity_download_tip");
  // If the last gift is a hero, that one is shown; else the player's own, by the weapon carried.
  Hero->InitWeapon(EndsWithHero() ? Rewards().back().Id : LocalSave::Equip_GetWeapon());
  Hero->Show(true);
  // Keeps the foot at the lower edge: the panel gets the same Height in ActivityUICtrl::Show. It
  // lies at -734 for the tall panel of 984 and at -620 for the one of 870.
  Foot->GetRect()->SetAnchoredPosition({0, 124 + kTabs - Height()});
  ShowState();
}

void ActivityPanel::ShowState() {
  constexpr float kFar = 186, kNear = 150, kMiddle = 0, kBeside = -98;
  LocalSave::ActivityData& kept = mActivity();
  const auto& rewards = Rewards();
  const size_t next = Next();
  const bool login = type_ == ActivityType::Login, all = next >= rewards.size(), today = login && kept.IsBeforeDay();
  // Kept for LookAgain, which compares against it.
  const size_t waits = waits_ = Waits();
  FillRows<ActivityDrawItem>(*copyItem, rewards.size(), [&](size_t i, ActivityDrawItem& cell) {
    cell.Init(rewards[i]);
    cell.SetState(i < next ? State::HasDraw : State::CanDraw);
    // With next at 3 and two waiting, cell 3 is framed and cells 3 and 4 get the red mark. The
    // numbers are unsigned, so i >= next has to be asked before the subtraction.
    cell.SetChosen(i == next, i >= next && i - next < waits);
  });

  // The next one stands on the podium. Who is the last gift stands beside it from the first day on; when all are
  // taken, there is only who came with them, or who has taken them.
  const bool hero = EndsWithHero(), beside = hero && !all;
  Last->SetActive(hero || all);
  Bubble->SetActive(!all);
  Prize->SetActive(!all);
  if (!all) {
    Image_Prize->SetSprite(PictureOf(rewards[next]));
    Text_Count->SetText(rewards[next].Count > 1 ? "x" + ToText(rewards[next].Count) : "");
  }
  Prize->GetRect()->SetAnchoredPosition({hero ? kBeside : kMiddle, Prize->GetRect()->AnchoredPosition().y});
  // The light comes from behind it.
  Prize->Parent()->Get<Image>()->SetSprite(ResourceManager::GetSprite("campaign", beside ? "stage" : "stage_middle"));
  TextStyle words = text_content->Style();
  words.alignX = beside ? AlignX::Left : AlignX::Centre;
  text_content->SetStyle(words);
  text_content->GetRect().SetAnchoredPosition({beside ? -82.f : 0, text_content->GetRect().AnchoredPosition().y});
  // The hero comes closer with each gift taken: after 2 of 6 it stands at 186 - 36 / 3 = 174. An
  // empty list would divide by zero, hence the check.
  const float come = rewards.empty() ? 0 : float(next) / float(rewards.size());
  Last->GetRect()->SetAnchoredPosition(
      {all ? kMiddle : kFar + (kNear - kFar) * come, Last->GetRect()->AnchoredPosition().y});
  if (all) Hero->Cheer();

  // Today's is free. Taking it throws away what was gathered for one more.
  const int gathered = today ? 0 : std::clamp(kept.power, 0, 999);
  const bool gathers = login && !all;
  power->SetActive(gathers);
  mPower->SetMax(LocalSave::ActivityData::kPower);
  // The bar stops at the full mark, while the text goes on counting up to 999.
  mPower->SetCurrent(std::min(gathered, LocalSave::ActivityData::kPower));
  mPower->SetText(ToText(gathered) + "/" + ToText(LocalSave::ActivityData::kPower));
  btn_draw_active->GetObject().GetRect()->SetAnchoredPosition({gathers ? 134.f : 0, 0});
  // All taken comes first, then the kind of campaign; a login day whose free gift is gone
  // overrides both with the offer to draw again.
  const char* says = all ? "activity_has_complete" : !login ? "activity_download_btn_active" : "activity_btn_draw";
  if (gathers && !today) says = "activity_draw_again";
  text_btn_draw->Set(says);
  // When all is taken the button stays alive, because Draw then closes the window.
  btn_draw_active->SetEnable(all || waits > 0);
  btn_draw_active->SetDisableTips(LanguageManager::Get().GetLanguageByTID("not_satisfled"));
}

void ActivityPanel::Draw() {
  const size_t next = Next();
  if (next >= Rewards().size()) return close_();
  // Place and prize are read before the draw, which moves Next on; the prize is copied, as it is
  // still needed for the reward window.
  const ActivityItemData prize = Rewards()[next];
  auto got = type_ == ActivityType::Login ? mActivity().DrawLogin() : mActivity().DrawDownload();
  // Nothing was given: just show how things stand now.
  if (!got) return ShowState();
  ShowState();
  // One further than the gift's index, because the first child is the template that the rows are
  // copied from.
  ActivityDrawItem& cell = *copyItem->Parent()->Children()[next + 1]->Get<ActivityDrawItem>();
  // ShowState has already marked the cell as taken. The mark is hidden again until the reward
  // window is closed, so that the stamp is seen to fall.
  cell.Taken->SetActive(false);
  ShowTaken(prize, {&cell, [&cell] { cell.Taken->SetActive(true), cell.Stamp(); }});
}

// --- window 98: chapters ---

void ActivityChapterBar::Init(const ActivityItemData& prize) {
  const auto [chapter, level] = prize.GetRoom();
  const State state = mActivity().ChapterCanDraw(chapter, level);
  const auto best = LocalSave::Stage::GetStageLayer(LocalSave::mStage().MaxLevel);
  const bool waits = state == State::CanDraw, taken = state == State::HasDraw;
  item->Init(prize);
  // A prize out of reach is drawn as if it could be taken, so it isn't paled; the paper, the bar
  // and the button tell the difference.
  item->SetState(taken ? State::HasDraw : State::CanDraw);
  text_condition->Set("activity_room", chapter, level);
  text_condition->SetColour(Colour::Hex(waits ? 0x3a2b3f : 0xffffff));
  Paper->SetActive(waits);
  Done->SetActive(taken);
  mProgress->fill->Get<Image>()->SetSprite(
      ResourceManager::GetSprite("ui", state == State::CanNotDraw ? "bar_blue" : "bar_green"));
  mProgress->SetMax(level);
  // Full once the room has been reached. Before that the bar counts rooms only if the best run
  // ended in the same chapter: for room 20 of chapter 2, a best of chapter 2, room 12 shows 12 of
  // 20, and a best in chapter 1 shows 0.
  mProgress->SetCurrent(state != State::CanNotDraw ? level : chapter == best.stage ? std::min(best.layer, level) : 0);
  exchangeBtn->GetObject().SetActive(!taken);
  exchangeBtn->SetEnable(waits);
  text_exchange->Set(waits ? "activity_chapter_draw" : "activity_chapter_notdraw");
  exchangeBtn->SetDisableTips(LanguageManager::Get().GetLanguageByTID("activity_chapter_notdraw"));
  mRedCtrl_ChangeBar->SetType(RedNodeType::eRedEmpty);
  mRedCtrl_ChangeBar->SetValue(waits);
}

// --- window 98: exchanges ---

void ActivityExchangeBar::Created() {
  ActivityDrawItem* cells[] = {item1.get(), item2.get(), item3.get()};
  for (int i = 0; i < 3; ++i) {
    Object& cell = cells[i]->GetObject();
    // Place and scale are noted before anything flies; Rest and Trade rely on them.
    home_[i] = {cell.GetRect()->AnchoredPosition(), cell.LocalScale()};
  }
}

void ActivityExchangeBar::Rest() {
  // The flight has to end first, or it would go on moving the cells after they are put back.
  if (flies_) flies_->Kill();
  ActivityDrawItem* cells[] = {item1.get(), item2.get(), item3.get()};
  for (int i = 0; i < 3; ++i) {
    cells[i]->GetObject().GetRect()->SetAnchoredPosition(home_[i].at);
    cells[i]->GetObject().SetLocalScale(home_[i].scale);
  }
}

void ActivityExchangeBar::Trade(Callback<void()> then) {
  constexpr float kFlight = 0.22f;
  // A flight that is still under way is broken off, so that this one starts from the proper
  // places.
  Rest();
  Sequence& flight = Sequence::Make(this).Unscaled();
  for (Object* cost : {&item1->GetObject(), &item2->GetObject()}) {
    flight.Insert(0, AnchoredMoveTo(*cost, home_[2].at, kFlight).Ease(Ease::InQuad));
    flight.Insert(0, ScaleTo(*cost, 0.3f, kFlight).Ease(Ease::InQuad));
  }
  // Once both costs have shrunk into the third cell, the prize pops from 1.25 times its scale back
  // to its own.
  flight.Append(Pop(item3->GetObject(), home_[2].scale.x * 1.25f, home_[2].scale.x, 0.2f));
  // The cells go home before the callback, so the bar is whole again when the reward window comes
  // up.
  flight.Call({this, [this, then] { Rest(), then(); }});
  // Kept so that Rest can stop it halfway.
  flies_ = &flight;
}

void ActivityExchangeBar::Init(size_t index) {
  // The bar may be filled again in the middle of a flight; without this its cells would stay where
  // they were.
  Rest();
  const ActivityExchangeData& offer = Campaigns().ExchangeItems[index];
  const bool can = mActivity().CanExchange(index);
  item3->Init(offer.item3);
  for (auto& [cell, cost] : {std::pair(&item1, &offer.item1), std::pair(&item2, &offer.item2)}) {
    const bool lacks = !LocalSave::Missing(cost->Cost()).empty();
    (*cell)->Init(*cost, ActivityDrawItem::Side::Cost);
    (*cell)->SetShort(lacks);
    // Has to follow the cell's Init, which sets it back to CanDraw.
    if (lacks) (*cell)->SetState(State::CanNotDraw);
  }
  Paper->SetActive(can);
  exchangeCount->Set("activity_exchange_surplus", mActivity().GetSurplus(index));
  exchangeCount->SetColour(Colour::Hex(can ? 0x3a2b3f : 0xd9cfe0));
  text_exchange->Set("activity_exchange_exchange");
  const bool diamonds = offer.item1.Type == ActivityItemType::Gem || offer.item2.Type == ActivityItemType::Gem;
  exchangeBtn->Get<Image>()->SetSprite(
      ResourceManager::GetSprite("ui", diamonds ? "button_small_blue" : "button_small_orange"));
  exchangeBtn->SetEnable(can);
  // If exchanges are left, it can only be the costs that are short; otherwise the offer is used
  // up.
  const char* why = mActivity().GetSurplus(index) > 0 ? "activity_exchange_short" : "activity_has_complete";
  exchangeBtn->SetDisableTips(LanguageManager::Get().GetLanguageByTID(why));
  m_RedCtrl_ExchangeBar->SetType(RedNodeType::eRedEmpty);
  m_RedCtrl_ExchangeBar->SetValue(can);
}

// --- window 98 ---

void ActivityUICtrl::OnInit() {
  uiChapterPanel->updatecallback = {this, &ActivityUICtrl::FillChapter};
  uiExchangePanel->updatecallback = {this, &ActivityUICtrl::FillExchange};
  mTabs->onChoose = Bound(this, [this](int tab) {
    // The new type is stored before Show and OnLanguageChange, as the latter reads it from there;
    // the old one is kept to tell from which side the page slides in.
    const int before = int(std::exchange(mActivity().type, ActivityType(tab)));
    Show(tab);
    OnLanguageChange();
    SlideIn(tab - before);
  });
}

void ActivityUICtrl::OnOpen() {
  constexpr float kWaves = 5, kBadges = 0.5f;
  // The tab is also there below the level if the exchange is already the chosen type, or the
  // window would open on a tab that is hidden.
  const bool trades = LocalSave::GetLevel() >= kExchangeLevel || mActivity().type == ActivityType::Exchange;
  mTabs->Tab(int(ActivityType::Exchange)).GetObject().SetActive(trades);
  mTabs->Choose(int(mActivity().type));
  Timeline().Wait(kWaves).Call({this, &ActivityUICtrl::Wave}).Loop();
  auto look = [this] { ShowBadges(), uiPanel->LookAgain(); };
  Timeline().Wait(kBadges).Call({this, look}).Loop();
}

// From the side on which its tab lies.
void ActivityUICtrl::SlideIn(int way) {
  constexpr float kFar = 70, kTime = 0.15f;
  for (Component* page : {static_cast<Component*>(uiPanel.get()), static_cast<Component*>(uiChapterPanel.get()),
                          static_cast<Component*>(uiExchangePanel.get())}) {
    Object& one = page->GetObject();
    // The goal is x = 0 and not where the page is now, so a slide that was cut short leaves no
    // shift behind.
    const Vec2 place{0, one.GetRect()->AnchoredPosition().y};
    // Only the sign of the way counts: from tab 0 to tab 3 the page starts at +70, back again at
    // -70, and with no change it stays in place.
    one.GetRect()->SetAnchoredPosition({kFar * float((way > 0) - (way < 0)), place.y});
    Timeline().Append(AnchoredMoveTo(one, place, kTime));
  }
}

void ActivityUICtrl::Wave() {
  // The hero is hidden on the list pages and while gifts without a hero are left.
  if (uiPanel->Hero->GetObject().Active()) uiPanel->Hero->Cheer();
}

// A new day may begin, too.
void ActivityUICtrl::ShowBadges() {
  for (int i = 0; i < mTabs->Count(); ++i) {
    mTabs->Tab(i).mRedNode->SetType(RedNodeType::eRedEmpty);
    mTabs->Tab(i).mRedNode->SetValue(mActivity().Waits(ActivityType(i)));
  }
}

void ActivityUICtrl::Show(int tab) {
  constexpr Colour kInk = Colour::Hex(0x3a2b3f), kPale = Colour::Hex(0xd9cfe0);
  for (int i = 0; i < mTabs->Count(); ++i) {
    mTabs->Tab(i).GetObject().Find("Text")->Get<Label>()->SetColour(i == tab ? kInk : kPale);
  }
  ShowBadges();
  const ActivityType type = ActivityType(tab);
  const bool chapters = type == ActivityType::Challenge, trades = type == ActivityType::Exchange;
  uiPanel->GetObject().SetActive(!chapters && !trades);
  uiChapterPanel->GetObject().SetActive(chapters);
  uiExchangePanel->GetObject().SetActive(trades);
  text_list->GetObject().SetActive(chapters || trades);
  // Back to full height first, since the gift page may have made the panel lower; the lists need
  // all of it.
  Panel->GetRect()->SetSize({Panel->GetRect()->Width(), kPanel});
  if (trades) return uiExchangePanel->Show(int(Campaigns().ExchangeItems.size()));
  if (!chapters) {
    uiPanel->Open(type, {this, [this] { CloseWindow(); }});
    return Panel->GetRect()->SetSize({Panel->GetRect()->Width(), uiPanel->Height()});
  }
  const auto& prizes = Campaigns().ChanllengeRewards;
  uiChapterPanel->Show(int(prizes.size()));
  // What was taken last stands above what comes next.
  auto left = std::ranges::find_if(prizes, [](const ActivityItemData& prize) {
    auto [chapter, level] = prize.GetRoom();
    return mActivity().ChapterCanDraw(chapter, level) != State::HasDraw;
  });
  // One above the first that isn't taken: if that is entry 4, the list goes to 3. If all are
  // taken, find_if gives the end and the list goes to the last entry; the max keeps it at 0 when
  // the first is still open.
  uiChapterPanel->infinity->ScrollToItem(int(std::max<ptrdiff_t>(left - prizes.begin() - 1, 0)));
}

void ActivityUICtrl::OnLanguageChange() {
  // In the order of ActivityType, which is used as the index.
  constexpr const char* kTitles[] = {"activity_download_title", "activity_login_title", "activity_challenge_title",
                                     "activity_exchange_title"};
  const ActivityType type = mActivity().type;
  text_title->Set(kTitles[size_t(type)]);
  text_list->Set(type == ActivityType::Exchange ? "activity_exchange_tip" : "activity_challenge_tip");
  if (type == ActivityType::Challenge) return uiChapterPanel->Refresh();
  if (type == ActivityType::Exchange) return uiExchangePanel->Refresh();
  uiPanel->ShowState();
}

void ActivityUICtrl::FillChapter(int entry, ActivityChapterBar& bar) {
  bar.Init(Campaigns().ChanllengeRewards[size_t(entry)]);
  // The entry is captured by value, and each filling sets the handler anew, so a bar that gets
  // another entry draws that one.
  bar.exchangeBtn->onClick = Bound(this, [this, entry] {
    if (mActivity().DrawChapter(size_t(entry))) {
      ShowTaken(Campaigns().ChanllengeRewards[size_t(entry)], {});
    }
    // Also when the draw failed, so that the bar shows the state as it is.
    uiChapterPanel->Refresh();
  });
}

void ActivityUICtrl::FillExchange(int entry, ActivityExchangeBar& bar) {
  bar.Init(size_t(entry));
  bar.exchangeBtn->onClick = Bound(this, [this, entry, &bar] {
    if (bar.Trades()) return;  // the second half of a double tap
    // The exchange is done in the saved data before anything moves; the flight only shows it.
    const bool traded = mActivity().Exchange(size_t(entry)).has_value();
    uiExchangePanel->Refresh();  // one may have taken what another needs
    if (!traded) return;
    // Must come after the Refresh, which fills the bars again and so would end the flight through
    // Rest.
    bar.Trade(Bound(this, [this, entry] {
      // The window may have been closed during the flight. The exchange holds all the same, only
      // the reward window is left out.
      if (!IsOpen()) return;
      ShowTaken(Campaigns().ExchangeItems[size_t(entry)].item3, {});
    }));
  });
}

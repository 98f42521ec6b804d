/*
 * Shows the achievements by chapter, a page for each chapter that has some, with a line of cups
 * above a sorted list of rows. The window fills its pages through mScrollInt, and a page fills its
 * cups and rows from the tables and the save. A prize is claimed from a row's button or its cup;
 * both end in AchieveItemCtrl::Take, which claims first and animates after. onTaken then tells the
 * window to count the waiting prizes again for its arrows.
 */
#include "screens/achieve/achieve_window.h"

#include <algorithm>

#include "battle/battle_module_data.h"
#include "core/text.h"
#include "engine/numbers.h"
#include "media/resource_manager.h"
#include "media/sound_manager.h"
#include "modes/challenge/achieve_condition.h"
#include "save/achieve.h"
#include "screens/main/purse.h"
#include "tables/chapters.h"
#include "tables/registry.h"
#include "tables/tasks.h"
#include "ui/grid.h"
#include "ui/rows.h"
#include "ui/window_ui.h"

using namespace engine;
using Vyx::Util::Utils::FormatString;

namespace {

constexpr int kTakenSound = 1000011;

// An id without a row in the table gives 0, which AchieveKindCtrl::Init clamps to the first tile.
int TypeOf(int achieveid) {
  const auto* row = Tables().Achieve_Achieve().GetBeanById(achieveid);
  return row ? row->CondType : 0;
}
// Finished but not yet taken: the state in which a row offers its button and a cup hops.
bool Waits(int id) { return LocalSave::Achieve_IsFinish(id) && !LocalSave::Achieve_Isgot(id); }

// What can be taken comes first, what has been taken last.
bool Before(int a, int b) {
  // Ranks are 0 for waiting, 1 for unfinished and 2 for taken; the id decides between equals. With
  // 5 taken, 6 unfinished and 7 waiting, the order is 7, 6, 5.
  auto rank = [](int id) { return LocalSave::Achieve_Isgot(id) ? 2 : LocalSave::Achieve_IsFinish(id) ? 0 : 1; };
  return std::pair(rank(a), a) < std::pair(rank(b), b);
}

// Runs are made in the chosen chapter, for what is not finished there.
bool HasRuns(int stage) {
  auto open = [](int id) { return !LocalSave::Achieve_IsFinish(id); };
  return stage == BattleModuleData::Get().Level_CurrentStage() &&
         std::ranges::any_of(Tables().Achieve_Achieve().GetStageList(stage, false), open);
}

}  // namespace

void AchieveKindCtrl::Init(int type) {
  constexpr const char* kTiles[] = {"tile_red", "tile_blue", "tile_teal", "tile_violet", "tile_orange", "tile_green"};
  Image_Icon->SetSprite(ResourceManager::GetSprite("achieve", "kind" + ToText(type)));
  // Types from 1001 to 1006 have a tile each, so 1003 takes index 2, the teal one. Types outside
  // that range get the nearest end instead of reading past the array.
  Image_Tile->SetSprite(ResourceManager::GetSprite("ui", kTiles[size_t(std::clamp(type - 1001, 0, 5))]));
}

// --- cups ---

void AchieveCupCtrl::Created() {
  // The shake turns Body, not the whole object, whose place and scale belong to ShowCups and Init.
  Body->Get<ButtonCtrl>()->onClick = [this] {
    Play(ShakeTurn(*Body, 0.4f, 10));
    onTouch();
  };
}
void AchieveCupCtrl::Init(int achieveid) {
  bool finished = LocalSave::Achieve_IsFinish(achieveid), waits = Waits(achieveid);
  Image_Cup->SetSprite(ResourceManager::GetSprite("achieve", finished ? "cup" : "cup_stone"));
  Image_Icon->SetSprite(ResourceManager::GetSprite("achieve", "kind" + ToText(TypeOf(achieveid))));
  Image_Icon->SetColour(finished ? Colour{1, 1, 1, 1} : Colour{0.62f, 0.58f, 0.68f, 1});
  Glow->SetActive(waits);
  // Cups are set up again after every claim, perhaps in the middle of a hop or a drop. The old
  // movement has to end before Body is put back, or it would go on moving it.
  moves_.End();
  Body->GetRect()->SetAnchoredPosition({0, 0});
  Body->SetLocalScale({1, 1, 1});
  // The lasting size sits on the outer object, so the squash of Body in Hop and Drop multiplies
  // with it and can return to plain 1.
  GetObject().SetLocalScale(waits ? Vec3{1.12f, 1.12f, 1} : Vec3{0.94f, 0.94f, 1});
  if (waits) Hop();
}
void AchieveCupCtrl::Hop() {
  constexpr float kHop = 18, kUp = 0.16f, kBetween = 2;
  // Half of the pause stands at either end of the loop: a cup waits one second before its first
  // hop and two seconds between hops.
  moves_.Kill(Sequence::Make(this)
                  .Wait(kBetween / 2)
                  .Append(AnchoredMoveTo(*Body, {0, kHop}, kUp))
                  .Append(AnchoredMoveTo(*Body, {0, 0}, kUp).Ease(Ease::InQuad))
                  .Append(ScaleTo(*Body, {1.1f, 0.9f, 1}, 0.06f))
                  .Append(ScaleTo(*Body, {1, 1, 1}, 0.12f))
                  .Wait(kBetween / 2)
                  .Loop()
                  .Unscaled());
}
void AchieveCupCtrl::Drop(float after) {
  constexpr float kHeight = 190, kFalls = 0.16f;
  // Has to be read before End: Init leaves a movement in moves_ just for a waiting cup, and that
  // tells whether to hop again after landing.
  const bool hops = !moves_.Empty();
  moves_.End();
  Body->GetRect()->SetAnchoredPosition({0, kHeight});
  moves_.Kill(Sequence::Make(this)
                  .Wait(after)
                  .Append(AnchoredMoveTo(*Body, {0, 0}, kFalls).Ease(Ease::InQuad))
                  .Append(ScaleTo(*Body, {1.18f, 0.8f, 1}, 0.05f))
                  .Append(ScaleTo(*Body, {1, 1, 1}, 0.16f).Ease(Ease::OutBack))
                  .Call([this, hops] {
                    if (hops) Hop();
                  })
                  .Unscaled());
}

// --- a row ---

void AchieveOneCtrl::Fields(engine::Fields& f) {
  f(FIELDS(Text_Name, Text_Info, Text_Get, Button_Get, mProgressCtrl, mRedNode, mCanvasGroup, mKindCtrl, rewardparent,
           copyreward, gotparent, Paper, Ground));
}
void AchieveOneCtrl::Created() {
  // Reads mIndex_ at the time of the click, so the handler stays right when Init gives the row
  // another achievement.
  Button_Get->onClick = [this] { OnClickButton(mIndex_, *this); };
  mRedNode->SetType(RedNodeType::eRedCount);
  mRedNode->SetValue(1);
}

void AchieveOneCtrl::Init(int index, int achieveid) {
  mIndex_ = index;
  mAchieveID_ = achieveid;
  Refresh();
}

// A row has three looks: waiting, with paper, dark ink and the button; unfinished, with progress
// on the plain ground; and taken, faded and without rewards. Take calls this again on the same row
// right after a claim, so whatever one look switches on, the others must switch off.
void AchieveOneCtrl::Refresh() {
  constexpr Colour kInk = Colour::Hex(0x3a2b3f), kBrown = Colour::Hex(0x7a5f52), kPale = Colour::Hex(0xd9cfe0);
  const AchieveCondition condition(mAchieveID_);
  const bool finished = LocalSave::Achieve_IsFinish(mAchieveID_), taken = LocalSave::Achieve_Isgot(mAchieveID_);
  const bool waits = finished && !taken;
  mCanvasGroup->alpha = taken ? 0.6f : 1;
  mKindCtrl->Init(TypeOf(mAchieveID_));
  Text_Name->SetText(condition.GetName());
  Text_Name->SetColour(waits ? kInk : Colour{1, 1, 1, 1});
  Text_Info->SetText(condition.GetConditionString());
  Text_Info->SetColour(waits ? kBrown : kPale);
  Paper->SetActive(waits);
  Ground->SetActive(!waits);
  gotparent->SetActive(taken);
  rewardparent->SetActive(!taken);
  Button_Get->GetObject().SetActive(waits);
  mProgressCtrl->GetObject().SetActive(!finished && !taken);
  if (!finished) {
    // A maximum of at least 1 keeps the bar from dividing its progress by zero.
    mProgressCtrl->SetMax(std::max(condition.GetMax(), 1));
    mProgressCtrl->SetCurrent(condition.GetCurrent());
  }
  // The rewards of a taken row are hidden with rewardparent, so they need no filling.
  if (!taken) init_rewards();
}

// Lays the rewards out from left to right by their own widths, with x as the left edge of the next
// one. Widths of 60 and 80 put the centres at 30 and 122, since the second begins at 60 + 22. An
// achievement without a table row shows none.
void AchieveOneCtrl::init_rewards() {
  constexpr float kBetween = 22;
  constexpr Colour kInk = Colour::Hex(0x3a2b3f);
  const auto* row = Tables().Achieve_Achieve().GetBeanById(mAchieveID_);
  const auto rewards = row ? row->GetRewards() : std::vector<TableTool::DropData>();
  float x = 0;
  FillRows<GoldTextCtrl>(*copyreward, rewards.size(), [&](size_t i, GoldTextCtrl& one) {
    one.SetCurrencyType(TableTool::CurrencyType(rewards[i].id));
    // Type and amount are set before GetWidth is asked, so the width is that of what is shown.
    one.SetValue(rewards[i].count);
    one.text->SetColour(Waits(mAchieveID_) ? kInk : Colour{1, 1, 1, 1});
    one.GetObject().GetRect()->SetAnchoredPosition({x + one.GetWidth() / 2, 0});
    x += one.GetWidth() + kBetween;
  });
}

// --- a page ---

void AchieveItemCtrl::Created() { mInfinity->updatecallback = {this, &AchieveItemCtrl::UpdateChildCallBack}; }

void AchieveItemCtrl::Init(int stage) {
  // A claim on the former chapter may still have its call to InitUI pending, so it is ended before
  // the page changes its stage.
  taking_.End();
  mStageID_ = stage;
  Image_Board->SetSprite(ResourceManager::GetSprite(FormatString("stage{0:D2}", stage), "board"));
  Text_Stage->SetText(Tables().Stage_Level_stagechapter().GetChapterFullName(stage));
  InitUI();
}

// Builds the page anew from the save: sorts the list, sets up the cups, and makes the list 122
// units shorter when the chapter shows the button for runs. Take comes back here after a claim,
// which moves the taken row to the end and drops that space once nothing is left to finish.
void AchieveItemCtrl::InitUI() {
  mList_ = Tables().Achieve_Achieve().GetStageList(mStageID_, true);
  std::ranges::sort(mList_, Before);
  ShowCups();
  constexpr float kScene = 240, kButton = 122;
  const float foot = HasRuns(mStageID_) ? kButton : 0;  // its button stands there
  mInfinity->GetObject().GetRect()->SetOffsets({0, foot}, {0, -kScene});
  Foot->GetRect()->SetAnchoredPosition({0, foot});
  mInfinity->Show(int(mList_.size()));
}
// The index is a place in the sorted mList_, not an achievement's id, so mList_ must be ready
// before mInfinity shows its rows.
void AchieveItemCtrl::UpdateChildCallBack(int index, AchieveOneCtrl& row) {
  row.OnClickButton = {this, &AchieveItemCtrl::Take};
  row.Init(index, mList_[size_t(index)]);
}

// They never change places.
void AchieveItemCtrl::ShowCups() {
  constexpr float kMost = 112, kWide = 500;
  const auto& ids = Tables().Achieve_Achieve().GetStageList(mStageID_, true);
  // Five cups stand 500 / 5 = 100 apart, while four would get 125 and are held to 112. The lower
  // bound of 1 avoids a division by zero for an empty chapter.
  const float step = std::min(kMost, kWide / float(std::max(ids.size(), size_t(1))));
  // Centres the line on 0: five cups at a step of 100 run from -200 to 200. The size becomes an
  // int before 1 is taken off, or an empty list would wrap round to a huge number.
  const Grid places{int(ids.size()), {step, 0}, {-step * float(int(ids.size()) - 1) / 2, 0}};
  FillRows<AchieveCupCtrl>(*copycup, ids.size(), [&](size_t i, AchieveCupCtrl& cup) {
    places.Place(cup.GetObject(), int(i));
    // Keeps the id rather than the position, because the cups stand in table order and the rows in
    // the order of Before.
    cup.onTouch = [this, id = ids[i]] { Touch(id); };
    cup.Init(ids[i]);
  });
}
// A cup hands out its prize, or shows its row.
void AchieveItemCtrl::Touch(int achieveid) {
  // Scrolling comes first, so that the wanted row is among the active ones which the loop below
  // searches.
  mInfinity->infinity->ScrollToItem(int(std::ranges::find(mList_, achieveid) - mList_.begin()));
  for (auto* row : mInfinity->infinity->GetObject().GetAllBelow<AchieveOneCtrl>()) {
    // An inactive row may still carry the id of something it showed earlier, so it does not count.
    if (!row->GetObject().ActiveSelf() || row->ID() != achieveid) continue;
    // Take does not use its index, so 0 will do.
    if (Waits(achieveid)) return Take(0, *row);
    engine::Play(Pop(row->mKindCtrl->GetObject(), 1.35f, 1, 0.3f).Ease(Ease::OutBack));
  }
}
// Plays the opening: cups drop in 0.06 seconds apart, beginning at 0.15, while rows rise from 260
// units below, 0.05 apart. It needs pages already filled, because it moves the cups and rows it
// finds active.
void AchieveItemCtrl::PlayIn() {
  constexpr float kFirst = 0.15f, kNextCup = 0.06f, kNextRow = 0.05f, kRow = 0.25f, kBelow = 260;
  float after = kFirst;
  for (auto* cup : copycup->Parent()->GetAllBelow<AchieveCupCtrl>()) {
    if (cup->GetObject().ActiveSelf()) cup->Drop(after), after += kNextCup;
  }
  after = 0;
  Sequence& rows = Sequence::Make(this).Unscaled();
  rows.OnDone({this, [this] { mInfinity->Refresh(); }});  // somebody may have scrolled meanwhile
  for (auto* row : mInfinity->infinity->GetObject().GetAllBelow<AchieveOneCtrl>()) {
    if (!row->GetObject().ActiveSelf()) continue;
    RectTransform& rect = *row->GetObject().GetRect();
    // The row's proper place is read before it is moved down, as that is where the movement must
    // end.
    const Vec2 place = rect.AnchoredPosition();
    rect.SetAnchoredPosition(place - Vec2{0, kBelow});
    rows.Insert(after, AnchoredMoveTo(row->GetObject(), place, kRow));
    after += kNextRow;
  }
}

// It is the player's before anything of it is seen: then it flies, is ticked off, and goes to the end of the list.
void AchieveItemCtrl::Take(int, AchieveOneCtrl& row) {
  constexpr float kTick = 0.2f, kSeen = 0.7f;
  // Read before the claim, because Refresh hides the button from which the prize flies.
  const Vec3 from = row.Button_Get->GetObject().Position();
  auto got = LocalSave::Achieve_Claim(row.ID());
  // A refused claim leaves the page as it is, with no sound and nothing flying.
  if (!got) return;
  SoundManager::Get().PlayUI(kTakenSound);
  ShowGot(*got, from);
  row.Refresh();
  ShowCups();
  onTaken();
  // Ends the sequence of an earlier claim, so that two quick claims do not run theirs side by
  // side. The list is sorted again 0.2 + 0.7 = 0.9 seconds after the claim; until then the row
  // stays put and shows its tick.
  taking_.End();
  taking_.Kill(Sequence::Make(this)
                   .Append(Pop(*row.gotparent, 0.3f, 1, kTick).Ease(Ease::OutBack))
                   .Wait(kSeen)
                   .Call({this, &AchieveItemCtrl::InitUI})
                   .Unscaled());
}

void ScrollIntAchieveCtrl::Created() {
  constexpr float kFlick = 400;  // units a second
  ScrollIntCtrl::Created();
  // Remembers the page on which the drag began, since Current may already be the neighbour when it
  // ends.
  BeginDrag.Add({this, [this](const PointerEvent&) { from_ = Current(); }});
  EndDrag = Bound(this, [this](const PointerEvent&) {
    // A flick to the left has a negative velocity and leads to the next page: from page 2, -500
    // gives 3, even if Current has already reached 3. A slower drag settles on Current.
    const int way = velocity.x < -kFlick ? 1 : velocity.x > kFlick ? -1 : 0;
    GotoInt(std::clamp(way ? from_ + way : Current(), 0, Count() - 1), true);
  });
}

// --- the window ---

void AchieveUICtrl::OnInit() {
  auto& chapters = Tables().Stage_Level_stagechapter();
  // Chapters without achievements get no page, so a page's index is a place in stages_ and not a
  // chapter number: with achievements in chapters 1 and 3, page 1 is chapter 3.
  for (int stage = 1; stage <= chapters.GetMaxChapter(); ++stage) {
    if (!Tables().Achieve_Achieve().GetStageList(stage, true).empty()) stages_.push_back(stage);
  }
  mScrollInt->OnUpdateOne = [this](int index, AchieveItemCtrl& page) {
    page.onTaken = {this, &AchieveUICtrl::UpdateButtons};
    page.mInfinity->GetObject().Get<ScrollRect>()->outer = mScrollInt.get();
    page.Init(stages_[size_t(index)]);
  };
  mScrollInt->OnScrollEnd = Bound(this, [this](int, AchieveItemCtrl* page) {
    // Kept for OnLanguageChange, which plays the opening on the page where scrolling ended.
    page_ = page;
    UpdateButtons();
  });
  Button_Left->onClick = {this, [this] { Turn(-1); }};
  Button_Right->onClick = {this, [this] { Turn(1); }};
  Button_Runs->onClick = [] { WindowUI::ShowWindow(WindowID_BattleAchieve); };
  for (RedNodeCtrl* red : {RedLeft.get(), RedRight.get()}) red->SetType(RedNodeType::eRedCount);
}

void AchieveUICtrl::OnOpen() {
  WindowUI::ShowCurrency(WindowID_Currency);
  // Filling the pages is left to OnLanguageChange, which tells an opening from a mere change of
  // language by this flag.
  opens_ = true;
}
// It opens with the chosen chapter.
void AchieveUICtrl::OnLanguageChange() {
  // The exchange also clears the flag, so a later change of language refreshes the texts and stays
  // on the same page.
  if (!std::exchange(opens_, false)) return mScrollInt->Refresh();
  mScrollInt->Init(int(stages_.size()));
  auto chosen = std::ranges::find(stages_, BattleModuleData::Get().Level_CurrentStage());
  // A chosen chapter without achievements has no page, so the first one is shown. The jump has to
  // come before PlayIn, which works on page_.
  mScrollInt->GotoInt(chosen == stages_.end() ? 0 : int(chosen - stages_.begin()), false);
  if (page_) page_->PlayIn();
}
void AchieveUICtrl::OnClose() { WindowUI::CloseCurrency(); }  // its pages are seen while it fades

// Has no bounds of its own; UpdateButtons disables the arrow that would lead past either end.
void AchieveUICtrl::Turn(int by) { mScrollInt->GotoInt(mScrollInt->Current() + by, true); }

// Runs after every scroll and every claim. The arrows' badges add up what waits on all pages to
// their side: with 2, 0, 1 and 3 waiting and page 2 open, the left shows 2 and the right 3. The
// open page's own 1 is in neither, but colours the button for runs.
void AchieveUICtrl::UpdateButtons() {
  const int now = mScrollInt->Current(), last = int(stages_.size()) - 1;
  auto leads = [](ButtonCtrl& arrow, bool on) {
    arrow.SetEnable(on);
    arrow.GetObject().Get<Image>()->SetColour(on ? Colour{1, 1, 1, 1}
                                                 : Colour::Hex(0x9a8fa3));  // it is white: grey alone does not show
  };
  leads(*Button_Left, now > 0);
  leads(*Button_Right, now < last);
  int left = 0, right = 0;
  for (int i = 0; i <= last; ++i) {
    int waiting = LocalSave::Achieve_get_finish_notgot_count(stages_[size_t(i)]);
    if (i < now) left += waiting;
    if (i > now) right += waiting;
  }
  RedLeft->SetValue(left);
  RedRight->SetValue(right);
  // Without any page there is no chapter to look up, and stages_[now] would read outside the list.
  if (stages_.empty()) return;
  const int stage = stages_[size_t(now)];
  Button_Runs->GetObject().SetActive(HasRuns(stage));
  const bool waits = LocalSave::Achieve_get_finish_notgot_count(stage) > 0;
  Button_Runs->GetObject().Get<Image>()->SetSprite(
      ResourceManager::GetSprite("ui", waits ? "button_violet" : "button_orange"));
}

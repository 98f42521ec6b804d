/*
 * Lists the super skills, shows the chosen one on a stage, and unlocks a skill or puts it to use.
 * OnInit clones one row for each skill that has a name, and OnOpen fills the rows and slides them
 * in. A press on a row's button goes through OnClickButton to Use, or by way of Afford to Unlock.
 * What is open and what is in use is read from the save each time, so after a change ShowRows or
 * InitButton is enough to bring the rows up to date.
 */
#include "screens/hero/super_skill_window.h"

#include <algorithm>

#include "core/notify_const.h"
#include "engine/numbers.h"
#include "media/sound_manager.h"
#include "media/sprite_manager.h"
#include "save/growth.h"
#include "save/heroes.h"
#include "screens/main/currency_fly.h"
#include "screens/main/purse.h"
#include "sdk/pay_and_ad_utils.h"
#include "ui/grid.h"
#include "ui/window_ui.h"

using namespace engine;
using LocalSave::SuperSkillOne;
using TableTool::DropData;

namespace {

constexpr Grid kRows{1, {0, 127}, {0, -62}};
constexpr Colour kInk = Colour::Hex(0x3a2b3f), kPaperInk = Colour::Hex(0x6f5745), kWhite{1, 1, 1, 1},
                 kPale = Colour::Hex(0xd9cfe0);

LocalSave::SuperSkillData& Skills() { return LocalSave::mSuperSkillData(); }

DropData PriceOf(int id) {
  // Only the first entry of a price is shown; an empty price gives a default DropData instead of
  // reading an entry that is not there.
  LocalSave::Drops price = LocalSave::SuperSkillPrice(id);
  return price.empty() ? DropData() : price[0];
}

}  // namespace

// --- a row ---

void SuperSkill::Init(const SuperSkillOne& one) {
  icon->SetSprite(SpriteManager::GetSuperIcon(one.id));
  skillname->Set(one.name);
  info->Set(one.info);
  Text_CD->Set("倒计时_s", int(one.cd));
  InitButton();
}

void SuperSkill::InitButton() {
  // Reads the state afresh, so it can be called at any time. Being in use goes before being open,
  // and both go before the price when the label and the button's look are chosen.
  bool open = Skills().SuperSkillOneIsUnlock(id), used = Skills().InRuns() == id;
  DropData price = PriceOf(id);
  bool gold = price.id == TableTool::Gold, dear = !LocalSave::Missing({price}).empty();
  mBuy->GetObject().SetActive(!open);
  mBuy->SetCurrencyType(TableTool::CurrencyType(price.id));
  mBuy->SetValue(int(price.count));
  mBuy->SetTextRed(dear);
  Tick->SetActive(used);
  Text_Button->Set(used ? "已装备" : open ? "装备" : "解锁");
  Text_Button->GetRect().SetAnchoredPosition({used ? 18.f : 0.f, used ? 0.f : open ? 5.f : 21.f});
  // Gold can be had here, diamonds cannot.
  const char* look = used   ? "button_small_pressed"
                     : open ? "button_small_green"
                     : gold ? "button_small_orange"
                     : dear ? "button_small_grey"
                            : "button_small_blue";
  ButtonCtrl_Click->Get<Image>()->SetSprite(ResourceManager::GetSprite("ui", look));
  // The row in use hides its own ground, and its texts turn from light to dark along with it.
  Ground->SetAlpha(used ? 0 : 1);
  skillname->SetColour(used ? kInk : kWhite);
  info->SetColour(used ? kPaperInk : kPale);
}

void SuperSkill::Refuse() {
  // Completed, not killed: a slide or a flip that is cut short would leave the row aside or its
  // button flat.
  if (moves_) moves_->Complete();
  moves_ = &Sequence::Make(this).Unscaled().Append(ShakeTurn(ButtonCtrl_Click->GetObject(), 0.35f, 5));
}

void SuperSkill::Unlocked() {
  constexpr float kHalf = 0.12f;
  Object& button = ButtonCtrl_Click->GetObject();
  Object& ring = Ring->GetObject();
  if (moves_) moves_->Complete();
  // The last run left the ring transparent and enlarged, so it is set back before it is shown.
  Ring->SetAlpha(1);
  ring.SetLocalScale({0.4f, 0.4f, 1});
  ring.SetActive(true);
  Sequence& moves = Sequence::Make(this).Unscaled();
  // The button is redrawn while its height is 0, so the change from price to label is not seen;
  // then it opens again.
  moves.Append(ScaleTo(button, Axis::Y, 0, kHalf).Ease(Ease::InQuad)).Call({this, &SuperSkill::InitButton});
  moves.Append(ScaleTo(button, Axis::Y, 1, kHalf).Ease(Ease::OutBack));
  moves.Insert(0, ScaleTo(ring, 1.8f, 0.4f)).Insert(0, AlphaTo(*Ring, 0, 0.4f));
  moves.Call([&ring] { ring.SetActive(false); });
  moves_ = &moves;
}

void SuperSkill::SlideIn(float after) {
  constexpr float kAside = 720, kSlides = 0.2f;
  float y = GetObject().GetRect()->AnchoredPosition().y;
  if (moves_) moves_->Complete();
  GetObject().GetRect()->SetAnchoredPosition({kAside, y});
  moves_ = &Sequence::Make(this).Unscaled().Wait(after).Append(AnchoredMoveTo(GetObject(), Vec2{0, y}, kSlides));
}

// --- the window ---

void SuperSkillUICtrl::OnInit() {
  copyskill->SetActive(false);
  for (auto& [id, one] : Skills().mList) {
    if (one.name.empty()) continue;  // the table has lost it
    Object& made = Clone(*copyskill, superSkillPool.get());
    made.name = "Skill" + ToText(id);
    // Placed by the number of rows made so far, so a skill that was skipped leaves no gap.
    kRows.Place(made, int(rows_.size()));
    made.SetActive(true);
    SuperSkill* row = made.Get<SuperSkill>();
    row->id = id;
    row->Button_Row->onClick = {this, [this, id = id] { Look(id); }};
    row->ButtonCtrl_Click->onClick = {this, [this, id = id] { OnClickButton(id); }};
    rows_.push_back(row);
  }
  RectTransform& list = *superSkillPool->GetRect();
  list.SetSize({list.Width(), kRows.step.y * float(rows_.size()) + 12});
}

// The one in use is in view.
void SuperSkillUICtrl::OnOpen() {
  constexpr float kApart = 0.03f, kComes = 0.3f;
  int used = Skills().InRuns();
  mHeroCtrl->InitWeapon(LocalSave::mHeroData().Current().heroID);
  for (size_t i = 0; i < rows_.size(); ++i) {
    if (const SuperSkillOne* one = Skills().GetSuperSkillOne(rows_[i]->id)) rows_[i]->Init(*one);
    rows_[i]->SlideIn(kApart * float(i));
  }
  Chosen->SetActive(false);  // it comes to its row
  Timeline().Wait(kComes).Call({this, &SuperSkillUICtrl::ShowRows});
  SuperSkill* row = RowOf(used);
  float seen = List->GetObject().GetRect()->Height(), hidden = superSkillPool->GetRect()->Height() - seen;
  // The lower edge of the row in use, measured down from the top of the list: half a step below
  // its middle.
  float end = row ? kRows.step.y / 2 - row->GetObject().GetRect()->AnchoredPosition().y : 0;
  // 1 is the top of the list and 0 its end. With 500 in view, 300 hidden and a lower edge at 700,
  // it gives 1 - 200 / 300, about 0.33. A row that ends within the first 500 leaves the list at
  // the top.
  List->SetVerticalPosition(hidden > 0 ? 1 - std::clamp((end - seen) / hidden, 0.f, 1.f) : 1);
  Look(used);
}

void SuperSkillUICtrl::OnHandleNotification(const Notification& note) {
  if (note == NotifyConst::PUB_UI_UPDATE_CURRENCY) ShowRows();
}

SuperSkill* SuperSkillUICtrl::RowOf(int id) const {
  auto found = std::ranges::find_if(rows_, [id](auto& row) { return row->id == id; });
  return found == rows_.end() ? nullptr : found->get();
}

void SuperSkillUICtrl::ShowRows() {
  for (auto& row : rows_) row->InitButton();
  SuperSkill* used = RowOf(Skills().InRuns());
  Chosen->SetActive(used);
  if (used) Chosen->GetRect()->SetAnchoredPosition({0, used->GetObject().GetRect()->AnchoredPosition().y});
}

// Your other self does it, and does it again.
void SuperSkillUICtrl::Look(int id) {
  constexpr float kEvery = 4;
  const SuperSkillOne* one = Skills().GetSuperSkillOne(id);
  if (!one) return;
  Text_Shown->Set(one->name);
  Shape->SetSprite(ResourceManager::GetSprite("superstage", ToText(id)));
  // Without this the loop of the skill looked at before would go on striking beside the new one.
  // An unknown id has returned above and leaves the stage as it was.
  if (plays_) plays_->Kill();
  plays_ = &Timeline();
  plays_
      ->Call([this] {
        Stage->Play("Strike");
        mHeroCtrl->Cheer();
      })
      .Wait(kEvery)
      .Loop();
}

void SuperSkillUICtrl::OnClickButton(int id) {
  Look(id);
  if (Skills().SuperSkillOneIsUnlock(id)) return Use(id);
  LocalSave::Drops price = LocalSave::SuperSkillPrice(id);
  if (!LocalSave::Missing(price).empty()) RowOf(id)->Refuse();
  // Asked even when something is missing and the button has shaken. The unlocking waits in the
  // callback, which may come when the window has closed; that is why Unlock looks at IsOpen first.
  Afford(price, {this, [this, id] { Unlock(id); }});
}

void SuperSkillUICtrl::Unlock(int id) {
  DropData price = PriceOf(id);
  if (!IsOpen() || !LocalSave::UnlockSuperSkill(id)) return;
  constexpr int kSound = 1000043;
  SoundManager::Get().PlayUI(kSound);
  TipsUIManager::Get().Show(ETips::Tips_UnlockScucced);
  SDKTool::PayAndAdUtils::doSendPageLog(0, "游戏外", "UnlockScuccedSkill_" + ToText(id), "1");
  SuperSkill& row = *RowOf(id);
  CurrencyFlyCtrl::UseCurrency(TableTool::CurrencyType(price.id), price.count, row.icon->GetObject().Position(), {});
  row.Unlocked();
}

void SuperSkillUICtrl::Use(int id) {
  constexpr float kGlides = 0.2f;
  if (Skills().InRuns() == id) return;
  TipsUIManager::Get().Show(ETips::Tips_UseSucced);
  // Read before ShowRows, which puts the frame on its new row at once. The frame is then set back
  // here and glides over; if it was hidden, there is no place to glide from and it just appears.
  Vec2 from = Chosen->GetRect()->AnchoredPosition();
  bool glides = Chosen->Active();
  Skills().SetSelectSuperSkill(id);
  ShowRows();
  if (!glides) return;
  Vec2 to = Chosen->GetRect()->AnchoredPosition();
  Chosen->GetRect()->SetAnchoredPosition(from);
  Timeline().Append(AnchoredMoveTo(*Chosen, to, kGlides));
}

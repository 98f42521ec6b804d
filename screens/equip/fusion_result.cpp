/*
 * Plays the show of a fusion and then lets the player close the window. OnOpen takes the fusion
 * from the arguments, PutRows prepares a line for each gain, and Play builds one timeline from
 * them. The pieces shake for a second, melt together until 1.7, burst into the result, which rises
 * from 2.4; the names pop up at 3 and the lines follow from 3.3. Burst and ShowEnd are called by
 * that timeline. fused_ and rows_ carry the state, so they must be set before Play.
 */
#include "screens/equip/fusion_result.h"

#include <cmath>

#include "core/error_reports.h"
#include "core/text.h"
#include "engine/numbers.h"
#include "engine/ui/image.h"
#include "media/sound_manager.h"
#include "screens/equip/item_window.h"
#include "tables/characters.h"
#include "tables/registry.h"
#include "ui/grid.h"
#include "ui/window_ui.h"

using namespace engine;
using LocalSave::EquipOne, LocalSave::Fused;

namespace {

// When, in seconds since the opening.
constexpr float kMelts = 1, kBursts = 1.7f, kRises = 2.4f, kNamed = 3, kRows = 3.3f, kEachRow = 0.6f, kRest = 0.8f;
constexpr float kPop = 0.3f;
// When a fusion takes this many pieces, the middle one is shown as well.
constexpr int kPieces = 3;

size_t Attributes(const EquipOne& one) {
  return Tables().Equip_equip().GetEquipAttributes(one.EquipID, one.Level).size();
}
std::vector<std::string> Properties(const EquipOne& one) {
  return Tables().Equip_equip().GetEquipShowAddAttributes(one.EquipID);
}

// The cell keeps a shared reference, so it gets a copy of its own and doesn't depend on the
// fusion's data. Level and button are switched off after Init because Init switches both on.
void Show(EquipOneCtrl& cell, const EquipOne& one) {
  cell.Init(std::make_shared<EquipOne>(one));
  cell.ShowLevel(false);
  cell.SetButtonEnable(false);
}

// Harder and harder; neighbours lean against each other.
Tween Shakes(Object& object, float side) {
  // The swing grows from 5 * 0.4 = 2 degrees to 5 * 1.4 = 7. As kRound is a full turn of the sine,
  // ten whole swings fit in and the object ends upright. A side of 1 or -1 mirrors the movement.
  constexpr float kDegrees = 5, kSwings = 10, kRound = 6.2832f;
  auto turn = [&object, side](float part) {
    object.SetLocalEuler({0, 0, side * kDegrees * (0.4f + part) * std::sin(part * kSwings * kRound)});
  };
  return Tween(kMelts, turn).Ease(Ease::Linear).Of(object);
}

Tween Jolt(Object& screen) {
  constexpr float kSeconds = 0.25f, kWide = 12;
  auto move = [&screen](float part) {
    // The reach shrinks from 12 to 0, so the screen ends exactly at its own place. The two
    // different rates keep it from shaking along a single line.
    float by = kWide * (1 - part);
    screen.GetRect()->SetAnchoredPosition({by * std::sin(part * 31), by * std::cos(part * 43)});
  };
  return Tween(kSeconds, move).Ease(Ease::Linear).Of(screen);
}

}  // namespace

// --- a line ---

void EquipCombineAttCtrl::ShowValues(std::string_view name, const std::string& before, const std::string& after) {
  constexpr Colour kSame{1, 1, 1, 1}, kMore = Colour::Hex(0x8df08e);
  // Lines are used again for later fusions, so one that last showed a new property must be
  // switched back.
  baseatt->SetActive(true);
  skills->SetActive(false);
  Text_Name->SetText(name);
  Text_Before->SetText(before);
  Text_After->SetText(after);
  // Green marks any difference in the text; the two values are not compared as numbers.
  Text_After->SetColour(before == after ? kSame : kMore);
}

void EquipCombineAttCtrl::UpdateMaxLevel(const Fused& fused) {
  ShowValues(LanguageManager::Get().GetLanguageByTID("EquipUI_MaxLevel"), ToText(fused.before.CurrentMaxLevel()),
             ToText(fused.now.CurrentMaxLevel()));
}

void EquipCombineAttCtrl::UpdateUI(const Fused& fused, int index) {
  // With two attributes before the fusion, indexes 0 and 1 show their values and index 2 shows the
  // new property.
  if (index < int(Attributes(fused.before))) {
    return ShowValues(fused.now.GetAttName(index), fused.before.GetCurrentAttributeString(index),
                      fused.now.GetCurrentAttributeString(index));
  }
  baseatt->SetActive(false);
  skills->SetActive(true);
  Text_Name->Set("equip_combine_unlock_newatt");
  // back() needs a list that isn't empty. PutRows makes this line only when the result has more
  // properties than before, so there is at least one.
  Text_Down->SetText(Properties(fused.now).back());
}

// Lets the value on the right count up from the one on the left. Both are read from the labels at
// the call, so the texts must be set first. A plus sign is taken off for counting and put back for
// showing. If either text is no whole number, the label stays as it is.
Tween EquipCombineAttCtrl::RunUp() {
  std::string after = Text_After->GetText(), sign = after.starts_with('+') ? "+" : "";
  auto number = [](std::string text) { return ParseNumber<int>(text.starts_with('+') ? text.substr(1) : text); };
  auto from = number(Text_Before->GetText()), to = number(after);
  constexpr float kStands = 0.3f;  // so long of the way
  auto run = [this, from, to, sign](float part) {
    if (!from || !to) return;
    // Stands still for the first 0.3 of the way, then counts. From 100 to 200, part 0.65 is half
    // of the rest and shows 150; part 1 shows the final value.
    float done = std::clamp((part - kStands) / (1 - kStands), 0.f, 1.f);
    Text_After->SetText(sign + ToText(ToInt(std::round(Lerp(float(*from), float(*to), done)))));
  };
  return Tween(kEachRow, run).Of(*this);
}

// --- the window ---

void EquipCombineUpUICtrl::OnInit() {
  // Only the model from which PutRows clones its lines; it is never shown itself.
  copyatt->SetActive(false);
  mCloseCtrl->OnClose = [this] { CloseWindow(); };
  Button_Skip->onClick = Bound(this, [this] {
    if (show_) show_->Complete();
  });
}

void EquipCombineUpUICtrl::OnOpen() {
  // With 0 rows ShowTexts does nothing, so no old fusion is written out should the arguments be
  // missing.
  rows_ = 0;
  // Closing is offered again only by ShowEnd.
  mCloseCtrl->Show(false);
  const auto* given = Arguments<EquipCombineUpProxy>();
  if (!given) return CloseWindow();
  fused_ = given->fused;
  PutRows();
  Play();
}

// One for the highest level, one for each attribute, one for what is new.
void EquipCombineUpUICtrl::PutRows() {
  bool more = Properties(fused_.now).size() > Properties(fused_.before).size();
  // Two attributes and a new property give 1 + 2 + 1 = 4 lines. Several new properties still get a
  // single line.
  rows_ = 1 + Attributes(fused_.before) + more;
  while (mAttList_.size() < rows_) mAttList_.push_back(Clone(*copyatt, attparent.get()).Get<EquipCombineAttCtrl>());
  ShowTexts();
  float y = 0;
  for (size_t i = 0; i < mAttList_.size(); ++i) {
    Object& row = mAttList_[i]->GetObject();
    row.SetActive(false);
    // The list only grows. Lines left from a longer fusion stay hidden and take up no height.
    if (i >= rows_) continue;
    row.GetRect()->SetAnchoredPosition({0, y});
    y -= mAttList_[i]->GetHeight();
  }
}

void EquipCombineUpUICtrl::ShowTexts() {
  if (!rows_) return;
  const EquipOne& now = fused_.now;
  Text_Name->SetText(now.NameOnlyString());
  Text_Quality->SetText(now.QualityString());
  for (Label* text : {Text_Name.get(), Text_Quality.get()}) text->SetColour(now.qualityColor());
  mAttList_[0]->UpdateMaxLevel(fused_);
  for (size_t i = 1; i < rows_; ++i) mAttList_[i]->UpdateUI(fused_, int(i) - 1);
}

void EquipCombineUpUICtrl::Play() {
  constexpr float kApart = 200, kStart = -380, kEnd = -120, kLarge = 1.45f, kShrinks = 0.25f;
  constexpr int kTick = 1000005, kSound = 1000017;  // its bell falls on the burst
  constexpr float kSoundLeads = 0.4f;
  constexpr int kMelt = 200001;
  const Curve& melt = Tables().Curve_curve().GetCurve(kMelt);
  // Whatever appears later is switched off first, because the window may still hold the end of an
  // earlier show.
  for (Object* part : {successparent.get(), attributeparent.get(), effect_rotate.get(), effect_bomb.get(),
                       &Text_Name->GetObject(), &Text_Quality->GetObject(), &Result->GetObject()}) {
    part->SetActive(false);
  }
  Show(*mEquipBefore, fused_.before);
  Show(*mEquipAfter, fused_.now);
  Show(*Result, fused_.now);
  iconparent->GetRect()->SetAnchoredPosition({0, kStart});
  Shaken->GetRect()->SetAnchoredPosition({});
  effect_thunder->SetActive(true);
  effect_thunder->SetLocalScale({1, 1, 1});

  auto& show = Timeline();
  // Sets up one piece: it shakes until 1 second and shrinks from 1.45 to its usual size between
  // 1.45 and 1.7 seconds. A piece at the side also slides to the middle between 1 and 1.7; the one
  // at x 0 is there already.
  auto put = [&](EquipOneCtrl& cell, float x, float side) {
    Object& object = cell.GetObject();
    object.SetActive(true);
    object.GetRect()->SetAnchoredPosition({x, 0});
    Show(cell, fused_.before);
    object.SetLocalScale({kLarge, kLarge, 1});
    show.Insert(0, Shakes(object, side));
    show.Insert(kBursts - kShrinks, ScaleTo(object, 1, kShrinks));
    if (x != 0) show.Insert(kMelts, AnchoredMoveTo(object, Axis::X, 0, kBursts - kMelts).Ease(melt));
  };
  put(*Third, 0, -1);
  put(*Left, -kApart, 1);
  put(*Right, kApart, -1);
  // After put, which switches the object on: a fusion that doesn't take three pieces hides the
  // middle one again.
  Third->GetObject().SetActive(fused_.before.BreakNeed() == kPieces);

  show.Insert(kMelts, ScaleTo(*effect_thunder, Axis::X, 0, kBursts - kMelts).Ease(melt));
  Melts->SetColour(Colour{1, 1, 1, 0});
  Melts->GetObject().SetActive(true);
  show.Insert(kMelts, AlphaTo(*Melts, 1, kBursts - kMelts).Ease(Ease::InQuad));
  show.Insert(kMelts, Pop(Melts->GetObject(), 0.4f, 1, kBursts - kMelts));
  constexpr float kFlows = 0.5f;
  // The colour of the old quality, three quarters of the way to white.
  Blob->SetColour(Lerp(StageColour(fused_.before.Quality()), {1, 1, 1, 1}, 0.75f));
  Blob->GetObject().SetActive(false);
  show.Insert(kBursts - kFlows, Pop(Blob->GetObject(), 0, 1, kFlows).Ease(Ease::InQuad));
  // Starts at 1.7 - 0.4 = 1.3 seconds, so that the bell inside the sound meets the burst.
  show.Insert(kBursts - kSoundLeads, Callback<void()>([] { SoundManager::Get().PlayUI(kSound); }));
  show.Insert(kBursts, Callback<void()>(this, &EquipCombineUpUICtrl::Burst));
  show.Insert(kRises, AnchoredMoveTo(*iconparent, Axis::Y, kEnd, kNamed - kRises).Ease(Ease::InOutQuad));
  show.Insert(kNamed, Pop(*successparent, 0.3f, 1, kPop).Ease(Ease::OutBack));
  show.Insert(kNamed, Pop(Text_Name->GetObject(), 0.3f, 1, kPop).Ease(Ease::OutBack));
  show.Insert(kNamed, Pop(Text_Quality->GetObject(), 0.3f, 1, kPop).Ease(Ease::OutBack));
  show.Insert(kRows, Callback<void()>([this] { attributeparent->SetActive(true); }));
  for (size_t i = 0; i < rows_; ++i) {
    // The third line starts at 3.3 + 2 * 0.6 = 4.5 seconds. RunUp also lasts kEachRow, so one line
    // stops counting as the next appears.
    float at = kRows + kEachRow * float(i);
    show.Insert(at, Pop(mAttList_[i]->GetObject(), 0.3f, 1, kPop).Ease(Ease::OutBack));
    show.Insert(at, mAttList_[i]->RunUp());
    show.Insert(at, Callback<void()>([] { SoundManager::Get().PlayUI(kTick); }));
  }
  show.Wait(kRest).OnDone({this, &EquipCombineUpUICtrl::ShowEnd});
  // Kept for the skip button, which completes this timeline.
  show_ = &show;
}

// Swaps the pieces and the melting for the result, in the colour of the new quality. The result
// shrinks from 1.9 to 1.5 in 0.3 seconds while the screen jolts.
void EquipCombineUpUICtrl::Burst() {
  constexpr float kLarge = 1.9f, kSize = 1.5f, kFalls = 0.3f;
  for (EquipOneCtrl* cell : {Left.get(), Right.get(), Third.get()}) cell->GetObject().SetActive(false);
  effect_thunder->SetActive(false);
  Melts->GetObject().SetActive(false);
  Blob->GetObject().SetActive(false);
  Colour colour = StageColour(fused_.now.Quality());
  for (Object* effect : {effect_rotate.get(), effect_bomb.get()}) {
    effect->SetActive(true);
    if (auto* light = effect->GetBelow<Image>()) light->SetColour(colour);
  }
  auto& lands = Timeline();
  lands.Append(Pop(Result->GetObject(), kLarge, kSize, kFalls).Ease(Ease::OutBack));
  lands.Insert(0, Jolt(*Shaken));
}

void EquipCombineUpUICtrl::ShowEnd() {
  // Whatever the fusion gives back is shown as a reward; with an empty list no such window opens.
  if (!fused_.back.list.empty()) WindowUI::ShowRewardSimple(fused_.back.list);
  mCloseCtrl->Show(true);
}

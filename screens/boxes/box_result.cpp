/*
 * Plays the result window for a BoxOpening whose drops have already been given. OnOpen lays the
 * things out in a grid, then Play puts the whole show on one timeline: the box comes, Opens bursts
 * it, each thing runs its Reveal, and ShowButtons ends it. Pressing retry goes through OpenNext,
 * which closes this window and shows it again with new data in the same shared opening. Take
 * completes the show, sends the things away and closes the window; taken_ bars a new opening from
 * then on.
 */
#include "screens/boxes/box_result.h"

#include <cmath>

#include "core/error_reports.h"
#include "core/text.h"
#include "engine/numbers.h"
#include "media/resource_manager.h"
#include "media/sound_manager.h"
#include "media/sprite_manager.h"
#include "screens/equip/item_window.h"
#include "ui/grid.h"
#include "ui/window_ui.h"

using namespace engine;
using BoxState = BoxOpenBoxAniCtrl::BoxState;

namespace {

constexpr Colour kBlack{0, 0, 0, 1}, kWhite{1, 1, 1, 1};
constexpr float kOpens = 2;  // seconds from the opening

// There, over a point above both, turning once.
Tween Jump(Object& object, Vec2 from, Vec2 to, float seconds) {
  constexpr float kOver = 120;
  return Tween(seconds,
               [&object, from, to](float part) {
                 Vec2 at = from + (to - from) * part;
                 // Half a sine wave: it adds nothing at either end and the full 120 at part 0.5,
                 // so the piece still lands exactly on its target.
                 at.y += kOver * std::sin(part * 3.1416f);
                 object.GetRect()->SetAnchoredPosition(at);
               })
      .Ease(Ease::Linear)
      .Of(object);
}

}  // namespace

// --- the box ---

void BoxOpenBoxAniCtrl::Play(BoxState state, const BoxKind& kind, float part) {
  // A large card box gives cards_large, and its lid is then cards_large_lid. The motion below
  // depends on the size alone, not on cards or chest.
  const std::string size = kind.Large() ? "large" : "normal", name = (kind.Cards() ? "cards_" : "chest_") + size;
  auto picture = [&](const char* of) { return ResourceManager::GetSprite("boxes", name + of); };
  Image_Down->SetSprite(picture("_down"));
  Image_Lid->SetSprite(picture("_lid"));
  Image_Open->SetSprite(picture("_open"));
  const char* suffix = kind.Large() ? "_eLarge" : "_eNormal";
  Ani_Box->Play(std::string(state == BoxState::BoxOpenOpen ? "BoxOpenOpen" : "BoxOpenShow") + suffix, part);
}

void BoxOpenBoxAniCtrl::Comes(bool again) { Ani_Box->Play(again ? "Jumps" : "Falls"); }

// --- what was in it ---

void BoxResultOne::Init(const LocalSave::EquipOne& one, bool card) {
  // Kept so that ShowTexts can write the texts anew when the language changes.
  one_ = one;
  Image_Icon->SetSprite(card ? SpriteManager::DynamicGetSprite(SpriteManager::SpriteType::CardUI, ToText(one.IdBase()))
                             : SpriteManager::GetEquip(one.EquipIcon()));
  const Colour light = StageColour(one.Quality());
  if (large) {
    Image_BG->SetColour(light);
  } else {
    Image_BG->SetSprite(SpriteManager::GetCharUI("CharUI_Quality" + ToText(one.Quality())));
  }
  Image_Light->SetColour(light);
  if (Image_Rays) Image_Rays->SetColour({light.r, light.g, light.b, 0.45f});
  // Tiles are used again for later openings, so whatever the last Reveal switched on has to go off
  // here.
  for (Object* part : {effect_light.get(), equipparent.get(), nameparent.get()}) part->SetActive(false);
  if (Text_Info) Text_Info->GetObject().SetActive(false);
  ShowTexts();
}

void BoxResultOne::ShowTexts() {
  Text_Name->SetText(one_.NameOnlyString());
  Text_Quality->SetText(one_.QualityString());
  // A channel of 0.2 becomes 0.2 + 0.8 * 0.35 = 0.48.
  Text_Quality->SetColour(Lerp(StageColour(one_.Quality()), kWhite, 0.35f));  // its light lies behind
  if (Text_Info) Text_Info->SetText(one_.InfoString());
}

void BoxResultOne::Leave() {
  for (Object* part : {effect_light.get(), nameparent.get()}) part->SetActive(false);
  if (Text_Info) Text_Info->GetObject().SetActive(false);
}

// Times count from this thing's own start; the caller places the whole sequence on the window's
// timeline. The black piece jumps until 0.4, gets its tile and colours at 0.6, its name at 1.2 and
// its info at 1.3, which ends at 1.6.
Sequence& BoxResultOne::Reveal(Vec2 from) {
  constexpr float kJump = 0.4f, kShadow = 0.6f, kTurns = 0.25f, kNamed = 1.2f, kTold = 1.3f;
  Object& piece = *equipparent;
  Object& tile = Image_BG->GetObject();
  Sequence& show = Sequence::Make(this).Unscaled();
  // Done in a callback, not while building, because the sequence may start seconds later and the
  // piece must stay hidden until its turn.
  show.Insert(0, Callback<void()>([this, &tile] {
                effect_light->SetActive(true), equipparent->SetActive(true), tile.SetActive(false);
                Image_Icon->SetColour(kBlack);
              }));
  show.Insert(0, Pop(*effect_light, 0.2f, 1, kJump).Ease(Ease::OutBack));
  // The start is relative to the tile, and the end is the tile's own origin.
  show.Insert(0, Jump(piece, from, {}, kJump));
  show.Insert(0, Pop(piece, 0.3f, 1, kJump));
  show.Insert(kShadow, Pop(tile, 0.5f, 1, kTurns).Ease(Ease::OutBack));
  show.Insert(kShadow, ColourTo(*Image_Icon, kWhite, kTurns));
  show.Insert(kShadow, Pop(piece, 0.9f, 1, 0.4f).Ease(Ease::OutBack));
  show.Insert(kNamed, Pop(*nameparent, 1.5f, 1, 0.1f).Ease(Ease::Linear));
  // Waits for the 0.1 seconds in which the name pops up.
  show.Insert(kNamed + 0.1f, ShakeTurn(*nameparent, 0.2f, 2));
  if (Text_Info) show.Insert(kTold, Pop(Text_Info->GetObject(), 0.9f, 1, 0.3f));
  return show;
}

// --- the window ---

void BoxResultUICtrl::OnInit() {
  // Only a pattern for the clones that PutThings makes.
  equipmentItem->SetActive(false);
  Button_Close->onClick = {this, &BoxResultUICtrl::Take};
  Button_Skip->onClick = Bound(this, [this] {
    if (show_) show_->Complete();
  });
  mRetryCtrl->Button().onClick = {this, &BoxResultUICtrl::Again};
}

void BoxResultUICtrl::OnOpen() {
  // Cleared before the early return, so that a language change finds no things to write when no
  // opening was given.
  count_ = 0;
  taken_ = false;
  const auto* given = Arguments<BoxResultProxy>();
  if (!given || !*given) return CloseWindow();
  opening_ = *given;
  PutThings();
  Play();
}

void BoxResultUICtrl::OnLanguageChange() {
  for (size_t i = 0; i < count_; ++i) things_[i]->ShowTexts();
}

// A free opening may come meanwhile, or a video may have failed.
void BoxResultUICtrl::FrameStep() {
  // While Buttons is hidden offer_ may still be that of the last opening. ShowOffer stores the new
  // offer, so each change is drawn once.
  if (IsOpen() && Buttons->ActiveSelf() && opening_->Next() != offer_) ShowOffer();
}

// In rows; a last one that is not full lies in the middle.
void BoxResultUICtrl::PutThings() {
  count_ = opening_->data.size();
  // The tiles are only ever added to; those beyond count_ are switched off below and wait for a
  // larger opening.
  while (things_.size() < count_) {
    things_.push_back(Clone(*equipmentItem, equipmentItemPool.get()).Get<BoxResultOne>());
  }
  // Rounded up: 10 things in 4 columns give 13 / 4 = 3 rows.
  const int rows = (int(count_) + columns - 1) / columns;
  for (size_t i = 0; i < things_.size(); ++i) {
    Object& object = things_[i]->GetObject();
    object.SetActive(i < count_);
    // Take left them shrunk to 0.1.
    object.SetLocalScale({1, 1, 1});
    if (i >= count_) continue;
    const int row = int(i) / columns, inRow = std::min(columns, int(count_) - row * columns);
    // Both axes are centred on 0. With 10 things in 4 columns the last row holds 2, at -0.5 and
    // 0.5 steps across and -1 step in height; the first row lies at +1.
    object.GetRect()->SetAnchoredPosition(
        {(float(int(i) % columns) - float(inRow - 1) / 2) * step.x, (float(rows - 1) / 2 - float(row)) * step.y});
    LocalSave::EquipOne one;
    one.EquipID = opening_->data[i].id;
    things_[i]->Init(one, opening_->kind->Cards());
  }
  // Only a single opening is reported here, so the first entry is the whole list.
  if (!opening_->many && count_) {
    const auto& one = opening_->data[0];
    SdkManager::send_event_equipment("GET", one.id, one.count, 1, opening_->kind->source, 0);
  }
}

void BoxResultUICtrl::Play() {
  constexpr int kShows = 1000009, kBursts = 1000012;
  Buttons->SetActive(false);
  Image_Flash->SetActive(false);
  Button_Skip->GetObject().SetActive(true);
  mBoxCtrl->ShowOpenEffect(false);
  mBoxCtrl->GetObject().SetLast();  // things come out from behind its lid
  SoundManager::Get().PlayUI(kShows);
  mBoxCtrl->Play(BoxState::BoxOpenShow, *opening_->kind);
  mBoxCtrl->Comes(opening_->again);
  Sequence& show = Timeline();
  show.Insert(kOpens, Callback<void()>(this, &BoxResultUICtrl::Opens));
  show.Insert(kOpens + 0.3f, Callback<void()>([] { SoundManager::Get().PlayUI(kBursts); }));
  // The box's place in the coordinates of the pool, 120 higher. With the box at (0, -100) and the
  // pool at (0, 50) this is (0, -30); a thing lying at (200, 0) then starts from (-200, -30).
  const Vec2 box = mBoxCtrl->GetObject().GetRect()->AnchoredPosition() -
                   equipmentItemPool->GetRect()->AnchoredPosition() + Vec2{0, 120};
  for (size_t i = 0; i < count_; ++i) {
    const Vec2 place = things_[i]->GetObject().GetRect()->AnchoredPosition();
    // The reveals overlap: each begins a fixed time after the one before, not after its end.
    show.Insert(first + each * float(i), things_[i]->Reveal(box - place));
  }
  // A fixed time that does not follow from count_. With the defaults a single thing starts at 2.4
  // and is done at 2.4 + 1.6 = 4, just as the buttons come. A panel for more things has to set its
  // own times.
  show.Insert(buttons, Callback<void()>(this, &BoxResultUICtrl::ShowButtons));
  // Kept for Skip and Take, which complete it early.
  show_ = &show;
}

// What is rare is louder.
void BoxResultUICtrl::Opens() {
  constexpr float kFrame = 0.034f;
  int quality = 0;
  // The best thing decides for the whole box; with an empty list quality stays 0.
  for (size_t i = 0; i < count_; ++i) quality = std::max(quality, things_[i]->Quality());
  const bool rare = quality >= int(TableTool::EquipQuality::Purple);
  mBoxCtrl->Play(BoxState::BoxOpenOpen, *opening_->kind);
  mBoxCtrl->ShowOpenEffect(true, rare);
  auto flash = [this](bool on) { return Callback<void()>([this, on] { Image_Flash->SetActive(on); }); };
  Sequence& flashes = Timeline();
  flashes.Call(flash(true)).Wait(kFrame).Call(flash(false));
  // The second flash comes two frames of 0.034 after the first has gone.
  if (rare) flashes.Wait(2 * kFrame).Call(flash(true)).Wait(kFrame).Call(flash(false));
  if (quality >= int(TableTool::EquipQuality::Golden)) flashes.Append(ShakeTurn(*Shaken, 0.8f, 2.5f));
}

void BoxResultUICtrl::ShowButtons() {
  Button_Skip->GetObject().SetActive(false);
  // The offer is written before the buttons appear, so an old price is never seen, and FrameStep
  // has a fresh offer_ to compare with.
  ShowOffer();
  Timeline().Append(Pop(*Buttons, 0, 1, 0.25f).Ease(Ease::OutBack));
}

void BoxResultUICtrl::ShowOffer() {
  offer_ = opening_->Next();
  mRetryCtrl->Show(opening_->kind->type, opening_->many, offer_, opening_->StartPrice());
  mRetryCtrl->SetBadge(opening_->many ? 0 : offer_.free);
}

void BoxResultUICtrl::Again() {
  // The things are already flying off and the window is about to close.
  if (taken_) return;
  if (!OpenNext(opening_)) mRetryCtrl->Refuse();
}

// They fly to where they are kept: the hero's page.
void BoxResultUICtrl::Take() {
  constexpr float kSeconds = 0.25f;
  // 70 left of the middle and 60 above the lower edge, turned into the pool's coordinates. A
  // window 1200 high gives 60 - 600 = -540 before the pool's own position is taken off.
  const Vec2 hero =
      Vec2{-70, 60 - GetObject().GetRect()->Height() / 2} - equipmentItemPool->GetRect()->AnchoredPosition();
  // Tests and sets in one step: a second press neither starts another flight nor closes twice.
  if (std::exchange(taken_, true)) return;
  // Has to come before Leave, or steps still to run would bring the names back.
  if (show_) show_->Complete();  // the last ones may still be shadows
  equipmentItemPool->SetLast();  // before the box
  Sequence& fly = Timeline();
  for (size_t i = 0; i < count_; ++i) {
    Object& one = things_[i]->GetObject();
    things_[i]->Leave();
    fly.Insert(0, ScaleTo(one, 0.1f, kSeconds).Ease(Ease::InQuad));
    fly.Insert(0, AnchoredMoveTo(one, hero, kSeconds).Ease(Ease::InQuad));
  }
  // Closing waits for the flight, which needs the tiles until its end.
  fly.OnDone([this] { CloseWindow(); });
}

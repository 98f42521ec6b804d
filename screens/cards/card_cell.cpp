/*
 * Draws one card from its saved state and plays its small motions. InitCard puts every picture and
 * text in order for a card, open or shut; TurnOver and RaiseLevel call it as part of their motion.
 * All motions go through Move, which lets one run at a time, and most of them move the child, so
 * the cell itself keeps the place that its owner gave it.
 */
#include "screens/cards/card_cell.h"

#include <algorithm>

#include "core/text.h"
#include "media/sprite_manager.h"
#include "tables/registry.h"
#include "tables/skills.h"

using namespace engine;
using LocalSave::CardOne;
using Vyx::Util::Utils::FormatString;

bool HasNumbers(const CardOne& card) {
  const auto* row = card.data();
  // The first attribute decides for the whole card. A card without a row or without attributes has
  // no numbers, so after a true answer data() can be read.
  return row && !row->BaseAttributes.empty() && !row->BaseAttributes[0].starts_with("Global_HarvestLevel");
}

void CardOneCtrl::Created() {
  button->onClick = {this, [this] { Event_Click(*this); }};
}

void CardOneCtrl::InitCard(const CardOne& card) {
  constexpr int kQualities = 4, kFirst = 101;
  card_ = card;
  const auto* row = card.data();
  // A missing row counts as quality 1 and a quality above 4 as 4, so the names built below end in
  // 1 to 4.
  int quality = std::clamp(row ? row->Quality : 1, 1, kQualities);
  bool open = card.Unlock(), highest = card.IsMaxLevel();
  auto picture = SpriteManager::GetCard(row ? row->GroupID : kFirst);
  // A group without a picture of its own gets that of 101.
  Image_Icon->SetSprite(picture ? picture : SpriteManager::GetCard(kFirst));
  Image_Unknow->SetSprite(SpriteManager::GetCard(FormatString("CardUI_Unknow{0}", quality)));
  Image_Quality->SetSprite(
      SpriteManager::GetCard(highest ? "CardUI_QualityMax" : FormatString("CardUI_Quality{0}", quality)));
  Image_Card->SetSprite(open ? ResourceManager::GetSprite("ui", "card") : SpriteManager::GetCard("back"));
  for (Component* part : {(Component*)Image_Icon.get(), (Component*)Image_Quality.get(), (Component*)Text_Name.get()}) {
    part->GetObject().SetActive(open);
  }
  for (Object* part : {&Image_Unknow->GetObject(), Lock.get()}) part->SetActive(!open);
  Text_Name->Set(FormatString("宝物名称{0}", card.CardID));
  highest ? Text_Level->Set("Max_Level") : Text_Level->Set("CardUI_Level", card.level);
}

// --- how it moves ---

Sequence& CardOneCtrl::Move() {
  // The old motion is brought to its end, not cut off: a card broken off in TurnOver could
  // otherwise stay squeezed flat.
  if (moves_) moves_->Complete();
  Sequence& moves = Sequence::Make(this).Unscaled();
  moves_ = &moves;
  return moves;
}

void CardOneCtrl::Deal(float after) {
  constexpr float kFlies = 0.22f;
  constexpr Vec3 kFrom{-420, -640, 0}, kTurned{0, 0, 6};
  // Move comes before the child is placed, since completing an older motion would write its own
  // end position over the start.
  Sequence& moves = Move();
  child->SetActive(false);
  child->SetLocalPosition(kFrom);
  child->SetLocalEuler(kTurned);
  moves.Wait(after).Call([this] { child->SetActive(true); });
  moves.Append(LocalMoveTo(*child, {}, kFlies)).Join(TurnTo(*child, {}, kFlies));
}

void CardOneCtrl::Rise() {
  Move().Append(LocalMoveTo(*child, Axis::Y, 6, 0.03f)).Append(LocalMoveTo(*child, Axis::Y, 0, 0.12f));
}

void CardOneCtrl::Shake() { Move().Append(ShakeTurn(*child, 0.35f, 6)); }

void CardOneCtrl::TurnOver(const CardOne& card) {
  constexpr float kHalf = 0.15f;
  Move()
      .Append(ScaleTo(*child, Axis::X, 0, kHalf).Ease(Ease::InQuad))
      .Call([this, card] { InitCard(card); })
      .Append(ScaleTo(*child, Axis::X, 1, kHalf).Ease(Ease::OutBack));
}

void CardOneCtrl::RaiseLevel(const CardOne& card) {
  InitCard(card);
  Object& tag = Image_Quality->GetObject();
  Move().Append(ScaleTo(tag, 1.4f, 0.08f)).Append(ScaleTo(tag, 1, 0.2f).Ease(Ease::OutBack));
}

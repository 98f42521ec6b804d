// Coins in a heap, as large as the time that they took to come. The hero stands on it, or beside a small one.
//
//   <object name="Heap"><CoinHeap/><object name="copycoin">…</object><object name="Hero"
//   use="Kit/HeroFigure"/></object>
#pragma once

#include "engine/sequence.h"
#include "engine/ui/image.h"
#include "screens/hero/hero_figure.h"

class CoinHeap : public engine::Component {
 public:
  engine::Ref<engine::Object> copycoin;
  engine::Ref<CharUIHeroCtrl> Hero;

  void Show(double hours);
  // Each is handed back so that its window can end it.
  engine::Sequence& Rain();   // they fall into their places, then the hero comes
  engine::Sequence& Add();    // one more, from above
  engine::Sequence& Burst();  // from the top down

  void Created() override;
  void Fields(engine::Fields& f) { f(FIELDS(copycoin, Hero)); }

 private:
  struct Coin {
    engine::Ref<engine::Object> object;
    engine::Vec2 rest;
    engine::Vec3 scale;
    float late;  // 0 to 1: no two of a row move together
  };
  void Place(const Coin& coin, engine::Vec2 away, float size);
  // Of each coin how far it has come, one after the other.
  engine::Tween EachCoin(float seconds, bool fromTop, std::function<void(const Coin&, float done)> move);
  std::vector<Coin> coins_;  // the uppermost first
  engine::Vec2 feet_;        // of the hero
  float height_ = 0, half_ = 0;
};

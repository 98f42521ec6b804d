// A boss of the wanted board, alive wherever a window shows it: <object use="Kit/BossFigure"/> stands on its feet.
//
//   mBoss->Show(LocalSave::mWanted().Hunted());
//   mBoss->Show(boss, BossFigure::Black);         nobody knows it yet
#pragma once

#include <memory>
#include <vector>

#include "engine/clip_player.h"
#include "engine/object.h"
#include "engine/sequence.h"

class BodyMask;
namespace engine {
class Template;
}

class BossFigure : public engine::Component {
 public:
  enum Look { Alive, Pale, Black };

  engine::Ref<engine::Object> holder;  // as large as one unit of the body
  std::vector<float> sizes;            // shares of that, so that all fill the same place
  float moves = 0;                     // seconds between two blows into the air; 0: it only breathes

  void Show(int boss, Look look = Alive);
  void Wake(float seconds);  // a black one gets its colours
  void Call();               // it was touched

  void Activated() override;
  void Fields(engine::Fields& f) { f(FIELDS(holder, sizes, moves)); }

 private:
  void Load();
  void Take(std::shared_ptr<engine::Template> made);
  void Wear(Look look);
  void Live();
  engine::ClipPlayer* Clips() const;

  int boss_ = -1;
  Look look_ = Alive;
  bool there_ = true;
  engine::Ref<BodyMask> body_;
  engine::Ref<engine::Sequence> lives_;
};

// Words over an entity: the number of a hit or heal, the name of what it does. They spring out of it, rise and fade.
#pragma once

#include "battle/hits.h"
#include "engine/curve.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"

// Where the middle of words or a bar stands, so that neither side of the screen cuts them.
float InsideScreen(float x, float width);

class HPChanger : public engine::Component {
 public:
  engine::Ref<engine::Text> Text;

  void Init(EntityBase& entity, const HitStruct& hit);

  void Created() override;
  void AfterFrameStep() override;
  void Fields(engine::Fields& f) { f("Text", Text, engine::Need::Optional); }

 protected:
  void Begin(EntityBase& entity, HitType curves, float seconds, float above = 0);
  void Say(const std::string& text, engine::Colour colour, float size = 1);

 private:
  void Show(const HitStruct& hit);
  bool Named(EElementType element) const;  // by another one, just now
  bool Crowded() const;
  engine::Vec3 Place(float part) const;  // on the screen, before anything keeps it there
  engine::Vec3 Place(float part, engine::Vec3 feet) const;
  void StandAside();  // of faces, and of the number over the gate
  void StandClear();  // of the others that rise now
  HPChanger* TakeOver(const EntityBase& entity, HitStruct& hit);
  void Continue(const HPChanger& before);

  engine::Ref<EntityBase> entity_;
  engine::Ref<engine::CanvasGroup> fade_;
  engine::Vec3 place_, drift_;  // of the entity; how far it goes aside
  float anchor_ = 0, start_ = 0, seconds_ = 0, fontSize_ = 28;
  float width_ = 0, height_ = 0;  // of its words
  float row_ = 0, below_ = 0;     // how much higher it stands than it would alone; the highest place
  int frames_ = 0;                // that it has drifted
  HitType type_ = HitType::Normal;
  EElementType element_ = EElementType::eNone;
  int64_t hit_ = 0;                     // what it says
  bool blows_ = false;                  // at a boss, within a moment
  bool names_ = false;                  // and its element
  bool hurts_ = false, fells_ = false;  // the hero; a monster, for good
  const engine::Curve *rise_ = nullptr, *size_ = nullptr, *alpha_ = nullptr;
};

// The name of a super skill over who uses it.
class SkillChanger : public HPChanger {
 public:
  void Init(EntityBase& entity, int skill);
};

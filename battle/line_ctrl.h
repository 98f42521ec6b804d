// Beams. They differ in who says where the ends are, and in when it is over:
//
//   FireLineCtrl      between two places that its owner gives in each frame
//   LightingLineCtrl  from an object to an entity, until its owner takes it away
//   LifeLineCtrl      between two entities, until one of them dies: then it goes back to the pool by itself
//   ThunderLineCtrl   between two entities, a bolt one unit long that is stretched; for a moment only
#pragma once

#include "engine/callback.h"
#include "engine/graphics/line_renderer.h"
#include "engine/object.h"

class EntityBase;

class LineCtrl : public engine::Component {
 public:
  void UpdateLine(engine::Vec3 startpos, engine::Vec3 endpos);
  void Created() override;
  void FrameStep() override;

 protected:
  // An entity's end is where effects hang on its body; that moves with it into another form.
  struct End {
    engine::Ref<engine::Object> object{};
    engine::Ref<EntityBase> entity{};
    const engine::Object* Find() const;
  };
  void Follow(End from, End to);
  void Stop() { follows_ = false; }
  virtual bool IsOver() { return false; }

  engine::Ref<engine::LineRenderer> line_;
  engine::Ref<engine::Object> startMark_, endMark_;
  End from_, to_;

 private:
  bool follows_ = false;
};

class FireLineCtrl : public LineCtrl {
 public:
  void Fields(engine::Fields& f) { f("child", line_)("FrostBeamImpact", endMark_); }
};

class LightingLineCtrl : public LineCtrl {
 public:
  void Init(engine::Object& child, EntityBase& target) { Follow({&child}, {{}, &target}); }
  void Fields(engine::Fields& f) { f("child", line_)("break", endMark_); }
};

class LifeLineCtrl : public LineCtrl {
 public:
  void UpdateEntity(EntityBase& m_Entity, EntityBase& entity) { Follow({{}, &m_Entity}, {{}, &entity}); }
  void Cache();                            // back to the pool
  engine::Callback<void()> mCacheEvent{};  // it is about to go by itself
  void Fields(engine::Fields& f) { f("Life Beam", line_)("LifeBeamStart", startMark_)("LifeBeamEnd", endMark_); }

 protected:
  bool IsOver() override;
};

class ThunderLineCtrl : public engine::Component {
 public:
  engine::Ref<engine::Object> line;
  void UpdateEntity(EntityBase& from, EntityBase& to);
  void FrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(line)); }

 private:
  engine::Ref<EntityBase> from_, to_;
};

// How a bullet looks: its model with the nodes that move by themselves, its trail, and what the elements of its shooter
// add. The model is "Game/BulletModels/" + ModelID of its row; it may have
//
//   shadow   lies on the floor below it
//   child    is put back at each flight, and turned by RotateSpeed; what is seen of the bullet itself
//     rotate   is turned instead
//   trail    is seen only while it flies; an element's trail takes its place
//
// Pictures and lines called "rim", and those of the trail, take the colour of the side that fires. What is called
// "core" is white where it is dangerous, else gold.
#pragma once

#include <string>
#include <vector>

#include "engine/object.h"

namespace engine {
class LineRenderer;
class SpriteRenderer;
class TrailRenderer;
}  // namespace engine
class BulletBase;

class BulletLook {
 public:
  void Attach(BulletBase& bullet);  // once, when its row is known
  void Begin(BulletBase& bullet);   // of a flight: all is shown but the trail
  void Follow();                    // each frame: shadow and spin
  void ResetChild();

  engine::Object* Model() const { return model_.get(); }
  engine::Object* Child() const { return child_.get(); }
  void BulletModelShow(bool show);
  void ShadowShow(bool show);
  void ScaleShadow(float scale);
  void TrailShow(bool show);
  void HideElements();  // gives them back

  // Of the trails as the model has them.
  void SetTrailTime(float ratio);
  void UpdateTrailWidthScale(float scale);

 private:
  void CreateBulletEffect();
  void Grow();
  void FindPaint(engine::Object& below);
  void Paint(bool danger);
  void ElementShow(engine::Ref<engine::Object>& element, std::string_view path, engine::Object& parent,
                   engine::Vec3 scale);

  struct Trail {
    engine::Ref<engine::TrailRenderer> renderer;
    float time, startWidth, endWidth;
  };
  BulletBase* bullet_ = nullptr;  // the owner
  engine::Ref<engine::Object> model_, shadow_, child_, rotate_, trail_, trailElement_, headElement_;
  std::vector<Trail> trails_;
  std::vector<engine::Ref<engine::SpriteRenderer>> paintedSprites_, cores_;
  std::vector<engine::Ref<engine::LineRenderer>> paintedLines_;
  int side_ = -1;  // whose colour it wears
  std::string createPath_;
  engine::Vec3 childPlace_, shadowScale_, trailScale_{1, 1, 1};
  float shadowHeight_ = 0;
  int grown_ = 0;  // frames, of those that it takes
  bool trailShown_ = false;
};

// Brings clips onto the objects that they move. What a clip says is meant from rest: how a part stands when nothing
// moves it. So clips fade into each other, and several players may move one part: it adds up.
#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "engine/clip.h"
#include "engine/object.h"

namespace engine {

class Joint;

// What one player does to the parts below its object.
class Pose {
 public:
  Pose() = default;
  Pose(const Pose&) = delete;
  ~Pose();

  // Before something plays after a rest: what others have changed meanwhile counts as how things rest.
  void Rest();
  // One picture: every clip that plays, at its time and with its weight from 0 to 1, then what comes of it.
  void Add(Object& root, const std::shared_ptr<Clip>& clip, float time, float weight);
  void Apply();

 private:
  friend class Joint;
  // What this pose adds to how a part rests, and in which respects.
  struct Offset {
    std::shared_ptr<Joint> joint;
    bool axes[3] = {}, turns = false, scales = false, switches = false;
    Vec3 move, turn, grow;  // grow: by how much of its size
    float shown = 0;
    bool still = true;  // nothing was added for this picture
  };
  // A number in a component, or in the material of one.
  struct Number {
    Ref<Component> component;
    float* field = nullptr;  // none: in the material
    std::string property;
    int place = 0;  // in the property's value
    float rest = 0, last = 0, sum = 0;
  };
  // What each track of a clip moves.
  struct Link {
    Offset* offset = nullptr;
    Number* number = nullptr;
  };
  struct Links {
    std::shared_ptr<Clip> clip;
    std::vector<Link> links;
  };

  const std::vector<Link>& LinksOf(Object& root, const std::shared_ptr<Clip>& clip);
  Offset* OffsetOf(Object& object);
  Number* NumberOf(Object& object, const Clip::Track& track);
  void Leave();
  static float Get(const Number& number);
  static void Set(Number& number, float value);

  std::deque<Offset> offsets_;
  std::deque<Number> numbers_;
  std::vector<Links> links_;
};

}  // namespace engine

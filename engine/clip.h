// A clip moves the parts of a body or panel. It is written in content/motion/ as what changes and when:
//
//   <motion>
//     <clip name="Game/UI/Button/Down" scale="0 1 | 0.08 0.92"/>
//     <clips name="Motion/Slime">                    a set, for the ClipPlayer of a body
//       <clip name="Idle" loop="true"><breathe for="1.6"/><sway part="Head" by="4" for="1.6"/></clip>
//       <clip name="Dead"><lean by="-85" for="0.4"/><part name="Eyes" shown="0 1 | 0.4 0"/></clip>
//     </clips>
//     <clips name="Motion/Imp" base="Motion/Slime">  says only what differs
//       <clip name="Idle" loop="true"><sway by="8" for="0.9"/></clip>
//     </clips>
//   </motion>
//
// Curves (curve.h) stand as attributes: of the clip itself for the object that plays it, or of a <part> for what bears
// that name below it.
//   x y z              moved by so much from where the part rests
//   pitch yaw roll     turned by so many degrees from how it rests
//   scale scaleX ...   times its size at rest
//   shown              switched on (1) or off (0)
//   alpha              of a group, picture or text
//   Image.colour.r     any number in a public field of a component
//   material._Factor   any value of a renderer's own material; material._TintColor.a
// Steps are ready-made movements; clip.cpp lists them. Each takes part="", by="" (how far), at="" (when), for="" (how
// long), times="" (how often in that time). What moves one part together adds up.
//
// A clip is as long as its last key, or length="" says so. With loop="true" it begins again.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/curve.h"
#include "engine/fields.h"

namespace engine {

class RecordReader;
class Resources;

class Clip : public Asset {
 public:
  enum class Channel { X, Y, Z, Pitch, Yaw, Roll, ScaleX, ScaleY, ScaleZ, Shown, Alpha, Field, Material };
  struct Track {
    std::string part;  // none: the object that plays the clip
    Channel channel;
    std::string field;  // "Image.colour.r", or the material's "_Factor"
    Curve curve;
  };

  std::vector<Track> tracks;
  float length = 0;
  bool loops = false;

  std::string_view Name() const;  // the last part of its path

  // Takes the tracks of an element; what it does not know is handed to `other`, which answers whether it does.
  void Read(const Node& source, RecordReader& reader, const std::function<bool(const Node&)>& other);

 private:
  void Add(std::string_view part, std::string_view what, const Curve& curve);
  bool AddCurve(std::string_view part, const Node& source, RecordReader& reader);
  bool AddStep(const Node& source, RecordReader& reader);
};

class ClipSet : public Asset {
 public:
  std::vector<std::shared_ptr<Clip>> clips;
  void Put(std::shared_ptr<Clip> clip);  // replaces the one of the same name
};

void AddClipKinds(Resources& resources);

}  // namespace engine

// Models are written as the primitives they consist of:
//
//   <model name="Hero/Head">
//     <ball radius="0.5" colour="#ffe0bd"/>
//     <ball radius="0.06" at="0.2 0.1 -0.45" mirror="true" colour="#3a2b3f"/>      a twin on the other side of x = 0
//     <group at="0 0.3 0" rotation="10 0 0" colour="#e8503a"> ... </group>         moves and colours what it holds
//   </model>
//
// Each primitive is a record below; its fields are the attributes.
#include "engine/resources.h"
#include "engine/shapes.h"

namespace engine {
namespace {

struct Part {
  Vec3 at;
  Quat rotation;
  Vec3 scale{1, 1, 1};
  Colour colour;  // none: that of the group
  bool mirror = false;
  int around = 0;  // corners of a circle; none: that of the group
  void Fields(engine::Fields& f) { f(FIELDS(at, rotation, scale, colour, mirror, around)); }
};

struct Ball : Part {
  Vec3 radius{0.5f, 0.5f, 0.5f};
  void Add(Shapes& shapes) const { shapes.Ball(radius); }
  void Fields(engine::Fields& f) { Part::Fields(f), f(FIELDS(radius)); }
};

struct Box : Part {
  Vec3 size{1, 1, 1};
  float round = 0.1f;
  void Add(Shapes& shapes) const { shapes.Box(size, round); }
  void Fields(engine::Fields& f) { Part::Fields(f), f(FIELDS(size, round)); }
};

// Stands on its position.
struct Cone : Part {
  float radius = 0.5f, height = 1, top = 0;
  void Add(Shapes& shapes) const { shapes.Cone(radius, height, top); }
  void Fields(engine::Fields& f) { Part::Fields(f), f(FIELDS(radius, height, top)); }
};

struct Cylinder : Part {
  float radius = 0.5f, height = 1;
  void Add(Shapes& shapes) const { shapes.Cone(radius, height, radius); }
  void Fields(engine::Fields& f) { Part::Fields(f), f(FIELDS(radius, height)); }
};

// Lies flat.
struct Torus : Part {
  float radius = 0.5f, thickness = 0.2f;
  void Add(Shapes& shapes) const {
    std::vector<Vec3> line;
    int sides = shapes.Sides(radius);
    for (int i = 0; i <= sides; ++i) {
      float angle = 2 * kPi * float(i % sides) / float(sides);
      line.push_back({std::sin(angle) * radius, 0, std::cos(angle) * radius});
    }
    shapes.Tube(line, thickness / 2, thickness / 2);
  }
  void Fields(engine::Fields& f) { Part::Fields(f), f(FIELDS(radius, thickness)); }
};

// A bell, a vase, a drop: "distance height|distance height|...", from the bottom up.
struct Turned : Part {
  std::vector<Vec2> profile;
  bool smooth = false;
  void Add(Shapes& shapes) const { shapes.Turned(smooth ? shapes.Smooth(profile, false) : profile); }
  void Fields(engine::Fields& f) { Part::Fields(f), f(FIELDS(profile, smooth)); }
};

// "x y|x y|..." as seen from the front.
struct Plate : Part {
  std::vector<Vec2> outline;
  float thickness = 0.05f;
  bool smooth = false;
  void Add(Shapes& shapes) const {
    std::vector<Vec2> points = smooth ? shapes.Smooth(outline, true) : outline;
    float area = 0;
    for (size_t i = 0; i < points.size(); ++i) {
      Vec2 a = points[i], b = points[(i + 1) % points.size()];
      area += a.x * b.y - a.y * b.x;
    }
    if (area < 0) std::reverse(points.begin(), points.end());
    shapes.Plate(points, thickness);
  }
  void Fields(engine::Fields& f) { Part::Fields(f), f(FIELDS(outline, thickness, smooth)); }
};

// "x y z|x y z|...", a soft curve.
struct Tube : Part {
  std::vector<Vec3> line;
  float radius = 0.05f, end = -1;  // at the last point; less than 0: the same
  void Add(Shapes& shapes) const { shapes.Tube(shapes.Smooth(line, false), radius, end < 0 ? radius : end); }
  void Fields(engine::Fields& f) { Part::Fields(f), f(FIELDS(line, radius, end)); }
};

class ModelReader : public RecordReader {
 public:
  using RecordReader::RecordReader;

  std::shared_ptr<Model> Read() {
    Node root = file_.ReadXml();
    std::erase_if(root.members, [](const Node& member) { return member.name == "name"; });
    return BuildModel([&](Shapes& shapes) {
      repeated_ = shapes.detail < 1;
      AddGroup(root, shapes);
    });
  }

  void Fault(const Node& at, const std::string& text) override {
    if (!repeated_) RecordReader::Fault(at, text);
  }

 private:
  bool repeated_ = false;  // a simpler version is made: its faults are known

  void AddPart(const Node& node, Shapes& shapes) {
    if (node.name == "group") return AddGroup(node, shapes);
    if (node.name == "ball") return AddShape<Ball>(node, shapes);
    if (node.name == "box") return AddShape<Box>(node, shapes);
    if (node.name == "cone") return AddShape<Cone>(node, shapes);
    if (node.name == "cylinder") return AddShape<Cylinder>(node, shapes);
    if (node.name == "torus") return AddShape<Torus>(node, shapes);
    if (node.name == "turned") return AddShape<Turned>(node, shapes);
    if (node.name == "plate") return AddShape<Plate>(node, shapes);
    if (node.name == "tube") return AddShape<Tube>(node, shapes);
    Fault(node, "no shape is called \"" + node.name + "\"");
  }

  void AddGroup(const Node& node, Shapes& shapes) {
    Part group;
    Node own = node;
    std::erase_if(own.members, [](const Node& member) { return member.element; });
    ReadFields(&group, RecordFields<Part>(), own, *this);
    Placed(group, shapes, [&] {
      for (const Node& part : node.members) {
        if (part.element) AddPart(part, shapes);
      }
    });
  }

  template <class T>
  void AddShape(const Node& node, Shapes& shapes) {
    T shape;
    ReadFields(&shape, RecordFields<T>(), node, *this);
    Placed(shape, shapes, [&] { shape.Add(shapes); });
  }

  template <class F>
  static void Placed(const Part& part, Shapes& shapes, F&& add) {
    Mat4 outer = shapes.place;
    Colour colour = shapes.colour;
    int around = shapes.around;
    if (part.colour.a > 0) shapes.colour = part.colour;
    if (part.around > 2) shapes.around = std::min(part.around, 200);
    Mat4 own = Mat4::Place(part.at, part.rotation, part.scale);
    shapes.place = outer * own;
    add();
    if (part.mirror) {
      Mat4 mirrored;
      mirrored.right = {-1, 0, 0};
      shapes.place = outer * mirrored * own;
      add();
    }
    shapes.place = outer;
    shapes.colour = colour;
    shapes.around = around;
  }
};

}  // namespace

std::shared_ptr<Model> BrokenModel() {
  return BuildModel([](Shapes& shapes) {
    shapes.colour = {1, 0, 1, 1};
    shapes.Ball({0.5f, 0.5f, 0.5f});
  });
}

void AddModelKind(Resources& resources) {
  resources.AddKind<Model>(
      {"model"}, [](const AssetFile& file) { return ModelReader(file).Read(); }, BrokenModel());
}

}  // namespace engine

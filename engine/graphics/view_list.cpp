/*
 * Collects what one camera draws and turns it into batches for the device. Triangles and Instance
 * bring their input into the view, drop what lies outside the picture and leave a Command that
 * refers to ranges in shared arrays. Finish sorts the commands, spreads them over the depth buffer
 * and copies their indices and instances in drawing order. Begin has to come first, as adding
 * needs its view. Finish fits once after it: it rewrites corners in place and adds to batches that
 * Begin clears.
 */
#include "engine/graphics/view_list.h"

#include "engine/assets.h"
#include "engine/graphics/shader.h"

namespace engine {
namespace {

constexpr int kFirstTranslucent = 2500;  // draw queues from here on cover only in part

uint8_t Byte(float part) { return uint8_t(Clamp01(part) * 255 + 0.5f); }

// Numbers without a sign in the order of those with one.
uint16_t Rising(int16_t value) { return uint16_t(value ^ 0x8000); }
uint32_t Rising(int32_t value) { return uint32_t(value) ^ 0x80000000; }
// Bits of positive floats grow with the value, so they need just the top bit; those of negative
// ones grow away from zero, so all are turned over. 1 is 0x3f800000 and becomes 0xbf800000, -1 is
// 0xbf800000 and becomes 0x407fffff.
uint32_t Rising(float value) {
  auto bits = std::bit_cast<uint32_t>(value + 0.f);  // there are two zeros, and they are equal
  return bits >> 31 ? ~bits : bits | 0x80000000;
}

Vertex Between(const Vertex& a, const Vertex& b, float t) {
  Vertex middle;
  middle.position = Lerp(a.position, b.position, t);
  middle.uv = Lerp(a.uv, b.uv, t);
  middle.colour = 0;
  // Byte by byte, since blending the whole number would carry from one channel into the next.
  for (int shift = 0; shift < 32; shift += 8) {
    auto part = [&](uint32_t colour) { return float(colour >> shift & 255); };
    middle.colour |= uint32_t(Lerp(part(a.colour), part(b.colour), t) + 0.5f) << shift;
  }
  middle.glow = Lerp(a.glow, b.glow, t);
  return middle;
}

}  // namespace

// Four corners make two triangles, 0 1 2 and 2 3 0. Long runs go on in blocks: 65 quads become two
// calls of Triangles, with 256 and 4 corners. One to three corners left over are dropped.
void DrawList::Quads(const SortKey& key, std::span<const Vertex> corners, const std::shared_ptr<Texture>& texture,
                     const std::shared_ptr<Material>& material, Rect clip) {
  constexpr size_t kMost = 64;  // quads at a time
  static const auto indices = [] {
    std::array<uint16_t, kMost * 6> made;
    for (size_t i = 0; i < made.size(); ++i) made[i] = uint16_t(i / 6 * 4 + std::array{0, 1, 2, 2, 3, 0}[i % 6]);
    return made;
  }();
  for (size_t first = 0; first + 4 <= corners.size(); first += kMost * 4) {
    size_t quads = std::min((corners.size() - first) / 4, kMost);
    Triangles(key, corners.subspan(first, quads * 4), std::span(indices).first(quads * 6), texture, material, clip);
  }
}

void ViewList::Begin(const View& view) {
  view_ = view;
  commands_.clear();
  corners_.clear();
  indices_.clear();
  instances_.clear();
  batches_.clear();
  nearest_ = 1e9f;
  farthest_ = -1e9f;
}

// Most materials only change numbers that can be given to each corner, so that neighbours stay one draw call.
struct ViewList::FlatLook {
  Draws draws = Draws::Flat;
  Colour tint{1, 1, 1, 1};
  Vec2 scale{1, 1}, offset;
  bool textured = false;

  FlatLook(const Material* material, bool textured) : textured(textured) {
    if (!material) return;
    if (const Shader* shader = material->FindShader()) draws = shader->draws;
    if (draws == Draws::Glow) tint = material->GetColour("_TintColor");
    if ((draws == Draws::Flat || draws == Draws::Grey) && material->Has("_Color")) tint = material->GetColour("_Color");
    scale = material->textureScale;
    offset = material->textureOffset;
  }
};

// Needs at least one vertex, because back() has no meaning in an empty vector; Triangles sees to
// that before both calls.
void ViewList::AddCorners(std::span<const Vertex> vertices, const FlatLook& look) {
  const View view = view_;
  const bool tinted = look.tint != Colour::White();
  const uint8_t grey = look.draws == Draws::Grey ? 255 : look.draws == Draws::Shadow ? 128 : 0;
  corners_.resize(corners_.size() + vertices.size());
  FlatCorner* corner = &corners_.back() + 1 - vertices.size();
  for (const Vertex& vertex : vertices) {
    Vec3 at = view.toView.Point(vertex.position);
    corner->x = at.x / view.half.x;
    corner->y = at.y / view.half.y;
    corner->z = at.z;  // until the slices are known
    corner->uv = {vertex.uv.x * look.scale.x + look.offset.x, vertex.uv.y * look.scale.y + look.offset.y};
    corner->colour = vertex.colour;
    if (tinted) {
      auto part = [&](int shift) { return float(vertex.colour >> shift & 255) / 255; };
      corner->colour = PackColour(Colour{part(0), part(8), part(16), part(24)} * look.tint);
    }
    corner->glow = look.draws == Draws::Glow ? 255 : Byte(vertex.glow);
    // A command that opens a batch has its texture in the first slot, so 1 is right until
    // AddToBatches finds it another.
    corner->texture = look.textured ? 1 : 0;
    corner->grey = grey;
    ++corner;
  }
}

// Tests the box around the corners, so a slanted shape may pass though it misses the picture.
// Without corners the answer is false, which drops shapes that were clipped away whole.
bool ViewList::InSight(uint32_t firstCorner) const {
  float left = 2, right = -2, bottom = 2, top = -2;
  for (size_t i = firstCorner; i < corners_.size(); ++i) {
    left = std::min(left, corners_[i].x);
    right = std::max(right, corners_[i].x);
    bottom = std::min(bottom, corners_[i].y);
    top = std::max(top, corners_[i].y);
  }
  return left <= 1 && right >= -1 && bottom <= 1 && top >= -1;
}

void ViewList::Triangles(const SortKey& key, std::span<const Vertex> vertices, std::span<const uint16_t> indices,
                         const std::shared_ptr<Texture>& givenTexture, const std::shared_ptr<Material>& material,
                         Rect clip) {
  if (vertices.empty() || indices.empty()) return;
  const std::shared_ptr<Texture>& texture = material && material->texture ? material->texture : givenTexture;
  FlatLook look(material.get(), texture != nullptr);
  Command command;
  command.key = key;
  command.firstCorner = uint32_t(corners_.size());
  auto firstIndex = uint32_t(indices_.size());

  auto outside = [&](const Vertex& vertex) {
    Vec3 p = vertex.position;
    return p.x < clip.x || p.y < clip.y || p.x > clip.Right() || p.y > clip.Top();
  };
  // A clip without width or height means no clipping. If no vertex lies outside, cutting is
  // skipped too and triangles go on sharing corners.
  if (clip.width > 0 && clip.height > 0 && std::any_of(vertices.begin(), vertices.end(), outside)) {
    for (size_t i = 0; i + 2 < indices.size(); i += 3) {
      const Vertex* triangle[] = {&vertices[indices[i]], &vertices[indices[i + 1]], &vertices[indices[i + 2]]};
      ClipTriangle(triangle, clip);
      if (cut_.empty()) continue;
      auto first = uint32_t(corners_.size());
      AddCorners(cut_, look);
      // What is left is convex, so a fan around its first corner fills it: five corners give 0 1
      // 2, 0 2 3 and 0 3 4.
      for (uint32_t corner = 2; corner < cut_.size(); ++corner) {
        for (uint32_t index : {first, first + corner - 1, first + corner}) indices_.push_back(index);
      }
    }
  } else {
    AddCorners(vertices, look);
    for (uint16_t index : indices) indices_.push_back(command.firstCorner + index);
  }
  if (!InSight(command.firstCorner)) {
    corners_.resize(command.firstCorner);
    indices_.resize(firstIndex);
    return;
  }

  command.endCorner = uint32_t(corners_.size());
  // Never below the first translucent queue, while Instance stays beneath it: at one place flat
  // things thus come after the bodies, which PutIntoSlices relies on.
  command.key.queue = std::max<int16_t>(key.queue, kFirstTranslucent);
  // The first corner speaks for the whole shape, and its z is still the distance in the view here.
  // With a sequence the key's own distance stays.
  if (!key.sequence) command.key.distance = corners_[command.firstCorner].z;
  command.texture = texture;
  command.first = firstIndex;
  command.count = uint32_t(indices_.size()) - firstIndex;
  // Other looks are in the corners by now; leaving their material empty lets commands with
  // different materials share a batch.
  if (look.draws == Draws::Blur || look.draws == Draws::Spotlight) {
    command.program = look.draws == Draws::Blur ? Program::Blur : Program::Spotlight;
    command.material = material;
  }
  commands_.push_back(std::move(command));
}

// Leaves in cut_ what of the triangle lies inside.
void ViewList::ClipTriangle(const Vertex* const triangle[3], Rect clip) {
  cut_.assign({*triangle[0], *triangle[1], *triangle[2]});
  // Cuts the polygon along one edge at a time. New corners gather behind the old ones, which are
  // then erased; if nothing is inside, cut_ ends up empty and later edges have nothing to do.
  auto keep = [&](auto inside) {  // how far inside one edge a corner lies
    size_t count = cut_.size();
    for (size_t i = 0; i < count; ++i) {
      // Copies, because push_back may move the vector's contents.
      Vertex a = cut_[i], b = cut_[(i + 1) % count];
      float ia = inside(a.position), ib = inside(b.position);
      if (ia >= 0) cut_.push_back(a);
      // The side crosses the edge where the distance reaches zero: ia = 3 and ib = -1 give 3 / 4
      // of the way. The signs differ, so the divisor is not zero.
      if ((ia >= 0) != (ib >= 0)) cut_.push_back(Between(a, b, ia / (ia - ib)));
    }
    cut_.erase(cut_.begin(), cut_.begin() + long(count));
  };
  keep([&](Vec3 p) { return p.x - clip.x; });
  keep([&](Vec3 p) { return clip.Right() - p.x; });
  keep([&](Vec3 p) { return p.y - clip.y; });
  keep([&](Vec3 p) { return clip.Top() - p.y; });
}

void ViewList::Instance(const SortKey& key, const std::shared_ptr<Model>& model, const Mat4& place,
                        const InstanceLook& look, const std::shared_ptr<Material>&, Rect clip) {
  if (!model || model->indices.empty() || look.colour.a <= 0) return;
  Mat4 m = view_.toView * place;
  Vec3 centre = m.Point((model->min + model->max) / 2);
  Vec3 half = (model->max - model->min) / 2;
  // How far the turned box extends from its centre along one axis of the view. Halves of 1, turned
  // by 45 degrees, give 0.707 + 0.707 = 1.414.
  auto reach = [&](float right, float up, float forward) {
    return std::fabs(right) * half.x + std::fabs(up) * half.y + std::fabs(forward) * half.z;
  };
  // outlineWidth counts in 720ths of the picture's width: half.x / 360 is one of them in world
  // units.
  float outline = look.outlineWidth * view_.half.x / 360;
  if (std::fabs(centre.x) - reach(m.right.x, m.up.x, m.forward.x) - outline > view_.half.x) return;
  if (std::fabs(centre.y) - reach(m.right.y, m.up.y, m.forward.y) - outline > view_.half.y) return;
  float deep = reach(m.right.z, m.up.z, m.forward.z);
  nearest_ = std::min(nearest_, centre.z - deep);
  farthest_ = std::max(farthest_, centre.z + deep);

  Command command;
  command.key = key;
  command.key.distance = centre.z;
  // Translucent bodies keep their depth too, nearest part first: their inside never shows.
  command.program = Program::Body;
  command.solid = key.queue < kFirstTranslucent && look.colour.a >= 1;
  command.key.queue = std::min<int16_t>(key.queue, kFirstTranslucent - 1);
  // Negative when an odd number of axes is flipped, as by a scale of (-1, 1, 1).
  command.mirrored = Dot(Cross(m.right, m.up), m.forward) < 0;
  // With all its detail a model is off by 0.002 of a unit; see Shapes::Sides. Half a pixel is not seen.
  float pixels =
      float(view_.pixels) / (2 * view_.half.x) * std::max({m.right.Length(), m.up.Length(), m.forward.Length()});
  const std::shared_ptr<Model>* drawn = &model;
  // Goes down one simpler model for each detail that passes. With 720 pixels and half.x = 5 an
  // unscaled model has 72 pixels a unit; 72 * 0.0032 = 0.23, so a detail of 0.5, squared 0.25,
  // would pass.
  for (float detail : Model::kDetails) {
    if (detail < 1 && pixels * 0.0032f < detail * detail && (*drawn)->simpler) drawn = &(*drawn)->simpler;
  }
  command.model = *drawn;
  command.clip = clip;
  command.first = uint32_t(instances_.size());
  command.count = 1;
  commands_.push_back(std::move(command));
  instances_.push_back({{m.right.x, m.up.x, m.forward.x, m.position.x},
                        {m.right.y, m.up.y, m.forward.y, m.position.y},
                        {m.right.z, m.up.z, m.forward.z, m.position.z},
                        PackColour(look.colour),
                        PackColour(look.tint),
                        PackColour(look.rim),
                        PackColour(look.outline),
                        look.rim.a,
                        outline,
                        0,
                        0});
  static uint32_t lastHandle = 0;  // in order of first use, so that every run draws in the same order
  if (!(*drawn)->handle) (*drawn)->handle = ++lastHandle;
}

// The steps build on each other: slices and solids are read from the order, and AddToBatches
// copies the instances, so their slice has to be set before.
void ViewList::Finish() {
  SortByPlace();
  PutIntoSlices();
  SortSolids();
  sortedIndices_.clear();
  sortedInstances_.clear();
  for (uint32_t i : solids_) AddToBatches(commands_[i]);
  for (const Turn& turn : order_) {
    if (!commands_[turn.command].solid) AddToBatches(commands_[turn.command]);
  }
}

// What stands further back has a lower one. Solid things go nearest first, which saves work; the picture is the same.
ViewList::Turn ViewList::TurnOf(const SortKey& key, uint32_t command) {
  // place has room for 16 bits of layer, 32 of order and the upper half of the sequence; within
  // holds the lower half, then queue and distance. Sequence 0x00012345 is split into 0x0001 and
  // 0x2345.
  const uint32_t distance = Rising(key.distance);
  return {uint64_t(Rising(key.layer)) << 48 | uint64_t(Rising(key.order)) << 16 | key.sequence >> 16,
          uint64_t(key.sequence) << 48 | uint64_t(Rising(key.queue)) << 32 |
              (key.queue < kFirstTranslucent ? distance : ~distance),
          command};
}
bool ViewList::SamePlace(const Turn& a, const Turn& b) {  // but for queue and distance
  return a.place == b.place && a.within >> 48 == b.within >> 48;
}

void ViewList::SortByPlace() {
  order_.clear();
  for (const Command& command : commands_) order_.push_back(TurnOf(command.key, uint32_t(order_.size())));
  // Equal keys keep the order of adding, since the command's number is compared last.
  std::sort(order_.begin(), order_.end());
}

// Each place has a slice of the depth buffer.
void ViewList::PutIntoSlices() {
  const Turn* place = nullptr;
  int slices = 0;
  for (const Turn& turn : order_) {
    if (commands_[turn.command].program != Program::Body) continue;
    if (!place || !SamePlace(*place, turn)) ++slices;
    place = &turn;
  }
  slice_ = 1.999f / float(std::max(slices, 1));  // with all of 2 rounding would push what lies before everything out
  // The margin keeps the outermost bodies off the ends of a slice, and the depth above zero even
  // for a single flat model.
  float margin = std::max((farthest_ - nearest_) * 0.01f, 0.01f);
  nearest_ -= margin;
  farthest_ += margin;
  float deep = slices ? farthest_ - nearest_ : 1;

  place = nullptr;
  float end = 1;  // far end of the slice that has been reached
  int slice = -1;
  // Slices go from the far end to the near one: with four, each is 0.49975 thick and their far
  // ends lie at 1, 0.50025, 0.0005 and -0.49925.
  for (const Turn& turn : order_) {
    const Command& command = commands_[turn.command];
    if (command.program == Program::Body) {
      if (!place || !SamePlace(*place, turn)) end = 1 - slice_ * float(++slice);
      place = &turn;
      instances_[command.first].slice = end;
      continue;
    }
    // Among bodies of the same place flat things have their own depth; over those further back they lie in front.
    bool among = place && SamePlace(*place, turn);
    for (uint32_t at = command.firstCorner; at < command.endCorner; ++at) {
      float z = corners_[at].z;
      // Before any body flat corners lie at the far end. Among bodies, farthest_ = 10, deep = 8
      // and z = 4 put a corner 0.75 of the slice forward, and clamping keeps it from leaving the
      // slice. Past a finished place it lies at that slice's near end.
      corners_[at].z = !place ? 1 : end - slice_ * (among ? Clamp01((farthest_ - z) / deep) : 1);
    }
  }
}

// By models, so that each is drawn once with all its instances.
void ViewList::SortSolids() {
  solids_.clear();
  for (const Turn& turn : order_) {
    if (commands_[turn.command].solid) solids_.push_back(turn.command);
  }
  // AddToBatches looks at the last batch alone, so commands that can join have to stand side by
  // side. The command's number settles ties, as std::sort keeps no order among equals.
  std::sort(solids_.begin(), solids_.end(), [&](uint32_t a, uint32_t b) {
    const Command &left = commands_[a], &right = commands_[b];
    if (left.model != right.model) return left.model->handle < right.model->handle;
    return std::tuple(left.mirrored, left.clip.x, left.clip.y, left.clip.width, left.clip.height, a) <
           std::tuple(right.mirrored, right.clip.x, right.clip.y, right.clip.width, right.clip.height, b);
  });
}

void ViewList::AddToBatches(const Command& command) {
  Batch* last = batches_.empty() ? nullptr : &batches_.back();
  bool body = command.program == Program::Body;
  bool joins = last && last->program == command.program && last->solid == command.solid &&
               last->mirrored == command.mirrored && last->material == command.material &&
               last->model == command.model && last->clip == command.clip;
  if (const std::shared_ptr<Texture>& texture = command.texture; joins && texture) {
    // Slots fill from the front, so the search ends at this texture or at the first free slot.
    // Textures A, B, A, C get the numbers 1, 2, 1, 3; a fifth different one opens a new batch.
    size_t slot = 0;
    while (slot < kTextures && last->textures[slot] && last->textures[slot] != texture) ++slot;
    joins = slot < kTextures;
    if (joins) {
      last->textures[slot] = texture;
      for (uint32_t at = command.firstCorner; at < command.endCorner; ++at) corners_[at].texture = uint8_t(slot + 1);
    }
  }
  auto first = uint32_t(body ? sortedInstances_.size() : sortedIndices_.size());
  if (body) {
    sortedInstances_.push_back(instances_[command.first]);
  } else {
    sortedIndices_.insert(sortedIndices_.end(), indices_.begin() + command.first,
                          indices_.begin() + command.first + command.count);
  }
  if (joins) {
    // What was appended follows the last batch's range directly, so a larger count covers it.
    last->count += command.count;
  } else {
    batches_.push_back({command.program,
                        command.solid,
                        command.mirrored,
                        {command.texture},
                        command.material,
                        command.model,
                        command.clip,
                        first,
                        command.count});
  }
}

}  // namespace engine

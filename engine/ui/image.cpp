/*
 * Builds the vertices that draw a sprite or a texture inside a rectangle, and tells the mesh and
 * the layout when something they depend on changes. Setters store the value and call
 * MeshChanged(); BuildMesh() later turns the stored state into quads. An Image takes one of two
 * paths: round fills go to AddSector() or a single quad, while the others are cut into up to nine
 * parts by the sprite's borders. RawImage draws one quad and offers the layout no size.
 */
#include "engine/ui/image.h"

namespace engine {

void Image::SetSprite(std::shared_ptr<Sprite> sprite) {
  // The layout goes by the sprite's size alone, so swapping sprites of equal size rebuilds the
  // mesh but leaves the layout in peace. Gaining or losing a sprite counts as a change of size.
  if (sprite == sprite_) return;
  bool resized = !sprite || !sprite_ || !(sprite->size == sprite_->size);
  sprite_ = std::move(sprite);
  MeshChanged();
  if (resized && GetObject().GetRect()) GetRect().LayoutChanged();
}

void Image::SetNativeSize() {
  if (sprite_) GetRect().SetSize(sprite_->size);
}

void Image::SetFillAmount(float amount) {
  amount = Clamp01(amount);
  if (amount == fillAmount_) return;
  fillAmount_ = amount;
  MeshChanged();
}

void Image::SetFill(Fill fill) {
  fill_ = fill;
  MeshChanged();
}

LayoutSize Image::GetLayoutSize(int axis) {
  // Without a sprite all three values stay at -1, which means no opinion. With one the picture may
  // shrink to 0 and prefers the sprite's size.
  if (!sprite_) return {};
  return {0, axis ? sprite_->size.y : sprite_->size.x, -1};
}

void Image::BuildMesh(std::vector<Vertex>& quads) {
  Rect box = GetRect().LocalRect();
  // An amount of 0 draws nothing, but Fill::Whole ignores the amount altogether.
  if (fill_ != Fill::Whole && fillAmount_ <= 0) return;
  uint32_t colour = PackColour(GetColour());
  // The smaller ratio fits both sides: a 50 by 50 sprite in a box of 200 by 100 gets scale 2 and
  // stands centred as 100 by 100. The size checks keep the divisions from dividing by zero.
  if (sprite_ && keepShape_ && sprite_->size.x > 0 && sprite_->size.y > 0) {
    float scale = std::min(box.width / sprite_->size.x, box.height / sprite_->size.y);
    Vec2 size = sprite_->size * scale, centre = box.Centre();
    box = {centre.x - size.x / 2, centre.y - size.y / 2, size.x, size.y};
  }
  Rect uv = sprite_ ? sprite_->uv : Rect{0, 0, 1, 1};
  // Round fills stretch the whole sprite and pay no heed to its borders.
  if (fill_ == Fill::Clockwise || fill_ == Fill::Anticlockwise) {
    if (fillAmount_ < 1) return AddSector(quads, box, uv, colour);
    return AddQuad(quads, box, uv, colour);
  }

  // Lines that cut the picture, on each axis: in the rectangle and in the texture. Borders keep their size unless the
  // rectangle is too small for them.
  Vec4 border = sprite_ ? sprite_->border : Vec4{};
  float at[2][4], from[2][4];
  for (int axis : {0, 1}) {
    float start = axis ? box.y : box.x, length = axis ? box.height : box.width;
    float before = axis ? border.y : border.x, after = axis ? border.w : border.z;
    float size = sprite_ ? (axis ? sprite_->size.y : sprite_->size.x) : 0;
    float uvStart = axis ? uv.y : uv.x, uvLength = axis ? uv.height : uv.width;
    // A border is given in units of the sprite's size: 8 of 32 in a sprite that spans 0.5 of the
    // texture makes 0.125.
    float uvBefore = size > 0 ? uvLength * before / size : 0, uvAfter = size > 0 ? uvLength * after / size : 0;
    // Borders of 30 and 30 in a length of 40 become 20 and 20. The texture shares above were taken
    // before this, so a shrunk border still shows all of its picture.
    if (before + after > length) {
      float shrink = length / (before + after);
      before *= shrink;
      after *= shrink;
    }
    float places[] = {start, start + before, start + length - after, start + length};
    float parts[] = {uvStart, uvStart + uvBefore, uvStart + uvLength - uvAfter, uvStart + uvLength};
    // A fill along this axis pulls every line back to its edge.
    float low = start, high = start + length;
    if (fill_ == (axis ? Fill::Up : Fill::Right)) high = start + length * fillAmount_;
    if (fill_ == (axis ? Fill::Down : Fill::Left)) low = start + length * (1 - fillAmount_);
    // Finds the texture coordinate for a line that the fill has moved. With places 0, 20, 80, 100
    // and a fill to 50, the third line lands halfway between the second and third texture lines.
    auto uvAt = [&](float place) {
      for (int i = 0; i < 3; ++i) {
        if (place > places[i + 1] && i < 2) continue;
        float span = places[i + 1] - places[i];
        return span > 0 ? Lerp(parts[i], parts[i + 1], (place - places[i]) / span) : parts[i];
      }
      return parts[3];
    };
    for (int i = 0; i < 4; ++i) {
      at[axis][i] = std::clamp(places[i], low, high);
      // Unmoved lines take their own coordinate directly. When shrunk borders meet, two lines
      // share a place but not a coordinate, and uvAt() would give both the first one.
      from[axis][i] = at[axis][i] == places[i] ? parts[i] : uvAt(at[axis][i]);
    }
  }
  for (int row = 0; row < 3; ++row) {
    for (int column = 0; column < 3; ++column) {
      Rect part{at[0][column], at[1][row], at[0][column + 1] - at[0][column], at[1][row + 1] - at[1][row]};
      // Drops parts that the fill or missing borders have emptied; a sprite without borders ends
      // up as one quad.
      if (part.width <= 0 || part.height <= 0) continue;
      AddQuad(quads, part,
              {from[0][column], from[1][row], from[0][column + 1] - from[0][column], from[1][row + 1] - from[1][row]},
              colour);
    }
  }
}

// A fan around the centre, two triangles a quad.
void Image::AddSector(std::vector<Vertex>& quads, Rect box, Rect uv, uint32_t colour) const {
  float way = fill_ == Fill::Clockwise ? 1 : -1;
  float begin = fillFrom_, end = fillFrom_ + way * 360 * fillAmount_;
  // The point of the edge in a direction, as parts of the rectangle.
  auto edge = [](float degrees) {
    // Angles run clockwise from the top, hence sine for x. Dividing by the larger component puts
    // the point on the edge: 0 gives (0.5, 1), 45 gives the corner (1, 1), whatever the shape of
    // the rectangle.
    float x = std::sin(degrees * kDegToRad), y = std::cos(degrees * kDegToRad);
    float reach = 0.5f / std::max(std::abs(x), std::abs(y));
    return Vec2{0.5f + x * reach, 0.5f + y * reach};
  };
  // At most the two ends and four corners are stored, six points.
  Vec2 points[7];
  int count = 0;
  points[count++] = edge(begin);
  float low = std::min(begin, end), high = std::max(begin, end);
  for (int corner = 0; corner < 4; ++corner) {  // those between, in the order of the way
    // Corners lie at 45 + 90 * n. Clockwise from 0 with half filled, the range 0 to 180 yields 45
    // and 135. The small offset skips a corner on which the fill begins, as that point is already
    // stored.
    float first = way > 0 ? std::ceil((low - 45) / 90 + 1e-4f) : std::floor((high - 45) / 90 - 1e-4f);
    float degrees = 45 + 90 * (first + way * float(corner));
    if (degrees <= low || degrees >= high) break;
    points[count++] = edge(degrees);
  }
  points[count++] = edge(end);
  auto corner = [&](Vec2 part) {
    return Vertex{{box.x + part.x * box.width, box.y + part.y * box.height, 0},
                  {uv.x + part.x * uv.width, uv.y + part.y * uv.height},
                  colour};
  };
  for (int i = 0; i + 1 < count; i += 2) {
    quads.push_back(corner({0.5f, 0.5f}));
    quads.push_back(corner(points[i]));
    quads.push_back(corner(points[i + 1]));
    // With an even number of points the last quad repeats the end point, so its second triangle
    // has no area.
    quads.push_back(corner(points[std::min(i + 2, count - 1)]));
  }
}

void RawImage::SetPicture(std::shared_ptr<Texture> texture) {
  texture_ = std::move(texture);
  MeshChanged();
}

void RawImage::SetTextureRect(Rect rect) {
  // The width and height travel in z and w, where TextureRect() reads them back.
  uv_ = {rect.x, rect.y, rect.width, rect.height};
  MeshChanged();
}

void RawImage::BuildMesh(std::vector<Vertex>& quads) {
  AddQuad(quads, GetRect().LocalRect(), TextureRect(), PackColour(GetColour()));
}

}  // namespace engine

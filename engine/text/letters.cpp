#include "engine/text/letters.h"

#include FT_OUTLINE_H

#include <cmath>

namespace engine {
namespace {

// Letters of a font that has no bold and round form are made thinner, then grow and get round corners. In ems.
struct FontFile {
  const char* name;
  float thinner, thinnerUpwards, grows;
};
constexpr FontFile kFonts[] = {{"latin.ttf", 0, 0, 0}, {"asian.ttc", 0.03f, 0.038f, 0.032f}, {"arabic.ttf", 0, 0, 0}};
constexpr float kLargest = 512;  // pixels an em

}  // namespace

void LetterAtlas::Restart() {
  texture = std::make_shared<Texture>();
  texture->width = texture->height = kSize;
  ++generation;
  letters.clear();
  rows_.clear();
  filled_ = 0;
}

bool LetterAtlas::Place(int width, int height, AtlasLetter& letter) {
  int step = height < 32 ? 4 : 8, rounded = (height + step - 1) / step * step;
  Row* found = nullptr;
  for (Row& row : rows_) {
    if (row.height >= height && row.height <= rounded + step && kSize - row.used >= width &&
        (!found || row.height < found->height)) {
      found = &row;
    }
  }
  if (!found) {
    if (filled_ + rounded > kSize || width > kSize) return false;
    found = &rows_.emplace_back(Row{filled_, rounded, 0});
    filled_ += rounded;
  }
  letter.x = found->used;
  letter.y = found->y;
  found->used += width;
  return true;
}

const AtlasLetter* LetterAtlas::Add(uint64_t key, const Coverage& shape) {
  AtlasLetter letter;
  if (shape.width > 0 && shape.height > 0) {
    if (!Place(shape.width + 2, shape.height + 2, letter)) return nullptr;
    if (texture->coverage.empty()) texture->coverage.resize(size_t(kSize) * kSize);
    const uint8_t* from = shape.pixels.data();
    for (int row = 0; row < shape.height; ++row) {
      std::copy_n(from, shape.width, &texture->coverage[size_t(letter.y + 1 + row) * kSize + size_t(letter.x) + 1]);
      from += shape.width;
    }
    ++texture->version;
    texture->changed.push_back({letter.x, letter.y, shape.width + 2, shape.height + 2});
    letter.left = float(shape.left - 1);
    letter.top = float(shape.top + 1);
    letter.width = float(shape.width + 2);
    letter.height = float(shape.height + 2);
    constexpr float kPart = 1.f / kSize;
    letter.uv = {float(letter.x) * kPart, 1 - (float(letter.y) + letter.height) * kPart, letter.width * kPart,
                 letter.height * kPart};
  }
  return &letters.emplace(key, letter).first->second;
}

[[gnu::optimize("O3")]] Coverage Coverage::Grown(float radius) const {
  int reach = int(std::ceil(radius));
  Coverage grown{left - reach, top + reach, width + 2 * reach, height + 2 * reach, {}};
  // A pixel that is half covered has the edge of the shape in its middle: so far from there, the new edge lies. The
  // whole shape is moved to every place of a disc, which is work that processors do eight pixels at a
  // time; the compiler sees it at its highest level only.
  std::vector<int16_t> shape, sums(size_t(grown.width) * size_t(grown.height));
  for (uint8_t covered : pixels) shape.push_back(covered ? covered : -20000);
  for (int y = -reach; y <= reach; ++y) {
    for (int x = -reach; x <= reach; ++x) {
      auto near = int16_t(255 * (radius - std::sqrt(float(x * x + y * y))));
      if (near <= -255) continue;
      for (int row = 0; row < height; ++row) {
        const int16_t* from = &shape[size_t(row) * size_t(width)];
        int16_t* to = &sums[size_t(row + reach + y) * size_t(grown.width) + size_t(reach + x)];
        for (int column = 0; column < width; ++column) {
          to[column] = std::max(to[column], int16_t(from[column] + near));
        }
      }
    }
  }
  grown.pixels.resize(sums.size());
  for (size_t i = 0; i < sums.size(); ++i) grown.pixels[i] = uint8_t(std::min<int16_t>(sums[i], 255));
  return grown;
}

// Each pixel of the answer is made of four.
Coverage Coverage::Halved() const {
  // Rounded outwards: the first pixel of the answer may begin one before this one's.
  int right = left + width, bottom = top - height;
  auto down = [](int v) { return v >= 0 ? v / 2 : -((1 - v) / 2); };
  Coverage half{down(left), -down(-top), 0, 0, {}};
  half.width = -down(-right) - half.left;
  half.height = half.top - down(bottom);
  std::vector<int> sums(size_t(half.width) * size_t(half.height));
  for (int y = 0; y < height; ++y) {
    int row = (half.top * 2 - top + y) / 2;
    for (int x = 0; x < width; ++x) {
      int column = (left - half.left * 2 + x) / 2;
      sums[size_t(row) * size_t(half.width) + size_t(column)] += pixels[size_t(y) * size_t(width) + size_t(x)];
    }
  }
  for (int sum : sums) half.pixels.push_back(uint8_t((sum + 2) / 4));
  return half;
}

Faces::~Faces() {
  for (Face& face : faces_) {
    if (face.shaper) hb_font_destroy(face.shaper);
  }
  if (library_) FT_Done_FreeType(library_);  // with its faces
}

bool Faces::Open(uint8_t index) {
  Face& face = faces_[index];
  if (face.tried) return face.shaper;
  face.tried = true;
  if (!library_ && FT_Init_FreeType(&library_)) return false;
  std::string path = folder_ + "/" + kFonts[index].name;
  if (FT_New_Face(library_, path.c_str(), 0, &face.file)) {
    face.file = nullptr;
    return false;
  }
  face.unitsPerEm = float(face.file->units_per_EM);
  hb_blob_t* bytes = hb_blob_create_from_file(path.c_str());
  hb_face_t* tables = hb_face_create(bytes, 0);
  face.shaper = hb_font_create(tables);  // measures in the font's own units, so one shaping serves every size
  hb_face_destroy(tables);
  hb_blob_destroy(bytes);
  return true;
}

uint8_t Faces::Find(char32_t character) {
  if (character < found_.size() && found_[character]) return uint8_t(found_[character] - 1);
  uint8_t answer = kNone;
  for (uint8_t i = 0; i < faces_.size(); ++i) {
    if (!Open(i)) continue;
    if (FT_Get_Char_Index(faces_[i].file, character)) {
      answer = i;
      break;
    }
    if (answer == kNone) answer = i;  // shows its sign for a missing letter
  }
  if (character < 0x10000 && answer != kNone) {
    if (found_.size() <= character) found_.resize(character < 0x800 ? 0x800 : 0x10000);
    found_[character] = uint8_t(answer + 1);
  }
  return answer;
}

Coverage Faces::Draw(uint8_t index, uint32_t glyph, float size) {
  const FontFile& font = kFonts[index];
  float scale = font.grows > 0 ? 2 : 1;  // what is to grow is drawn twice as large
  FT_Face file = faces_[index].file;
  auto part = [&](float ems) { return FT_Pos(std::lround(ems * size * scale * 64)); };  // 64ths of a pixel
  if (FT_Set_Char_Size(file, part(1), part(1), 72, 72) ||
      FT_Load_Glyph(file, glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) ||
      file->glyph->format != FT_GLYPH_FORMAT_OUTLINE) {
    return {};
  }
  FT_Outline& outline = file->glyph->outline;
  if (font.thinner > 0) {
    FT_Outline_EmboldenXY(&outline, -part(font.thinner), -part(font.thinnerUpwards));
    FT_Outline_Translate(&outline, part(font.thinner / 2), part(font.thinnerUpwards / 2));
  }
  int points = outline.n_points;
  if (FT_Render_Glyph(file->glyph, FT_RENDER_MODE_NORMAL)) return {};
  const FT_Bitmap& bits = file->glyph->bitmap;
  Coverage drawn{file->glyph->bitmap_left, file->glyph->bitmap_top, int(bits.width), int(bits.rows), {}};
  for (int row = 0; row < drawn.height; ++row) {
    const uint8_t* from = bits.buffer + row * bits.pitch;
    drawn.pixels.insert(drawn.pixels.end(), from, from + drawn.width);
  }
  if (font.grows <= 0 || drawn.pixels.empty()) return drawn;
  // Letters of many strokes stay lighter, or their strokes would run together.
  float dense = Clamp01(float(points - 60) / 160);
  return drawn.Grown((font.grows - 0.009f * dense) * size * scale).Halved();
}

const AtlasLetter* Faces::Letter(LetterAtlas& atlas, uint8_t index, uint32_t glyph, float size, float outline) {
  size = std::min(size, kLargest);
  uint64_t key = uint64_t(index) << 56 | uint64_t(glyph & 0xffff) << 40 | uint64_t(std::lround(size * 64)) << 16 |
                 uint64_t(std::lround(std::min(outline, kLargest) * 64));
  if (auto known = atlas.letters.find(key); known != atlas.letters.end()) return &known->second;
  if (outline <= 0) return atlas.Add(key, Draw(index, glyph, size));

  const AtlasLetter* letter = Letter(atlas, index, glyph, size, 0);
  if (!letter) return nullptr;
  Coverage shape{int(letter->left), int(letter->top), int(letter->width), int(letter->height), {}};
  for (int row = 0; row < shape.height; ++row) {
    const uint8_t* from = &atlas.texture->coverage[size_t(letter->y + row) * LetterAtlas::kSize + size_t(letter->x)];
    shape.pixels.insert(shape.pixels.end(), from, from + shape.width);
  }
  return atlas.Add(key, shape.pixels.empty() ? shape : shape.Grown(outline));
}

}  // namespace engine

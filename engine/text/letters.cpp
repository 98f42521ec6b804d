#include "engine/text/letters.h"

#include FT_GLYPH_H
#include FT_OUTLINE_H

#include <cmath>

namespace engine {
namespace {

struct FontFile {
  const char* name;
  float bolder;  // of the em: what its strokes gain, so that they are as strong as the first font's
};
constexpr FontFile kFonts[] = {{"latin.ttf", 0}, {"asian.ttc", 0.036f}, {"arabic.ttf", 0}};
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

bool LetterAtlas::Place(int width, int height, int& x, int& y) {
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
  x = found->used;
  y = found->y;
  found->used += width;
  return true;
}

Faces::~Faces() {
  for (Face& face : faces_) {
    if (face.shaper) hb_font_destroy(face.shaper);
  }
  if (stroker_) FT_Stroker_Done(stroker_);
  if (library_) FT_Done_FreeType(library_);  // with its faces
}

bool Faces::Open(uint8_t index) {
  Face& face = faces_[index];
  if (face.tried) return face.shaper;
  face.tried = true;
  if (!library_ && (FT_Init_FreeType(&library_) || FT_Stroker_New(library_, &stroker_))) return false;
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

const AtlasLetter* Faces::Letter(LetterAtlas& atlas, uint8_t index, uint32_t glyph, float size, float outline) {
  size = std::min(size, kLargest);
  // In 64ths of a pixel, as the font library counts.
  auto sizePart = FT_F26Dot6(std::lround(size * 64)), outlinePart = FT_F26Dot6(std::lround(outline * 64));
  uint64_t key = uint64_t(index) << 56 | uint64_t(glyph & 0xffff) << 40 | uint64_t(sizePart & 0xffff) << 16 |
                 uint64_t(outlinePart & 0xffff);
  if (auto known = atlas.letters.find(key); known != atlas.letters.end()) return &known->second;

  AtlasLetter letter;
  FT_Face file = faces_[index].file;
  FT_Glyph shape = nullptr;
  bool drawn = !FT_Set_Char_Size(file, sizePart, sizePart, 72, 72) &&
               !FT_Load_Glyph(file, glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP);
  if (drawn) {
    if (auto bolder = FT_Pos(kFonts[index].bolder * size * 64);
        bolder && file->glyph->format == FT_GLYPH_FORMAT_OUTLINE) {
      FT_Outline_Embolden(&file->glyph->outline, bolder);
      FT_Outline_Translate(&file->glyph->outline, -bolder / 2, -bolder / 2);
    }
    drawn = !FT_Get_Glyph(file->glyph, &shape);
  }
  if (drawn && outlinePart > 0) {
    FT_Stroker_Set(stroker_, outlinePart, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    drawn = !FT_Glyph_StrokeBorder(&shape, stroker_, false, true);
  }
  if (drawn && !FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, nullptr, true)) {
    auto* picture = reinterpret_cast<FT_BitmapGlyph>(shape);
    const FT_Bitmap& bits = picture->bitmap;
    int width = int(bits.width), height = int(bits.rows), x = 0, y = 0;
    if (width && height) {
      // A transparent pixel on every side, so that edges fade out when a letter lies between pixels.
      if (!atlas.Place(width + 2, height + 2, x, y)) {
        FT_Done_Glyph(shape);
        return nullptr;
      }
      Texture& texture = *atlas.texture;
      if (texture.pixels.empty()) texture.pixels.resize(size_t(LetterAtlas::kSize) * LetterAtlas::kSize);
      for (int row = 0; row < height; ++row) {
        uint32_t* to = &texture.pixels[size_t(y + 1 + row) * LetterAtlas::kSize + size_t(x) + 1];
        const uint8_t* from = bits.buffer + row * bits.pitch;
        for (int column = 0; column < width; ++column) to[column] = 0xffffff | uint32_t(from[column]) << 24;
      }
      ++texture.version;
      letter = {float(picture->left - 1), float(picture->top + 1), float(width + 2), float(height + 2), {}};
      constexpr float kPart = 1.f / LetterAtlas::kSize;
      letter.uv = {float(x) * kPart, 1 - float(y + height + 2) * kPart, letter.width * kPart, letter.height * kPart};
    }
  }
  if (shape) FT_Done_Glyph(shape);
  return &atlas.letters.emplace(key, letter).first->second;
}

}  // namespace engine

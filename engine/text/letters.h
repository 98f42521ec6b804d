// The font files and the letters drawn from them. Only the folder text/ uses this.
#pragma once

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb.h>

#include <array>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/assets.h"

namespace engine {

// One letter's place in the atlas, and beside the pen, in pixels; y upwards.
struct AtlasLetter {
  float left = 0, top = 0, width = 0, height = 0;
  Rect uv;
  int x = 0, y = 0;  // of its upper left corner in the atlas
};

// How much of each pixel a shape covers, 0 to 255, row by row from the top.
struct Coverage {
  int left = 0, top = 0, width = 0, height = 0;  // beside the pen; y upwards
  std::vector<uint8_t> pixels;

  // The shape with everything that lies within `radius` pixels of it. Corners become round; unlike the curves of a
  // stroked outline, small holes simply close.
  Coverage Grown(float radius) const;
  Coverage Halved() const;
};

// Letters lie in rows of their height. Nothing is ever moved: when the texture is full, a new one begins, and pictures
// that are being gathered keep the old one.
class LetterAtlas {
 public:
  static constexpr int kSize = 2048;

  LetterAtlas() { Restart(); }
  void Restart();
  // With a transparent pixel on every side, so that edges fade out when a letter lies between pixels. None when full.
  const AtlasLetter* Add(uint64_t key, const Coverage& shape);

  std::shared_ptr<Texture> texture;
  uint32_t generation = 0;
  std::unordered_map<uint64_t, AtlasLetter> letters;

 private:
  bool Place(int width, int height, AtlasLetter& letter);
  struct Row {
    int y, height, used;
  };
  std::vector<Row> rows_;
  int filled_ = 0;  // pixels from the top that belong to rows
};

// The fonts in the order in which they are asked for a letter. Files are opened when a text first needs them.
class Faces {
 public:
  static constexpr uint8_t kNone = 255;

  explicit Faces(std::string folder) : folder_(std::move(folder)) {}
  ~Faces();
  Faces(const Faces&) = delete;
  Faces& operator=(const Faces&) = delete;

  // Which font has the character; kNone when there is no font at all.
  uint8_t Find(char32_t character);
  hb_font_t* Shaper(uint8_t face) { return faces_[face].shaper; }
  float UnitsPerEm(uint8_t face) { return faces_[face].unitsPerEm; }

  // The letter, or what its outline covers when `outline` is above 0; in pixels. None when the atlas is full.
  const AtlasLetter* Letter(LetterAtlas& atlas, uint8_t face, uint32_t glyph, float size, float outline);

 private:
  struct Face {
    FT_Face file = nullptr;
    hb_font_t* shaper = nullptr;
    float unitsPerEm = 1000;
    bool tried = false;
  };
  bool Open(uint8_t face);
  Coverage Draw(uint8_t face, uint32_t glyph, float size);

  std::string folder_;
  FT_Library library_ = nullptr;
  std::array<Face, 3> faces_;
  std::vector<uint8_t> found_;  // by character: the font that has it, plus 1
};

}  // namespace engine

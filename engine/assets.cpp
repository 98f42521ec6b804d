// How pictures and what is drawn with them are read. The packer writes an atlas as its picture and a list of sprites:
//
//   <atlas scale="1.5"><sprites><sprite name="button" texture="Atlas/ui" place="2 2 96 60" border="20 20 20 20"/>...
#include "engine/assets.h"

#include <algorithm>

#include "engine/log.h"
#include "engine/picture.h"
#include "engine/resources.h"

namespace engine {
namespace {

struct SpriteRecord {
  std::string name;
  std::shared_ptr<Texture> texture;
  Vec4 place;   // in the texture's pixels: left, top, width, height
  Vec4 border;  // in design units
  void Fields(engine::Fields& f) { f(FIELDS(name, texture, place, border)); }
};

struct AtlasRecord {
  float scale = 1;  // pixels a design unit
  std::vector<SpriteRecord> sprites;
  void Fields(engine::Fields& f) { f(FIELDS(scale, sprites)); }
};

// <palette name="Game/ModelsTexture/3001"><colours><colour of="#7c6ff0" is="#e8503a"/> ... </colours></palette>
struct Recolour {
  Colour of, is;
  void Fields(engine::Fields& f) { f(FIELDS(of, is)); }
};
// <palette name="Game/ModelsTexture/moss" hue="150" pull="0.8" strength="0.6" light="-0.05"/>
struct PaletteRecord : Texture::Dye {
  std::vector<Recolour> colours;
  void Fields(engine::Fields& f) { f(FIELDS(colours, hue, pull, strength, light)); }
};

// Lays the colours out as two rows: those to look for in row 0, their replacements in the same
// column of row 1, which Recoloured counts on. The assignment to dye keeps only the Dye part of
// the record. Without listed colours the width is 0 and the dye alone acts.
std::shared_ptr<Texture> ReadPalette(const AssetFile& file) {
  PaletteRecord record;
  RecordReader(file).Read(&record, RecordFields<PaletteRecord>());
  auto texture = std::make_shared<Texture>();
  texture->recolours = true;
  texture->dye = record;
  texture->width = int(record.colours.size());
  texture->height = 2;
  for (const Recolour& one : record.colours) texture->pixels.push_back(PackColour(one.of));
  for (const Recolour& one : record.colours) texture->pixels.push_back(PackColour(one.is));
  return texture;
}

// Hue in turns, lightness, saturation.
struct Hls {
  float hue = 0, light = 0, strength = 0;
};
// Greys keep hue 0, which Recoloured takes for warm, so it leaves them alone. Otherwise the
// strongest channel picks the part of the circle, and floor brings a negative hue back into 0 to
// 1: (1, 0, 0.5) gives sixth -0.5 and hue 11/12.
Hls ToHls(Colour c) {
  float most = std::max({c.r, c.g, c.b}), least = std::min({c.r, c.g, c.b}), span = most - least;
  Hls result{0, (most + least) / 2, 0};
  if (span <= 0) return result;
  result.strength = span / (1 - std::fabs(most + least - 1));
  float sixth = most == c.r ? (c.g - c.b) / span : most == c.g ? 2 + (c.b - c.r) / span : 4 + (c.r - c.g) / span;
  result.hue = sixth / 6 - std::floor(sixth / 6);
  return result;
}
// Works in twelfths of a turn, with the same curve shifted for each channel. A negative hue could
// leave fmod below 0, off the curve, so Recoloured adds a whole turn first. Hue 0, light 0.5 and
// strength 1 give (1, 0, 0).
Colour FromHls(Hls c) {
  float reach = Clamp01(c.strength) * std::min(c.light, 1 - c.light);
  auto part = [&](float shift) {
    float at = std::fmod(shift + c.hue * 12, 12.f);
    return c.light - reach * std::clamp(std::min(at - 3, 9 - at), -1.f, 1.f);
  };
  return {part(0), part(8), part(4), 1};
}

// Nobody overlooks them.
std::vector<uint32_t> PinkSquares(int width, int height) {
  std::vector<uint32_t> pixels;
  for (int i = 0; i < width * height; ++i) {
    pixels.push_back((i % width / 2 + i / width / 2) % 2 ? 0xffff00ff : 0xff3f2b3a);
  }
  return pixels;
}

std::shared_ptr<Texture> ReadTexture(const AssetFile& file) {
  if (file.extension == "palette") return ReadPalette(file);
  bool runs = file.extension == "runs";
  Picture size = runs ? SizeOfRuns(file.bytes) : SizeOfPng(file.bytes);
  auto texture = std::make_shared<Texture>();
  texture->width = size.width;
  texture->height = size.height;
  // Only the size is read now. The bytes are captured by value, since this runs after ReadTexture
  // has returned.
  texture->read = [runs, size, bytes = file.bytes, where = file.At(file.line)](const TakeRows& take) {
    try {
      if (runs) return ReadRuns(bytes, take);  // the packer has multiplied them
      Picture picture = FromPng(bytes);
      std::ranges::transform(picture.pixels, picture.pixels.begin(), Multiplied);
      take(0, size.height, picture.pixels.data());
    } catch (const std::exception& error) {
      // Whoever takes the rows counts on the size given before, so the pink picture has the same
      // one and also covers rows that came before the failure.
      Report(LogKind::Error, where + error.what());
      take(0, size.height, PinkSquares(size.width, size.height).data());
    }
  };
  texture->repeats = file.extension == "tile";
  return texture;
}

std::shared_ptr<SpriteAtlas> ReadAtlas(const AssetFile& file) {
  AtlasRecord record;
  RecordReader(file).Read(&record, RecordFields<AtlasRecord>());
  auto atlas = std::make_shared<SpriteAtlas>();
  for (SpriteRecord& one : record.sprites) {
    if (!one.texture) continue;
    auto sprite = std::make_shared<Sprite>();
    float width = float(one.texture->width), height = float(one.texture->height);
    Vec4 p = one.place;
    sprite->name = one.name;
    sprite->path = file.path + "/" + one.name;
    sprite->texture = one.texture;
    // place counts down from the top and v counts up, so the lower edge is turned over: place 2 2
    // 96 60 in a texture of 128 by 128 gives 1 - 62/128 = 66/128 as the lower v. At scale 1.5 its
    // size is 64 by 40 units.
    sprite->uv = {p.x / width, 1 - (p.y + p.w) / height, p.z / width, p.w / height};
    sprite->size = Vec2{p.z, p.w} / record.scale;
    sprite->border = one.border;
    atlas->sprites.push_back(std::move(sprite));
  }
  return atlas;
}

// A sprite by its own path belongs to the atlas above it.
std::shared_ptr<Sprite> FindSprite(const AssetFile& file) {
  // Cuts at the last slash, so a sprite's name must not contain one; ReadAtlas builds the path
  // from the atlas's path, a slash and the name.
  auto atlas = Resources::Get().Load<SpriteAtlas>(file.path.substr(0, file.path.rfind('/')));
  for (auto& sprite : atlas ? atlas->sprites : std::vector<std::shared_ptr<Sprite>>()) {
    if (sprite->path == file.path) return sprite;
  }
  return nullptr;
}

// Attributes that begin with "_" are values of the shader: a colour, or one or four numbers.
struct MaterialRecord {
  std::string shader;
  int queue = 0;
  std::shared_ptr<Texture> texture;
  Vec2 textureScale{1, 1}, textureOffset;
  void Fields(engine::Fields& f) { f(FIELDS(shader, queue))("_MainTex", texture)(FIELDS(textureScale, textureOffset)); }
};

class MaterialReader : public RecordReader {
 public:
  using RecordReader::RecordReader;

  std::shared_ptr<Material> Read() {
    Node root = file_.ReadXml(), known = root;
    auto isValue = [](const Node& member) { return member.name.starts_with("_") && member.name != "_MainTex"; };
    // ReadFields gets only what MaterialRecord has fields for. The other values wait until the
    // material has its shader's name, because ReadValue asks the shader about each. _MainTex
    // stays, as the record reads it as a texture.
    std::erase_if(known.members, [&](const Node& member) { return member.name == "name" || isValue(member); });
    MaterialRecord record;
    ReadFields(&record, RecordFields<MaterialRecord>(), known, *this);
    auto material = std::make_shared<Material>();
    material->shader = record.shader;
    material->queue = record.queue;
    material->texture = record.texture;
    material->textureScale = record.textureScale;
    material->textureOffset = record.textureOffset;
    if (!material->FindShader()) Fault(root, "no shader \"" + record.shader + "\"");
    for (const Node& member : root.members) {
      if (isValue(member)) ReadValue(*material, member);
    }
    return material;
  }

 private:
  void ReadValue(Material& material, const Node& value) {
    Colour colour;
    float number = 0;
    Vec4 vector;
    if (!material.Has(value.name)) return Fault(value, "the shader does not read " + value.name);
    // The order decides: text that reads as a colour is not tried as a number, and one number is
    // not tried as a vector.
    if (FieldKindOf<Colour>::Get().read(&colour, value, *this)) return material.SetColour(value.name, colour);
    if (FieldKindOf<float>::Get().read(&number, value, *this)) return material.SetFloat(value.name, number);
    if (FieldKindOf<Vec4>::Get().read(&vector, value, *this)) return material.SetVector(value.name, vector);
    Fault(value, "\"" + value.text + "\" is neither a colour nor one or four numbers");
  }
};

}  // namespace

void Texture::NeedPixels() {
  if (!read || !pixels.empty()) return;
  // Sized before reading, as rows may arrive in pieces that are copied to their place; from is the
  // first row of a piece. A later call returns early, since pixels is no longer empty.
  pixels.resize(size_t(width) * size_t(height));
  read([&](int from, int rows, const uint32_t* some) {
    std::copy_n(some, size_t(rows) * size_t(width), pixels.begin() + long(from) * width);
  });
}

std::shared_ptr<Texture> BrokenTexture() {
  auto texture = std::make_shared<Texture>();
  texture->width = texture->height = 8;
  texture->pixels = PinkSquares(8, 8);
  return texture;
}

// Listed colours must match exactly, alpha included, and skip the dye: with three listed, a match
// at index 1 returns pixel 4. Others are turned towards the dye's hue unless they are warm, dark
// or nearly white. A dyed colour comes out with alpha 1, as FromHls sets it.
uint32_t Recoloured(const Texture& palette, uint32_t colour) {
  auto end = palette.pixels.begin() + palette.width;
  auto found = std::find(palette.pixels.begin(), end, colour);
  if (found != end) return found[palette.width];
  const Texture::Dye& dye = palette.dye;
  if (dye.pull == 0 && dye.strength == 1 && dye.light == 0) return colour;
  auto byte = [&](int shift) { return float(colour >> shift & 255) / 255; };
  Hls old = ToHls({byte(0), byte(8), byte(16), 1});
  bool warm = old.hue < 0.25f || old.hue > 0.9f;
  if (warm || old.light < 0.28f || old.light > 0.99f) return colour;
  float way = dye.hue / 360 - old.hue;
  // Takes the shorter way round: from 0.3 to a dye hue of 0.97 is 0.67 up, which becomes 0.33
  // down.
  way -= std::round(way);
  // Neither end of the scale moves: highlights stay light, and what is dark does not drown.
  float moves = 1 - std::fabs(2 * old.light - 1) * 0.6f;
  // At lightness 0.5 all of dye.light counts, at 0.9 only 0.52 of it. The added turn keeps the hue
  // positive where way is negative, for a pull up to 1.
  return PackColour(
      FromHls({old.hue + way * dye.pull + 1, Clamp01(old.light + dye.light * moves), old.strength * dye.strength}));
}

void AddPictureKinds(Resources& resources) {
  auto texture = BrokenTexture();
  auto sprite = std::make_shared<Sprite>();
  // The broken sprite shares the broken texture: 8 pixels across 64 units, so each square is 16
  // units wide.
  sprite->texture = texture;
  sprite->size = {64, 64};
  resources.AddKind<Texture>({"png", "runs", "tile", "palette"}, ReadTexture, texture);
  resources.AddKind<SpriteAtlas>({"atlas"}, ReadAtlas);
  resources.AddKind<Sprite>({"sprite"}, FindSprite, sprite);
  resources.AddKind<Material>({"material"}, [](const AssetFile& file) { return MaterialReader(file).Read(); });
}

}  // namespace engine

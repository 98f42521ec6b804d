// How pictures and what is drawn with them are read. The packer writes an atlas as its picture and a list of sprites:
//
//   <atlas scale="1.5"><sprites><sprite name="button" texture="Atlas/ui" place="2 2 96 60" border="20 20 20 20"/>...
#include "engine/assets.h"

#include <algorithm>

#include "engine/picture.h"
#include "engine/resources.h"

namespace engine {
namespace {

struct SpriteRecord {
  std::string name;
  std::shared_ptr<Texture> texture;
  Vec4 place;   // in the texture's pixels: left, top, width, height
  Vec4 border;  // in design units
  static void Fields(engine::Fields<SpriteRecord>& f) {
    f("name", &SpriteRecord::name)("texture", &SpriteRecord::texture)("place", &SpriteRecord::place)(
        "border", &SpriteRecord::border);
  }
};

struct AtlasRecord {
  float scale = 1;  // pixels a design unit
  std::vector<SpriteRecord> sprites;
  static void Fields(engine::Fields<AtlasRecord>& f) {
    f("scale", &AtlasRecord::scale)("sprites", &AtlasRecord::sprites);
  }
};

std::shared_ptr<Texture> ReadTexture(const AssetFile& file) {
  Picture picture = FromPng(file.bytes);
  auto texture = std::make_shared<Texture>();
  texture->width = picture.width;
  texture->height = picture.height;
  texture->pixels = std::move(picture.pixels);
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
    sprite->uv = {p.x / width, 1 - (p.y + p.w) / height, p.z / width, p.w / height};
    sprite->size = Vec2{p.z, p.w} / record.scale;
    sprite->border = one.border;
    atlas->sprites.push_back(std::move(sprite));
  }
  return atlas;
}

// A sprite by its own path belongs to the atlas above it.
std::shared_ptr<Sprite> FindSprite(const AssetFile& file) {
  auto atlas = Resources::Get().Load<SpriteAtlas>(file.path.substr(0, file.path.rfind('/')));
  for (auto& sprite : atlas ? atlas->sprites : std::vector<std::shared_ptr<Sprite>>()) {
    if (sprite->path == file.path) return sprite;
  }
  return nullptr;
}

// Pink squares: nobody overlooks them.
std::shared_ptr<Texture> BrokenTexture() {
  auto texture = std::make_shared<Texture>();
  texture->width = texture->height = 8;
  for (int i = 0; i < 64; ++i) texture->pixels.push_back((i / 2 + i / 16) % 2 ? 0xffff00ff : 0xff3f2b3a);
  return texture;
}

}  // namespace

void AddPictureKinds(Resources& resources) {
  auto texture = BrokenTexture();
  auto sprite = std::make_shared<Sprite>();
  sprite->texture = texture;
  sprite->size = {64, 64};
  resources.AddKind<Texture>({"png", "tile"}, ReadTexture, texture);
  resources.AddKind<SpriteAtlas>({"atlas"}, ReadAtlas);
  resources.AddKind<Sprite>({"sprite"}, FindSprite, sprite);
}

}  // namespace engine

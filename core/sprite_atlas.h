// The sprites of an atlas by name; letter case does not count.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/assets.h"

namespace Vyx {

class VyxSpriteAtlas {
 public:
  explicit VyxSpriteAtlas(const engine::SpriteAtlas& atlas) {
    for (auto& sprite : atlas.sprites) byName_.emplace(Lower(sprite->name), sprite);
  }
  std::shared_ptr<engine::Sprite> GetSprite(std::string_view name) const {  // none when the atlas has no such sprite
    auto found = byName_.find(Lower(name));
    return found == byName_.end() ? nullptr : found->second;
  }
  static std::string Lower(std::string_view name) {
    std::string lower(name);
    for (char& c : lower) c = c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c;
    return lower;
  }

 private:
  std::unordered_map<std::string, std::shared_ptr<engine::Sprite>> byName_;
};

}  // namespace Vyx

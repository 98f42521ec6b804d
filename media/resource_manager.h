// What the game loads by path, and the atlases it keeps at hand.
//
// Any path may be missing: the answer is none, and the caller decides.
#pragma once

#include <memory>
#include <string_view>

#include "core/sprite_atlas.h"
#include "engine/object.h"
#include "engine/resources.h"

namespace ResourceManager {

constexpr const char* ATLAS_PATH = "Atlas";
constexpr float remove_time = 300;  // seconds after which an atlas that nobody asked for may go

void Init();  // from here on unused atlases go, one at a time

template <class T>
std::shared_ptr<T> Load(std::string_view path) {
  return engine::Resources::Get().Load<T>(path);
}
template <class T>
bool TryLoad(std::string_view path, std::shared_ptr<T>& out) {
  return (out = Load<T>(path)) != nullptr;
}

// By resource path. One that could not be loaded is tried again at every call.
std::shared_ptr<Vyx::VyxSpriteAtlas> GetAtlas(std::string_view path);
// Letter case does not count in either name. A missing atlas is reported, a missing sprite is not.
std::shared_ptr<engine::Sprite> GetSprite(std::string_view atlasName, std::string_view spriteName);

// Lets go of every asset that nobody holds, some in each frame: when a run has ended.
void UnloadUnused();

}  // namespace ResourceManager

// One load in the background, on a scene object that lives until its answer has been told.
class LoadSyncCtrl : public engine::Component {
 public:
  // `complete` gets none when the asset is missing. Without it nothing happens, and the answer is none.
  template <class T>
  static LoadSyncCtrl* Load(std::string_view path, engine::Callback<void(std::shared_ptr<T>)> complete) {
    if (!complete) return nullptr;
    LoadSyncCtrl& loader = Make(path);
    engine::Resources::Get().LoadAsync<T>(path, engine::Bound(&loader, [&loader, complete](std::shared_ptr<T> asset) {
                                            if (loader.Doomed()) return;
                                            loader.bComplete = true;
                                            complete(std::move(asset));
                                            loader.DeInit();
                                          }));
    return &loader;
  }
  void DeInit() { engine::Destroy(&GetObject()); }  // its answer is no longer wanted

  bool bComplete = false;

 private:
  static LoadSyncCtrl& Make(std::string_view path);
};

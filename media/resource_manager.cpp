/*
 * Loads sprites out of atlases and keeps the atlases between requests. GetSprite goes through
 * GetAtlas, so asking for a sprite also renews the time of its atlas. Once Init has run, a
 * repeating sequence drops those whose time is too old.
 */
#include "media/resource_manager.h"

#include <map>
#include <string>

#include "core/debugger.h"
#include "core/error_reports.h"
#include "core/report.h"
#include "core/scene_pool.h"
#include "core/singletons.h"
#include "engine/clock.h"
#include "engine/sequence.h"

using namespace engine;
using Vyx::VyxSpriteAtlas;
using Vyx::Util::Utils::FormatString;

namespace {

// Each round drops one atlas at most, so ten that are due together need ten rounds, about 330
// seconds.
constexpr float kTrimEvery = 33;  // seconds

class Atlases : public CInstance<Atlases> {
 public:
  std::shared_ptr<VyxSpriteAtlas> Get(std::string_view path) {
    // Creates the entry even if loading then fails. It stays without an atlas, which is what makes
    // the next request try again.
    Entry& entry = entries_[std::string(path)];
    if (!entry.atlas) {
      if (auto asset = ResourceManager::Load<SpriteAtlas>(path)) entry.atlas = std::make_shared<VyxSpriteAtlas>(*asset);
    }
    entry.time = Clock::Get().RealTime();
    return entry.atlas;
  }
  // At most one a call, so that it is never felt.
  void Trim() {
    double now = Clock::Get().RealTime();
    for (auto entry = entries_.begin(); entry != entries_.end(); ++entry) {
      // Empty entries are passed over, so they do not use up the one removal of this call.
      if (!entry->second.atlas || now - entry->second.time <= ResourceManager::remove_time) continue;
      // Only the shared pointer held here goes; whoever still holds the atlas keeps it alive.
      // Erasing ends the iterator, hence the return right after it.
      entries_.erase(entry);
      return;
    }
  }

 private:
  struct Entry {
    std::shared_ptr<VyxSpriteAtlas> atlas;
    double time = 0;  // of the last request
  };
  std::map<std::string, Entry> entries_;
};

}  // namespace

void ResourceManager::Init() {
  Sequence::Make().Wait(kTrimEvery).Call([] { Atlases::Instance().Trim(); }).Loop().Unscaled();
}

std::shared_ptr<VyxSpriteAtlas> ResourceManager::GetAtlas(std::string_view path) {
  return Atlases::Instance().Get(path);
}

std::shared_ptr<Sprite> ResourceManager::GetSprite(std::string_view atlasName, std::string_view spriteName) {
  constexpr const char* kWhere = "ResourceManager.GetSprite";
  // The path is also the key in Atlases, so lower case keeps "Hero" and "hero" from becoming two
  // entries.
  std::string path = std::string(ATLAS_PATH) + "/" + VyxSpriteAtlas::Lower(atlasName);
  if (auto atlas = GetAtlas(path)) return atlas->GetSprite(spriteName);
  core::Reported(kWhere, "GetAtlas[{0}] is not found!", path);
  std::string tried = FormatString("GetAtlas[{0}] try sprite:{1} is not found!", path, spriteName);
  Debugger::LogError(kWhere + tried);
  SdkManager::Bugly_Report(kWhere, tried);
  if (spriteName != "element1201") {
    core::Reported(kWhere, "GetAtlas[{0}] sprite:{1} is not found!", path, spriteName);
  }
  return nullptr;
}

void ResourceManager::UnloadUnused() { Resources::Get().FreeUnused(); }

LoadSyncCtrl& LoadSyncCtrl::Make(std::string_view path) {
  return Object::Make(FormatString("LoadSyncCtrl.Load[{0}]", path)).Add<LoadSyncCtrl>();
}

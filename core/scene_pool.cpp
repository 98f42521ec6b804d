#include "core/scene_pool.h"

#include <stdexcept>

#include "core/debugger.h"
#include "core/template_pool.h"
#include "engine/resources.h"
#include "engine/template.h"

using engine::Object;

LocalSceneObjctPool& LocalSceneObjctPool::Create(Object& parent) {
  Object& object = Object::Make("LocalPool");
  object.SetParent(&parent, Object::Placement::KeepLocal);
  auto& pool = object.Add<LocalSceneObjctPool>();
  object.SetActive(false);
  return pool;
}

void LocalSceneObjctPool::CreateCache(const std::string& name, Object& rootParent, Object& item) {
  if (caches_.count(name)) throw std::invalid_argument("a cache of this name exists: " + name);
  caches_[name] = {&item, &rootParent, {}, {}};
}

Object& LocalSceneObjctPool::DeQueue(const std::string& name, const std::string& objectName) {
  Cache& cache = caches_.at(name);
  while (!cache.free.empty() && !cache.free.front()) cache.free.pop_front();  // destroyed meanwhile
  Object& object = cache.free.empty() ? Clone(*cache.item) : *cache.free.front();
  if (!cache.free.empty()) cache.free.pop_front();
  cache.used.push_back(&object);
  if (!objectName.empty()) object.name = objectName;
  object.SetActive(true);
  return object;
}

void LocalSceneObjctPool::EnQueue(const std::string& name, Object& object) {
  auto found = caches_.find(name);
  if (found == caches_.end()) return Debugger::Log("enqueue " + name + " dont have");
  Cache& cache = found->second;
  if (std::find(cache.free.begin(), cache.free.end(), &object) != cache.free.end()) return;
  Park(object, cache.rootParent.get());
  cache.free.push_back(&object);
  std::erase(cache.used, &object);
}

void LocalSceneObjctPool::Collect(const std::string& name) {
  auto found = caches_.find(name);
  if (found == caches_.end()) return;
  auto used = found->second.used;
  for (size_t i = used.size(); i-- > 0;) {
    if (used[i]) EnQueue(name, *used[i]);
  }
  found->second.used.clear();
}

void LocalSceneObjctPool::ClearCache(const std::string& name) {
  Collect(name);
  auto found = caches_.find(name);
  if (found == caches_.end()) return;
  for (auto& object : found->second.free) engine::DestroyNow(object.get());
  found->second.free.clear();
}

void LocalSceneObjctPool::ClearAllCache() {
  for (auto& [name, cache] : caches_) ClearCache(name);
  caches_.clear();
}

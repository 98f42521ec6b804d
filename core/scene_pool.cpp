#include "core/scene_pool.h"

#include <stdexcept>

#include "core/debugger.h"
#include "core/template_pool.h"
#include "engine/resources.h"
#include "engine/template.h"

using engine::Object;

ScenePool::Pool* ScenePool::Find(std::string_view key) {
  auto found = pools_.find(key);
  return found == pools_.end() ? nullptr : &found->second;
}

bool ScenePool::HasPool(std::string_view key) { return Instance().Find(key); }

void ScenePool::CreatePool(std::string_view path) {
  if (HasPool(path)) return;
  auto original = engine::Resources::Get().Load<engine::Template>(path);
  Instance().pools_[std::string(path)].create = [original] { return original ? &original->Instantiate() : nullptr; };
}

void ScenePool::CreatePool(std::string_view key, Object& origin) {
  if (HasPool(key)) return;
  Instance().pools_[std::string(key)].create = [origin = engine::Ref<Object>(&origin)]() -> Object* {
    return origin ? &Clone(*origin) : nullptr;
  };
}

Object* ScenePool::Instantiate(std::string_view path) {
  CreatePool(path);
  return Get(path);
}

Object* ScenePool::Get(std::string_view key) {
  Pool* pool = Instance().Find(key);
  if (!pool) return nullptr;
  while (!pool->free.empty() && !pool->free.back()) pool->free.pop_back();  // destroyed meanwhile
  Object* object = pool->free.empty() ? pool->create() : pool->free.back().get();
  if (!pool->free.empty()) pool->free.pop_back();
  if (!object) return nullptr;
  object->SetParent(nullptr);
  object->SetActive(true);
  return object;
}

bool ScenePool::Release(std::string_view key, Object& object) {
  Pool* pool = Instance().Find(key);
  if (!pool) return false;
  if (std::find(pool->free.begin(), pool->free.end(), &object) != pool->free.end()) {
    engine::Log(engine::LogKind::Error, "Internal error. Trying to destroy object that is already released to pool.");
    return true;
  }
  Park(object, &Instance().GetObject());
  pool->free.push_back(&object);
  return true;
}

void ScenePool::DeletePool(std::string_view key) {
  auto& pools = Instance().pools_;
  auto found = pools.find(key);
  if (found == pools.end()) return;
  for (auto& object : found->second.free) engine::Destroy(object.get());
  pools.erase(found);
}

void ScenePool::Clear() {
  while (!Instance().pools_.empty()) DeletePool(std::string(Instance().pools_.begin()->first));
}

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

/*
 * Objects made from a template are handed out by Get, come back through Cache and wait in a queue
 * per path until they are asked for again. The object's name ties the two together: Get writes the
 * path into it and Cache finds the queue by it, so the name must not change in between. Where the
 * policy trims, a looping sequence calls Trim, which shortens queues by the time since the path's
 * last Get.
 */
#include "core/template_pool.h"

#include "core/updater.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "engine/template.h"

using engine::Object;

namespace {

constexpr engine::Vec3 kAway{10000, 0, 0};
constexpr float kCheckEvery = 3.1f, kUnused = 190, kLater = 10;  // seconds

void EndLeases(Object& object) {
  object.EndLeases();
  for (auto& component : object.Components()) component->EndLeases();
  for (auto& child : object.Children()) EndLeases(*child);
}

}  // namespace

void Park(Object& object, Object* parent) {
  object.SetActive(false);
  object.SetParent(parent);
  EndLeases(object);
}

TemplatePool::TemplatePool(Policy policy) : policy_(policy) {
  if (policy_.trims) engine::Sequence::Make(this).Wait(1.4f).Loop().OnRound({this, &TemplatePool::Trim});
}

TemplatePool::Path& TemplatePool::Find(std::string_view path) {
  auto found = paths_.find(path);
  return found == paths_.end() ? paths_[std::string(path)] : found->second;
}

Object* TemplatePool::Get(std::string_view key, Object* parent) {
  Path& path = Find(key);
  // A null result is stored too, so a path without a template is not loaded again until Release
  // clears the entries.
  if (!path.original) path.original = engine::Resources::Get().Load<engine::Template>(key);
  if (!*path.original) return nullptr;
  Object* object = nullptr;
  while (!object && !path.idle.empty()) {
    object = path.idle.front().get();  // none: destroyed meanwhile
    path.idle.pop_front();
  }
  if (object) {
    // Whoever had it last may have turned it, or hung it on somebody large.
    const Object& fresh = (*path.original)->Original();
    object->SetLocalRotation(fresh.LocalRotation());
    object->SetLocalScale(fresh.LocalScale());
    object->SetActive(true);
    if (policy_.movesAway) object->SetPosition(kAway);
  } else {
    object = &(*path.original)->Instantiate(parent ? parent : policy_.parking.get());
    object->name = key;
    object->SetPosition(kAway);
    object->SetActive(true);
  }
  path.lastUse = Vyx::Util::Updater::AliveTime();
  if (policy_.remembers) path.given.push_back(object);
  return object;
}

void TemplatePool::Cache(Object* object, size_t limit) {
  if (!object || object->Doomed()) return;
  Path& path = Find(object->name);
  if (policy_.remembers) std::erase(path.given, object);
  // An object cached twice must not be queued twice, or two calls of Get would hand out the same
  // one.
  if (std::find(path.idle.begin(), path.idle.end(), object) != path.idle.end()) return;
  // Parked before the limit is checked, so an object about to be destroyed has its leases ended as
  // well.
  Park(*object, policy_.parking);
  if (path.idle.size() < limit) {
    path.idle.push_back(object);
  } else {
    Destroy(object);
  }
}

bool TemplatePool::HasGiven(const Object& object) const {
  auto path = paths_.find(object.name);
  return path != paths_.end() &&
         std::find(path->second.given.begin(), path->second.given.end(), &object) != path->second.given.end();
}

void TemplatePool::CacheAll() {
  for (auto& [name, path] : paths_) {
    // Cache erases from `path.given`, so the list is moved out before the loop runs over it.
    for (auto& object : std::exchange(path.given, {})) Cache(object.get());
  }
}

void TemplatePool::Release() {
  if (!engine::Scene::Exists()) return;
  for (auto& [name, path] : paths_) {
    for (auto& object : path.idle) Destroy(object.get());
  }
  paths_.clear();
  if (Object* parking = policy_.parking.Existing()) DestroyChildren(*parking);
}

void TemplatePool::Trim() {
  float now = Vyx::Util::Updater::AliveTime();
  if (now - checkTime_ <= kCheckEvery) return;
  checkTime_ = now;
  for (auto& [name, path] : paths_) {
    float age = now - path.lastUse;
    if (age <= kUnused) continue;
    // Up to an age of 200 seconds the full `kept` stays, then one less for each further 10
    // seconds. With `kept` 5, an age of 225 gives int(25 / 10) = 2 and leaves 3; from 250 on none
    // stay.
    int less = age > kUnused + kLater ? int((age - kUnused - kLater) / kLater) : 0;
    size_t kept = size_t(std::max(0, int(path.kept) - less));
    for (; path.idle.size() > kept; path.idle.pop_front()) Destroy(path.idle.front().get());
  }
}

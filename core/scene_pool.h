// The cells of lists, parked instead of destroyed; what a battle uses again is in template_pool.h.
//
//   LocalSceneObjctPool  the cells of one window's lists, switched off while they wait
//   MutiCachePool        one kind of cell that only goes out of sight: for lists that are built anew at every turn
//
//   pool = &LocalSceneObjctPool::Create(GetObject());
//   pool->CreateCache<MailOneCtrl>(*copyone);          // a template cell of the panel
//   auto* cell = pool->DeQueue<MailOneCtrl>();         // give it its parent and its place
//   pool->Collect<MailOneCtrl>();                      // before the list is built again
//
// They end with the panel and give nothing up before. An object that goes back ends the leases on it.
#pragma once

#include <deque>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/singletons.h"

class LocalSceneObjctPool : public engine::Component {
 public:
  // On a hidden object under `parent`, with which it ends.
  static LocalSceneObjctPool& Create(engine::Object& parent);

  // Copies of `item`, parked under the pool or under `rootParent`. The name must be new.
  void CreateCache(const std::string& name, engine::Object& item) { CreateCache(name, GetObject(), item); }
  void CreateCache(const std::string& name, engine::Object& rootParent, engine::Object& item);
  // The caller places it: a used one hangs where it was parked, a new one nowhere.
  engine::Object& DeQueue(const std::string& name, const std::string& objectName = {});
  void EnQueue(const std::string& name, engine::Object& object);
  void Collect(const std::string& name);     // takes back all that is handed out
  void ClearCache(const std::string& name);  // and destroys it
  void ClearAllCache();

  // The same for the cache that is named after a component.
  template <class T>
  void CreateCache(engine::Object& item) {
    CreateCache(NameOf<T>(), item);
  }
  template <class T>
  void CreateCache(engine::Object& rootParent, engine::Object& item) {
    CreateCache(NameOf<T>(), rootParent, item);
  }
  template <class T>
  T* DeQueue(const std::string& objectName = {}) {
    return DeQueue(NameOf<T>(), objectName).template Get<T>();
  }
  template <class T>
  void EnQueue(engine::Object& object) {
    EnQueue(NameOf<T>(), object);
  }
  template <class T>
  void Collect() {
    Collect(NameOf<T>());
  }
  template <class T>
  void ClearCache() {
    ClearCache(NameOf<T>());
  }

 private:
  template <class T>
  static const std::string& NameOf() {
    return engine::ClassOf<T>().shortName;
  }
  struct Cache {
    engine::Ref<engine::Object> item, rootParent;
    std::vector<engine::Ref<engine::Object>> used;
    std::deque<engine::Ref<engine::Object>> free;  // the one that waits longest first
  };
  std::map<std::string, Cache> caches_;
};

template <class T>
class MutiCachePool {
 public:
  void Init(engine::Object& owner, engine::Object& item) {
    pool_ = &LocalSceneObjctPool::Create(owner);
    pool_->template CreateCache<T>(item);
  }
  T* get() {
    T* item = nullptr;
    while (!item && !cached_.empty()) {
      item = cached_.front().get();  // none: destroyed meanwhile
      cached_.pop_front();
    }
    if (item) {
      item->GetObject().SetActive(true);
    } else {
      item = pool_->template DeQueue<T>();
    }
    used_.push_back(item);
    return item;
  }
  void cache(T& item) {
    cached_.push_back(&item);
    item.GetObject().SetActive(false);
  }
  // All that is in use goes far off the screen and stays switched on.
  void clear() {
    for (auto& item : used_) {
      if (!item) continue;
      item->GetObject().SetLocalPosition({-10000, 0, 0});
      cached_.push_back(item);
    }
    used_.clear();
  }
  // Switches off what is parked beyond the first `count`.
  void hold(size_t count) {
    for (size_t i = count; i < cached_.size(); ++i) {
      if (cached_[i]) cached_[i]->GetObject().SetActive(false);
    }
  }

 private:
  engine::Ref<LocalSceneObjctPool> pool_;
  std::vector<engine::Ref<T>> used_;
  std::deque<engine::Ref<T>> cached_;
};

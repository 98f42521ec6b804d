// Plain things that are used again instead of being made anew. Main thread only.
//
//   Vyx::Borrowed<std::vector<Cell>> open;   an empty list for the time of a call; steady use takes no memory
//   open->push_back(start);
#pragma once

#include <functional>
#include <memory>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/log.h"

namespace Vyx {

template <class T>
class ObjectPool {
 public:
  using Hook = std::function<void(T&)>;
  explicit ObjectPool(Hook onGet = {}, Hook onRelease = {})
      : onGet_(std::move(onGet)), onRelease_(std::move(onRelease)) {}

  T& Get() {
    if (free_.empty()) free_.push_back(all_.emplace_back(std::make_unique<T>()).get());
    T* element = free_.back();
    free_.pop_back();
    if (onGet_) onGet_(*element);
    return *element;
  }
  // One that is free already is reported and stays as it is: it would be handed out twice.
  void Release(T& element) {
    if (std::find(free_.rbegin(), free_.rend(), &element) != free_.rend()) {
      engine::Log(engine::LogKind::Error, "Internal error. Trying to destroy object that is already released to pool.");
      return;
    }
    if (onRelease_) onRelease_(element);
    free_.push_back(&element);
  }
  size_t countAll() const { return all_.size(); }
  size_t countInactive() const { return free_.size(); }
  size_t countActive() const { return countAll() - countInactive(); }

 private:
  Hook onGet_, onRelease_;
  std::vector<std::unique_ptr<T>> all_;
  std::vector<T*> free_;
};

// Containers, handed out empty.
template <class C>
class ContainerPool {
 public:
  static C& Get() { return Pool().Get(); }
  static void Release(C& container) { Pool().Release(container); }

 private:
  static ObjectPool<C>& Pool() {
    static ObjectPool<C> pool({}, [](C& container) { container.clear(); });
    return pool;
  }
};
template <class T>
using ListPool = ContainerPool<std::vector<T>>;
template <class T>
using HashSetPool = ContainerPool<std::unordered_set<T>>;
template <class K, class V>
using DictionaryPool = ContainerPool<std::unordered_map<K, V>>;

template <class C>
class Borrowed {
 public:
  Borrowed() : container_(ContainerPool<C>::Get()) {}
  ~Borrowed() { ContainerPool<C>::Release(container_); }
  Borrowed(const Borrowed&) = delete;
  Borrowed& operator=(const Borrowed&) = delete;
  C& operator*() const { return container_; }
  C* operator->() const { return &container_; }

 private:
  C& container_;
};

}  // namespace Vyx

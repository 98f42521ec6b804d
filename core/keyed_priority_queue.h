// A queue that hands out the least priority first and in which every entry can be found by its key.
#pragma once

#include <stdexcept>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/callback.h"

namespace Vyx::Collections {

template <class K, class V, class P>
class KeyedPriorityQueue {
 public:
  struct Entry {
    K key;
    V value;
    P priority;
  };

  // Another value stands first: the one before and the one now, each V() when there is none. Not told by Dequeue.
  engine::CallbackList<void(const V& before, const V& now)> onHeadChanged;

  size_t Count() const { return heap_.size(); }
  bool Contains(const K& key) const { return places_.count(key) != 0; }

  void Enqueue(K key, V value, P priority) {
    if (Contains(key)) {
      throw std::invalid_argument("An element with the same key already exists in the KeyedPriorityQueue");
    }
    V before = onHeadChanged.Empty() ? V() : Head();
    size_t place = heap_.size();
    heap_.push_back({key, std::move(value), std::move(priority)});
    Remember(key, place);
    if (Rise(place) == 0) onHeadChanged(before, heap_[0].value);
  }

  const Entry& Peek() const {
    if (heap_.empty()) throw std::logic_error("Empty Queue");
    return heap_[0];
  }
  Entry Dequeue() {
    Peek();
    return TakeOut(0);
  }

  bool RemoveFromQueue(const K& key) {
    auto found = places_.find(key);
    if (found == places_.end()) return false;
    size_t place = found->second;
    Entry removed = TakeOut(place);
    if (place == 0) onHeadChanged(removed.value, Head());
    return true;
  }

  // None when there is no such key.
  const Entry* Find(const K& key) const {
    auto found = places_.find(key);
    return found == places_.end() ? nullptr : &heap_[found->second];
  }

  void Clear() {
    heap_.clear();
    places_.clear();
  }

 private:
  using Places = std::unordered_map<K, size_t>;

  V Head() const { return heap_.empty() ? V() : heap_[0].value; }

  // Steady traffic takes no new memory: the map's nodes are used again.
  void Remember(const K& key, size_t place) {
    if (spare_.empty()) {
      places_[key] = place;
      return;
    }
    auto node = std::move(spare_.back());
    spare_.pop_back();
    node.key() = key;
    node.mapped() = place;
    places_.insert(std::move(node));
  }

  Entry TakeOut(size_t place) {
    spare_.push_back(places_.extract(heap_[place].key));
    if (place + 1 < heap_.size()) Swap(place, heap_.size() - 1, false);
    Entry taken = std::move(heap_.back());
    heap_.pop_back();
    if (place < heap_.size()) Rise(Sink(place));
    return taken;
  }

  void Swap(size_t a, size_t b, bool both = true) {
    std::swap(heap_[a], heap_[b]);
    places_.find(heap_[a].key)->second = a;
    if (both) places_.find(heap_[b].key)->second = b;
  }
  // Entries of equal priority never pass each other.
  size_t Rise(size_t place) {
    while (place > 0 && heap_[place].priority < heap_[(place - 1) / 2].priority) {
      Swap(place, (place - 1) / 2);
      place = (place - 1) / 2;
    }
    return place;
  }
  size_t Sink(size_t place) {
    for (;;) {
      size_t least = place;
      for (size_t child : {2 * place + 1, 2 * place + 2}) {
        if (child < heap_.size() && heap_[child].priority < heap_[least].priority) least = child;
      }
      if (least == place) return place;
      Swap(place, least);
      place = least;
    }
  }

  std::vector<Entry> heap_;
  Places places_;
  std::vector<typename Places::node_type> spare_;
};

}  // namespace Vyx::Collections

// The sequences of one owner, so that all of them can be killed at once. They end with the pool.
#pragma once

#include <vector>

#include "engine/sequence.h"

namespace Vyx::Util {

class SequencePool {
 public:
  SequencePool() = default;
  SequencePool(const SequencePool&) = delete;
  SequencePool& operator=(const SequencePool&) = delete;
  ~SequencePool() { Clear(); }

  engine::Sequence& Get() { return Add(engine::Sequence::Make()); }  // a new one
  engine::Sequence& Add(engine::Sequence& sequence) {
    std::erase_if(list_, [](auto& one) { return !one; });
    list_.push_back(&sequence);
    return sequence;
  }
  void Clear() {  // they stop where they are; no further call
    for (auto& sequence : std::exchange(list_, {})) {
      if (sequence) sequence->Kill();
    }
  }

 private:
  std::vector<engine::Ref<engine::Sequence>> list_;
};

}  // namespace Vyx::Util

#include "core/undo.h"

namespace core {

void Undo::End() {
  while (!steps_.empty()) {
    Step step = std::move(steps_.back());  // taken out first: it may end this scope again, or begin something
    steps_.pop_back();
    if (!step.bound || step.subject) step.end();
  }
}

}  // namespace core

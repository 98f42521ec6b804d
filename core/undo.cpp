#include "core/undo.h"

#include "core/updater.h"

namespace core {

void Undo::EachFrame(engine::Callback<void(float delta)> step) {
  Vyx::Util::Updater::AddUpdate(step);
  Add([step = std::move(step)] { Vyx::Util::Updater::RemoveUpdate(step); });
}

void Undo::End() {
  while (!steps_.empty()) {
    Step step = std::move(steps_.back());  // taken out first: it may end this scope again, or begin something
    steps_.pop_back();
    if (!step.bound || step.subject) step.end();
  }
}

}  // namespace core

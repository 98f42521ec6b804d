/*
 * Five callback lists on one component, held in `current`, are run from its frame hooks.
 * Subscribing goes through GetUpdater and so makes the component when there is none; removing only
 * looks at `current`, so that taking back a subscription after UpdaterDeinit does not make a new
 * one. While the game is paused, only the list that ignores the time scale runs.
 */
#include "core/updater.h"

#include "core/run_doors.h"
#include "engine/clock.h"

namespace Vyx::Util {
namespace {

engine::Ref<Updater> current;

}  // namespace

float Updater::AliveTime() { return engine::Clock::Get().Time(); }
float Updater::delta() { return engine::Clock::Get().Delta(); }
float Updater::unscaleAliveTime() { return engine::Clock::Get().UnscaledTime(); }
float Updater::deltaIgnoreTime() { return engine::Clock::Get().UnscaledDelta(); }

Updater* Updater::Existing() { return current.get(); }

Updater& Updater::GetUpdater() {
  if (!current) {
    engine::Object& object = engine::Object::Make("updater");
    object.KeepAcrossScenes();
    current = &object.Add<Updater>();
  }
  return *current;
}

void Updater::UpdaterDeinit() {
  if (!current) return;
  // The object lives to the end of the frame; its subscribers may not.
  for (auto* list : {&current->onUpdateIgnoreTime_, &current->onUpdate_, &current->onUpdateUI_}) list->Clear();
  for (auto* list : {&current->onLateUpdate_, &current->onFixedUpdate_}) list->Clear();
  engine::Destroy(&current->GetObject());
  // Emptied by hand because the object lasts until the end of the frame: a subscription made
  // before then gets a new dispatcher, not the dying one.
  current = nullptr;
}

void Updater::AddUpdate(Step callback, bool ignoreTimeScale) {
  Updater& updater = GetUpdater();
  (ignoreTimeScale ? updater.onUpdateIgnoreTime_ : updater.onUpdate_).Add(std::move(callback));
}
void Updater::RemoveUpdate(const Step& callback) {
  if (!current) return;
  // The caller does not say which list it chose, so both are tried; a callback added to both loses
  // an entry in each.
  current->onUpdate_.Remove(callback);
  current->onUpdateIgnoreTime_.Remove(callback);
}
void Updater::AddUpdateUI(Step callback) { GetUpdater().onUpdateUI_.Add(std::move(callback)); }
void Updater::RemoveUpdateUI(const Step& callback) {
  if (current) current->onUpdateUI_.Remove(callback);
}
void Updater::AddLateUpdate(Plain callback) { GetUpdater().onLateUpdate_.Add(std::move(callback)); }
void Updater::RemoveLateUpdate(const Plain& callback) {
  if (current) current->onLateUpdate_.Remove(callback);
}
void Updater::AddFixedUpdate(Plain callback) { GetUpdater().onFixedUpdate_.Add(std::move(callback)); }
void Updater::RemoveFixedUpdate(const Plain& callback) {
  if (current) current->onFixedUpdate_.Remove(callback);
}

// Whether the game is paused is asked before each list: a callback may have paused it.
void Updater::FrameStep() {
  onUpdateIgnoreTime_(deltaIgnoreTime());
  if (!GameLogic::Paused()) onUpdate_(delta());
  // When a step of onUpdate_ pauses the game, this list is skipped in the same frame.
  if (!GameLogic::Paused()) onUpdateUI_(delta());
}
void Updater::AfterFrameStep() {
  if (!GameLogic::Paused()) onLateUpdate_();
}
void Updater::FixedStep() {
  if (!GameLogic::Paused()) onFixedUpdate_();
}

}  // namespace Vyx::Util

/*
 * Resolves a scene object on demand, through its chain of parents, and remembers it for later
 * calls.
 */
#include "core/game_node.h"

#include "engine/scene.h"

engine::Object* SceneNode::get() {
  // A doomed object already counts as gone.
  if (engine::Object* known = found_.get(); known && !known->Doomed()) return known;
  if (kind_ == Made) {
    found_ = &engine::Object::Make(path_, parent_ ? parent_->get() : nullptr);
  } else if (!parent_) {
    found_ = engine::Scene::Get().Find(path_);
  } else {
    engine::Object* parent = parent_->get();
    found_ = parent ? parent->Find(path_) : nullptr;
  }
  return found_.get();
}

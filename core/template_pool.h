// Scene objects made from templates and used again: effects, map objects, bodies, bullets.
//
//   engine::Object* fire = pool.Get("Effect/Attributes/FireHead");   none without such a template
//   pool.Cache(fire);
//
// An object carries its path as its name; by that the pool knows it again. What a pool does with it is its policy.
#pragma once

#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/game_node.h"
#include "engine/sequence.h"

namespace engine {
class Template;
}

class TemplatePool : public engine::Live {
 public:
  struct Policy {
    SceneNode& parking;      // idle objects hang here; new ones too, where nothing else is said
    size_t limit = 999;      // idle objects of one path; one more is destroyed
    bool movesAway = true;   // one that is used again waits out of sight to be placed
    bool remembers = false;  // what it has handed out, so that all can be taken back at once
    bool trims = false;      // gives up idle objects of paths that nobody has asked for in a while
  };
  explicit TemplatePool(Policy policy);
  ~TemplatePool() override { Release(); }

  // Active, far outside the room, as large and turned as it was made. A used one still hangs where it was parked.
  engine::Object* Get(std::string_view path, engine::Object* parent = nullptr);
  void Cache(engine::Object* object) { Cache(object, policy_.limit); }
  void Cache(engine::Object* object, size_t limit);
  bool HasGiven(const engine::Object& object) const;  // it is one of those handed out, if the pool remembers
  void CacheAll();
  void Release();  // destroys what is idle, and all that hangs at the parking place

  // How many idle objects of a path stay when it has not been asked for lately; 5 if nothing is said.
  void Keep(std::string_view path, size_t count) { Find(path).kept = count; }
  size_t Idle(std::string_view path) { return Find(path).idle.size(); }

 private:
  struct Path {
    std::optional<std::shared_ptr<engine::Template>> original;  // looked for once
    std::deque<engine::Ref<engine::Object>> idle;
    std::vector<engine::Ref<engine::Object>> given;
    size_t kept = 5;
    float lastUse = 0;
  };
  Path& Find(std::string_view path);
  void Trim();

  Policy policy_;
  std::map<std::string, Path, std::less<>> paths_;
  float checkTime_ = 0;
};

// Switches it off, hangs it there and ends the leases on it and everything below.
void Park(engine::Object& object, engine::Object* parent);

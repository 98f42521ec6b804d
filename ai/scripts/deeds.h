// What several scripts do beside their lists.
#pragma once

#include "ai/ai_base.h"
#include "core/sequence_pool.h"
#include "weapons/red_lines.h"
#include "weapons/thunder.h"

namespace ai {

// --- before the first list ---
Deed Limits(int id, int alive, int atOnce, int radiusmin, int radiusmax);  // of those it may summon
Deed Changes(const char* attribute, int64_t value);
Deed Learns(int skill);
Deed ForElite(Deed deed);
Deed Every(float seconds, Deed shots);  // beside the list, also while it is stunned
void AtOnce(AIBase& ai);                // begins without a pause
void Hole(AIBase& ai);                  // the ground breaks where it goes under
void Buzz(AIBase& ai);

// --- as it dies ---
Deed Split(int id, int count);

// --- shots ---
enum class From { Muzzle, Above, Body };
Deed Shots(int count, Number bullet, From from, Number first = 0);  // evenly in all directions
Step ShootsIn(int milliseconds, Deed shots);                        // braces itself for them
Step ShootsAfter(Step steps, int milliseconds, Deed shots);         // the same, while it does what lasts as long

// Marks fly to places all over the room, and a little later a monster stands at each of them.
class SummonWave {
 public:
  SummonWave() = default;
  ~SummonWave() { End(); }
  void Begin(AIBase& ai, const std::vector<int>& ids, int banner = 0);
  void End();

 private:
  Vyx::Util::SequencePool steps_;
  std::vector<engine::Lease<engine::Object>> marks_;
  std::vector<engine::Vec3> places_;
};
Step Tower(int id);  // summons one of them, again and again
// Does it once in so many milliseconds, at a moment that is drawn once.
Step Cycle(int length, int min, int max, Deed deed);

// Red lines on the floor, and then shots along them.
class LineVolley {
 public:
  float reach = RayCastManager::kFar;  // neither line nor shot gets further

  ~LineVolley();
  void Warn(AIBase& ai, std::vector<float> headings, engine::Object* from = nullptr);  // none: the muzzle
  void Fire(AIBase& ai, int bullet, float out = 0);                                    // from so far ahead
  void Hide();
  const std::vector<float>& Headings() const { return headings_; }

 private:
  std::vector<float> headings_;
  std::vector<engine::Ref<engine::Object>> lines_;
};

// The 3097 family wears one of three colours, and stands on a base of the same.
class Colours {
 public:
  void Wear(AIBase& ai, const std::string& name);  // "3097_blue"
  ~Colours();

 private:
  engine::Lease<engine::Object> effect_;
  engine::Ref<engine::Object> base_;
};

// Lightning that strikes all over the room. A new one ends what is left of the last.
struct Thunder {
  engine::Own<ThunderContinueMgr::ThunderContinueReceive> receive;
};
Deed Thunders(int bullet, int count, float delay, float scale = 1);

}  // namespace ai

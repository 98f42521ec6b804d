// What a weapon shoots, and what it does while an entity holds it: content/weapons/*.xml. An entity without a pattern
// for its weapon shoots as its skills say.
//
//   <weapon name="Weapon1010"><shots angles="-60|-30|0|30|60"/></weapon>
//   <weapon name="Weapon5003">
//     <repeat times="2" wait="0.3"><sound id="2005001"/><shots angles="-45|0|45"/></repeat>
//   </weapon>
//
// Steps happen at once until the first <repeat>; it and all after it take their turn on the weapon's queue, one step a
// frame, also behind those of the attack before. <beside> has a clock of its own. What still waits is dropped when the
// weapon is taken away: with a monster's next attack at the latest.
//
// Every shot is also turned by its own random angle of the weapon's row. Angles are degrees to the right of where the
// owner looks; lengths are cells.
#pragma once

#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "engine/fields.h"

namespace shot {

// <shots>: bullets that leave together.
struct Shots {
  // --- where to: a list, or `count` of them in even steps, or spread over so many degrees around the middle ---
  std::vector<float> angles;
  int count = 1, most = 0;  // most: any number from `count` to it
  float from = 0, step = 0, spread = 0;
  float turn = 0;         // more each round of the <repeat> around it
  engine::Vec2 random;    // each is turned by any angle between the two
  engine::Vec2 aside;     // the same, to either side
  engine::Vec2 sway;      // all are turned together
  bool together = false;  // all are turned once more by the random angle of the row
  enum Axes {
    Owner,
    Room,
    Target,
    Attack
  } axes = Owner;  // 0 is: where the owner looks, into the room's depth, toward
                   // the target, where the owner looked when the attack began
  // --- from where ---
  enum Place {
    Muzzle,
    Body,    // on the floor below the owner
    Enemy,   // where the target stands; without one there is no shot
    Cell,    // any free cell
    Border,  // any cells at the edge of the room, flying toward the owner
  } at = Muzzle;
  std::vector<float> across;         // places beside the muzzle, to the right
  std::vector<engine::Vec2> places;  // places around it, to the right and ahead
  float square = 0;                  // anywhere in a square, so far to each side
  float out = 0, further = 0;        // so far along its way already, and so much more each round
  float up = 0;

  // --- what ---
  int id = 0;                // another bullet than the weapon's own
  bool bare = false;         // with nothing of what its shooter's skills add to bullets, and without a target
  int bounces = 0;           // off walls, whatever the owner's skills say
  bool pierces = false;      // passes through enemies
  std::vector<float> curve;  // rows of the curves that they weave along, in turn

  size_t Count() const;
  float Angle(size_t index) const;
  void Fields(engine::Fields& f);
};
constexpr const char* EnumNames(Shots::Axes) { return "Owner|Room|Target|Attack"; }
constexpr const char* EnumNames(Shots::Place) { return "Muzzle|Body|Enemy|Cell|Border"; }

// <skills/>: what the owner's skills say, as without a pattern.
struct Skills {
  void Fields(engine::Fields&) {}
};
// <summon/>: one that flies to where the owner summons somebody, and brings him.
struct Summon {
  void Fields(engine::Fields&) {}
};
struct Sound {
  int id = 0;
  void Fields(engine::Fields& f) { f(FIELDS(id)); }
};
struct Wait {
  float time = 0, more = 0;  // seconds, and at most so many more
  void Fields(engine::Fields& f) { f(FIELDS(time, more)); }
};
struct Repeat {
  int times = 1;
  float wait = -1, more = 0;  // seconds after each round, and at most so many more; below 0: the next frame
  float between = -1;         // only between two rounds
  void Fields(engine::Fields& f) { f(FIELDS(times, wait, more, between)); }
};
struct Beside {
  engine::Vec2 sway;  // all of its shots are turned by one angle between the two
  void Fields(engine::Fields& f) { f(FIELDS(sway)); }
};
// <either>: one of its steps.
struct Either {
  void Fields(engine::Fields&) {}
};

struct Step {
  std::variant<Skills, Shots, Summon, Sound, Wait, Repeat, Beside, Either> what;
  std::vector<Step> steps;  // inside of it
};

// The owner darts forward while it winds up.
struct Dash {
  float distance = 0, elite = 0;    // another distance for elite monsters, unless 0
  float delay = 0.4f, time = 0.1f;  // seconds from the wind-up on, and how long it takes
  float height = 0;                 // in a leap
  int sound = 0;                    // as it begins
  int side = 0;                     // a bullet to each side,
  float every = 0;                  // after each so many cells
  void Fields(engine::Fields& f) { f(FIELDS(distance, elite, delay, time, height, sound, side, every)); }
};

}  // namespace shot

struct ShotPattern : engine::Asset {
  std::vector<shot::Step> steps, elite;  // <elite>: of elite monsters, instead
  shot::Dash dash;

  // --- while an entity holds it ---
  int scatter = 1;  // thrown shots land up to so many cells beside the target
  int skill = 0;    // its owner has this skill
  int aura = 0;     // and this one, with `ratio`
  float ratio = 0;
  int attack = 0;            // percent more or less attack
  float follow = 0;          // seconds for which the owner goes on turning to its target, until the last shot
  std::vector<float> lines;  // warning lines until it shoots, at these angles
  std::string hand;          // an effect in the hand until it shoots: "WeaponHand1024Effect"
  bool muzzle = false;       // that effect stands at the muzzle instead
  // --- the model in the hand ---
  std::string clips;     // "weapon1001": plays weapon1001_prev, _end and _reset with the attack
  float away = 0;        // seconds for which it is gone after a shot
  bool flies = false;    // it is gone during the follow-through
  bool returns = false;  // it is thrown: gone until a bullet is back, and only then the attack is over

  void Fields(engine::Fields& f);
};

// Patterns are loaded like all other content.
namespace engine {
struct AssetFile;
class Resources;
}  // namespace engine
void AddShotPatterns(engine::Resources& resources);
std::shared_ptr<ShotPattern> ReadShotPattern(const engine::AssetFile& file);  // throws an AssetFault

// A test player: plays the real game through the same stick and buttons as a thumb. It stands to shoot, steps out of
// bullets, walks round stones to the door, picks skills, closes what opens, and gives up when it has died.
//
//   Driver play(options);
//   TestPlayer player(play, TestPlayer::Good);
//   player.PlayRun([](const TestPlayer::Room& room) { … });    // from the main window to the main window
#pragma once

#include <cmath>
#include <functional>
#include <map>
#include <random>
#include <string>
#include <unordered_map>

#include "app/driver.h"
#include "battle/entity_manager.h"
#include "maps/room_map.h"
#include "ui/window_id.h"

class BulletBase;
class EntityHero;
class RoomGenerateBase;

class TestPlayer {
 public:
  struct Hand {
    int reaction;  // frames between two decisions
    float sight;   // seconds that it looks ahead
    int blind;     // of a hundred bullets, those that it does not see
    bool knows;    // which skills are good
  };
  // Nobody answers a shot sooner than a quarter of a second after it was seen.
  static constexpr Hand Good{15, 0.55f, 18, true}, Clumsy{20, 0.45f, 35, false};

  struct Room {
    int id = 0;
    std::string map, end;        // end: empty when it was left by its door
    std::string slow;            // who was left after 40 s
    float fight = 0, total = 0;  // seconds until the door opened, and until it was left
    int level = 0, health = 0;   // at the end; in percent
    struct Hits {
      int count = 0;
      int64_t damage = 0;
    };
    std::map<int, Hits> hits;  // taken, by the character that dealt them; 0: traps and what burns on
    float closest = 9;         // seconds between two hits; what burns on does not count
    std::string pair;          // by whom
    int64_t foes = 0;          // hit points of all that ever stood there at once
  };

  TestPlayer(Driver& play, Hand hand, unsigned seed = 1) : play_(play), hand_(hand), chance_(seed) {}

  // What can be played: chapters by their number, activities by theirs. The match needs a second player.
  static std::vector<int> Modes();

  // False when it got no further, which the last room's end explains.
  bool PlayRun(const std::function<void(const Room&)>& tell);
  // A chapter by its number, an activity by its own, or that of the achievement whose run it is.
  bool PlayRun(int mode, const std::function<void(const Room&)>& tell);
  // The next boss of the wanted board, for a try, once its chapter is reached. True when it is beaten.
  bool Hunt(const std::function<void(const Room&)>& tell);
  // The run that opens now.
  bool PlayOn(const std::function<void(const Room&)>& tell);
  // Through all that shows itself on the way.
  bool ToMenu();

  std::function<void(const Room&, int frame)> onFrame;  // of its time in the room
  std::function<bool()> stop;                           // it has played enough

  // What stands in its way now, for a report.
  std::string Left() const;

 private:
  using Vec3 = engine::Vec3;
  static constexpr int kPatience = 150 * 60;  // frames in a room

  static bool Open(WindowID id);
  static EntityHero* Hero();
  static bool Running();
  static RoomGenerateBase* Rooms();
  static std::string Place(Vec3 at);
  static float Flat(Vec3 a, Vec3 b) { return std::hypot(a.x - b.x, a.z - b.z); }

  bool Fail(const std::function<void(const Room&)>& tell, std::string why);
  void Hit(EntityBase* by, int64_t change);
  // What burns on leaves this time alone.
  void NoteHit(float time);
  void Note(int frame);

  // --- windows ---
  // Whatever lies before the game or the menu and waits for an answer: the first one, or another one after some tries.
  static WindowID Window(int tries = 0);
  // The hero's other form is a second life for half a minute, with a great blow every few seconds. Who knows the game
  // keeps it until it is needed; a challenge is short.
  void Transform();
  // To who is introduced, and to what is said and taught.
  void Listen();
  // Whoever offers something is asked for it, and left by its cross; after some tries any button will do.
  void Answer(WindowID id, int tries);
  // Who knows the game takes what makes every blow worth more.
  int ChooseSkill();
  static std::string PathOf(const engine::Component& one);

  // --- the stick (stick.cpp) ---
  void Touch(Vec3 way);
  void Release() { Touch({}); }

  static bool Blocked(Vec3 at, int outside = 1);
  static bool OnTrap(Vec3 at);
  static bool Free(Vec3 from, Vec3 to);
  // The next step of the way there: straight to the furthest cell of it that can be reached so.
  static Vec3 Towards(Vec3 from, Vec3 to);
  // Some four steps from it, with a free way for a shot. Where it stands now a corner stops them.
  Vec3 OpenPlace(Vec3 it, Vec3 me);

  struct Foes {
    EntityBase* near = nullptr;
    int64_t health = 0;  // of all together
    bool inReach = false;
  };
  void Decide();
  static Foes Look(const EntityHero& hero, const EntityManager::List& monsters);
  void ChooseStand(const Foes& foes, Vec3 me);
  Vec3 ToDoor(Vec3 me, bool open) const;
  Vec3 BestWay(const EntityHero& hero, const EntityManager::List& monsters, Vec3 goal, bool shoots);

  static constexpr int kLaidBomb = 3033, kFallingBomb = 3034, kFire = 3035;
  // Of a hundred, which one it is. They are counted as they are met: what else a process has played does not matter.
  int Chance(const BulletBase& bullet);
  static bool IsBomb(const BulletBase& bullet);
  static bool Bombs();
  // Bombs burn their row and their column as far as a stone. To the nearest cell that none of them reaches, a little
  // rather to one in the middle.
  Vec3 FindSafety(Vec3 me);
  bool Burns(Vec3 me) const;

  static float Edge(Vec3 me);
  // Arrows on the floor say where it is going to dash.
  static bool Charges(const EntityBase& one);
  void FindLanes(const EntityHero& hero, const EntityManager::List& monsters);
  void AddLane(Vec3 from, float heading);
  float Danger(const EntityHero& hero, Vec3 way, const EntityManager::List& monsters);

  Driver& play_;
  Hand hand_;
  std::minstd_rand chance_;
  Room room_;
  bool down_ = false;
  int frame_ = 0;
  int striker_ = 0, lastStriker_ = 0;
  float hurtAt_ = 0;
  int held_ = 0;      // decisions since the thumb came down
  int64_t left_ = 0;  // hit points of all monsters
  int64_t last_ = 0;  // the same at the last decision
  int gained_ = 0;    // when somebody was last hurt
  int judged_ = 0;    // when they were last counted
  bool seeks_ = false, cornered_ = false, stays_ = false;
  Vec3 stand_;
  struct Lane {
    Vec3 from;
    float heading, wide, far;
  };
  std::vector<Lane> lanes_;                       // where somebody is about to dash or to shoot along a line
  std::map<uint64_t, Vec3> falls_;                // where who is in the air comes down, by their objects
  std::unordered_map<uint64_t, size_t> bullets_;  // the numbers of those that it has met, by their objects
  CellGrid<int> burns_;                           // 1: by a bomb
  int arrives_ = 0;                               // there, and lifts the thumb
};

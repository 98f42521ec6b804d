// The doors: what the rules in core/, tables/ and save/ ask of rooms that are built on top of them.
//
// A door is a class of questions whose own answers mean "absent". Whoever knows better derives from Answers<Door>; it
// answers from its construction to its end, in place of those who came before. Nothing else has to be started:
//
//   int room = Ask<RunState>().GetCurrentRoomID();                                     // a rule asks
//   class BattleModuleData : public core::Answers<core::RunState> { … };               // a later room answers
//   struct : Answers<RunState> { int GetLayer() const override { return 3; } } run;    // so does a test
//
// Questions that only one room asks, or that need its types, are doors in that room's own doors.h.
//
// The game's famous static names (GameLogic, SdkManager, Debugger, Vyx::Util::Utils) are namespaces, so that every room
// can add the functions it owns: here are those that the lower rooms call, battle/ adds GameLogic::SetPause in its own
// header. Where such a name is a flag or a value, it is a function here: GameLogic::Paused().
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math.h"

namespace core {

template <class Door>
class Answers : public Door {
 protected:
  Answers();
  ~Answers();

 private:
  Answers* before_;  // who answers again when this one ends
};

template <class Door>
Door& Ask();

// Language texts by id.
class Texts {
 public:
  // The text in the current language, its placeholders %s1, %s2 … filled. Without a language table: the id and what
  // would have been filled in.
  virtual std::string GetLanguageByTID(std::string_view id, const std::vector<std::string>& arguments = {}) const;
  virtual std::string GetLanguageString() const { return "EN"; }  // the language's column: "CN_s", "CN_t", "EN", "FR" …
};

class BattleState {
 public:
  virtual bool InGame() const { return false; }  // a battle is shown
  virtual bool Paused() const { return false; }
  virtual bool Challenge() const { return false; }  // a run from the wanted board
};

// The run that is being played or chosen, and its current map.
class RunState {
 public:
  virtual bool Challenge_ismainchallenge() const { return false; }  // a challenge entered from the main screen
  virtual int GetMode() const { return 1001; }                      // GameMode; 1001 is a chapter run
  virtual int Level_CurrentStage() const { return 1; }              // the chapter chosen for chapter runs
  virtual void SetLevel_CurrentStage(int) {}
  virtual void InitState() {}                         // chooses the player's highest chapter when none was ever chosen
  virtual int ActiveID() const { return 0; }          // activity table row; 0 outside activities
  virtual int GetLayer() const { return 0; }          // the room the hero has reached
  virtual bool HasRooms() const { return false; }     // a battle has begun to make its rooms
  virtual int GetCurrentRoomID() const { return 0; }  // 0 in the start room
  virtual std::vector<std::string> GetMapAttributes() const { return {}; }  // "HPAdd% + 20"
  virtual int64_t GetMapStandardDefence() const { return 0; }
};

// The game server's clock.
class ServerTime {
 public:
  virtual int64_t NetTime() const { return 0; }    // seconds, as the last login reply said; 0 before any
  virtual double enginetime() const { return 0; }  // real time when it arrived
  virtual void SetNetTime(int64_t /*seconds*/) {}  // a login reply says so, just now
  // Server time less the device's, in seconds, as last seen in this or an earlier start.
  virtual int64_t LastDifference() const { return 0; }
};

// The battle camera and the size of the screen in interface units.
class View {
 public:
  virtual engine::Vec3 WorldToViewport(engine::Vec3) const { return {}; }  // 0 to 1 from the lower left corner
  virtual int Width() const { return 720; }
  virtual int Height() const { return 1280; }
};

// What the screens are told.
class Screens {
 public:
  virtual void SendNotification(std::string_view) {}  // "MainUI_LayerUpdate"
  virtual void ShowMask(bool) {}                      // blocks input; counts, so every true needs its false
  virtual void ReOpenMain() {}
  virtual void ShowPowerUpdate(int /*before*/, int /*after*/) {}
};

// The attributes of one hero, by the names of the attribute model ("AttackValue", "CritRate").
class AttributeSet {
 public:
  virtual ~AttributeSet() = default;
  // The bonus of an equipment position as a fraction: 0 hero, 1 weapon, 2 armour, 5 ornament, 6 pet.
  virtual float GetUpPercent(int /*position*/) const { return 0; }
  virtual int64_t Value(std::string_view) const { return 0; }
  virtual int64_t ValueCount(std::string_view) const { return 0; }
  virtual int64_t ValuePercent(std::string_view) const { return 0; }  // in hundredths of a percent
  // Applies one modifier; false when the set has no attribute of that name.
  virtual bool Excute(std::string_view /*goodType*/, int64_t /*value*/, bool /*percent*/) { return false; }
};

class Attributes {
 public:
  // A fresh set of what the menu shows: hero, cards, equipment, global bonuses. Never none.
  virtual std::shared_ptr<AttributeSet> SelfAttributeShow() const { return std::make_shared<AttributeSet>(); }
};

// What the drop rolls of the wanted board take from the scene.
class Wanted {
 public:
  struct Gift {
    int EquipID = 0, Count = 0;
  };
  virtual std::vector<Gift> giftX() const { return {}; }
  virtual int currentDropID() const { return 0; }
};

// Handled errors, on their way to a crash report service. From any thread.
class ErrorReports {
 public:
  virtual void Report(std::string_view /*title*/, std::string_view /*message*/, std::string_view /*stack*/) {}
};

// For tests: keeps the error reports made while it exists.
class CaughtReports : public Answers<ErrorReports> {
 public:
  struct Entry {
    std::string title, message;
  };
  CaughtReports();
  ~CaughtReports();
  std::vector<Entry> Take();  // those since the last call
  void Report(std::string_view title, std::string_view message, std::string_view stack) override;

 private:
  struct Kept;
  std::unique_ptr<Kept> kept_;
};

// --- how asking works ---

template <class Door>
inline Answers<Door>* answering = nullptr;  // the last one to come

template <class Door>
Answers<Door>::Answers() : before_(answering<Door>) {
  answering<Door> = this;
}
template <class Door>
Answers<Door>::~Answers() {
  Answers** at = &answering<Door>;
  while (*at && *at != this) at = &(*at)->before_;
  if (*at) *at = before_;
}
template <class Door>
Door& Ask() {
  static Door absent;
  return answering<Door> ? *answering<Door> : absent;
}

}  // namespace core

namespace SdkManager {
// Reports a handled error. Sends nothing in this system; the log shows it.
void Bugly_Report(std::string_view title, std::string_view message, std::string_view stack = {});
}  // namespace SdkManager

namespace GameLogic {
// The one source of chance for all rules.
int Random(int min, int max);  // [min, max); equal bounds give min, crossed ones a value in (max, min]
int64_t Random(int64_t min, int64_t max);
float Random(float min, float max);  // [min, max]

inline bool InGame() { return core::Ask<core::BattleState>().InGame(); }
inline bool Paused() { return core::Ask<core::BattleState>().Paused(); }
inline bool Challenge() { return core::Ask<core::BattleState>().Challenge(); }
}  // namespace GameLogic

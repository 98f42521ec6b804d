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
// can add the functions it owns: core/ has those that the lower rooms call, battle/ adds GameLogic::SetInGame in its
// own header. Where such a name is a flag or a value, it is a function here: GameLogic::Paused().
#pragma once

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

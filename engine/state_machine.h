// States with a clip each, and rules that lead from one to the next. Written beside the clips:
//
//   <controller name="Game/UI/Toggle">
//     <state name="Off" clip="Game/UI/ToggleOff"><to state="On" when="IsOn"/></state>
//     <state name="On" scale="0 1 | 0.1 1.2 | 0.2 1"><to state="Off" when="!IsOn" fade="0.1"/></state>   its own clip
//     <any state="Off" when="Reset"/>                                                               from every state
//     <layer name="Face"> ... </layer>                                    further states beside these
//   </controller>
//
// Each layer begins with its first state. when="" names parameters with blanks between them; all must hold: IsOn,
// !IsOn, HeroId=3, HeroId!=3, Facing>0.5, Facing<0.5, and "done" once the clip has ended. speed="" is that of the
// state's clip.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/clip.h"
#include "engine/object.h"
#include "engine/pose.h"

namespace engine {

class Controller : public Asset {
 public:
  struct Condition {
    enum class Test { Set, NotSet, Equal, NotEqual, Above, Below, Done };
    std::string parameter;
    Test test = Test::Set;
    float value = 0;
  };
  struct Transition {
    int state = 0;
    std::vector<Condition> when;
    float fade = 0;
  };
  struct State {
    std::string name, clipName;
    std::shared_ptr<Clip> clip;  // none: it rests
    float speed = 1;
    std::vector<Transition> to;
  };
  struct Layer {
    std::string name;
    std::vector<State> states;
    std::vector<Transition> any;
  };
  std::vector<Layer> layers;
};

void AddControllerKind(Resources& resources);

class StateMachine : public Component {
 public:
  std::shared_ptr<Controller> controller;  // changes through SetController
  bool unscaled = false;                   // moves on while the game is paused
  void SetController(std::shared_ptr<Controller> controller);

  // At once and from the start, or from a part of the clip: 1 is its end. An unknown state is a warning.
  void Play(std::string_view state, float part = 0, int layer = -1);  // -1: in every layer that has it

  void SetBool(std::string_view name, bool value) { SetFloat(name, value); }
  void SetInt(std::string_view name, int value) { SetFloat(name, float(value)); }
  void SetFloat(std::string_view name, float value);
  void SetTrigger(std::string_view name);  // set until a transition has used it
  float GetFloat(std::string_view name) const;
  bool GetBool(std::string_view name) const { return GetFloat(name) != 0; }

  std::string_view CurrentState(size_t layer = 0);  // empty without a controller
  float CurrentLength(size_t layer = 0);            // of its clip, in seconds

  void MotionStep() override;
  void FieldsChanged() override { SetController(controller); }
  void Fields(engine::Fields& f) { f(FIELDS(controller, unscaled)); }

 private:
  struct Playing {
    int state = 0;
    float time = 0, weight = 1;
  };
  struct Track {
    std::vector<Playing> playing;  // the last is the current one; those before fade away
    float fade = 0;
  };
  struct Parameter {
    std::string name;
    float value = 0;
    bool trigger = false;
  };
  void Prepare();
  void Wake();
  void Enter(size_t layer, int state, float part, float fade);
  Parameter& GetParameter(std::string_view name);
  bool Holds(const Controller::Transition& transition, bool done) const;
  void Change(size_t layer);
  bool Move(size_t layer, float delta);

  std::vector<Track> tracks_;
  std::vector<Parameter> parameters_;
  Pose pose_;
  uint32_t activation_ = 0;
  bool asleep_ = true;  // nothing moves until something is asked for
};

}  // namespace engine

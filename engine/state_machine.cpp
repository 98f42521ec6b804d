/*
 * Reads controllers from XML and plays them on an object. The loader first collects states and
 * remembers transitions, then connects these once the state names can be looked up. At run time
 * each layer has a track of playing states; MotionStep advances them, tests the transitions and
 * applies the blended pose, and sleeps once nothing moves, until Play or a changed parameter wakes
 * it. The tracks hold indices into the controller, so SetController drops them and Prepare builds
 * them again, which the public methods that use them call first.
 */
#include "engine/state_machine.h"

#include "engine/clock.h"
#include "engine/log.h"
#include "engine/numbers.h"
#include "engine/parts.h"
#include "engine/resources.h"

namespace engine {
namespace {

using Test = Controller::Condition::Test;

// An empty result means that a sign lacks a name before it or a number after it. "Facing>0.5"
// becomes Facing, Above, 0.5; text without a sign asks whether the parameter is set.
std::optional<Controller::Condition> ParseCondition(std::string_view text) {
  if (text == "done") return Controller::Condition{{}, Test::Done, 0};
  if (text.starts_with('!')) return Controller::Condition{std::string(text.substr(1)), Test::NotSet, 0};
  // "!=" has to come before "=", which is also found in "HeroId!=3" and would leave "HeroId!" as
  // the name.
  static constexpr std::pair<std::string_view, Test> kSigns[] = {
      {"!=", Test::NotEqual}, {"=", Test::Equal}, {">", Test::Above}, {"<", Test::Below}};
  for (auto& [sign, test] : kSigns) {
    size_t at = text.find(sign);
    if (at == text.npos) continue;
    auto value = ParseNumber<float>(text.substr(at + sign.size()));
    if (!value || at == 0) return {};
    return Controller::Condition{std::string(text.substr(0, at)), test, *value};
  }
  return Controller::Condition{std::string(text), Test::Set, 0};
}

class ControllerLoader {
 public:
  explicit ControllerLoader(const AssetFile& file) : file_(file), reader_(file) {}

  std::shared_ptr<Controller> Load() {
    Node root = file_.ReadXml();
    controller_->layers.emplace_back();
    Fill(0, root);
    if (controller_->layers[0].states.empty()) reader_.Fault(root, "a controller needs a state");
    // Now that all states are known.
    for (auto& [layer, state, source] : transitions_) Connect(controller_->layers[layer], state, *source);
    // Only after Connect, because the remembered layer numbers would shift. Prepare starts each
    // layer with state 0, so a layer without states may not remain.
    std::erase_if(controller_->layers, [](const Controller::Layer& layer) { return layer.states.empty(); });
    return controller_;
  }

 private:
  // `source` points into the tree that Load holds, so an entry is of use only until Load returns.
  struct Found {
    size_t layer;
    int state;  // -1: from every state
    const Node* source;
  };

  void Fill(size_t layer, const Node& source) {
    for (const Node& member : source.members) {
      if (member.name == "name") {
        controller_->layers[layer].name = member.text;
      } else if (member.name == "state") {
        AddState(layer, member);
      } else if (member.name == "any") {
        transitions_.push_back({layer, -1, &member});
      } else if (member.name == "layer" && layer == 0) {
        controller_->layers.emplace_back();
        Fill(controller_->layers.size() - 1, member);
      } else {
        reader_.Fault(member, "a controller has no \"" + member.name + "\"");
      }
    }
  }

  void AddState(size_t layer, const Node& source) {
    Controller::State state;
    state.name = source.Text("name");
    state.speed = ParseNumber(source.Text("speed", "1"), 1.f);
    int index = int(controller_->layers[layer].states.size());
    auto own = std::make_shared<Clip>();
    own->path = file_.path + "/" + state.name;
    own->Read(source, reader_, [&](const Node& member) {
      if (member.name == "to") {
        transitions_.push_back({layer, index, &member});
      } else if (member.name == "clip") {
        state.clip = std::static_pointer_cast<Clip>(reader_.LoadAsset(member, typeid(Clip)));
        state.clipName = member.text.substr(member.text.rfind('/') + 1);
      } else {
        return member.name == "speed";
      }
      return true;
    });
    if (state.clipName.empty()) state.clipName = state.name;
    // A clip named in the file wins over one written inside the state. With neither, the state has
    // no clip, adds nothing to the pose and counts as done at once.
    if (!state.clip && (!own->tracks.empty() || own->length > 0)) state.clip = own;
    controller_->layers[layer].states.push_back(std::move(state));
  }

  void Connect(Controller::Layer& layer, int from, const Node& source) {
    Controller::Transition transition;
    transition.state = -1;
    for (size_t i = 0; i < layer.states.size(); ++i) {
      if (layer.states[i].name == source.Text("state")) transition.state = int(i);
    }
    if (transition.state < 0) {
      return reader_.Fault(source, "no state \"" + std::string(source.Text("state")) + "\" in this layer");
    }
    transition.fade = ParseNumber(source.Text("fade", "0"), 0.f);
    std::string_view when = source.Text("when");
    while (!when.empty()) {
      std::string_view one = TakePart(when, ' ');
      if (one.empty()) continue;
      auto condition = ParseCondition(one);
      if (!condition) return reader_.Fault(source, "\"" + std::string(one) + "\" is no condition");
      transition.when.push_back(std::move(*condition));
    }
    // An empty list would hold at all times, since all_of is true for no elements.
    if (transition.when.empty()) return reader_.Fault(source, "it needs a when=\"\"");
    (from < 0 ? layer.any : layer.states[size_t(from)].to).push_back(std::move(transition));
  }

  const AssetFile& file_;
  RecordReader reader_;
  std::shared_ptr<Controller> controller_ = std::make_shared<Controller>();
  std::vector<Found> transitions_;
};

}  // namespace

void AddControllerKind(Resources& resources) {
  resources.AddKind<Controller>({"controller"}, [](const AssetFile& file) { return ControllerLoader(file).Load(); });
}

// --- the component ---

void StateMachine::SetController(std::shared_ptr<Controller> given) {
  controller = std::move(given);
  tracks_.clear();
}

// Whoever was hidden begins with the first states again; parameters keep their values.
void StateMachine::Prepare() {
  uint32_t activation = GetObject().Activation();
  if (std::exchange(activation_, activation) != activation) tracks_.clear();
  if (!controller || !tracks_.empty()) return;
  Wake();
  tracks_.resize(controller->layers.size());
  for (Track& track : tracks_) track.playing.resize(1);
}

void StateMachine::Wake() {
  // Rest runs only on the step from asleep to awake, however often this is called.
  if (std::exchange(asleep_, false)) pose_.Rest();
}

void StateMachine::Enter(size_t layer, int state, float part, float fade) {
  Wake();
  const Controller::State& next = controller->layers[layer].states[size_t(state)];
  Track& track = tracks_[layer];
  track.fade = fade;
  if (fade <= 0) track.playing.clear();
  float length = next.clip ? next.clip->length : 0;
  // With a fade the new state starts at weight 0 and Move lets it grow; without one the list has
  // just been emptied and it gets the full weight. A `part` of 0.5 in a clip of 2 seconds begins
  // at 1.
  track.playing.push_back({state, part * length, track.playing.empty() ? 1.f : 0.f});
}

void StateMachine::Play(std::string_view state, float part, int layer) {
  Prepare();
  bool found = false;
  for (size_t i = 0; i < tracks_.size(); ++i) {
    if (layer >= 0 && size_t(layer) != i) continue;
    auto& states = controller->layers[i].states;
    for (size_t k = 0; k < states.size(); ++k) {
      if (states[k].name != state) continue;
      Enter(i, int(k), part, 0);
      found = true;
    }
  }
  if (!found) {
    Report(LogKind::Warning, "no state \"" + std::string(state) + "\" for \"" + std::string(Name()) + "\" in " +
                                 (controller ? "controller " + controller->path : "no controller"));
  }
}

// Adds an unknown name with the value 0. The reference holds only until the next new name, which
// may move the list.
StateMachine::Parameter& StateMachine::GetParameter(std::string_view name) {
  for (Parameter& one : parameters_) {
    if (one.name == name) return one;
  }
  return parameters_.emplace_back(Parameter{std::string(name)});
}

void StateMachine::SetFloat(std::string_view name, float value) {
  Parameter& parameter = GetParameter(name);
  // Setting the same value again each frame does not wake a resting machine.
  if (std::exchange(parameter.value, value) != value) Wake();
}

void StateMachine::SetTrigger(std::string_view name) {
  GetParameter(name).trigger = true;
  SetFloat(name, 1);
}

float StateMachine::GetFloat(std::string_view name) const {
  for (const Parameter& one : parameters_) {
    if (one.name == name) return one.value;
  }
  // A parameter that nobody has set reads as 0, so "!IsOn" holds from the start.
  return 0;
}

std::string_view StateMachine::CurrentState(size_t layer) {
  Prepare();
  if (layer >= tracks_.size()) return {};
  // During a fade this is the state being entered, as the last entry is the current one.
  return controller->layers[layer].states[size_t(tracks_[layer].playing.back().state)].name;
}

float StateMachine::CurrentLength(size_t layer) {
  Prepare();
  if (layer >= tracks_.size()) return 0;
  auto& clip = controller->layers[layer].states[size_t(tracks_[layer].playing.back().state)].clip;
  // The speed is not counted in: a clip of 1 second at speed 2 is over after 0.5 and still gives
  // 1.
  return clip ? clip->length : 0;
}

bool StateMachine::Holds(const Controller::Transition& transition, bool done) const {
  return std::all_of(transition.when.begin(), transition.when.end(), [&](const Controller::Condition& condition) {
    float value = condition.test == Test::Done ? 0 : GetFloat(condition.parameter);
    switch (condition.test) {
      case Test::Set:
        return value != 0;
      case Test::NotSet:
        return value == 0;
      case Test::Equal:
        return value == condition.value;
      case Test::NotEqual:
        return value != condition.value;
      case Test::Above:
        return value > condition.value;
      case Test::Below:
        return value < condition.value;
      case Test::Done:
        return done;
    }
    return false;
  });
}

// One transition at most; the triggers that it has used are gone.
void StateMachine::Change(size_t layer) {
  const Controller::Layer& rules = controller->layers[layer];
  const Playing& now = tracks_[layer].playing.back();
  const Controller::State& state = rules.states[size_t(now.state)];
  bool done = !state.clip || now.time > state.clip->length - 1e-4f;  // sums of frame times miss it by a hair
  // Rules from every state come before the state's own, and within a list the first that holds
  // wins.
  for (auto* list : {&rules.any, &state.to}) {
    for (const Controller::Transition& transition : *list) {
      // A rule from every state is skipped when it leads to the current one, or it would start
      // that state afresh for as long as it holds.
      if (!Holds(transition, done) || (list == &rules.any && transition.state == now.state)) continue;
      for (const Controller::Condition& condition : transition.when) {
        if (condition.test == Test::Done) continue;
        Parameter& parameter = GetParameter(condition.parameter);
        if (parameter.trigger) parameter.value = 0;
      }
      // Enter changes the list that `now` refers to, so nothing may use `now` after it.
      return Enter(layer, transition.state, 0, transition.fade);
    }
  }
}

// False once nothing moves any more.
bool StateMachine::Move(size_t layer, float delta) {
  Track& track = tracks_[layer];
  bool moves = track.fade > 0;
  if (track.fade > 0) {
    // What is left of the earlier states shrinks so that it is gone when the time is over.
    float left = delta < track.fade ? 1 - delta / track.fade : 0, others = 0;
    track.fade = std::max(track.fade - delta, 0.f);
    // With a fade of 0.1 and steps of 0.025, `left` is 0.75, 0.667, 0.5 and 0, so the old weight
    // falls evenly from 1 to 0.75, 0.5, 0.25 and 0. The current state takes the rest, which keeps
    // the sum at 1.
    for (size_t i = 0; i + 1 < track.playing.size(); ++i) others += track.playing[i].weight *= left;
    track.playing.back().weight = 1 - others;
    std::erase_if(track.playing, [](const Playing& one) { return one.weight <= 0; });
  }
  for (Playing& one : track.playing) {
    const Controller::State& state = controller->layers[layer].states[size_t(one.state)];
    if (!state.clip) continue;
    one.time += delta * state.speed;
    float length = state.clip->length, at = one.time;
    if (state.clip->loops && length > 0) {
      at = std::fmod(at, length);
      // With a length of 1, a time of 2.3 becomes 1.3: the same spot in the clip, and still past
      // its end for "done".
      if (one.time > 2 * length) one.time = length + at;  // stays precise, and done
      moves = true;
    } else {
      moves |= one.time < length;
    }
    pose_.Add(GetObject(), state.clip, at, one.weight);
  }
  return moves;
}

void StateMachine::MotionStep() {
  Prepare();
  if (asleep_ || tracks_.empty()) return;
  Clock& clock = Clock::Get();
  float delta = unscaled ? clock.UnscaledDelta() : clock.Delta();
  bool moves = false;
  for (size_t i = 0; i < tracks_.size(); ++i) {
    // The clip moves before the rules are tested, so one that ends in this step can be left in the
    // same step. A change counts as movement, since the new state has yet to be shown.
    int before = tracks_[i].playing.back().state;
    moves |= Move(i, delta);
    Change(i);
    moves |= tracks_[i].playing.back().state != before;
  }
  pose_.Apply();
  asleep_ = !moves;
}

}  // namespace engine

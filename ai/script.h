// The notation of behaviours. A script says once what a kind of monster does, again and again; each monster makes a
// list of actions of its own from it.
//
//   {.id = 3018, .tree = Choose(GetCanMoveToHatred, Seq(Move<1009>(), Move<1006>(1000, 1600)),
//                               Seq(WaitR(100, 300), Move<1002>(600, 800)))}
//
// Times are milliseconds, distances cells. What is fixed when the list is made is a Number or stands behind Elite, When
// and Draw; everything else is asked on each pass. Top-level steps, and those of a Seq, begin in the frame after the
// one before has ended.
#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "core/action.h"

class AIBase;
class EntityBase;

namespace ai {

using Node = std::shared_ptr<ActionBase>;
using Condition = std::function<bool(AIBase&)>;
using Deed = std::function<void(AIBase&)>;

// A number that may differ from list to list.
class Number {
 public:
  Number(int value) : Number(float(value)) {}
  Number(float value);
  Number(const Number&);
  ~Number();
  template <class F, class = std::enable_if_t<std::is_invocable_r_v<float, F&, AIBase&>>>
  Number(F get) : get_(std::move(get)) {}
  float operator()(AIBase& ai) const { return get_(ai); }
  int Int(AIBase& ai) const { return int(get_(ai)); }

 private:
  std::function<float(AIBase&)> get_;
};
Number Any(int min, int max);      // one from min to max - 1
Number Any(float min, float max);  // both ends are possible
Number AnyOf(std::vector<int> numbers);
extern const Number W;  // the weapon of the monster's own row

// A part of a script: what it adds to a list, which may be several actions or none.
class Step {
 public:
  using List = std::vector<Node>;
  Step();  // nothing
  Step(const Step&);
  Step(Step&&) noexcept;
  ~Step();
  Step& operator=(const Step&) = default;
  Step& operator=(Step&&) = default;
  explicit Step(std::vector<Step> parts);
  Step(std::initializer_list<Step> parts) : Step(std::vector<Step>(parts)) {}
  // Of a function that adds to a list, or that says what to do now.
  template <class F, class = std::enable_if_t<!std::is_same_v<std::decay_t<F>, Step>>>
  Step(F make) {
    if constexpr (std::is_invocable_v<F&, AIBase&, List&>) {
      add_ = std::move(make);
    } else {
      add_ = [make = std::move(make)](AIBase& ai, List& list) { make(ai).AddTo(ai, list); };
    }
  }
  void AddTo(AIBase& ai, List& list) const {
    if (add_) add_(ai, list);
  }
  Step If(Condition condition) const;  // begins, and ends at once when this does not hold

 private:
  std::function<void(AIBase&, List&)> add_;
};

// --- one after the other, one of several, side by side ---
Step Seq(std::initializer_list<Step> steps);
template <class... Steps>
Step Seq(const Steps&... steps) {
  return Seq({Step(steps)...});
}
Step Choose(Condition condition, Step yes, Step no = {});
Step First(std::initializer_list<Step> steps);                 // whose condition holds
Step Rand(std::initializer_list<std::pair<int, Step>> steps);  // by weight, drawn each time
Step Par(Step steps);

// --- what is decided as the list is made ---
Step Times(Number count, Step steps);
Step When(Condition condition, Step yes, Step no = {});
Step Elite(Step yes, Step no = {});
Step Anew(Step steps);       // the list is made anew after each pass
Step FirstTime(Step steps);  // and has these only once
Step Beside(Deed deed);      // begins now, and is no part of the list
struct Pattern {
  int weight, banner;  // the text over the monster; 0: none
  Step steps;
};
// One of them for this pass, none more than `most` times in a row. One that may not come now is drawn again, once.
Step Draw(int most, std::vector<Pattern> patterns, std::function<bool(AIBase&, int)> notNow = {});

// --- single steps ---
Step Wait(Number time);
Step WaitR(int min, int max);
enum Turning { Turns, Fixed };  // to its target before it shoots
Step Attack(Number weapon, Turning turning = Turns);
Step AttackS(Number attack, Turning turning = Turns);  // with the attack class of that number
Step AttackWait(Number weapon, int min, int max = -1);
Step Call(int id);                 // summons as many of them as may come
Step AddCall(int id, int weapon);  // shoots one to where it will stand
Step Do(Deed deed);
Step RotateTo(std::function<EntityBase*(AIBase&)> target);  // left out when there is none
using ClipSpeeds = std::vector<std::pair<const char*, float>>;
Step Faster(ClipSpeeds more, Step steps);  // while these run
Step MoveStep(int id, std::vector<Number> args);
template <int id, class... Args>
Step Move(Args... args) {
  return MoveStep(id, {Number(args)...});
}

// --- conditions ---
bool GetIsAlive(AIBase& ai);
bool GetHaveHatred(AIBase& ai);       // it has a target
bool GetCanMoveToHatred(AIBase& ai);  // that is not where it stands itself
bool GetAliveAndHatred(AIBase& ai);
Condition GetCanCall(int id);

struct Script {
  int id = 0;
  Step tree{};
  std::vector<Deed> once{};  // before its first list
  std::vector<Deed> dead{};  // as it dies
};
const Script* FindScript(int id);

}  // namespace ai

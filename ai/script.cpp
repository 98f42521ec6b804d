/*
 * Turns the notation of a script into the actions that one monster runs. That happens in two
 * stages: AddTo walks the steps, asks Numbers, When and Draw on the way and pushes action nodes;
 * later those nodes are begun, updated and, if need be, force-ended. Braces splice their parts
 * into the list around them, while Seq, Choose, First, Rand and Par push one node that holds
 * others. Nodes and their conditions keep a reference to the AIBase they were made for, so it has
 * to outlive them.
 */
#include "ai/script.h"

#include <algorithm>

#include "ai/ai_base.h"
#include "ai/moves/moves.h"
#include "battle/game_logic.h"
#include "core/chance.h"
#include "core/heading.h"
#include "core/updater.h"
#include "tables/characters.h"

using Vyx::Util::Updater;
using Vyx::Util::Utils::getAngle;

namespace {

using ai::Node;
using List = ai::Step::List;

// --- actions that hold others ---

class ActionSequence : public ActionBase {
 public:
  explicit ActionSequence(List list) : list(std::move(list)) {}

 protected:
  void OnInit() override { index = 0; }
  // At most one child ends per update, and the end of the sequence is noticed in the update after
  // the last one. Three children that end at once take four updates; an empty list ends in its
  // first. Init is called on each pass, so a child must take only the first call as its start.
  void OnUpdate() override {
    if (index >= list.size()) return End();
    Node child = list[index];
    child->Init();
    child->Update();
    if (child->IsEnd()) ++index;
  }
  void OnForceEnd() override {
    if (index < list.size()) list[index]->ForceEnd();
  }

 private:
  List list;
  size_t index = 0;
};

class ActionChoose : public ActionBase {
 public:
  ActionChoose(std::function<bool()> condition, Node yes, Node no)
      : Condition(std::move(condition)), ResultTrue(std::move(yes)), ResultFalse(std::move(no)) {}

 protected:
  // The condition is asked once per run, and the chosen side begins in the same update. A missing
  // side ends the action here, since OnUpdate would reach through the null result.
  void OnInit() override {
    result = Condition() ? ResultTrue : ResultFalse;
    if (result) result->Init();
    if (!result || result->IsEnd()) End();
  }
  void OnUpdate() override {
    result->Update();
    if (result->IsEnd()) End();
  }
  void OnForceEnd() override {
    if (result) result->ForceEnd();
  }

 private:
  std::function<bool()> Condition;
  Node ResultTrue, ResultFalse, result;
};

class ActionChooseIf : public ActionBase {
 public:
  explicit ActionChooseIf(List list) : list(std::move(list)) {}

 protected:
  // The choice holds for the whole run, even if conditions change meanwhile. A child without a
  // condition fits at once, so it belongs last. When none fits, the first update ends the action.
  void OnInit() override {
    auto found = std::find_if(list.begin(), list.end(),
                              [](const Node& one) { return !one->ConditionBase || one->ConditionBase(); });
    chosen = found == list.end() ? nullptr : *found;
  }
  void OnUpdate() override {
    if (!chosen) return End();
    chosen->Init();
    chosen->Update();
    if (chosen->IsEnd()) End();
  }
  void OnForceEnd() override {
    if (chosen) chosen->ForceEnd();
  }

 private:
  List list;
  Node chosen;
};

// One that is taken off in the middle goes on with the same child next time.
class ActionChooseRandom : public ActionBase {
 public:
  ActionChooseRandom(List list, std::vector<int> weights)
      : actionList(std::move(list)), weightList(std::move(weights)) {
    for (int weight : weightList) allWeight += weight;
  }

 protected:
  void OnUpdate() override {
    if (actionList.empty()) return End();
    // Drawn here and not in an OnInit, so that a new start keeps a child that was left unfinished.
    // Only its end clears drawn, and the next run draws anew.
    if (!drawn) drawn = actionList[Pick()];
    Node child = drawn;
    child->Init();
    child->Update();
    if (!child->IsEnd()) return;
    drawn = nullptr;
    End();
  }
  void OnForceEnd() override {
    if (drawn) drawn->ForceEnd();
  }

 private:
  // Takes the weights off a number from 0 to allWeight - 1 until it falls below zero. With weights
  // 7 and 3 a draw of 8 goes to 1, then to -2, and gives index 1; 0 to 6 give index 0. The last
  // return serves weights that are all zero.
  size_t Pick() const {
    int left = GameLogic::Random(0, allWeight);
    for (size_t i = 0; i < weightList.size(); ++i) {
      if ((left -= weightList[i]) < 0) return i;
    }
    return 0;
  }
  List actionList;
  std::vector<int> weightList;
  int allWeight = 0;
  Node drawn;
};

// --- single ones ---

class ActionWaitRandom : public ActionBase {
 public:
  ActionWaitRandom(int min, int max) : min(min), max(max) {}

 protected:
  void OnInit() override {
    startTime = Updater::AliveTime();
    // Drawn anew at each start. AliveTime counts seconds; without the float a wait of 350 would be
    // divided down to 0.
    waitTime = float(GameLogic::Random(min, max)) / 1000;
  }
  void OnUpdate() override {
    if (waitTime <= Updater::AliveTime() - startTime) End();
  }

 private:
  int min, max;
  float startTime = 0, waitTime = 0;
};

class ActionAttack : public ActionBase {
 public:
  ActionAttack(AIBase& ai, int attackId, bool special, bool rotate)
      : ai(ai), attackId(attackId), bAttackSpecial(special), bRotate(rotate) {}

 protected:
  void OnInit() override {
    bPlayAttack = false;
    ai.RemoveAttack();
  }
  // With bRotate it follows the target on each update and shoots once the turn is over; without it
  // the shot goes off in the first update. bPlayAttack keeps the attack from being started twice
  // while GetAttackEnd is awaited.
  void OnUpdate() override {
    if (!bPlayAttack) {
      AttackControl& control = *ai.m_Entity->m_AttackCtrl;
      if (bRotate) control.RotateUpdate(ai.m_Entity->GetHatredTarget());
      bool over = control.RotateOver();
      if (!over && bRotate) return;
      bPlayAttack = true;
      ai.Attack(attackId, bRotate, bAttackSpecial);
    }
    if (ai.GetAttackEnd()) End();
  }

 private:
  AIBase& ai;
  int attackId;
  bool bAttackSpecial, bRotate, bPlayAttack = false;
};

class ActionRotate : public ActionBase {
 public:
  using Place = std::function<engine::Vec3(AIBase&)>;
  ActionRotate(AIBase& ai, Place place) : ai(ai), place(std::move(place)) {}

 protected:
  void OnInit() override { bRotate = true; }
  void OnUpdate() override {
    AttackControl& control = *ai.m_Entity->m_AttackCtrl;
    // The place is asked in the first update alone. A target that moves on afterwards is not
    // followed; later updates just wait for the turn to end.
    if (std::exchange(bRotate, false)) control.RotateHero(getAngle(place(ai) - ai.m_Entity->position()));
    if (control.RotateOver()) End();
  }

 private:
  AIBase& ai;
  Place place;
  bool bRotate = true;
};

ai::Step Turn(ActionRotate::Place place) {
  return [=](AIBase& ai, List& list) { list.push_back(std::make_shared<ActionRotate>(ai, place)); };
}

List ListOf(AIBase& ai, const ai::Step& steps) {
  List list;
  steps.AddTo(ai, list);
  return list;
}
// For holders that need exactly one node per option: several become a sequence, none becomes null,
// which the caller has to handle.
Node OneOf(AIBase& ai, const ai::Step& step) {
  List list = ListOf(ai, step);
  if (list.size() > 1) return std::make_shared<ActionSequence>(std::move(list));
  return list.empty() ? nullptr : list.front();
}

}  // namespace

namespace ai {

// --- numbers ---

Number Any(int min, int max) {
  return [=](AIBase&) { return float(GameLogic::Random(min, max)); };
}
Number Any(float min, float max) {
  return [=](AIBase&) { return GameLogic::Random(min, max); };
}
// The numbers must not be empty, as one of them is always read.
Number AnyOf(std::vector<int> numbers) {
  return [numbers = std::move(numbers)](AIBase&) {
    return float(numbers[size_t(GameLogic::Random(0, int(numbers.size())))]);
  };
}
const Number W = [](AIBase& ai) { return float(ai.m_Entity->m_Data->WeaponID); };

// --- steps that hold others ---

// Here, not in the header: a script is hundreds of these, and the compiler would write each of them out.
Number::Number(float value) : get_([value](AIBase&) { return value; }) {}
Number::Number(const Number&) = default;
Number::~Number() = default;
Step::Step() = default;
Step::Step(const Step&) = default;
Step::Step(Step&&) noexcept = default;
Step::~Step() = default;

Step::Step(std::vector<Step> parts)
    : add_([parts = std::move(parts)](AIBase& ai, List& list) {
        for (const Step& part : parts) part.AddTo(ai, list);
      }) {}
Step Step::If(Condition condition) const {
  return [step = *this, condition = std::move(condition)](AIBase& ai, List& list) {
    size_t before = list.size();
    step.AddTo(ai, list);
    // Starts at the old size, so actions listed earlier keep their conditions. Each added action
    // gets its own copy, which replaces one set by an inner If on the same action.
    for (size_t i = before; i < list.size(); ++i) list[i]->ConditionBase = [&ai, condition] { return condition(ai); };
  };
}

Step Seq(std::initializer_list<Step> steps) {
  // The initializer list is gone once Seq returns, so its steps are copied into a Step that the
  // closure owns.
  return [steps = Step(steps)](AIBase& ai, List& list) {
    list.push_back(std::make_shared<ActionSequence>(ListOf(ai, steps)));
  };
}
Step Choose(Condition condition, Step yes, Step no) {
  return [=](AIBase& ai, List& list) {
    // Both sides are made now, whichever will run, and yes before no: as two arguments of one call
    // their order would be open.
    Node first = OneOf(ai, yes);
    list.push_back(std::make_shared<ActionChoose>([&ai, condition] { return condition(ai); }, first, OneOf(ai, no)));
  };
}
Step First(std::initializer_list<Step> steps) {
  return [steps = Step(steps)](AIBase& ai, List& list) {
    // A step that adds several actions offers each of them as a candidate; Seq keeps them
    // together.
    list.push_back(std::make_shared<ActionChooseIf>(ListOf(ai, steps)));
  };
}
Step Rand(std::initializer_list<std::pair<int, Step>> steps) {
  return [steps = std::vector<std::pair<int, Step>>(steps)](AIBase& ai, List& list) {
    List children;
    std::vector<int> weights;
    for (auto& [weight, step] : steps) {
      Node child = OneOf(ai, step);
      // The weight goes with the child: of 7 and 3 without the second, 7 remain and the first is
      // certain.
      if (!child) continue;  // an elite's only
      children.push_back(child);
      weights.push_back(weight);
    }
    list.push_back(std::make_shared<ActionChooseRandom>(std::move(children), std::move(weights)));
  };
}
Step Par(Step steps) {
  return [=](AIBase& ai, List& list) {
    auto group = std::make_shared<ActionParallel>();
    // Each action runs beside the others, also those of one pair of braces. What must stay in
    // order needs a Seq.
    for (Node& one : ListOf(ai, steps)) group->Add(std::move(one));
    list.push_back(group);
  };
}

// --- what is decided as the list is made ---

Step Times(Number count, Step steps) {
  return [=](AIBase& ai, List& list) {
    // The count is asked once, but the steps are listed afresh each round, so an Any inside may
    // differ between rounds. Zero or less adds nothing.
    for (int i = count.Int(ai); i > 0; --i) steps.AddTo(ai, list);
  };
}
Step When(Condition condition, Step yes, Step no) {
  // Only the chosen side is made, so a Beside or Draw in the other one does not happen. Choose
  // makes both.
  return [=](AIBase& ai) { return condition(ai) ? yes : no; };
}
Step Elite(Step yes, Step no) {
  return When([](AIBase& ai) { return ai.m_Entity->IsElite(); }, std::move(yes), std::move(no));
}
Step Anew(Step steps) {
  return [=](AIBase& ai) { return ai.bReRandom = true, steps; };
}
Step FirstTime(Step steps) {
  struct Known {
    bool yes = false;
  };
  // Known is the same type for each call of FirstTime, so a monster has one flag, and a script has
  // room for one FirstTime.
  return [=](AIBase& ai) { return std::exchange(ai.Memory<Known>().yes, true) ? Step() : steps; };
}
Step Beside(Deed deed) {
  return [=](AIBase& ai) { return deed(ai), Step(); };
}
Step Draw(int most, std::vector<Pattern> patterns, std::function<bool(AIBase&, int)> notNow) {
  // The patterns are shared, as closures are copied often and would copy the whole table with
  // them.
  return [=, all = std::make_shared<const std::vector<Pattern>>(std::move(patterns))](AIBase& ai) {
    int drawn = ai.Draw(*all, most);
    // notNow is asked once per list, about the first draw; the second stands whatever it is.
    if (notNow && notNow(ai, drawn)) drawn = ai.Draw(*all, most);
    const Pattern& pattern = (*all)[size_t(drawn)];
    if (pattern.banner != 0) GameLogic::CreateSkillChanger(*ai.m_Entity, pattern.banner);
    return pattern.steps;
  };
}

// --- single steps ---

Step Wait(Number time) {
  return [=](AIBase& ai, List& list) { list.push_back(std::make_shared<ActionWait>(time(ai) / 1000)); };
}
Step WaitR(int min, int max) {
  return [=](AIBase&, List& list) { list.push_back(std::make_shared<ActionWaitRandom>(min, max)); };
}
Step Attack(Number weapon, Turning turning) {
  return [=](AIBase& ai, List& list) {
    list.push_back(std::make_shared<ActionAttack>(ai, weapon.Int(ai), false, turning == Turns));
  };
}
Step AttackS(Number attack, Turning turning) {
  return [=](AIBase& ai, List& list) {
    list.push_back(std::make_shared<ActionAttack>(ai, attack.Int(ai), true, turning == Turns));
  };
}
Step AttackWait(Number weapon, int min, int max) { return Seq(Attack(weapon), WaitR(min, max == -1 ? min : max)); }

Step Do(Deed deed) {
  return [=](AIBase& ai, List& list) { list.push_back(std::make_shared<ActionDelegate>([&ai, deed] { deed(ai); })); };
}
Step RotateTo(std::function<EntityBase*(AIBase&)> target) {
  return [=](AIBase& ai) -> Step {
    EntityBase* found = target(ai);
    if (!found) return {};
    // The target is chosen with the list but its position is read as the turn begins. If it is
    // gone by then, the place lies straight ahead along Direction().
    return Turn([to = engine::Ref<EntityBase>(found)](AIBase& ai) {
      return to ? to->position() : ai.m_Entity->position() + ai.m_Entity->m_AttackCtrl->Direction();
    });
  };
}

// Added and taken back in steps of their own, as the clips begin with the speed they have then.
Step Faster(ClipSpeeds more, Step steps) {
  // The same amount is added and later subtracted, so nested or neighbouring changes add up and
  // cancel out.
  auto change = [more](float sign) {
    return Do([=](AIBase& ai) {
      for (auto& [state, speed] : more) ai.m_Entity->m_AniCtrl->UpdateAnimationSpeed(state, sign * speed);
    });
  };
  return {change(1), std::move(steps), change(-1)};
}

Step Call(int id) {
  return Step([=](AIBase& ai) {
           // A clip of 1000 ms summons at 400 and leaves 600 for the rest of the pose.
           int time = int(ai.m_Entity->m_AniCtrl->GetAnimationTime("Call") * 1000);
           return Seq(Do([](AIBase& ai) { ai.m_Entity->m_AniCtrl->SendEvent("Call"); }), Wait(0.4f * float(time)),
                      Do([id](AIBase& ai) { ai.Call(id); }), Wait(0.6f * float(time)));
         })
      .If(GetIsAlive);
}

Step AddCall(int id, int weapon) {
  return [=](AIBase& ai) -> Step {
    if (!ai.HasCallData(id)) return {};
    // Chosen once, so that the sowing, the turn and the shot mean the same place. The attack is
    // Fixed, as Turns would swing round to the target again.
    engine::Vec3 place = ai.GetRandomCall(id);
    return {Do([=](AIBase& ai) { ai.Sow(id, weapon, place); }), Turn([=](AIBase&) { return place; }),
            Attack(weapon, Fixed)};
  };
}

Step MoveStep(int id, std::vector<Number> args) {
  return [=](AIBase& ai, List& list) {
    // Arguments left out stay zero; there must not be more of them than MoveArgs holds.
    MoveArgs values{};
    for (size_t i = 0; i < args.size(); ++i) values[i] = args[i](ai);
    if (Node made = MakeMove(id, ai, values)) list.push_back(std::move(made));
  };
}

// --- conditions ---

bool GetIsAlive(AIBase& ai) { return !ai.m_Entity->GetIsDead(); }
bool GetHaveHatred(AIBase& ai) { return ai.m_Entity->GetHatredTarget(); }
bool GetAliveAndHatred(AIBase& ai) { return GetIsAlive(ai) && GetHaveHatred(ai); }
bool GetCanMoveToHatred(AIBase& ai) {
  EntityBase* target = ai.m_Entity->GetHatredTarget();
  return target && (target->position() - ai.m_Entity->position()).Length() > 0.5f;
}
Condition GetCanCall(int id) {
  return [=](AIBase& ai) { return ai.GetCanCall(id); };
}

}  // namespace ai

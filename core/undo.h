// What is begun for a time, and its end: modifiers, counted switches, subscriptions, sequences, timers, loans.
//
//   core::Undo undo_;                                                   // a skill's effect, a behaviour node, a window
//   undo_.Subscribe(*hero, hero->OnCrit, {this, &SkillAlone1021::Crit});
//   undo_.While(*hero, [&] { hero->SetFlying(true); }, [h = hero] { h->SetFlying(false); });
//   undo_.EachFrame({this, &SkillAlone1021::Aim});
//   undo_.Kill(engine::Sequence::Make(this).Wait(0.5f).Call({this, &SkillAlone1021::Fire}));
//   …
//   undo_.End();                                                        // takes back exactly that, the last one first
//
// It ends by itself with its owner. What concerns a thing that is gone by then is left out. What is begun while
// the scope ends is taken back too; a scope that has ended can be used again.
#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/callback.h"
#include "engine/sequence.h"

namespace core {

class Undo {
 public:
  using Action = std::function<void()>;

  Undo() = default;
  Undo(const Undo&) = delete;
  Undo& operator=(const Undo&) = delete;
  ~Undo() { End(); }

  // Later, if `subject` still lives then.
  void Add(engine::Live& subject, Action end) { steps_.push_back({&subject, true, std::move(end)}); }
  void Add(Action end) { steps_.push_back({nullptr, false, std::move(end)}); }

  // What ends when nobody keeps it.
  void Keep(std::shared_ptr<void> loan) {
    Add([loan = std::move(loan)] {});
  }

  // Begins now what is to end later.
  template <class Begin>
  void While(engine::Live& subject, Begin&& begin, Action end) {
    Add(subject, std::move(end));
    begin();
  }
  // `list` is a part of `owner`.
  template <class Sig>
  void Subscribe(engine::Live& owner, engine::CallbackList<Sig>& list,
                 std::type_identity_t<typename engine::CallbackList<Sig>::Entry> callback) {
    list.Add(callback);
    Add(owner, [&list, callback] { list.Remove(callback); });
  }
  // The same for a list that is there for as long as the program runs.
  template <class Sig>
  void Subscribe(engine::CallbackList<Sig>& list,
                 std::type_identity_t<typename engine::CallbackList<Sig>::Entry> callback) {
    list.Add(callback);
    Add([&list, callback] { list.Remove(callback); });
  }
  // A step of the dispatcher (core/updater.h).
  void EachFrame(engine::Callback<void(float delta)> step);
  engine::Sequence& Kill(engine::Sequence& sequence) {
    Add(sequence, [&sequence] { sequence.Kill(); });
    return sequence;
  }

  void End();
  bool Empty() const { return steps_.empty(); }

 private:
  struct Step {
    engine::Ref<engine::Live> subject;
    bool bound;  // to the subject's life
    Action end;
  };
  std::vector<Step> steps_;
};

}  // namespace core

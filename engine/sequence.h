// Things that happen one after the other, or side by side, over time:
//
//   Sequence::Make(this).Wait(0.5f).Call({this, &Door::Creak}).Append(MoveTo(leaf, open, 0.3f)).Loop(3);
//
// A sequence starts by itself in the next frame and ends with its last round, with Kill(), or silently with its owner.
// Whoever wants to reach it later holds a Ref: once it has ended, that reads as none.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/random.h"
#include "engine/service.h"
#include "engine/tween.h"

namespace engine {

enum class Rounds { Again, BackAndForth };

class Sequence : public Live {
 public:
  static constexpr int kForever = -1;
  static constexpr const char* kWarning = "SEQUENCE";  // how every warning of this module begins

  static Sequence& Make(Live* owner = nullptr);
  ~Sequence() override;

  // --- what it does: tweens, calls, and other sequences, which go on as parts of this one ---
  // Begins where everything before has ended.
  template <class T>
  Sequence& Append(T&& what) {
    return Put(length_, std::forward<T>(what));
  }
  // Together with the last one.
  template <class T>
  Sequence& Join(T&& what) {
    return Put(lastAt_, std::forward<T>(what));
  }
  // So many seconds after the start.
  template <class T>
  Sequence& Insert(float at, T&& what) {
    return Put(double(at), std::forward<T>(what));
  }
  Sequence& Call(Callback<void()> call) { return Append(std::move(call)); }
  Sequence& Wait(float seconds);

  // --- how ---
  Sequence& Loop(int rounds = kForever, Rounds way = Rounds::Again);
  Sequence& OnRound(Callback<void()> call) { return onRound_ = std::move(call), *this; }  // at the end of each
  Sequence& OnDone(Callback<void()> call) { return onDone_ = std::move(call), *this; }    // at the end of the last
  Sequence& Unscaled() { return unscaled_ = true, *this; }  // goes on while the game is paused

  // --- while it runs, also from its own callbacks ---
  void Kill();      // stops where it is; no further call
  void Complete();  // to the end at once, with all calls on the way; an endless one to the end of its round
  void Pause() { Outermost().paused_ = true; }
  void Resume() { Outermost().paused_ = false; }
  bool Paused() const { return const_cast<Sequence*>(this)->Outermost().paused_; }
  float Length() const { return float(length_); }  // of one round

  // Ends every tween of this object and its components where it stands; sequences go on with what else they hold.
  static void KillTweens(Object& object);

 private:
  friend class Sequences;
  template <class T, class... Args>
  friend Own<T> MakeOwn(Args&&... args);
  struct Item;
  Sequence();
  Sequence& Put(double at, Tween tween);
  Sequence& Put(double at, Callback<void()> call);
  Sequence& Put(double at, Sequence& other);
  Sequence& Put(double at, std::unique_ptr<Item> item);
  Sequence& Outermost();
  double Total() const;
  bool Backwards() const;
  double StartOf(const Item& item) const;
  bool Abandoned() const;  // its owner, or everything that it moved, is gone

  void Run(double seconds);
  double FindNext();
  void DoNext(double at);
  void EndRound();
  void Rewind(bool reversed);
  void Show(double time);
  void Reach(Item& item, double part);
  bool Stopped() { return !Alive() || !Outermost().Alive(); }
  void LoseTweens(const Object& object);

  std::vector<std::unique_ptr<Item>> items_;
  Item* next_ = nullptr;            // what FindNext found; none: the end of the round
  double length_ = 0, lastAt_ = 0;  // of a round; where the last item begins in it
  double time_ = 0;                 // since the start, over all rounds
  int rounds_ = 1, round_ = 0;
  Rounds way_ = Rounds::Again;
  Callback<void()> onRound_, onDone_;
  Ref<Live> owner_;
  Sequence* parent_ = nullptr;
  int64_t madeInFrame_ = 0;
  bool owned_ = false, unscaled_ = false, paused_ = false;
  bool reversed_ = false;  // a part of one that goes back
  bool runs_ = false, hurry_ = false, done_ = false;
};

// A sequence of one.
Sequence& Play(Tween tween);

// All that run; the frame loop steps them.
class Sequences : public Service<Sequences> {
 public:
  Sequences() : random(Generator::FromClock()) {}
  void Step();

  Generator random;  // of shakes

 private:
  friend class Sequence;
  Own<Sequence> Take(Sequence& sequence);
  std::vector<Own<Sequence>> all_;
};

}  // namespace engine

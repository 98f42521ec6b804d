/*
 * Plays tweens, calls and nested sequences by going from one event to the next instead of frame by
 * frame. Sequences::Step hands each sequence the seconds of the frame; Run then alternates
 * FindNext, which picks the earliest event, with DoNext, which carries it out, until that time is
 * used up, and Show moves what is under way to the present moment. EndRound sets the items back to
 * waiting for another round. The service owns the outer sequences, an item owns a nested one, and
 * pausing and hurrying are flags of the outermost.
 */
#include "engine/sequence.h"

#include "engine/clock.h"
#include "engine/log.h"

namespace engine {
namespace {

// An event this many seconds past the end of a frame still belongs to it, so rounding does not put
// it off to the next.
constexpr double kSameTime = 1e-6;

// What game code throws ends its own call only.
template <class F>
void Shielded(F&& work) {
  try {
    work();
  } catch (...) {
    ReportCurrentException("a call of a sequence");
  }
}

}  // namespace

// A tween, a sequence inside, or a call; each has its place in the round.
struct Sequence::Item {
  std::optional<Tween> tween;
  Own<Sequence> inner;
  Callback<void()> call;
  double length = 0, at = 0;
  enum { Tweens, Inner, Calls } kind = Calls;
  enum { Waits, Runs, Over } state = Waits;

  // A call is never lost, so a sequence that holds one goes on until its owner is gone or it ends.
  bool Lost() const { return kind == Tweens ? tween->Gone() : kind == Inner && (!inner || inner->Abandoned()); }
};

Sequence::Sequence() = default;
Sequence::~Sequence() = default;

// --- building ---

Sequence& Sequence::Make(Live* owner) {
  auto made = MakeOwn<Sequence>();
  Sequence& sequence = *made;
  sequence.owner_ = owner;
  sequence.owned_ = owner;
  sequence.madeInFrame_ = Clock::Get().Frame();
  Sequences::Get().all_.push_back(std::move(made));
  return sequence;
}

Sequence& Play(Tween tween) { return Sequence::Make().Append(std::move(tween)); }

Sequence& Sequence::Put(double at, std::unique_ptr<Item> item) {
  item->at = lastAt_ = std::max(at, 0.0);
  // Grows only when the item ends later than all before: in a round of 4 seconds, 0.5 seconds
  // inserted at 1 change nothing, while 2 appended seconds make it 6.
  length_ = std::max(length_, item->at + item->length);
  items_.push_back(std::move(item));
  return *this;
}

Sequence& Sequence::Put(double at, Tween tween) {
  auto item = std::make_unique<Item>();
  item->kind = Item::Tweens;
  item->length = double(tween.seconds_);
  item->tween = std::move(tween);
  return Put(at, std::move(item));
}

Sequence& Sequence::Put(double at, Sequence& other) {
  auto item = std::make_unique<Item>();
  item->kind = Item::Inner;
  // Measured now: what is added to the other sequence later does not change this length.
  item->length = other.Total();
  item->inner = Sequences::Get().Take(other);
  other.parent_ = this;
  return Put(at, std::move(item));
}

Sequence& Sequence::Put(double at, Callback<void()> call) {
  auto item = std::make_unique<Item>();
  item->call = std::move(call);
  return Put(at, std::move(item));
}

Sequence& Sequence::Wait(float seconds) {
  length_ += std::max(seconds, 0.f);
  return *this;
}

Sequence& Sequence::Loop(int rounds, Rounds way) {
  rounds_ = rounds == kForever ? rounds : std::max(rounds, 1);
  way_ = way;
  return *this;
}

double Sequence::Total() const { return rounds_ == kForever ? INFINITY : length_ * rounds_; }

// --- running: from one event to the next, in the order of their times whatever holds them ---

bool Sequence::Backwards() const {
  // Played in reverse, rounds count from the last. Of three back-and-forth rounds the first one
  // played is then round 2, an even one, and runs backwards; the next is round 1 and runs
  // forwards.
  int round = reversed_ ? rounds_ - 1 - round_ : round_;
  return reversed_ != (way_ == Rounds::BackAndForth && round % 2);
}

// Mirrored within the round when going back: in 3 seconds, an item at 0.5 that lasts 1 begins at
// 1.5.
double Sequence::StartOf(const Item& item) const { return Backwards() ? length_ - item.at - item.length : item.at; }

bool Sequence::Abandoned() const {
  // An owner that has gone and one that never was both read as none; owned_ tells them apart.
  if (owned_ && !owner_) return true;
  for (auto& item : items_) {
    if (!item->Lost()) return false;
  }
  // Without items there is nothing to lose, so a sequence of mere waiting runs its time.
  return !items_.empty();
}

// When the next thing happens, since the start.
double Sequence::FindNext() {
  next_ = nullptr;
  double first = length_;
  bool backwards = Backwards();
  for (size_t i = 0; i < items_.size(); ++i) {
    Item& item = *items_[backwards ? items_.size() - 1 - i : i];
    if (item.state == Item::Over) continue;
    if (item.Lost()) {
      item.state = Item::Over;
      continue;
    }
    double at = StartOf(item);
    // A running item's next event is its end, or for a nested sequence whatever comes next inside,
    // counted from its own start.
    if (item.state == Item::Runs) at += item.kind == Item::Inner ? item.inner->FindNext() : item.length;
    // An item further on must be earlier by more than a billionth of a second to win, so events at
    // the same time keep the order of the items, or its reverse when going back.
    if (next_ && at > first - kSameTime / 1000) continue;
    next_ = &item;
    first = at;
  }
  // Never before time_, so an item put in at a moment already past happens now and time does not
  // run back.
  return std::max(time_, round_ * length_ + first);
}

void Sequence::DoNext(double at) {
  time_ = at;
  if (!next_) return EndRound();
  Item& item = *next_;
  bool backwards = Backwards();
  if (item.kind == Item::Calls) {
    // The state is set and the call copied first, because the call may kill this sequence; the
    // item is not touched afterwards.
    item.state = Item::Over;
    Callback<void()> call = item.call;
    Shielded(call);
  } else if (item.kind == Item::Tweens) {
    bool begins = item.state == Item::Waits;
    item.state = begins ? Item::Runs : Item::Over;
    if (begins) {
      // The direction serves as the part: 0 going forwards, 1 going back.
      Shielded([&] { item.tween->Reach(backwards); });
    } else {
      // Show may have stopped short of the end, so the tween is put exactly there before its
      // callback hears of it.
      Reach(item, !backwards);
      if (!item.tween->Gone() && !Stopped()) Shielded(item.tween->onDone_);
    }
  } else if (item.state == Item::Waits) {
    item.state = Item::Runs;
    item.inner->Rewind(backwards);
  } else {
    Keep<Sequence> inner(item.inner.get());
    // Turns outer time into inner time: with rounds of 4 seconds and a part that begins at 1, the
    // event at 6.5 in the second round is 1.5 inside.
    inner->DoNext(at - round_ * length_ - StartOf(item));
    if (inner->done_) item.state = Item::Over;
  }
}

void Sequence::EndRound() {
  Shielded(onRound_);
  if (Stopped()) return;
  ++round_;
  time_ = round_ * length_;
  // When hurried, an endless sequence stops after this round, while a counted one still goes
  // through all its rounds.
  if (rounds_ == kForever ? Outermost().hurry_ : round_ >= rounds_) {
    done_ = true;
    Shielded(onDone_);
    return;
  }
  // Last item first: if two tweens move the same thing, the start of the earlier one is what
  // remains.
  for (size_t i = items_.size(); i-- > 0;) {
    Item& item = *items_[i];
    item.state = Item::Waits;
    // What moves only later in the round goes back to where it began.
    if (way_ == Rounds::Again && item.kind == Item::Tweens && !item.Lost()) {
      Shielded([&] { item.tween->Reach(reversed_); });
    }
  }
}

void Sequence::Rewind(bool reversed) {
  reversed_ = reversed;
  time_ = 0;
  round_ = 0;
  done_ = false;
  for (auto& item : items_) item->state = Item::Waits;
}

void Sequence::Reach(Item& item, double part) {
  Shielded([&] { item.tween->Reach(float(part)); });
}

// Puts everything that is on its way where it belongs at this time.
void Sequence::Show(double time) {
  time_ = time;
  bool backwards = Backwards();
  for (size_t i = 0; i < items_.size() && !Stopped(); ++i) {
    Item& item = *items_[i];
    if (item.state != Item::Runs || item.Lost()) continue;
    double since = time - round_ * length_ - StartOf(item);
    if (item.kind == Item::Inner) {
      Keep<Sequence> inner(item.inner.get());
      inner->Show(since);
    } else {
      double part = item.length > 0 ? since / item.length : 1;
      // Half a second into a tween of 2 gives 0.25, or 0.75 going back.
      Reach(item, backwards ? 1 - part : part);
    }
  }
}

void Sequence::Run(double seconds) {
  // A callback may kill this sequence during the loop, which therefore asks Alive() before each
  // turn.
  Keep<Sequence> keep(this);
  runs_ = true;
  double until = time_ + seconds;
  while (Alive() && !done_) {
    if (Abandoned()) {
      done_ = true;
      break;
    }
    double at = FindNext();
    if (at > until + kSameTime && !hurry_) break;
    int round = round_;
    DoNext(at);
    if (hurry_) continue;
    // A callback has paused it: the rest of the frame's time is dropped, so nothing moves past
    // this event.
    if (paused_) {
      until = time_;
      break;
    }
    if (round != round_ && length_ <= 0) break;  // an endless one without length goes round once a frame
  }
  if (Alive() && !done_) Show(std::max(until, time_));
  runs_ = false;
}

// --- from outside ---

Sequence& Sequence::Outermost() {
  Sequence* sequence = this;
  while (sequence->parent_) sequence = sequence->parent_;
  return *sequence;
}

void Sequence::Kill() {
  if (!parent_) {
    Sequences::Get().Take(*this);
    return;
  }
  for (auto& item : parent_->items_) {
    // The emptied item counts as lost, and the parent goes on with its others.
    if (item->inner.get() == this) return item->inner.reset();
  }
}

void Sequence::Complete() {
  Sequence& all = Outermost();
  all.hurry_ = true;
  if (all.runs_) return;  // called from within: it goes on to its end when this call returns
  Keep<Sequence> keep(&all);
  // No time is needed, since hurry_ lifts the limit in Run, and a pause does not hold it either.
  all.Run(0);
  Sequences::Get().Take(all);
}

void Sequence::LoseTweens(const Object& object) {
  for (auto& item : items_) {
    // KillTweens walks the outer sequences, so nested ones are reached from here.
    if (item->inner) item->inner->LoseTweens(object);
    if (item->kind != Item::Tweens || !(item->tween->object_ == &object)) continue;
    item->tween->bound_ = true;
    item->tween->target_ = nullptr;
  }
}

void Sequence::KillTweens(Object& object) {
  auto& all = Sequences::Get().all_;
  for (size_t i = 0; i < all.size(); ++i) {
    if (!all[i]) continue;
    all[i]->LoseTweens(object);
    if (all[i]->Abandoned()) all[i]->Kill();
  }
}

Own<Sequence> Sequences::Take(Sequence& sequence) {
  for (auto& one : all_) {
    // Leaves an empty place instead of erasing it, so the indexes in Step and KillTweens stay
    // right; Step removes the empty ones at its end.
    if (one.get() == &sequence) return std::move(one);
  }
  return nullptr;
}

void Sequences::Step() {
  Clock& clock = Clock::Get();
  // The count is fixed beforehand, as callbacks may add sequences while this loop runs.
  for (size_t i = 0, count = all_.size(); i < count; ++i) {
    Sequence* sequence = all_[i].get();
    if (!sequence || sequence->madeInFrame_ == clock.Frame()) continue;
    float seconds = sequence->unscaled_ ? clock.UnscaledDelta() : clock.Delta();
    if (sequence->paused_ || seconds <= 0) {
      // Run does not get to see a resting sequence, so its loss is noticed here.
      if (sequence->Abandoned()) all_[i].reset();
      continue;
    }
    Keep<Sequence> keep(sequence);
    sequence->Run(double(seconds));
    if (sequence->done_) all_[i].reset();
  }
  std::erase_if(all_, [](auto& one) { return !one; });
}

}  // namespace engine

// A switch that several hold at once: on while it was switched on more often than off.
#pragma once

class SwitchCount {
 public:
  explicit SwitchCount(int start = 0) : count_(start) {}

  // True when this has turned it on or off.
  bool Add(int change) {
    bool before = On();
    count_ += change;
    return On() != before;
  }
  bool Set(bool on) { return Add(on ? 1 : -1); }
  bool On() const { return count_ > 0; }
  int Count() const { return count_; }

 private:
  int count_;
};

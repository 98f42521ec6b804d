// The kinds of numbers that an attribute set is made of, and how changes to them add up.
//
// 10000 is one: a percent part of 500 is +5 %, a share of 10000 is 1.0. Products are taken in whole numbers, then
// divided once as a 32-bit float and cut off; whole numbers above 26844 lose their last digits on that way. Damage and
// hit points everywhere are balanced on exactly these steps.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/numbers.h"

// A whole number: a count and a percent on top of it.
class ValueBase {
 public:
  ValueBase(int64_t count = 0, int64_t percent = 0) : count_(count), percent_(percent) {}

  int64_t Value() const;
  int64_t ValueLong() const { return Value(); }
  int64_t ValueCount() const { return count_; }
  int64_t ValuePercent() const { return percent_; }
  bool Enable() const { return Value() > 0; }

  void InitValueCount(int64_t count) { *this = {count}; }
  void UpdateValueCount(int64_t change) { count_ = engine::Plus(count_, change); }
  void UpdateValuePercent(int64_t change) { percent_ = engine::Plus(percent_, change); }

 private:
  int64_t count_, percent_;
};

// Kept in milliseconds, read in seconds.
class ValueTime : public ValueBase {
 public:
  using ValueBase::ValueBase;
  float Value() const { return float(ValueBase::Value()) / 1000; }
};

// A share, such as a chance or a bonus. Without a count the percents are the value; with one they scale it.
class ValueFloatBase {
 public:
  ValueFloatBase(int64_t count = 0, int64_t percent = 0) : start_(count), count_(count), percent_(percent) {}

  float Value() const;  // 1.0 is 100 %
  int64_t ValueLong() const;
  int64_t ValueCount() const { return count_; }
  int64_t ValuePercent() const { return percent_; }

  void InitValueCount(int64_t count) { *this = {count}; }
  void InitValuePercent(int64_t percent) { *this = {0, percent}; }
  void InitValue(int64_t count, int64_t percent) { *this = {count, percent}; }
  void UpdateValueCount(int64_t change) { count_ = engine::Plus(count_, change); }
  void UpdateValuePercent(int64_t change) { percent_ = engine::Plus(percent_, change); }
  void RaisePercentTo(int64_t percent) {  // the largest one counts
    if (percent_ < percent) InitValuePercent(percent);
  }

 private:
  bool IsPercent() const { return start_ == 0 && count_ == 0; }
  int64_t start_, count_, percent_;
};

// Independent chances of the same thing.
class ValueReduce {
 public:
  float Value() const;
  // Adds a chance, or takes back an equal one when below 0.
  void UpdateValue(int64_t chance);
  const std::vector<int64_t>& Chances() const { return chances_; }

 private:
  std::vector<int64_t> chances_;
};

// A factor to which others are multiplied. A change below 0 takes the same one above 0 back.
class ValueMult {
 public:
  ValueMult(int64_t value = 10000) : value_(value) {}
  float Value() const { return float(value_) / 10000; }
  int64_t ValueLong() const { return value_; }
  void UpdateValue(int64_t change);

 private:
  int64_t value_;
};

// Switched on by any number of sources, then a random amount.
class ValueRange {
 public:
  ValueRange(int count = 0, int min = 0, int max = 0) : count_(count), min_(min), max_(max < min ? min : max) {}

  bool Enable() const { return count_ > 0; }
  int Value() const;  // drawn anew at each call, from Min to Max
  int Count() const { return count_; }
  int Min() const { return min_; }
  int Max() const { return max_; }

  void UpdateCount(int64_t change) { Add(count_, change); }
  void UpdateMin(int64_t change) { Add(min_, change); }
  void UpdateMax(int64_t change) { Add(max_, change); }

 private:
  static void Add(int& to, int64_t change) { to = engine::ToInt(double(to) + double(change)); }
  int count_, min_, max_;
};

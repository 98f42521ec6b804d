// A value that follows hand-set keys. Between two keys runs the cubic that has their slopes; outside the first and last
// key their values hold.
//
// As a field a curve is written key by key: "0 0 | 0.1 1 | 0.3 0". A key is its time and value; its slope follows the
// neighbours without swinging past them. Two more numbers set the slopes that lead in and out: "0 0 0 12 | 1 1 0 0".
// A slope of "inf" holds the value until the next key.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/fields.h"

namespace engine {

struct CurveKey {
  float time = 0, value = 0;
  float in = 0, out = 0;  // slopes before and after the key
};

class Curve {
 public:
  Curve() = default;
  Curve(std::vector<CurveKey> keys);                         // sorted by time here
  static std::optional<Curve> Parse(std::string_view text);  // none when it is no curve

  float At(float time) const;  // 0 without keys
  const std::vector<CurveKey>& Keys() const { return keys_; }
  bool Empty() const { return keys_.empty(); }
  float End() const { return keys_.empty() ? 0 : keys_.back().time; }
  // The key keeps its slopes; it may pass others.
  void MoveKey(size_t index, float time, float value);

 private:
  std::vector<CurveKey> keys_;
};

template <>
struct FieldKindOf<Curve> {
  static const FieldKind& Get();
};

}  // namespace engine

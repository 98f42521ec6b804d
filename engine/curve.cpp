/*
 * Reads a curve from text, evaluates it and writes it back as a field. Parse splits the text into
 * keys and works out the slopes that were not given; At then relies on the keys being sorted by
 * time, which the constructor sees to. MoveKey goes through the constructor again for the same
 * reason.
 */
#include "engine/curve.h"

#include <charconv>

#include "engine/numbers.h"
#include "engine/parts.h"

namespace engine {
namespace {

// Level at the ends and at peaks; in between the slope that keeps the values between the neighbours'.
float SmoothSlope(const CurveKey* before, const CurveKey& key, const CurveKey* after) {
  if (!before || !after) return 0;
  float left = (key.value - before->value) / (key.time - before->time);
  float right = (after->value - key.value) / (after->time - key.time);
  // A peak, a valley or a level side makes the product zero or negative, so the key gets a level
  // slope.
  if (!(left * right > 0)) return 0;
  // The harmonic mean stays close to the flatter side: slopes of 1 and 3 give 1.5, not 2.
  return 2 * left * right / (left + right);
}

// The numbers of one key; false when anything else stands there.
bool ReadKey(std::string_view text, std::vector<float>& numbers) {
  const char *at = text.data(), *end = at + text.size();
  for (;;) {
    while (at != end && (*at == ' ' || *at == ',' || *at == '\n' || *at == '\t' || *at == '\r')) ++at;
    // An empty part ends here with no numbers and is refused, so a trailing '|' followed by a
    // space spoils the whole text.
    if (at == end) return numbers.size() == 2 || numbers.size() == 4;
    float number;
    auto [next, fault] = std::from_chars(at, end, number);
    if (fault != std::errc() || std::isnan(number)) return false;
    numbers.push_back(number);
    at = next;
  }
}

}  // namespace

Curve::Curve(std::vector<CurveKey> keys) : keys_(std::move(keys)) {
  std::stable_sort(keys_.begin(), keys_.end(), [](auto& a, auto& b) { return a.time < b.time; });
}

std::optional<Curve> Curve::Parse(std::string_view text) {
  std::vector<CurveKey> keys;
  std::vector<bool> smooth;
  while (!text.empty()) {
    std::vector<float> n;
    if (!ReadKey(TakePart(text, '|'), n) || !std::isfinite(n[0]) || !std::isfinite(n[1])) return {};
    // Times must strictly rise, or SmoothSlope would divide by zero.
    if (!keys.empty() && n[0] <= keys.back().time) return {};
    smooth.push_back(n.size() == 2);
    keys.push_back(n.size() == 2 ? CurveKey{n[0], n[1], 0, 0} : CurveKey{n[0], n[1], n[2], n[3]});
  }
  // A second pass, because a slope needs the key after it as well.
  for (size_t i = 0; i < keys.size(); ++i) {
    if (!smooth[i]) continue;
    keys[i].in = keys[i].out =
        SmoothSlope(i ? &keys[i - 1] : nullptr, keys[i], i + 1 < keys.size() ? &keys[i + 1] : nullptr);
  }
  return Curve(std::move(keys));
}

float Curve::At(float time) const {
  if (keys_.empty()) return 0;
  // Written as a negation so that a NaN time also ends here and never reaches the search.
  if (!(time > keys_.front().time)) return keys_.front().value;
  if (time >= keys_.back().time) return keys_.back().value;
  // The two checks above ensure that the key found has one before it.
  auto after = std::upper_bound(keys_.begin(), keys_.end(), time, [](float t, auto& key) { return t < key.time; });
  const CurveKey &b = *after, &a = *(after - 1);
  if (std::isinf(a.out) || std::isinf(b.in)) return a.value;
  float length = b.time - a.time, t = (time - a.time) / length;
  float t2 = t * t, t3 = t2 * t;
  // Cubic Hermite form. With level slopes from value 0 to value 1, a quarter of the way gives
  // 0.15625.
  return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * length * a.out + (3 * t2 - 2 * t3) * b.value +
         (t3 - t2) * length * b.in;
}

// The key may have another index afterwards, since the keys are sorted again.
void Curve::MoveKey(size_t index, float time, float value) {
  if (index >= keys_.size()) return;
  keys_[index].time = time;
  keys_[index].value = value;
  *this = Curve(std::move(keys_));
}

const FieldKind& FieldKindOf<Curve>::Get() {
  static const FieldKind kind{
      [](void* value, const Node& source, FieldReader&) {
        auto curve = Curve::Parse(source.text);
        if (curve) *static_cast<Curve*>(value) = std::move(*curve);
        return curve.has_value();
      },
      [](void* to, const void* from, const CloneMap&) { *static_cast<Curve*>(to) = *static_cast<const Curve*>(from); },
      [](const void* value) {
        std::string text;
        for (const CurveKey& key : static_cast<const Curve*>(value)->Keys()) {
          if (!text.empty()) text += " | ";
          // All four numbers are written, so slopes that Parse worked out come back as fixed ones.
          text += ToExactText(key.time) + " " + ToExactText(key.value) + " " + ToExactText(key.in) + " " +
                  ToExactText(key.out);
        }
        return text;
      },
      true};
  return kind;
}

}  // namespace engine

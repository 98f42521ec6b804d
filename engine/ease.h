// How a tween gets from its start to its end: shapes from 0 to 1. The first is what tweens use when nothing is said.
#pragma once

namespace engine {

enum class Ease {
  OutQuad,
  Linear,
  InQuad,
  InOutQuad,
  OutCubic,
  OutSine,
  InOutSine,
  OutQuint,
  InBack,   // first draws back a little
  OutBack,  // first shoots past the end a little
};
constexpr const char* EnumNames(Ease) {
  return "OutQuad|Linear|InQuad|InOutQuad|OutCubic|OutSine|InOutSine|OutQuint|InBack|OutBack";
}

float Eased(Ease ease, float t);

}  // namespace engine

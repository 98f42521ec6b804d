/*
 * Gives enum values their names for the log, and an empty text to values without one.
 */
#include "sdk/sdk_types.h"

std::string_view NameOf(PushType type) {
  switch (type) {
    case PushType::AD:
      return "AD";
    case PushType::Video:
      return "Video";
    case PushType::ZYQWall:
      return "ZYQWall";
  }
  return "";
}

std::string_view NameOf(AdPlayResultCode code) {
  // In the order of the enum: CoolingDown, 2, gives "CD".
  constexpr std::string_view kNames[] = {"成功", "VIP跳过", "CD", "上限", "其他广告播放中", "无数据", "跳过", "未知"};
  return size_t(code) < std::size(kNames) ? kNames[size_t(code)] : "";
}

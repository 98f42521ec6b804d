// Fixed facts of the app, under the names by which the game asks for them.
#pragma once

#include "engine/device.h"

namespace PlatformHelper {

uint16_t GetAppVersionCode();  // what the game server is told
const char* GetAppVersionName();
constexpr int GetPlatformID() { return 1; }
constexpr bool GetFlagShip() { return false; }
constexpr bool IsAndroid() { return true; }
constexpr bool IsIOS() { return false; }
inline bool IsEditor() { return engine::Device::Get().inEditor; }
inline std::string GetUUID() { return engine::Device::Get().Id(); }
inline float GetFringeHeight() { return engine::Device::Get().notchHeight; }
inline float GetBottomHeight() { return engine::Device::Get().bottomInset; }
inline bool IsFringe() { return GetFringeHeight() > 0; }

}  // namespace PlatformHelper

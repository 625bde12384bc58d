// What layouts, defaults and ads choose by.
#pragma once

#include <cstdint>

namespace DeviceInfo {

enum class PlatformType : int32_t { None, IOS, Android, OSX, Windows, WSA };
PlatformType Platform();
int ApiLevel();  // of Android

// ---- The screen ----
bool IsTablet();  // from 6 inches
bool IsDesktop();
bool IsSmallScreen();
bool Is3To4RatioOrBigger();  // at least as square as 3:4, in either orientation
bool IsScreen4To3();         // not wider than about 4:3; nothing uses it yet

// ---- Strength ----
bool IsLowMemoryDevice();   // up to 256 MB
bool IsHighMemoryDevice();  // above 512 MB
bool IsPowerfulDevice();    // 4 processors and above 1024 MB

}  // namespace DeviceInfo

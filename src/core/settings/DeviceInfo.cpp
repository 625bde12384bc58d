#include "core/settings/DeviceInfo.h"

#include <algorithm>
#include <cmath>

#include "core/maths/EnhancedMath.h"
#include "engine/platform/Device.h"

DeviceInfo::PlatformType DeviceInfo::Platform() {
  switch (Device::Get().platform) {
    case Device::Platform::Android:
      return PlatformType::Android;
    case Device::Platform::Ios:
      return PlatformType::IOS;
    case Device::Platform::MacOs:
      return PlatformType::OSX;
    case Device::Platform::Windows:
      return PlatformType::Windows;
    case Device::Platform::WindowsStore:
      return PlatformType::WSA;
    case Device::Platform::Linux:
      return PlatformType::None;
  }
  return PlatformType::None;
}

int DeviceInfo::ApiLevel() {
  return Device::Get().apiLevel;
}

bool DeviceInfo::IsTablet() {
  const Device::Facts& facts = Device::Get();
  return std::hypot(static_cast<float>(facts.screenWidth), static_cast<float>(facts.screenHeight)) / facts.dpi >= 6;
}

bool DeviceInfo::IsDesktop() {
  Device::Platform platform = Device::Get().platform;
  return platform == Device::Platform::Windows || platform == Device::Platform::MacOs;
}

bool DeviceInfo::IsSmallScreen() {
  return !IsTablet() && !IsDesktop();
}

bool DeviceInfo::Is3To4RatioOrBigger() {
  auto [shorter, longer] = std::minmax({Device::Get().screenWidth, Device::Get().screenHeight});
  return EnhancedMath::RoundUp(static_cast<float>(shorter) / static_cast<float>(longer), 3) >= 0.75;
}

bool DeviceInfo::IsScreen4To3() {
  const Device::Facts& facts = Device::Get();
  return static_cast<float>(facts.screenWidth) / static_cast<float>(facts.screenHeight) - 4.0f / 3 < 0.1f;
}

bool DeviceInfo::IsLowMemoryDevice() {
  return Device::Get().memoryMegabytes <= 256;
}
bool DeviceInfo::IsHighMemoryDevice() {
  return Device::Get().memoryMegabytes > 512;
}
bool DeviceInfo::IsPowerfulDevice() {
  return Device::Get().processors >= 4 && Device::Get().memoryMegabytes > 1024;
}

/*
 * Takes model, platform and system from the device once, and formats them in two ways. The
 * version, the bundle id and the time zone are read at each call, so a header follows a change of
 * zone or of daylight saving time.
 */
#include "services/reports/ProblemReportDataProvider.h"

#include <cstdlib>

#include <fmt/format.h>

#include "core/settings/Constants.h"
#include "engine/platform/Device.h"
#include "services/reports/LocalTime.h"
#include "services/reports/Secrets.h"

namespace {

// In the order of Device::Platform.
constexpr std::string_view kPlatformNames[] = {"Android", "iOS", "Linux", "Windows", "macOS", "WindowsStore"};

// Such as "02:00:00" or "-05:00:00".
std::string TimeZone() {
  // The sign is split off first, or each part would carry its own: -12,600 seconds give "-", 3,
  // 210 % 60 = 30 and 0, so "-03:30:00".
  const long ahead = SecondsAheadOfUtc(), seconds = std::abs(ahead);
  return fmt::format("{}{:02}:{:02}:{:02}", ahead < 0 ? "-" : "", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

}  // namespace

// The platform's value is used unchecked as an index, so a new platform needs its name in the
// table.
ProblemReportDataProvider::ProblemReportDataProvider()
    : _deviceModel(Device::Get().model),
      _platform(kPlatformNames[static_cast<int>(Device::Get().platform)]),
      _operatingSystem(Device::Get().system) {}

std::string ProblemReportDataProvider::GetDeviceInfo() const {
  return fmt::format("{} v.{} - {} ({}: {})", BuildSettings::BundleId, Constants::ClientVersion, _deviceModel,
                     _platform, _operatingSystem);
}

std::string ProblemReportDataProvider::GetHeader() const {
  return fmt::format(
      "==========================DEVICE INFO==========================\n"
      "App Version: {}\n"
      "TimeZone = {}\n"
      "Device = {}\n"
      "Model = {}\n"
      "OS = {}\n"
      "BundleId = {}\n"
      "DEVICE PIN = {}\n"
      "===============================================================\n",
      Constants::ClientVersion, TimeZone(), _platform, _deviceModel, _operatingSystem, BuildSettings::BundleId,
      Secrets::Mask);
}

// What must not leave the device with a problem report.
#pragma once

#include <string>
#include <string_view>

namespace Secrets {

inline constexpr std::string_view Mask = "********";

// The text with the mask in place of the device id, of what that is made from, and of each secret of OnlineSettings.
// Main thread only.
std::string Masked(std::string text);

}  // namespace Secrets

// The languages of devices as codes of language and country.
#pragma once

#include <string_view>

#include "engine/platform/Device.h"

struct CountryCode {
  std::string_view language, country;
  bool operator==(const CountryCode&) const = default;
};

// "zz" and "ALL" for a language without codes.
CountryCode ToCountryCode(Device::Language language);

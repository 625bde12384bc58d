/*
 * Looks up names and places by linear search, where the first match wins. A value without an
 * entry, such as Banner | Fullscreen, which is 3, gets the name "?".
 */
#include "services/ads/AdConfig.h"

#include <algorithm>

#include "services/ads/AdNames.h"

namespace {

template <typename Enum, size_t Count>
std::string_view NameIn(const EnumName<Enum> (&names)[Count], Enum value) {
  const auto named = std::ranges::find(names, value, &EnumName<Enum>::value);
  return named == std::end(names) ? "?" : named->name;
}

}  // namespace

std::string_view NameOf(AdsType type) {
  return NameIn(kAdsTypeNames, type);
}
std::string_view NameOf(AdProvider provider) {
  return NameIn(kAdProviderNames, provider);
}
std::string_view NameOf(LocationType location) {
  return NameIn(kLocationTypeNames, location);
}
std::string_view NameOf(AdPivot pivot) {
  return NameIn(kAdPivotNames, pivot);
}

// The pointer leads into locations, so it holds only until that vector changes or its AdConfig
// goes.
const Location* AdConfig::FindLocation(LocationType type) const {
  const auto found = std::ranges::find(locations, type, &Location::locationType);
  return found == locations.end() ? nullptr : &*found;
}

// Passes over a disabled place, so it can find a later one of the same type where FindLocation
// returns the disabled one.
const Location* AdConfig::FindEnabledLocation(LocationType type) const {
  const auto found = std::ranges::find_if(
      locations, [=](const Location& place) { return place.enabled && place.locationType == type; });
  return found == locations.end() ? nullptr : &*found;
}

#include "core/text/Countries.h"

#include <array>
#include <cstddef>

namespace {

// In the order of Device::Language, up to Vietnamese.
// clang-format off
constexpr std::array kCountryCodes = std::to_array<CountryCode>({
    {"af", "ZA"}, {"ar", "SA"}, {"eu", "ES"}, {"be", "BY"}, {"bg", "BG"}, {"ca", "ES"}, {"zh", "CN"}, {"cs", "CZ"},
    {"da", "DK"}, {"nl", "NL"}, {"en", "US"}, {"et", "EE"}, {"fo", "FO"}, {"fi", "FI"}, {"fr", "FR"}, {"de", "DE"},
    {"el", "GR"}, {"he", "IL"}, {"hu", "HU"}, {"is", "IS"}, {"id", "ID"}, {"it", "IT"}, {"ja", "JP"}, {"ko", "KR"},
    {"lv", "LV"}, {"lt", "LT"}, {"no", "NO"}, {"pl", "PL"}, {"pt", "PT"}, {"ro", "RO"}, {"ru", "RU"}, {"sr", "RS"},
    {"sk", "SK"}, {"sl", "SI"}, {"es", "ES"}, {"sv", "SE"}, {"th", "TH"}, {"tr", "TR"}, {"uk", "UA"}, {"vi", "VN"},
});
// clang-format on
static_assert(kCountryCodes.size() == static_cast<size_t>(Device::Language::Vietnamese) + 1);

}  // namespace

CountryCode ToCountryCode(Device::Language language) {
  auto index = static_cast<size_t>(language);
  return index < kCountryCodes.size() ? kCountryCodes[index] : CountryCode{"zz", "ALL"};
}

/*
 * Turns the XML of the ad rules into lists of services by kind of ad and makes the providers that
 * they need. The global rules are read first, since the memory limits decide which kinds a
 * provider gets. Then the kinds of each provider are gathered over the whole document, and only
 * then are the services taken one by one. A service that has a provider gets the next slice of the
 * weights of its kind. The finished lists replace the old ones at the end, while global rules,
 * providers and totals change along the way.
 */
#include "services/ads/AdsConfiguration.h"

#include <algorithm>
#include <charconv>
#include <climits>
#include <optional>
#include <utility>

#include "core/settings/Constants.h"
#include "core/text/Numbers.h"
#include "engine/Errors.h"
#include "engine/Log.h"
#include "engine/platform/Device.h"
#include "services/XmlDocument.h"
#include "services/ads/AdNames.h"
#include "services/ads/AdsLog.h"
#include "services/ads/MediationAdapter.h"
#include "services/ads/WindowsStoreAdsAdapter.h"
#include "services/platform/PlatformServices.h"
#include "services/reports/Secrets.h"

using namespace AdsTypeExtensions;

namespace {

// ---- Values ----

template <typename Enum, size_t Count>
std::optional<Enum> ByExactName(std::string_view name, const EnumName<Enum> (&names)[Count]) {
  const auto named = std::ranges::find(names, name, &EnumName<Enum>::name);
  return named == std::end(names) ? std::nullopt : std::optional(named->value);
}

template <typename Enum, size_t Count>
std::optional<Enum> ByNumberOrExactName(std::string_view text, const EnumName<Enum> (&names)[Count]) {
  const std::optional<int> number = TryParseInt(text);
  return number ? std::optional(Enum(*number)) : ByExactName(StringUtils::Trim(text), names);
}

void WarnOfUnknown(std::string_view text, std::string_view typeName) {
  SLogger::LogWarning(LogComponents::Ads, fmt::format("{} is not found in {}", text, typeName));
}

// Stricter than the general EnumTryParse: no numbers, and only the first letter may differ in case.
template <typename Enum, size_t Count>
Enum ByName(std::string_view text, const EnumName<Enum> (&names)[Count], std::string_view typeName) {
  const std::string name = StringUtils::FirstLetterToUpper(text);
  const std::optional<Enum> value = ByExactName(name, names);
  if (!value) WarnOfUnknown(name, typeName);
  // The value 0 is None for a type or a parent, Stats for a provider and TopCentered for a pivot.
  return value.value_or(Enum(0));
}

// A name does not parse as a number, so it counts as 0, passes the check and is looked up by name;
// an unknown one gives none, and the place is dropped. A number is checked against the table: "1"
// is UniversalBanner320X50, while "9" is logged and replaced by the smart banner.
std::optional<AdBannerType> ToBannerType(std::string_view text) {
  const auto numbered = AdBannerType(TryParseInt(text).value_or(0));
  if (std::ranges::count(kAdBannerTypeNames, numbered, &EnumName<AdBannerType>::value) > 0) {
    return ByNumberOrExactName(text, kAdBannerTypeNames);
  }
  WarnOfUnknown(text, "AdBannerType");
  return AdBannerType::UniversalSmartBanner;
}

std::optional<uint32_t> ToHexadecimal(std::string_view text) {
  text = StringUtils::Trim(text);
  uint32_t number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, 16);
  // The whole text must be digits: "#FF0000" and "0xFF0000" fail, as does a number of more than 32
  // bits. Fewer than eight digits pass, so "FF0000" has an alpha of 0.
  return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

// ---- Elements ----

// An empty attribute counts as missing.
std::string_view Attribute(pugi::xml_node element, const char* name, std::string_view otherwise = "") {
  const std::string_view value = element.attribute(name).value();
  return value.empty() ? otherwise : value;
}

// The fallback is for a missing or empty attribute; a text that is no number gives 0 instead, so a
// freq of "often" is 0 and not 120.
int IntAttribute(pugi::xml_node element, const char* name, std::string_view otherwise = "") {
  return TryParseInt(Attribute(element, name, otherwise)).value_or(0);
}

void CollectBelow(pugi::xml_node node, std::string_view name, std::vector<pugi::xml_node>& found) {
  for (pugi::xml_node child : node) {
    if (child.name() == name) found.push_back(child);
    CollectBelow(child, name, found);
  }
}

std::vector<pugi::xml_node> AllBelow(pugi::xml_node node, std::string_view name) {
  std::vector<pugi::xml_node> found;
  CollectBelow(node, name, found);
  return found;
}

// Takes the first such element at any depth below the service. The IoError ends the reading of the
// whole document, not just of this service.
std::string RequiredText(pugi::xml_node service, std::string_view name) {
  const pugi::xml_node element = service.find_node([=](pugi::xml_node node) { return node.name() == name; });
  if (!element) throw IoError(fmt::format("A service has no {}", name));
  return XmlDocument::TextOf(element);
}

// For each provider, by its name in small letters: all kinds of ads that it is to serve.
std::map<std::string, AdsType> TypesByName(const std::vector<pugi::xml_node>& services) {
  std::map<std::string, AdsType> types;
  for (pugi::xml_node service : services) {
    // A new entry starts as None, so the flags can be joined straight away: services of type
    // Banner and Fullscreen under one name give 1 | 2 = 3.
    AdsType& all = types[StringUtils::ToLower(RequiredText(service, "name"))];
    all = all | EnumTryParse(Attribute(service, "type"), AdsType::None, kAdsTypeNames, "AdsType");
  }
  return types;
}

// False when the place is no good.
bool ReadBannerPlace(pugi::xml_node loc, Location& location) {
  location.x = IntAttribute(loc, "x");
  location.y = IntAttribute(loc, "y");
  location.parent = ByName(Attribute(loc, "parent", "None"), kParentNames, "Parent");
  location.reserveParent = ByName(Attribute(loc, "parent2", "Hotbar"), kParentNames, "Parent");
  location.adPivot = ByName(Attribute(loc, "pivot", "TopCentered"), kAdPivotNames, "AdPivot");
  location.refreshFrequency = IntAttribute(loc, "freq", "120");
  const std::optional<AdBannerType> size = ToBannerType(Attribute(loc, "size", "UniversalBanner320X50"));
  if (size) location.bannerType = *size;
  return size.has_value();
}

// Adds in 64 bits and clamps, since an overflow of int is undefined and the weights come from the
// document.
int Sum(int a, int b) {
  return int(std::clamp<int64_t>(int64_t(a) + b, INT_MIN, INT_MAX));
}

}  // namespace

struct AdsConfiguration::Service {
  explicit Service(pugi::xml_node element)
      : name(RequiredText(element, "name")),
        network(ByName(name, kAdProviderNames, "AdProvider")),
        id(RequiredText(element, "id")),
        type(ByName(Attribute(element, "type"), kAdsTypeNames, "AdsType")),
        weight(ParseInt(RequiredText(element, "weight"))) {}

  // The order of these members matters: they are initialized in it, and network is read from name.
  std::string name;
  AdProvider network;
  std::string id;
  AdsType type;
  int weight;
};

bool AdsConfiguration::Parse(std::string_view text, bool showAds) {
  LogAds("ParseAdsConfiguration - Start");
  try {
    if (!ReadDocument(XmlDocument(text).Root(), showAds)) return false;
  } catch (const std::exception& error) {
    SLogger::LogException(error);
    return false;
  }
  LogAds("ParseAdsConfiguration - Finish (IsConfigAvailable = true)");
  return true;
}

bool AdsConfiguration::ReadDocument(pugi::xml_node root, bool showAds) {
  ReadGlobalRules(root);
  // Searches from the document and not from the root, so a root that is itself a service is found
  // too.
  const std::vector<pugi::xml_node> elements = AllBelow(root.parent(), "service");
  if (elements.empty()) return false;

  // Gathered before the loop because a provider gets its kinds when it is made, at its first
  // service.
  const std::map<std::string, AdsType> types = TypesByName(elements);
  std::map<AdsType, std::vector<AdConfig>> configs;
  for (pugi::xml_node element : elements) {
    const Service service(element);
    AbstractAdsProvider* provider = ProviderOf(service.network);
    if (!provider) provider = AddProvider(service, types.at(StringUtils::ToLower(service.name)), showAds);
    // A service without a provider takes no slice, so the draw cannot pick it.
    if (!provider) continue;

    std::vector<Location> locations = ReadLocations(element, service.type);
    if (!configs.contains(service.type)) Log::Info(fmt::format("Added config of type: {}", NameOf(service.type)));
    configs[service.type].push_back(NextSlice(service, std::move(locations)));
    service.type == AdsType::Banner ? provider->SetBannerAdId(service.id) : provider->SetFullscreenAdId(service.id);
  }

  Log::Info(fmt::format("Total configs added: {}", configs.size()));
  for (auto& [type, list] : configs) {
    // Sorted upwards and then copied backwards, so among equal weights the later service comes
    // first: A 50, B 100, C 50 become B, C, A. The slices were given out in document order and do
    // not change.
    std::ranges::stable_sort(list, {}, &AdConfig::weight);
    AdConfigs[type].assign(list.rbegin(), list.rend());
    LogAds("Add config {}", NameOf(type));
  }
  return true;
}

void AdsConfiguration::ReadGlobalRules(pugi::xml_node root) {
  ReadBannerBackgroundColor(root);
  FullscreenCooldown = IntAttribute(root, "fullscreenCooldown");
  BannerStartFrom = IntAttribute(root, "bannerStartFrom");
  FullscreenStartFrom = IntAttribute(root, "fullscreenStartFrom");
  _minMemorySizeForMediationFullscreen = IntAttribute(root, "minMemorySizeForMediationFullscreen");
  _minMemorySizeForMediationBanner = IntAttribute(root, "minMemorySizeForMediationBanner");

  auto warn = [](const std::string& text) { SLogger::LogWarning(LogComponents::Ads, text); };
  warn(fmt::format("MinMemorySizeForMediationFullscreen: {}", _minMemorySizeForMediationFullscreen));
  warn(fmt::format("MinMemorySizeForMediationBanner: {}", _minMemorySizeForMediationBanner));
  // With the limits this way round, a device between them gets full-screen ads but no banners. It
  // is only logged.
  if (_minMemorySizeForMediationFullscreen < _minMemorySizeForMediationBanner) {
    warn("_minMemorySizeForMediationFullscreen < _minMemorySizeForMediationBanner. That's strange!");
  }
}

void AdsConfiguration::ReadBannerBackgroundColor(pugi::xml_node root) {
  const pugi::xml_attribute attribute = root.attribute("bannerBackgroundColor");
  if (!attribute) {
    return SLogger::LogError(
        LogComponents::Ads, "Missing property bannerBackgroundColor in ads config " + Constants::KestruneAdsConfigId());
  }
  const std::optional<uint32_t> argb = ToHexadecimal(attribute.value());
  if (!argb) {
    return SLogger::LogError(LogComponents::Ads,
                             "Failed to parse bannerBackgroundColor from ads config: It is not AARRGGBB");
  }
  // From AARRGGBB to red, green, blue, alpha: "80FF0000" gives {255, 0, 0, 128}.
  BannerBackgroundColor = {uint8_t(*argb >> 16), uint8_t(*argb >> 8), uint8_t(*argb), uint8_t(*argb >> 24)};
}

// ---- Providers ----

AbstractAdsProvider* AdsConfiguration::AddProvider(const Service& service, AdsType types, bool showAds) {
  if (service.network == AdProvider::Mediation) types = WithinMemory(types);
  // With ads off, a provider for Banner and Rewarded is still made, one for Banner alone is not.
  if (types == AdsType::None || (!showAds && !HasFlag(types, AdsType::Rewarded))) {
    LogAds("Skipping ad provider: {} for {}", service.name, NameOf(service.type));
    return nullptr;
  }
  std::unique_ptr<AbstractAdsProvider> created = CreateAdsProvider(service.network);
  if (!created) return nullptr;
  AbstractAdsProvider& provider = *(AdsProviders[service.network] = std::move(created));
  // Must come before the event: the listener in AdsManager reads the kinds to decide whether to
  // subscribe to rewarded videos.
  provider.SetAdsType(types);
  ProviderAdded.Raise(provider);
  LogAds("Added {}", NameOf(service.network));
  return &provider;
}

// A device with exactly the limit keeps its ads. With limits of 2000 for full-screen ads and 1000
// for banners, 1500 MB turn All, which is 7, into Banner, which is 1.
AdsType AdsConfiguration::WithinMemory(AdsType types) const {
  const int memory = Device::Get().memoryMegabytes;
  if (memory < _minMemorySizeForMediationFullscreen) {
    LogAds("Disabled Fullscreen and Rewarded ads for Mediation due to memory limits ");
    types = Without(types, AdsType::Fullscreen | AdsType::Rewarded);
  }
  if (memory < _minMemorySizeForMediationBanner) {
    LogAds("Disabled Banner ads for Mediation due to memory limits ");
    types = Without(types, AdsType::Banner);
  }
  return types;
}

// A device with too little memory for any ad of the mediation network does not get here.
std::unique_ptr<AbstractAdsProvider> AdsConfiguration::CreateAdsProvider(AdProvider network) {
  const PlatformServices& platform = PlatformServices::Get();
  switch (network) {
    case AdProvider::Mediation:
      return std::make_unique<MediationAdapter>(*platform.adMediation);
    case AdProvider::Wsa_microsoft:
    case AdProvider::Wsa_adduplex:
    case AdProvider::Wsa_vungle:
      return std::make_unique<WindowsStoreAdsAdapter>(network, *platform.windowsStoreAds);
    default:
      return nullptr;
  }
}

// ---- One service ----

std::vector<Location> AdsConfiguration::ReadLocations(pugi::xml_node service, AdsType type) {
  std::vector<Location> locations;
  for (pugi::xml_node loc : AllBelow(service, "loc")) {
    const std::optional<LocationType> place = ByNumberOrExactName(Attribute(loc, "name"), kLocationTypeNames);
    if (!place) continue;
    if (place == LocationType::MainMenu) {
      // Without a number here the value in force stays. The last MainMenu that has one wins,
      // whatever its kind of ad.
      ReloadOnFailTimeout = TryParseInt(Attribute(loc, "ReloadOnFail")).value_or(ReloadOnFailTimeout);
    }
    // Only "1" enables a place; "true" disables it.
    Location location{*place, Attribute(loc, "enabled", "1") == "1"};
    if (type != AdsType::Banner || ReadBannerPlace(loc, location)) locations.push_back(location);
  }
  return locations;
}

// The total is one past the last end, and a slice does not include its start. Weights 100 and 50
// give 0 to 100 and 101 to 151 with a total of 152, so a draw of 101 belongs to no service.
AdConfig AdsConfiguration::NextSlice(const Service& service, std::vector<Location> locations) {
  // The map has just the three kinds, so a service of None or All that has a provider ends the
  // whole document.
  if (!AdTotalWeights.contains(service.type)) throw IoError("A service is for Banner, Fullscreen or Rewarded");
  int& total = AdTotalWeights[service.type];
  AdConfig config{service.network, service.weight, std::move(locations), total, Sum(total, service.weight)};
  total = Sum(config.end, 1);
  return config;
}

// ---- Reading the result ----

const std::vector<AdConfig>& AdsConfiguration::ConfigsOf(AdsType type) const {
  static const std::vector<AdConfig> none;
  const auto configs = AdConfigs.find(type);
  return configs == AdConfigs.end() ? none : configs->second;
}

AbstractAdsProvider* AdsConfiguration::ProviderOf(AdProvider network) const {
  const auto provider = AdsProviders.find(network);
  return provider == AdsProviders.end() ? nullptr : provider->second.get();
}

// By search, not by parsing: a document that is no XML is logged too.
std::string AdsConfiguration::WithoutIds(std::string_view text) {
  std::string masked;
  for (size_t at = 0; (at = text.find("<id")) != text.npos;) {
    // Tells the id element from longer names such as idle: after the letters must come a closing
    // bracket, white space or the end of the text.
    const bool isId = at + 3 == text.size() || std::string_view("> \t\r\n").find(text[at + 3]) != text.npos;
    masked += text.substr(0, at + 3);
    text.remove_prefix(at + 3);
    if (!isId) continue;
    masked.append(">").append(Secrets::Mask);
    // Cuts up to the closing tag, attributes included. When there is none, the whole rest goes, as
    // the end of the id is unknown.
    text.remove_prefix(std::min(text.find("</id"), text.size()));
  }
  return masked.append(text);
}

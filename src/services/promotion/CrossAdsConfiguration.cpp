#include "services/promotion/CrossAdsConfiguration.h"

#include <algorithm>
#include <initializer_list>

#include <fmt/format.h>

#include "core/log/SLogger.h"
#include "core/settings/Constants.h"
#include "core/text/LanguageWrapper.h"
#include "core/text/Numbers.h"
#include "core/text/StringUtils.h"
#include "engine/Errors.h"
#include "services/XmlDocument.h"

namespace {

constexpr size_t kMaxAds = 20, kMaxLabels = 10;

// ---- Reading: each of these throws for a value that is there and cannot be read ----

void Read(pugi::xml_attribute attribute, int& value) {
  if (attribute) value = ParseInt(attribute.value());
}

void Read(pugi::xml_attribute attribute, float& value) {
  if (attribute) value = ParseFloat(attribute.value());
}

// The names stand in the order of their values.
template <typename Value>
void Read(pugi::xml_attribute attribute, Value& value, std::initializer_list<std::string_view> names) {
  if (!attribute) return;
  const auto name = std::ranges::find(names, StringUtils::Trim(attribute.value()));
  if (name == names.end()) throw IoError(fmt::format("Bad value of {}", attribute.name()));
  value = Value(name - names.begin());
}

void Read(pugi::xml_attribute attribute, bool& value) {
  int index = value;
  Read(attribute, index, {"false", "true", "0", "1"});
  value = index % 2 == 1;
}

uint8_t ReadChannel(pugi::xml_node channel) {
  if (!channel) return 0;
  const int value = ParseInt(XmlDocument::TextOf(channel));
  if (value < 0 || value > 255) throw IoError("The parts of a colour are 0 to 255");
  return static_cast<uint8_t>(value);
}

XMLLabel ReadLabel(pugi::xml_node element) {
  XMLLabel label;
  Read(element.attribute("align"), label.alignment, {"Automatic", "Left", "Center", "Right", "Justified"});
  Read(element.attribute("effect"), label.effect, {"None", "Shadow", "Outline", "Outline8"});
  Read(element.attribute("fontSize"), label.fontSize);
  Read(element.attribute("gradient"), label.gradientEnabled);
  Read(element.attribute("height"), label.height);
  Read(element.attribute("maxLines"), label.maxLines);
  Read(element.attribute("x"), label.positionX);
  Read(element.attribute("y"), label.positionY);
  Read(element.attribute("rotationZ"), label.rotationZ);
  Read(element.attribute("width"), label.width);
  if (const pugi::xml_node color = element.child("color")) {
    label.color = {ReadChannel(color.child("r")), ReadChannel(color.child("g")), ReadChannel(color.child("b")),
                   ReadChannel(color.child("a"))};
  }
  for (pugi::xml_node text : element.children("text")) {
    label.captions.push_back({text.attribute("languageCode").value(), XmlDocument::TextOf(text)});
  }
  return label;
}

XMLCrossAd ReadAd(pugi::xml_node element) {
  XMLCrossAd ad;
  Read(element.attribute("enabled"), ad.enabled);
  Read(element.attribute("id"), ad.id);
  ad.url = XmlDocument::TextOf(element.child("url"));
  ad.imageURL = XmlDocument::TextOf(element.child("imageURL"));
  for (pugi::xml_node label : element.children("label")) ad.labels.push_back(ReadLabel(label));
  return ad;
}

CrossAdsConfiguration ReadConfiguration(pugi::xml_node root) {
  if (std::string_view(root.name()) != "configuration") throw IoError("The root is not <configuration>");
  CrossAdsConfiguration configuration;
  Read(root.attribute("adToShowFirstId"), configuration.adToShowFirstId);
  configuration.builtInURL = root.attribute("builtInURL").value();
  if (const pugi::xml_node element = root.child("builtInAds")) {
    CrossAdsConfiguration::BuiltInCrossAds builtIn;
    Read(element.attribute("enabled"), builtIn.enabled);
    for (pugi::xml_node name : element.children("name")) builtIn.items.push_back(XmlDocument::TextOf(name));
    configuration.builtInAds = builtIn;
  }
  for (pugi::xml_node ad : root.children("ad")) configuration.xmlCrossAds.push_back(ReadAd(ad));
  return configuration;
}

// Any other scheme would let a document start programs or open the player's files.
bool IsGoodLink(std::string_view link) {
  const std::string scheme = StringUtils::ToLower(link.substr(0, link.find("://")));
  return StringUtils::IsValidURL(link) && (scheme == "http" || scheme == "https" || scheme == "market");
}

}  // namespace

LocalizationCaptions XMLLabel::GetCaptions(std::string_view code) const {
  const std::string wanted = StringUtils::ToLower(code);
  auto isWanted = [&](const LocalizationCaptions& one) { return StringUtils::ToLower(one.languageCode) == wanted; };
  if (std::ranges::count_if(captions, isWanted) > 1) {
    SLogger::LogError(LogComponents::CrossAdsConfiguration,
                      fmt::format("There is more than one caption for language {}! Taking first of course.", code));
  }
  auto caption = std::ranges::find_if(captions, isWanted);
  if (caption == captions.end()) caption = std::ranges::find(captions, "EN", &LocalizationCaptions::languageCode);
  return caption == captions.end() ? LocalizationCaptions{std::string(code), ""} : *caption;
}

LocalizationCaptions XMLLabel::CurrentCaptions() const {
  return GetCaptions(LanguageWrapper::CurrentLanguage());
}

std::string XMLCrossAd::TileName() const {
  std::string caption = labels.empty() ? "" : labels[0].GetCaptions("EN").text;
  std::erase(caption, ' ');
  const size_t open = caption.find('['), close = caption.rfind(']');
  if (close != caption.npos && open < close) caption.erase(open, close + 1 - open);
  return fmt::format("{}: {}", id, caption);
}

CrossAdsConfiguration CrossAdsConfiguration::DeserializeConfiguration(std::string_view text) {
  try {
    return ReadConfiguration(XmlDocument(text).Root());
  } catch (const Error& error) {
    SLogger::LogException(LogComponents::CrossAdsConfiguration, error);
    return {};
  }
}

void CrossAdsConfiguration::PostProcess() {
  if (!builtInAds) builtInAds = BuiltInCrossAds{true, {"Build", "Multiplayer", "PVP"}};

  std::erase_if(xmlCrossAds,
                [](const XMLCrossAd& ad) { return !ad.enabled || !IsGoodLink(ad.url) || !IsGoodLink(ad.imageURL); });
  xmlCrossAds.resize(std::min(xmlCrossAds.size(), kMaxAds));
  for (XMLCrossAd& ad : xmlCrossAds) ad.labels.resize(std::min(ad.labels.size(), kMaxLabels));
  if (std::ranges::count(xmlCrossAds, adToShowFirstId, &XMLCrossAd::id) == 0) adToShowFirstId = RandomAdId;

  if (IsGoodLink(builtInURL)) Constants::SetCrossAdsURL(builtInURL);
  if (!builtInAds->enabled || !IsGoodLink(Constants::CrossAdsURL())) builtInAds->items.clear();
}

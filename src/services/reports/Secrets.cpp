/*
 * Collects the secret strings and replaces each in its own copy of the text, the longest first.
 */
#include "services/reports/Secrets.h"

#include <algorithm>
#include <functional>
#include <vector>

#include "core/settings/OnlineSettings.h"
#include "core/settings/OptionsStorage.h"
#include "core/text/ReplaceAll.h"
#include "engine/platform/Device.h"

std::string Secrets::Masked(std::string text) {
  using namespace OnlineSettings;
  std::vector<std::string> secrets{OptionsStorage::DeviceId(), Device::Get().id};
  for (Name name : {MailPassword, SocialKey, SocialSecret, AnalyticsKey, AdNetworkKey}) secrets.push_back(Get(name));
  // With "abc" and "abcdef", masking the short one first would leave "********def" and show the
  // rest of the long one.
  std::ranges::sort(secrets, std::greater(), &std::string::size);  // one may be a part of another
  for (const std::string& secret : secrets) text = ReplaceAll(text, secret, Mask);
  return text;
}

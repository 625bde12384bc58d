#include "core/settings/OptionsStorage.h"

#include <ctime>

#include "core/log/SLogger.h"
#include "core/settings/Constants.h"
#include "core/settings/CryptoUtils.h"
#include "core/settings/DeviceInfo.h"
#include "core/text/Countries.h"
#include "core/text/LanguageWrapper.h"
#include "core/text/Numbers.h"
#include "core/text/StringUtils.h"
#include "engine/Errors.h"
#include "engine/drawing/Graphics.h"
#include "engine/platform/Device.h"
#include "engine/platform/Preferences.h"

using namespace OptionsStorage;

namespace {

// Longer than any password, so that a plain one of an old release cannot look like it.
constexpr std::string_view kSecretPrefix = "tarnwick-enciphered:";
static_assert(kSecretPrefix.size() > Constants::ParentalControlMaxPasswordLength);

int DefaultRadius() {
  return DeviceInfo::IsLowMemoryDevice() ? 2 : 4;
}

// The language that a new player sees first: the device's, or one that its speakers are likely to read.
std::string_view FirstLanguage() {
  using enum Device::Language;
  switch (Device::Get().language) {
    case Chinese:
    case ChineseSimplified:
    case ChineseTraditional:
      return "zh";
    case German:
    case Dutch:
    case Swedish:
      return "de";
    case French:
    case Italian:
    case Japanese:
    case Korean:
    case Portuguese:
    case Russian:
    case Spanish:
    case Turkish:
    case Ukrainian:
      return ToCountryCode(Device::Get().language).language;
    default:
      return "en";
  }
}

void LoadLanguage() {
  if (Language().empty()) Language.Hold(std::string(FirstLanguage()));
  Language.Set(Language());
  LanguageWrapper::SwitchLanguage(Language());
}

// What an update starts anew.
void Upgrade() {
  constexpr const char* kBuildNumber = "BuildNumber";
  if (Preferences::GetInt(kBuildNumber) >= Constants::ClientBuildNumber) return;
  IsRated.Set(false);
  RateUsPeriod.Set(10);
  GamesStarted.Set(0);
  ChunkletLookRadius.Set(DefaultRadius());
  Preferences::SetInt(kBuildNumber, Constants::ClientBuildNumber);
  Preferences::Flush();
}

// A digest of the text's 16-bit units, two by two. Servers know devices by it.
int32_t HashOf(const std::u16string& text) {
  uint32_t hashes[2]{5381, 5381};
  for (size_t i = 0; i < text.size() && text[i] != 0; ++i) hashes[i % 2] = hashes[i % 2] * 33 ^ text[i];
  return static_cast<int32_t>(hashes[0] + hashes[1] * 1566083941);
}

}  // namespace

// ---- Settings that are stored in their own way ----

std::string SecretText::Read() const {
  std::string stored = Preferences::GetText(_key);
  if (!stored.starts_with(kSecretPrefix)) return stored;
  try {
    return CryptoUtils::DecryptString(std::string_view(stored).substr(kSecretPrefix.size()));
  } catch (const ArgumentError& error) {
    SLogger::LogException(error);
    return stored;
  }
}

void SecretText::Write(const std::string& value) const {
  bool isPlain = !value.empty() && !value.starts_with(kSecretPrefix);
  Preferences::SetText(_key, isPlain ? std::string(kSecretPrefix) + CryptoUtils::EncryptString(value) : value);
}

void CoinBalance::Load() {
  constexpr const char* kPlainCoins = "Coins";
  if (int plain = Preferences::GetInt(kPlainCoins); plain > 0) {
    Set(plain);
    return Preferences::Delete(kPlainCoins);
  }
  Hold(Stored().value_or(0));
}

std::optional<int> CoinBalance::Stored() const try {
  const std::string text = Preferences::GetText(_key);
  return text.empty() ? 0 : ParseInt(CryptoUtils::DecryptString(text));
} catch (const ArgumentError& error) {
  SLogger::LogException(error);
  return std::nullopt;
}

void CoinBalance::Write(const int& value) const {
  Preferences::SetText(_key, CryptoUtils::EncryptString(std::to_string(value)));
}

void DebugSwitch::Load() {
  std::optional<int> code = IsDebugBuildTrueValue();
  Set(Device::Get().developmentBuild || (code && Preferences::GetInt(_key) == code));
}

void DebugSwitch::Write(const bool& value) const {
  Preferences::SetInt(_key, value ? IsDebugBuildTrueValue().value_or(0) : 0);
  SLogger::SetEnabled(value);
  if (value) SLogger::SetEnabledComponents(LogComponents::All);
}

// ---- Rules ----

int OptionsStorage::ToAllowedRadius(int value) {
  return std::clamp(value, MinChunkRadius, MaxChunkRadius());
}

void OptionsStorage::SetFog() {
  Graphics::Fog fog = Graphics::CurrentFog();
  fog.end = static_cast<float>(FogDistance());
  Graphics::SetFog(fog);
}

void OptionsStorage::SetScreenOrientation() {
  Device::SetOrientation(LockScreenOrientation() ? Device::Orientation::LandscapeLeft
                                                 : Device::Orientation::AutoRotation);
}

void OptionsStorage::RememberVideoTime() {
  time_t now = std::time(nullptr);
  tm local{};
  localtime_r(&now, &local);
  char text[32];
  std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", &local);
  SponsoredVideoLastTimeShow.Set(text);
}

// ---- What follows from the settings ----

int OptionsStorage::MaxChunkRadius() {
  if (DeviceInfo::IsLowMemoryDevice()) return 2;
  return DeviceInfo::IsPowerfulDevice() ? 6 : 4;
}

void OptionsStorage::SetEnemyMuted(int64_t playerId, bool isMuted) {
  std::vector<int64_t> ids = MutedEnemyIds();
  if (!isMuted) std::erase(ids, playerId);
  if (isMuted && std::ranges::find(ids, playerId) == ids.end()) ids.push_back(playerId);
  MutedEnemyIds.Set(ids);
}

std::optional<int> OptionsStorage::IsDebugBuildTrueValue() {
  return TARNWICK_DEVELOPER_CODE == 0 ? std::nullopt : std::optional(TARNWICK_DEVELOPER_CODE);
}

std::string OptionsStorage::DeviceId() {
  std::string userId = SignedInUserId();
  if (!userId.empty()) return userId;
  return std::to_string(HashOf(StringUtils::ToUtf16(Device::Get().id))) +
         std::string(PlatformDependentConstants::BundleId);
}

void OptionsStorage::Load() {
  SettingBase::LoadAll();

  // Older releases kept these in the clear.
  for (SecretText* secret : {&ParentalControlPassword, &ConfirmEmailCode}) {
    if (!(*secret)().empty()) secret->Set((*secret)());
  }

  DarkAreaBrightness.Hold(DarkAreaBrightness() > 0 ? UpToOne(DarkAreaBrightness())
                                                   : 0);  // also when it is not a number
  if (!EnableClouds.IsStored()) EnableClouds.Hold(DeviceInfo::IsPowerfulDevice());
  CreativeGamesMoved.Hold(false);
  IsApplicationStartedFirstTime = BannerAdsCallsCount() == 0;
  SetScreenOrientation();
  LoadLanguage();
  Upgrade();
  if (!ChunkletLookRadius.IsStored()) ChunkletLookRadius.Hold(DefaultRadius());
  if (DeviceInfo::IsLowMemoryDevice()) ChunkletLookRadius.Hold(2);
  SetFog();
}

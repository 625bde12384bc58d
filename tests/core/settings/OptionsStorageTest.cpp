/*
 * Runs the game's start, InitCore, on stored preferences and checks which settings come out and
 * what is written back. Each test puts values into Preferences, may change the device's facts,
 * starts once or several times, and reads the settings. Secrets and coins are stored enciphered,
 * and text that cannot be deciphered stays in the store. Preferences, device and logger are
 * global, so the fixture restores them.
 */
#include "core/settings/OptionsStorage.h"

#include <dlfcn.h>
#include <gtest/gtest.h>
#include <openssl/evp.h>

#include <string>
#include <utility>
#include <vector>

#include "core/Core.h"
#include "core/log/SLogger.h"
#include "core/settings/CryptoUtils.h"
#include "core/text/LanguageWrapper.h"
#include "engine/platform/Device.h"
#include "engine/platform/Preferences.h"
#include "support/TemporaryFolder.h"

using namespace OptionsStorage;

// Stands in front of the library's: the next cipher gets no memory.
static bool cipherFails = false;
extern "C" EVP_CIPHER_CTX* EVP_CIPHER_CTX_new() {
  // RTLD_NEXT looks behind this definition and finds the library's function; a plain call by name
  // would come back here without end.
  static const auto make = reinterpret_cast<decltype(&EVP_CIPHER_CTX_new)>(dlsym(RTLD_NEXT, "EVP_CIPHER_CTX_new"));
  // The exchange clears the flag, so exactly one call fails and the next gets a real context.
  return std::exchange(cipherFails, false) ? nullptr : make();
}

namespace {

// Each test starts the game on an empty device of its own.
class OptionsStorageTest : public testing::Test {
 protected:
  // The members are built before this body runs, so the temporary folder is already there when the
  // preferences are loaded.
  OptionsStorageTest() { Preferences::Load(); }
  ~OptionsStorageTest() override {
    Device::Set(_device);
    SLogger::SetEnabled(false);
    LanguageWrapper::SwitchLanguage("en");
    // The folder is removed only after this body, so what is still unwritten goes there and not to
    // the next test.
    Preferences::Flush();
  }

  // Starts from the real facts each time, so calls do not add up. The development flag is cleared
  // because tests may themselves run in such a build.
  void Be(int memory, int processors, Device::Language language = Device::Language::English) {
    Device::Facts facts = _device;
    facts.memoryMegabytes = memory;
    facts.processors = processors;
    facts.language = language;
    facts.developmentBuild = false;
    Device::Set(facts);
  }

 private:
  TemporaryFolder _folder;
  Device::Facts _device = Device::Get();
};

}  // namespace

TEST_F(OptionsStorageTest, AFirstStartChoosesByTheDeviceAndStoresIt) {
  Be(3072, 8, Device::Language::Dutch);
  InitCore();
  EXPECT_EQ(Preferences::GetText("Language"), "de");
  EXPECT_EQ(LanguageWrapper::CurrentLanguage(), "de");
  EXPECT_EQ(Preferences::GetInt("BuildNumber"), 72);
  EXPECT_EQ(Preferences::GetInt("ChunkLoadRadius"), 4);
  EXPECT_TRUE(EnableClouds());
  EXPECT_TRUE(IsApplicationStartedFirstTime);

  // Without a stored language the next start chooses by the device again; Arabic ends up as "en".
  Preferences::Delete("Language");
  Be(1024, 4, Device::Language::Arabic);
  InitCore();
  EXPECT_EQ(Preferences::GetText("Language"), "en");
  EXPECT_FALSE(EnableClouds());
}

TEST_F(OptionsStorageTest, ValuesAreLimitedWhenLoadedAndWhenSet) {
  // The current build number makes this neither a first start nor an update, either of which would
  // choose values anew.
  Preferences::SetInt("BuildNumber", 72);
  Preferences::SetFloat("SoundValue", 0.8f);
  // The number is kept to 16 bits: 65537 - 65536 = 1, and below -40000 + 65536 = 25536.
  Preferences::SetInt("Skin", 65537);
  // Empty pieces, pieces that are no number and numbers too large for 64 bits are skipped, which
  // leaves 5 and 12.
  Preferences::SetText("MutedEnemyIds", "5--x7-12-99999999999999999999-");
  Preferences::SetInt("CreativeGamesMoved", 1);
  InitCore();
  EXPECT_FLOAT_EQ(SoundVolume(), 0.3f);
  EXPECT_EQ(Skin(), 1);
  EXPECT_EQ(MutedEnemyIds(), std::vector<int64_t>({5, 12}));
  EXPECT_FALSE(CreativeGamesMoved());

  SoundVolume.Set(0.8f);
  EXPECT_FLOAT_EQ(Preferences::GetFloat("SoundValue"), 0.8f);
  Skin.Set(-40000);
  EXPECT_EQ(Preferences::GetInt("Skin"), 25536);
  SetEnemyMuted(7, true);
  // 5 is muted already and must not appear twice.
  SetEnemyMuted(5, true);
  SetEnemyMuted(12, false);
  EXPECT_EQ(Preferences::GetText("MutedEnemyIds"), "5-7");
}

TEST_F(OptionsStorageTest, TheRadiusFollowsTheDevice) {
  Preferences::SetInt("BuildNumber", 72);
  struct {
    // Loading and setting have limits of their own. On the strong device a stored 9 is kept, but
    // setting 10 stores 6; on the second, a stored -5 loads as 1, but setting 1 stores 2.
    int memory, processors, stored, loaded, set, allowed;
  } cases[]{
      {3072, 8, 9, 9, 10, 6},
      {1024, 4, 3, 3, 6, 4},
      {1024, 4, -5, 1, 1, 2},
      {256, 2, 9, 2, 4, 2},
  };
  for (auto [memory, processors, stored, loaded, set, allowed] : cases) {
    Be(memory, processors);
    Preferences::SetInt("ChunkLoadRadius", stored);
    InitCore();
    EXPECT_EQ(ChunkletLookRadius(), loaded);
    EXPECT_EQ(FogDistance(), loaded * 16);
    // Loading limits only the value in use. The stored one stays, so it can count again on a
    // stronger device.
    EXPECT_EQ(Preferences::GetInt("ChunkLoadRadius"), stored);
    ChunkletLookRadius.Set(set);
    EXPECT_EQ(Preferences::GetInt("ChunkLoadRadius"), allowed);
  }
}

TEST_F(OptionsStorageTest, AnUpdateAsksForARatingAgain) {
  // One build behind the current one, so the start counts as an update and sets the period back to
  // 10. The second start finds the new number stored and keeps the 20.
  Preferences::SetInt("BuildNumber", 71);
  Preferences::SetInt("RateUsPeriod", 40);
  InitCore();
  EXPECT_EQ(RateUsPeriod(), 10);
  RateUsPeriod.Set(20);
  InitCore();
  EXPECT_EQ(RateUsPeriod(), 20);
}

TEST_F(OptionsStorageTest, OnlyTheDeveloperCodeSwitchesDebugModeOn) {
  Be(3072, 8);
  for (auto [stored, isDebug] : {std::pair(0, false), {1, false}, {3864, true}}) {
    Preferences::SetInt("ISDB", stored);
    InitCore();
    EXPECT_EQ(IsDebugBuild(), isDebug);
    EXPECT_EQ(SLogger::Enabled(), isDebug);
    // Any other value is overwritten with 0. Debug mode also switches the logger on, which the
    // fixture switches off again.
    EXPECT_EQ(Preferences::GetInt("ISDB"), isDebug ? 3864 : 0);
  }
}

TEST_F(OptionsStorageTest, PlainCoinsAreTakenOverAndEnciphered) {
  Preferences::SetInt("Coins", 250);
  InitCore();
  EXPECT_EQ(Coins(), 250);
  // The plain entry must go once the coins are enciphered, or it could be taken over again at a
  // later start.
  EXPECT_FALSE(Preferences::Has("Coins"));
  EXPECT_EQ(CryptoUtils::DecryptString(Preferences::GetText("EncodedCoins")), "250");

  Coins.Set(7);
  // Hold changes the value in use but not the stored one, so the next start brings back 7.
  Coins.Hold(0);
  InitCore();
  EXPECT_EQ(Coins(), 7);

  Preferences::SetText("EncodedCoins", "damaged");
  InitCore();
  EXPECT_EQ(Coins(), 0);
  // The unreadable text is not replaced by the 0 that the game goes on with.
  EXPECT_EQ(Preferences::GetText("EncodedCoins"), "damaged");
}

TEST_F(OptionsStorageTest, ACipherThatFailsOnceCostsNoCoins) {
  InitCore();
  Coins.Set(250);
  cipherFails = true;
  // Enciphering comes before the new value takes hold, so a failure leaves the old coins in use
  // and in the store.
  EXPECT_THROW(Coins.Set(7), NotSupportedError);
  EXPECT_EQ(Coins(), 250);
  cipherFails = true;
  // A cipher without memory is no damaged text: the start has to fail here, because going on with
  // 0 coins could overwrite the real ones.
  EXPECT_THROW(InitCore(), NotSupportedError);
  InitCore();
  EXPECT_EQ(Coins(), 250);
}

TEST_F(OptionsStorageTest, APasswordIsNeverStoredInTheClearAndNeverLost) {
  Preferences::SetText("ParentPasswordPref", "open sesame");  // as old releases did
  // The first start takes over the plain text and enciphers it; the second has to read back what
  // the first wrote.
  for (int start = 0; start < 2; ++start) {
    InitCore();
    EXPECT_EQ(ParentalControlPassword(), "open sesame");
    EXPECT_EQ(Preferences::GetText("ParentPasswordPref").find("sesame"), std::string::npos);
  }

  // Cutting the text short makes it impossible to decipher. It must not count as an empty
  // password, which would open the lock.
  std::string damaged = Preferences::GetText("ParentPasswordPref").substr(0, 30);
  Preferences::SetText("ParentPasswordPref", damaged);
  InitCore();
  EXPECT_GT(ParentalControlPassword().size(), 16u);  // still locked, and nobody can type this
  EXPECT_EQ(Preferences::GetText("ParentPasswordPref"), damaged);

  // Setting an empty password is the proper way to unlock, and it has to last over a start.
  ParentalControlPassword.Set("");
  InitCore();
  EXPECT_EQ(ParentalControlPassword(), "");
}

TEST_F(OptionsStorageTest, AFirstStartStoresNoEmptySecrets) {
  InitCore();
  EXPECT_FALSE(Preferences::Has("ParentPasswordPref"));
  EXPECT_FALSE(Preferences::Has("ConfirmEmailCodePref"));
}

TEST_F(OptionsStorageTest, TheDarkIsNeverBrighterThanTheLight) {
  // Values are limited to 0 to 1, and one within the range comes back exactly.
  for (auto [stored, loaded] : {std::pair(1.5f, 1.0f), {-3.0f, 0.0f}, {0.835f, 0.835f}}) {
    Preferences::SetFloat("DarkAreaBrightness", stored);
    InitCore();
    EXPECT_EQ(DarkAreaBrightness(), loaded);
  }
}

TEST_F(OptionsStorageTest, ListenersHearOfTheNewValue) {
  std::vector<std::string> heard;
  // The listener reads the setting itself, so the event may be raised only after the new value is
  // in place.
  Subscription profile = ProfileChanged.Subscribe([&] { heard.push_back(PlayerName()); });
  Subscription pack = TexturePackChanged.Subscribe([&] { heard.push_back(std::to_string(TexturePack())); });
  PlayerName.Set("Ann");
  TexturePack.Set(3);
  EXPECT_EQ(heard, std::vector<std::string>({"Ann", "3"}));
}

TEST_F(OptionsStorageTest, ADeviceIsKnownByItsIdUntilSomebodySignsIn) {
  Device::Facts facts = Device::Get();
  facts.id = "ab";
  Device::Set(facts);

  EXPECT_EQ(DeviceId(), "1093630535com.tarnwick.game");
  SignedInUserId = [] { return "ann@example"; };
  EXPECT_EQ(DeviceId(), "ann@example");
  // The function is global and the fixture does not restore it, so the test itself has to sign out
  // again.
  SignedInUserId = [] { return ""; };
}

TEST(CryptoUtils, GivesBackEveryTextAndRefusesDamagedOnes) {
  // The third text is exactly 16 bytes long, a full cipher block, and the last has letters of more
  // than one byte.
  for (std::string text : {"", "250", "sixteen letters!", "привет"}) {
    EXPECT_EQ(CryptoUtils::DecryptString(CryptoUtils::EncryptString(text)), text);
  }
  // Even an empty text gives output: 24 characters are the base64 length of 16 bytes.
  EXPECT_EQ(CryptoUtils::EncryptString("").size(), 24u);
  // The last one is valid base64, but holds only three bytes.
  for (const char* damaged : {"", "not base64!", "YWJj"}) {
    EXPECT_THROW(CryptoUtils::DecryptString(damaged), ArgumentError) << damaged;
  }
}

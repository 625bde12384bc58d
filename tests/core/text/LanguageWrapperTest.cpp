/*
 * Tests the lookup of texts by key and language, then the text files and fonts behind it. The
 * lookup tests switch one language that is shared through static calls, hence the fixture that
 * puts English back. The checks of translations read the files directly with ReadTexts, past the
 * lookup, so that doubled and unknown keys come to light. English is the measure for keys and
 * placeholders, and FontsLack tells whether a character can be drawn.
 */
#include "core/text/LanguageWrapper.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <map>
#include <set>
#include <vector>

#include "core/log/SLogger.h"
#include "core/settings/Constants.h"
#include "core/text/Countries.h"
#include "engine/Log.h"
#include "engine/drawing/Font.h"
#include "engine/platform/Folders.h"

namespace {

// The placeholders of a text, sorted: "{1} of {0}" gives {0}, {1}.
std::multiset<std::string> Placeholders(const std::string& text) {
  // A multiset, because a translation with {0} once where English has it twice must count as
  // different. [X] goes in once, however often it stands there.
  std::multiset<std::string> found;
  for (size_t at = text.find('{'); at != std::string::npos; at = text.find('{', at + 1))
    found.insert(text.substr(at, 3));
  if (text.find("[X]") != std::string::npos) found.insert("[X]");
  return found;
}

// The keys and texts of one file, as they stand there, but for empty ones.
std::vector<std::pair<std::string, std::string>> ReadTexts(std::string_view language) {
  Bytes file = Folders::ReadAsset("texts/" + std::string(language) + ".txt");
  std::istringstream lines(std::string(reinterpret_cast<const char*>(file.data()), file.size()));
  std::vector<std::pair<std::string, std::string>> texts;
  for (std::string line; std::getline(lines, line);) {
    // Splits at the first separator only: "A = b = c" gives the key A and the text "b = c". A line
    // with nothing behind the separator is dropped, so an empty translation later counts as a
    // missing one.
    size_t equals = line.find(" = ");
    if (!line.starts_with('#') && equals != std::string::npos && equals + 3 < line.size())
      texts.emplace_back(line.substr(0, equals), line.substr(equals + 3));
  }
  return texts;
}

// Whether the character comes out as the empty box that stands for what no font has.
bool FontsLack(char32_t character) {
  constexpr char32_t kNoSign = 0x10FFFF;
  constexpr int kLineHeight = 48;
  // Unicode reserves U+10FFFF as a noncharacter, so asking for it yields the box itself. Only
  // measures are compared: a letter with exactly those of the box would count as lacking too.
  Font::Letter box = Font::Default().Get(kNoSign, kLineHeight);
  Font::Letter letter = Font::Default().Get(character, kLineHeight);
  return letter.advance == box.advance && letter.offset == box.offset && letter.part.width == box.part.width &&
         letter.part.height == box.part.height;
}

class LanguageWrapperTest : public testing::Test {
 protected:
  // Runs after a failed assertion as well, so that the next test, which may expect "Yes" and not
  // "Ja", starts in English.
  ~LanguageWrapperTest() override { LanguageWrapper::SwitchLanguage("en"); }
};

}  // namespace

TEST_F(LanguageWrapperTest, TextsFollowTheLanguageAtOnce) {
  int changes = 0;
  Subscription listening = LanguageWrapper::LanguageChanged.Subscribe([&] { ++changes; });
  EXPECT_EQ(LanguageWrapper::Get("Common_YES"), "Yes");
  // Switching to the language already in use must not notify anybody.
  LanguageWrapper::SwitchLanguage("en");
  EXPECT_EQ(changes, 0);
  LanguageWrapper::SwitchLanguage("de");
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(LanguageWrapper::Get("Common_YES"), "Ja");
  // Keys are found whatever their case.
  EXPECT_EQ(LanguageWrapper::Get("common_yes"), "Ja");
}

// Both codes for Ukrainian lead to the same language, while codes without a translation, an empty
// one and even a path fall back to English.
TEST_F(LanguageWrapperTest, EveryCodeLeadsToALanguageOfTheMenu) {
  for (auto [code, name] : std::map<std::string, std::string>{
           {"uk", "ukr"}, {"ukr", "ukr"}, {"zh", "zh"}, {"sv", "en"}, {"", "en"}, {"../fonts", "en"}}) {
    LanguageWrapper::SwitchLanguage(code);
    EXPECT_EQ(LanguageWrapper::CurrentLanguage(), name) << code;
  }
  EXPECT_EQ(Constants::LanguageCodeOf("українська"), "ukr");
  // Names are resolved independently of the menu: Swedish has a code here, though switching to it
  // gives English. Only an unknown name has none.
  EXPECT_EQ(Constants::LanguageCodeOf("swedish"), "sv");
  for (const char* turkish : {"türkçe", "türk"}) EXPECT_EQ(Constants::LanguageCodeOf(turkish), "tr");
  EXPECT_EQ(Constants::LanguageCodeOf("klingon"), std::nullopt);
}

TEST_F(LanguageWrapperTest, MissingTermsReadAsWordsAndAreLoggedOnce) {
  std::vector<std::string> errors;
  Subscription listening = Log::Written.Subscribe(
      [&](Log::Kind, const std::string& message, const std::string&) { errors.push_back(message); });
  SLogger::SetEnabled(true);
  std::string value;
  static std::string ending;  // a program logs each term once, and may run this test again
  const std::string key = "Missing_PreATTText" + (ending += 's');
  // TryGet reports the miss by its result and still fills in the readable words, but logs nothing.
  // That leaves the single message to the first Get below.
  EXPECT_FALSE(LanguageWrapper::TryGet(value, key));
  EXPECT_EQ(value, "Missing _ Pre ATT Text" + ending);
  EXPECT_TRUE(errors.empty());
  // Two lookups, but one message: the second finds the term already reported.
  for (int i = 0; i < 2; ++i) EXPECT_EQ(LanguageWrapper::Get(key), value);
  EXPECT_EQ(errors, std::vector<std::string>{"W>Errors: <!-Missing Translation [Sheet1/" + key + "]-!>"});
  SLogger::SetEnabled(false);
}

// What a translator can get wrong.
TEST_F(LanguageWrapperTest, TranslationsKeepKeysAndPlaceholders) {
  std::map<std::string, std::string> english;
  for (const auto& [key, text] : ReadTexts("en")) {
    // The second part of what emplace returns is false when the key is already there.
    EXPECT_TRUE(english.emplace(key, text).second) << key << " comes twice";
  }
  for (const Constants::Language& language : Constants::Languages) {
    std::set<std::string> keys;
    for (const auto& [key, text] : ReadTexts(language.code)) {
      EXPECT_TRUE(keys.insert(key).second) << language.code << ": " << key << " comes twice";
      // Ends the test at an unknown key, because english[key] below would otherwise add it with an
      // empty text, and the other languages would then be blamed for lacking it.
      ASSERT_TRUE(english.contains(key)) << language.code << ": " << key;
      EXPECT_EQ(Placeholders(text), Placeholders(english[key])) << language.code << ": " << key;
    }
    // The opposite direction: the loop above finds keys that English does not have, this one those
    // that the translation left out or left empty.
    for (const auto& [key, text] : english) {
      EXPECT_TRUE(keys.contains(key)) << language.code << " lacks " << key;
    }
  }
}

TEST_F(LanguageWrapperTest, TheFontsHaveEverySignOfEveryLanguage) {
  // Makes sure first that FontsLack can recognise a missing character at all; otherwise the loop
  // below would pass whatever the fonts contain.
  ASSERT_TRUE(FontsLack(U'ก')) << "no font has Thai";
  for (const Constants::Language& language : Constants::Languages) {
    for (const auto& [key, text] : ReadTexts(language.code)) {
      for (size_t at = 0; at < text.size();) {
        size_t start = at;
        // NextCharacter moves the position past one character, which may take several bytes. The
        // bytes from start to there are thus the character to show in the message.
        EXPECT_FALSE(FontsLack(NextCharacter(text, at)))
            << language.code << ": " << key << ": " << text.substr(start, at - start);
      }
    }
  }
}

TEST(Countries, GiveCodesOfLanguageAndCountry) {
  EXPECT_EQ(ToCountryCode(Device::Language::Portuguese), (CountryCode{"pt", "PT"}));
  EXPECT_EQ(ToCountryCode(Device::Language::Vietnamese), (CountryCode{"vi", "VN"}));
  // Simplified Chinese has no pair of its own here but gets zz and ALL, and below the code N.
  EXPECT_EQ(ToCountryCode(Device::Language::ChineseSimplified), (CountryCode{"zz", "ALL"}));
  EXPECT_EQ(LanguageWrapper::LanguageNameToCode(Device::Language::Basque), "EU");
  EXPECT_EQ(LanguageWrapper::LanguageNameToCode(Device::Language::SerboCroatian), "SH");
  EXPECT_EQ(LanguageWrapper::LanguageNameToCode(Device::Language::ChineseSimplified), "N");
}

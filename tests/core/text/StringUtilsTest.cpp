/*
 * Tests the text helpers, and with them the reading of enumerators and the clamping of angles.
 * Most tests run a table of inputs through one function, and where the input is printed on
 * failure, it tells which row broke. The rows are mostly borders: what must change stands beside
 * what looks similar and must stay.
 */
#include "core/text/StringUtils.h"

#include <gtest/gtest.h>

#include <map>
#include <string>

#include "core/maths/MathUtils.h"
#include "core/text/EnumNames.h"

using namespace StringUtils;

TEST(StringUtils, FormatsWithoutReadingTheArguments) {
  // The inserted "{1}" is not expanded again, so an argument may contain braces.
  EXPECT_EQ(Format("{1} of {0}: {0}", 5, "{1}"), "{1} of 5: 5");
  // Whatever matches no argument stays as it is, including a brace that is never closed.
  EXPECT_EQ(Format("{2} {} {x} { {0", 1), "{2} {} {x} { {0");
  EXPECT_EQ(Format("", 1), "");
}

TEST(StringUtils, KnowsTheLettersOfTheMenu) {
  // Only letters with a known counterpart change: the accented Έ stays while the plain Greek
  // capitals become small. The sign × lies among the Latin capitals in Unicode, so shifting that
  // whole range would wrongly turn it into ÷.
  for (const auto& [text, lower] : std::map<std::string, std::string>{{"Русский", "русский"},
                                                                      {"УКРАЇНСЬКА Ґ", "українська ґ"},
                                                                      {"TÜRK ŞĞ", "türk şğ"},
                                                                      {"Français Œ", "français œ"},
                                                                      {"ΈΛΛΗΝ 中文 ×", "Έλλην 中文 ×"}}) {
    EXPECT_EQ(ToLower(text), lower);
  }
  // The first letter may take several bytes, and ß stays because it has no single capital in
  // common use.
  for (const auto& [text, upper] : std::map<std::string, std::string>{{"українська", "Українська"},
                                                                      {"español", "Español"},
                                                                      {"中文", "中文"},
                                                                      {"ßa", "ßa"},
                                                                      {"a", "A"},
                                                                      {"", ""}}) {
    EXPECT_EQ(FirstLetterToUpper(text), upper);
  }
}

TEST(StringUtils, SplitsWordsAtTheirBorders) {
  // In a run of capitals the last one begins the next word if a small letter follows: ATTText
  // gives ATT Text. Digits and underscores stand apart as well.
  for (const auto& [text, split] :
       std::map<std::string, std::string>{{"Common_OK", "Common _ OK"},
                                          {"MainMenu_PreATTText", "Main Menu _ Pre ATT Text"},
                                          {"HTMLPage2", "HTML Page 2"},
                                          {"word", "word"}}) {
    EXPECT_EQ(SplitByCapitalLetter(text), split);
  }
}

TEST(StringUtils, CountsIn16BitUnits) {
  // The emoji lies beyond U+FFFF and takes a surrogate pair, so these four characters make five
  // units.
  EXPECT_EQ(ToUtf16("aя中😀"), u"aя中😀");
}

TEST(StringUtils, RefusesNamesThatAreNoFolders) {
  for (const char* name : {"", ".", "..", "a/b", "a\\b", "C:", "what?", "new\nline", "screen.png"}) {
    EXPECT_FALSE(IsAllowedName(name)) << name;
  }
  // Three dots are an ordinary name, unlike one or two, which mean the folder itself and its
  // parent.
  for (const char* name : {"my-world", "World 2", "...", "мир"}) EXPECT_TRUE(IsAllowedName(name)) << name;
}

TEST(StringUtils, TellsWebAddresses) {
  for (const char* address :
       {"https://example.org/a?b=c#d", "market://details?id=x", "http://me@[::1]:80/%2f", "mailto:a@b.c", "file:///a"})
    EXPECT_TRUE(IsValidURL(address)) << address;
  // Each breaks one rule: a scheme that starts with a letter, something behind it, no spaces,
  // closed brackets, a numeric port, and two hex digits after a percent sign.
  for (const char* text : {"", "example.org", "https:", "https://a b", "1http://x", "http://", "http://[x",
                           "http://[::1", "http://a:b/", "https://a.b/%zz", "https://a.b/%2"})
    EXPECT_FALSE(IsValidURL(text)) << text;
}

TEST(EnumNames, ReadsEnumeratorsByNameAndNumber) {
  enum class Pivot { None = -1, Top = 0, Bottom = 3 };
  constexpr EnumName<Pivot> kPivots[]{{"None", Pivot::None}, {"Top", Pivot::Top}, {"Bottom", Pivot::Bottom}};
  // Case and outer spaces do not matter, and numbers work too, even negative ones. What cannot be
  // read gives the fallback, here Top.
  for (auto [text, pivot] : std::map<std::string, Pivot>{{" bottom ", Pivot::Bottom},
                                                         {"3", Pivot::Bottom},
                                                         {"-1", Pivot::None},
                                                         {"left", Pivot::Top},
                                                         {"", Pivot::Top}}) {
    EXPECT_EQ(EnumTryParse(text, Pivot::Top, kPivots, "Pivot"), pivot) << text;
  }
}

TEST(MathUtils, KeepsAnglesNearZero) {
  // The limit holds on both sides of zero, across the full turn: 350 means -10 and stays, while
  // 300 means -60 and is held at -30, which is 330.
  for (auto [angle, clamped] : {std::pair(350.0f, 350.0f), {300.0f, 330.0f}, {100.0f, 30.0f}, {20.0f, 20.0f}}) {
    EXPECT_EQ(MathUtils::ClampAngle(angle, 30), clamped);
  }
}

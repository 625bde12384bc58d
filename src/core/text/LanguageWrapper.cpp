#include "core/text/LanguageWrapper.h"

#include <algorithm>
#include <functional>
#include <map>
#include <set>
#include <utility>

#include "core/log/SLogger.h"
#include "core/settings/Constants.h"
#include "core/text/Countries.h"
#include "core/text/StringUtils.h"
#include "engine/Errors.h"
#include "engine/platform/Folders.h"

namespace {

// Keys are found whatever their case: it differs between those who ask and those who translate.
struct IgnoringCase {
  using is_transparent = void;
  bool operator()(std::string_view a, std::string_view b) const {
    return std::lexicographical_compare(a.begin(), a.end(), b.begin(), b.end(),
                                        [](char x, char y) { return ToSmall(x) < ToSmall(y); });
  }
  static char ToSmall(char letter) { return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 32) : letter; }
};
using Terms = std::map<std::string, std::string, IgnoringCase>;

struct Language {
  std::string name;
  Terms terms;
};

std::string WithLineBreaks(std::string_view text) {
  std::string result;
  for (size_t i = 0; i < text.size(); ++i) {
    if (text.substr(i, 2) == "\\n") {
      result += '\n';
      ++i;
    } else {
      result += text[i];
    }
  }
  return result;
}

// Adds the terms of a language and replaces those already there.
void Read(std::string_view language, Terms& terms) {
  using StringUtils::Trim;
  Bytes file = Folders::ReadAsset("texts/" + std::string(language) + ".txt");
  std::string_view text(reinterpret_cast<const char*>(file.data()), file.size());
  while (!text.empty()) {
    size_t end = std::min(text.find('\n'), text.size());
    std::string_view line = Trim(text.substr(0, end));
    text.remove_prefix(std::min(end + 1, text.size()));

    size_t equals = line.find('=');
    if (line.empty() || line[0] == '#' || equals == std::string::npos) continue;
    std::string_view translation = Trim(line.substr(equals + 1));
    if (!translation.empty()) terms[std::string(Trim(line.substr(0, equals)))] = WithLineBreaks(translation);
  }
}

std::string_view NameOf(std::string_view languageCode) {
  if (languageCode == "uk") return "ukr";  // the device says one, the menu the other
  bool isKnown = std::any_of(Constants::Languages.begin(), Constants::Languages.end(),
                             [=](const auto& language) { return language.code == languageCode; });
  return isKnown ? languageCode : "en";
}

// English below, so that what is not translated yet can be read at least by some.
Language Load(std::string_view name) {
  Language language{std::string(name), {}};
  try {
    Read("en", language.terms);
    if (name != "en") Read(name, language.terms);
  } catch (const IoError& error) {
    SLogger::LogException(error);
  }
  return language;
}

Language& Current() {
  static Language current = Load("en");
  return current;
}

}  // namespace

std::string LanguageWrapper::Get(std::string_view key) {
  std::string value;
  if (TryGet(value, key)) return value;
  static std::set<std::string, std::less<>> logged;
  if (logged.emplace(key).second) {
    SLogger::LogError("<!-Missing Translation [Sheet1/" + std::string(key) + "]-!>");
  }
  return value;
}

bool LanguageWrapper::TryGet(std::string& value, std::string_view key) {
  auto term = Current().terms.find(key);
  bool isFound = term != Current().terms.end();
  value = isFound ? term->second : StringUtils::SplitByCapitalLetter(key);
  return isFound;
}

const std::string& LanguageWrapper::CurrentLanguage() {
  return Current().name;
}

void LanguageWrapper::SwitchLanguage(std::string_view languageCode) {
  if (languageCode == CurrentLanguage()) return;
  Current() = Load(NameOf(languageCode));
  LanguageChanged.Raise();
}

std::string LanguageWrapper::LanguageNameToCode(Device::Language language) {
  if (language == Device::Language::SerboCroatian) return "SH";
  CountryCode code = ToCountryCode(language);
  if (code.language == "zz") return "N";
  std::string upper(code.language);
  for (char& letter : upper) letter = static_cast<char>(letter - 'a' + 'A');
  return upper;
}

// What players read, in their language. Texts stand in assets/texts, one file for each language; see en.txt.
//
//   label.SetText(LanguageWrapper::Get("Common_OK"));
//   Listen(LanguageWrapper::LanguageChanged, [this] { SetTexts(); });
//
// Main thread only.
#pragma once

#include <string>
#include <string_view>

#include "engine/Event.h"
#include "engine/platform/Device.h"

namespace LanguageWrapper {

// The text of a term. What a language lacks is English; a term that is missing altogether reads as its key, split into
// words, and is logged once.
std::string Get(std::string_view key);

// The same, but false and without a log entry for a missing term.
bool TryGet(std::string& value, std::string_view key);

// The name of the current language, such as "en" or "ukr": what Constants::Languages lists.
const std::string& CurrentLanguage();

// Takes the codes that Constants and the first start know, also "uk" and "sv"; what has no texts becomes English.
void SwitchLanguage(std::string_view languageCode);
inline Event<> LanguageChanged;

// The device's language for web addresses, such as "EN"; "N" for one without a code.
std::string LanguageNameToCode(Device::Language language);

}  // namespace LanguageWrapper

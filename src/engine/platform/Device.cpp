/*
 * Holds one set of facts about the device, which the rest of the program reads through Get. It is
 * filled from the real machine at the first use, and may then be replaced, or changed by a text
 * such as "phone,language=German". SetFacts takes such a text apart and looks up each name in the
 * tables, whose rows say how a value is stored. LoadId adds an id that outlasts the run, and
 * AskForDensity the screen's density on phones. The last functions pass wishes on to SDL and to
 * the C library's heap.
 */
#include "engine/platform/Device.h"

#include <SDL.h>
#include <fmt/format.h>
#include <sys/utsname.h>

#include <algorithm>
#include <charconv>
#include <filesystem>
#include <memory>
#include <optional>
#include <random>
#include <span>
#include <string_view>

#include "engine/Errors.h"
#include "engine/Log.h"
#include "engine/platform/AskDisk.h"
#include "engine/platform/Folders.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace Device {
namespace {

struct PlatformName {
  std::string_view name;
  Platform platform;
};
// FindRow compares these names exactly, so "android" is refused.
constexpr PlatformName kPlatforms[] = {
    {"Android", Platform::Android}, {"Ios", Platform::Ios},     {"Linux", Platform::Linux},
    {"Windows", Platform::Windows}, {"MacOs", Platform::MacOs}, {"WindowsStore", Platform::WindowsStore},
};

// ReadLanguage searches by code and FindRow by name. Rows with an empty name only add codes, as
// FindRow passes over them; the last three rows give names to languages that have no code here.
struct LanguageName {
  std::string_view code, name;
  Language language;
};
// clang-format off
constexpr LanguageName kLanguages[] = {
    {"af", "Afrikaans",  Language::Afrikaans},  {"ar", "Arabic",       Language::Arabic},
    {"eu", "Basque",     Language::Basque},     {"be", "Belarusian",   Language::Belarusian},
    {"bg", "Bulgarian",  Language::Bulgarian},  {"ca", "Catalan",      Language::Catalan},
    {"zh", "Chinese",    Language::Chinese},    {"cs", "Czech",        Language::Czech},
    {"da", "Danish",     Language::Danish},     {"nl", "Dutch",        Language::Dutch},
    {"en", "English",    Language::English},    {"et", "Estonian",     Language::Estonian},
    {"fo", "Faroese",    Language::Faroese},    {"fi", "Finnish",      Language::Finnish},
    {"fr", "French",     Language::French},     {"de", "German",       Language::German},
    {"el", "Greek",      Language::Greek},      {"he", "Hebrew",       Language::Hebrew},
    {"hu", "Hungarian",  Language::Hungarian},  {"is", "Icelandic",    Language::Icelandic},
    {"id", "Indonesian", Language::Indonesian}, {"it", "Italian",      Language::Italian},
    {"ja", "Japanese",   Language::Japanese},   {"ko", "Korean",       Language::Korean},
    {"lv", "Latvian",    Language::Latvian},    {"lt", "Lithuanian",   Language::Lithuanian},
    {"nb", "Norwegian",  Language::Norwegian},  {"pl", "Polish",       Language::Polish},
    {"pt", "Portuguese", Language::Portuguese}, {"ro", "Romanian",     Language::Romanian},
    {"ru", "Russian",    Language::Russian},    {"sr", "SerboCroatian", Language::SerboCroatian},
    {"sk", "Slovak",     Language::Slovak},     {"sl", "Slovenian",    Language::Slovenian},
    {"es", "Spanish",    Language::Spanish},    {"sv", "Swedish",      Language::Swedish},
    {"th", "Thai",       Language::Thai},       {"tr", "Turkish",      Language::Turkish},
    {"uk", "Ukrainian",  Language::Ukrainian},  {"vi", "Vietnamese",   Language::Vietnamese},
    // Other codes of the same languages.
    {"no", "",           Language::Norwegian},  {"nn", "",             Language::Norwegian},
    {"hr", "",           Language::SerboCroatian}, {"bs", "",          Language::SerboCroatian},
    {"",   "ChineseSimplified", Language::ChineseSimplified},
    {"",   "ChineseTraditional", Language::ChineseTraditional},
    {"",   "Unknown",    Language::Unknown},
};
// clang-format on

struct Preset {
  std::string_view name, facts;
};
// The facts go through SetFacts again, so a preset must not lead back to itself, or that would
// never end.
constexpr Preset kPresets[] = {
    {"phone", "platform=Android,screen=1280x720,dpi=320"},
    {"tablet", "platform=Android,screen=1280x800,dpi=213"},
    {"desktop", "platform=Windows,screen=1280x720,dpi=96"},
};

// ---- Reading the machine ----

Language ChineseOf(std::string_view country) {
  if (country == "CN" || country == "SG") return Language::ChineseSimplified;
  if (country == "TW" || country == "HK" || country == "MO") return Language::ChineseTraditional;
  return Language::Chinese;
}

Language ReadLanguage() {
  // Only the first, most wanted language is looked at. `code` and `country` point into this list,
  // so it has to live until the function returns.
  std::unique_ptr<SDL_Locale, void (*)(void*)> preferred(SDL_GetPreferredLocales(), SDL_free);
  if (!preferred || !preferred->language) return Language::English;
  std::string_view code = preferred->language, country = preferred->country ? preferred->country : "";
  // Comes before the table, which knows "zh" only as Chinese without a script.
  if (code == "zh") return ChineseOf(country);
  for (const LanguageName& row : kLanguages) {
    if (row.code == code) return row.language;
  }
  // "C" and "POSIX" are the locales of a system where no language was chosen.
  return code == "C" || code == "POSIX" ? Language::English : Language::Unknown;
}

// None on a PC, which presents itself as whatever it is told.
std::optional<Platform> PhonesPlatform() {
  // SDL writes "iOS", unlike the "Ios" in kPlatforms, so that table can't be used here.
  const std::string_view name = SDL_GetPlatform();
  if (name == "Android") return Platform::Android;
  if (name == "iOS") return Platform::Ios;
  return std::nullopt;
}

std::string RandomId() {
  std::random_device random;
  // Four numbers of 32 bits, each filled up with zeros to 8 digits, so an id has 32 characters
  // whatever the numbers are.
  return fmt::format("{:08x}{:08x}{:08x}{:08x}", random(), random(), random(), random());
}

// Made at the first call and never destroyed, so it can still be read while other static objects
// are torn down at the end of the program.
Facts& Current() {
  static auto& facts = *new Facts(ThisMachine());
  return facts;
}

// ---- Facts as text ----

int Number(std::string_view name, std::string_view text) {
  int number = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The whole text has to be the number: "", "12x", "+5" and what exceeds an int are refused by
  // the parsing, and "-5" by the last test.
  if (error != std::errc() || end != text.data() + text.size() || number < 0) {
    throw ArgumentError("text", fmt::format("{} is a whole number, not \"{}\"", name, text));
  }
  return number;
}

// Works for any table whose rows have a `name`. The answer refers to the table itself. An unknown
// name is an error that lists all the names it could have been.
template <typename Row, size_t n>
const Row& FindRow(const Row (&table)[n], std::string_view kind, std::string_view name) {
  std::string known;
  for (const Row& row : table) {
    if (row.name.empty()) continue;
    if (row.name == name) return row;
    known += fmt::format(" {}", row.name);
  }
  throw ArgumentError("text", fmt::format("There is no {} \"{}\". Known are:{}", kind, name, known));
}

void SetScreen(Facts& facts, std::string_view text) {
  // Split at the first "x"; a second one ends up in the height, where Number refuses it.
  size_t by = text.find('x');
  if (by == text.npos) throw ArgumentError("text", fmt::format("A screen is like 1280x720, not \"{}\"", text));
  facts.screenWidth = Number("The screen's width", text.substr(0, by));
  facts.screenHeight = Number("The screen's height", text.substr(by + 1));
}

void SetCutouts(Facts& facts, std::string_view text) {
  Edges& edges = facts.cutouts;
  // The order of the text is left, right, bottom, top: "40x0x0x20" sets 40 at the left and 20 at
  // the top. With fewer than four the text runs out, and Number refuses the empty rest.
  for (int* edge : {&edges.left, &edges.right, &edges.bottom, &edges.top}) {
    const size_t end = std::min(text.find('x'), text.size());
    *edge = Number("Each of four cutouts", text.substr(0, end));
    // The last number has no "x" behind it, so the step over it is limited to what is left.
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  if (!text.empty()) throw ArgumentError("text", "There are no more than four cutouts");
}

struct FactName {
  std::string_view name;
  void (*set)(Facts& facts, std::string_view value);
};
// clang-format off
constexpr FactName kFacts[] = {
    {"screen",      SetScreen},
    {"cutouts",     SetCutouts},
    {"dpi",         [](Facts& facts, std::string_view value) { facts.dpi = float(Number("dpi", value)); }},
    {"memory",      [](Facts& facts, std::string_view value) { facts.memoryMegabytes = Number("memory", value); }},
    {"processors",  [](Facts& facts, std::string_view value) { facts.processors = Number("processors", value); }},
    {"api",         [](Facts& facts, std::string_view value) { facts.apiLevel = Number("api", value); }},
    {"platform",    [](Facts& facts, std::string_view value) { facts.platform = FindRow(kPlatforms, "platform", value).platform; }},
    {"language",    [](Facts& facts, std::string_view value) { facts.language = FindRow(kLanguages, "language", value).language; }},
    {"model",       [](Facts& facts, std::string_view value) { facts.model = value; }},
    {"system",      [](Facts& facts, std::string_view value) { facts.system = value; }},
    {"id",          [](Facts& facts, std::string_view value) { facts.id = value; }},
    {"development", [](Facts& facts, std::string_view value) { facts.developmentBuild = Number("development", value); }},
};
// clang-format on

void SetFacts(Facts& facts, std::string_view text) {
  while (!text.empty()) {
    // Commas part the facts, so no value can contain one. Later facts win: "phone,dpi=400" ends
    // with 400, but "dpi=400,phone" with the 320 of the preset.
    std::string_view part = text.substr(0, text.find(','));
    text.remove_prefix(std::min(text.size(), part.size() + 1));
    // Only the first "=" counts, so "model=A=B" sets the model to "A=B". A part without one is the
    // name of a preset.
    size_t equals = part.find('=');
    if (equals != part.npos) {
      FindRow(kFacts, "fact", part.substr(0, equals)).set(facts, part.substr(equals + 1));
    } else {
      SetFacts(facts, FindRow(kPresets, "device", part).facts);
    }
  }
}

}  // namespace

const Facts& Get() {
  return Current();
}

// Writes into the same object, so references from Get stay valid and show the new facts. The id is
// replaced as well.
void Set(Facts facts) {
  Current() = std::move(facts);
}

void SetFromText(std::string_view text) {
  // Works on a copy: when a later part of the text is refused, the error leaves the current facts
  // as they were, not half changed.
  Facts facts = Current();
  SetFacts(facts, text);
  Set(std::move(facts));
}

void LoadId() {
  std::string& id = Current().id;
  // An id that was set before, for example by "id=..." in a text, is kept, and the file is neither
  // read nor written.
  if (!id.empty()) return;
  const std::filesystem::path path = Folders::Persistent() / "device-id";
  try {
    Bytes stored;
    // A read that fails once must not pass for a missing file, or the device would get a new id.
    // Only a file that is absent or empty leads to one.
    AskDisk([&] {
      if (Folders::Exists(path)) stored = Folders::ReadFile(path);
    });
    id.assign(reinterpret_cast<const char*>(stored.data()), stored.size());
    if (!id.empty()) return;
    id = RandomId();
    std::filesystem::create_directories(path.parent_path());
    Folders::ReplaceFile(path, std::as_bytes(std::span(id)));
  } catch (const std::runtime_error& error) {
    Log::Warning(fmt::format("The device has an id for this run only: {}", error.what()));
    id = RandomId();
  }
}

// Current is built from this, so nothing here may call Current or Get. On a PC only language,
// system and model are read, and the other facts keep the defaults of Facts.
Facts ThisMachine() {
  Facts facts;
  facts.language = ReadLanguage();
  utsname system{};
  if (uname(&system) == 0) {
    facts.system = fmt::format("{} {}", system.sysname, system.release);
    facts.model = fmt::format("{} {}", system.sysname, system.machine);
  }
  if (const auto phone = PhonesPlatform()) {
    facts.platform = *phone;
    facts.memoryMegabytes = SDL_GetSystemRAM();
    facts.processors = SDL_GetCPUCount();
#ifdef __ANDROID__
    facts.apiLevel = SDL_GetAndroidSDKVersion();
#endif
  }
  return facts;
}

void AskForDensity() {
  float dpi = 0;
  // SDL knows displays only while its video part runs. Before that, on a PC, or when the answer is
  // 0, the earlier value stays. What is read is the density along the diagonal of the first
  // display.
  if (PhonesPlatform() && SDL_GetDisplayDPI(0, &dpi, nullptr, nullptr) == 0 && dpi > 0) Current().dpi = dpi;
}

void SetOrientation(Orientation orientation) {
  // Every orientation but LandscapeLeft allows both landscape ones, so the picture may turn over
  // but is never upright.
  bool isLocked = orientation == Orientation::LandscapeLeft;
  SDL_SetHint(SDL_HINT_ORIENTATIONS, isLocked ? "LandscapeLeft" : "LandscapeLeft LandscapeRight");
}

void KeepScreenOn(bool on) {
  if (on) {
    SDL_DisableScreenSaver();
  } else {
    SDL_EnableScreenSaver();
  }
}

// With glibc, threads otherwise get more and more heaps of their own, each holding on to free
// memory. The limit doesn't take back heaps that exist already, so this belongs before the threads
// start. With other C libraries it does nothing.
void ShareHeaps() {
#ifdef __GLIBC__
  mallopt(M_ARENA_MAX, 2);
#endif
}

// Gives free pages of the heap back to the system, with glibc only. It has to walk through the
// heaps, which takes time, so it suits moments after much was freed.
void ReturnFreeMemory() {
#ifdef __GLIBC__
  malloc_trim(0);
#endif
}

}  // namespace Device

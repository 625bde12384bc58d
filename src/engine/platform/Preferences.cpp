#include "engine/platform/Preferences.h"

#include <fmt/format.h>

#include <charconv>
#include <chrono>
#include <cmath>
#include <filesystem>
#include <future>
#include <locale>
#include <map>
#include <optional>
#include <span>
#include <sstream>
#include <variant>

#include "engine/Errors.h"
#include "engine/Log.h"
#include "engine/platform/AskDisk.h"
#include "engine/platform/Folders.h"

// The file, with tabs between the three parts of a line:
//
//   Tarnwick preferences 1
//   int    ChunkLoadRadius   4
//   float  SoundValue        0.3
//   text   PlayerName        Ann
//   end
//
// In keys and texts a backslash stands before t, n, r and another backslash.

namespace Preferences {
namespace {

using Clock = std::chrono::steady_clock;
using Value = std::variant<int, float, std::string>;
using Values = std::map<std::string, Value, std::less<>>;

constexpr std::string_view kFirstLine = "Tarnwick preferences 1";
constexpr std::string_view kLastLine = "end";
constexpr auto kCalm = std::chrono::seconds(1);  // so that a slider being dragged costs one write
constexpr auto kRetry = std::chrono::seconds(10);

struct Store {
  Values values;
  std::filesystem::path file;
  std::optional<Clock::time_point> due;  // of the next write; none when the file has everything
  std::future<bool> writing;             // whether the write in the background succeeded
};

// ---- The file's text ----

std::string Escaped(std::string_view text) {
  std::string result;
  for (char c : text) {
    switch (c) {
      case '\\':
        result += "\\\\";
        break;
      case '\t':
        result += "\\t";
        break;
      case '\n':
        result += "\\n";
        break;
      case '\r':
        result += "\\r";
        break;
      default:
        result += c;
    }
  }
  return result;
}

std::optional<std::string> Unescaped(std::string_view text) {
  std::string result;
  for (size_t i = 0; i < text.size(); i++) {
    if (text[i] != '\\') {
      result += text[i];
      continue;
    }
    if (++i == text.size()) return {};
    switch (text[i]) {
      case '\\':
        result += '\\';
        break;
      case 't':
        result += '\t';
        break;
      case 'n':
        result += '\n';
        break;
      case 'r':
        result += '\r';
        break;
      default:
        return {};
    }
  }
  return result;
}

std::string Line(const std::string& key, const Value& value) {
  if (auto* number = std::get_if<int>(&value)) return fmt::format("int\t{}\t{}\n", Escaped(key), *number);
  if (auto* number = std::get_if<float>(&value)) {
    // "inf" and "nan" would not be read back: these end with the program.
    return std::isfinite(*number) ? fmt::format("float\t{}\t{}\n", Escaped(key), *number) : "";
  }
  return fmt::format("text\t{}\t{}\n", Escaped(key), Escaped(std::get<std::string>(value)));
}

std::string Text(const Values& values) {
  std::string text(kFirstLine);
  text += '\n';
  for (const auto& [key, value] : values) text += Line(key, value);
  return text.append(kLastLine) + '\n';
}

std::optional<Value> ParseValue(std::string_view kind, std::string_view text) {
  if (kind == "int") {
    int number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error == std::errc() && end == text.data() + text.size()) return number;
  } else if (kind == "float") {
    std::istringstream stream{std::string(text)};
    stream.imbue(std::locale::classic());
    double number = 0;  // as a float the tiniest would be an error to phones' libraries
    if (stream >> number && stream.peek() == EOF) return float(number);
  } else if (kind == "text") {
    if (auto plain = Unescaped(text)) return *plain;
  }
  return {};
}

// The values, or nothing when any part of the text is damaged.
std::optional<Values> Parse(std::string_view text) {
  auto nextLine = [&]() -> std::optional<std::string_view> {
    size_t end = text.find('\n');
    if (end == text.npos) return {};
    std::string_view line = text.substr(0, end);
    text.remove_prefix(end + 1);
    return line;
  };
  if (nextLine() != kFirstLine) return {};
  Values values;
  while (auto line = nextLine()) {
    if (line == kLastLine) return text.empty() ? std::optional(values) : std::nullopt;
    size_t first = line->find('\t');
    if (first == line->npos) return {};
    size_t second = line->find('\t', first + 1);
    if (second == line->npos) return {};
    auto key = Unescaped(line->substr(first + 1, second - first - 1));
    auto value = ParseValue(line->substr(0, first), line->substr(second + 1));
    if (!key || !value) return {};
    values[*key] = *value;
  }
  return {};
}

// ---- The file ----

void SetAside(const std::filesystem::path& file) {
  std::filesystem::path aside = file;
  aside.replace_extension(".damaged.txt");
  std::error_code error;
  std::filesystem::rename(file, aside, error);
  if (error) Folders::Fail("Cannot set the damaged preferences in " + file.string() + " aside", error);
  Log::Error(
      fmt::format("The preferences in {} are damaged. The game starts with defaults; the damaged file is now {}.",
                  file.string(), aside.string()));
}

Values ReadValues(const std::filesystem::path& file) {
  if (!Folders::Exists(file)) return {};
  const Bytes content = Folders::ReadFile(file);
  if (auto values = Parse({reinterpret_cast<const char*>(content.data()), content.size()})) return *values;
  SetAside(file);
  return {};
}

bool Write(const std::filesystem::path& file, const std::string& text) {
  try {
    Folders::ReplaceFile(file, std::as_bytes(std::span(text)));
    return true;
  } catch (const std::exception& error) {
    Log::Error(fmt::format("Preferences are not saved yet: {}", error.what()));
    return false;
  }
}

Store& LoadedStore() {
  static auto& store = *new Store;  // outlives static objects that still ask for values
  if (store.file.empty()) {
    const std::filesystem::path file = Folders::Persistent() / "preferences.txt";
    // What cannot be read must not count as empty: the next change would write over it.
    AskDisk([&] { store.values = ReadValues(file); });
    store.file = file;
  }
  return store;
}

void WaitForBackground(Store& store) {
  if (store.writing.valid() && !store.writing.get()) store.due = Clock::now() + kRetry;
}

// ---- Values ----

template <typename T>
const T* Find(std::string_view key) {
  const Values& values = LoadedStore().values;
  auto found = values.find(key);
  return found == values.end() ? nullptr : std::get_if<T>(&found->second);
}

void Changed(Store& store) {
  if (!store.due) store.due = Clock::now() + kCalm;
}

void Set(std::string_view key, Value value) {
  Store& store = LoadedStore();
  auto found = store.values.find(key);
  if (found == store.values.end()) {
    store.values.emplace(key, std::move(value));
  } else if (found->second != value) {
    found->second = std::move(value);
  } else {
    return;
  }
  Changed(store);
}

}  // namespace

int GetInt(std::string_view key, int otherwise) {
  const int* value = Find<int>(key);
  return value ? *value : otherwise;
}

float GetFloat(std::string_view key, float otherwise) {
  const float* value = Find<float>(key);
  return value ? *value : otherwise;
}

std::string GetText(std::string_view key, std::string_view otherwise) {
  const std::string* value = Find<std::string>(key);
  return value ? *value : std::string(otherwise);
}

void SetInt(std::string_view key, int value) {
  Set(key, value);
}
void SetFloat(std::string_view key, float value) {
  Set(key, value);
}
void SetText(std::string_view key, std::string_view value) {
  Set(key, std::string(value));
}

bool Has(std::string_view key) {
  return LoadedStore().values.contains(key);
}

void Delete(std::string_view key) {
  Store& store = LoadedStore();
  auto found = store.values.find(key);
  if (found == store.values.end()) return;
  store.values.erase(found);
  Changed(store);
}

bool Flush() {
  Store& store = LoadedStore();
  WaitForBackground(store);
  if (!store.due) return true;
  const bool isWritten = Write(store.file, Text(store.values));
  isWritten ? store.due.reset() : void(store.due = Clock::now() + kRetry);
  return isWritten;
}

void SaveIfDue() {
  Store& store = LoadedStore();
  if (store.writing.valid()) {
    if (store.writing.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
    WaitForBackground(store);
  }
  if (!store.due || Clock::now() < *store.due) return;
  store.due.reset();
  store.writing = std::async(std::launch::async, Write, store.file, Text(store.values));
}

void Load() {
  Store& store = LoadedStore();
  WaitForBackground(store);
  store.due.reset();
  store.file.clear();
  LoadedStore();
}

}  // namespace Preferences

// A value that outlives the program: read from memory, written to memory and preferences at once.
//
//   inline Setting<bool> Autojump{"Autojump", true};
//   if (OptionsStorage::Autojump()) ...
//   OptionsStorage::Autojump.Set(false);
//
// Loaded with all others when the game starts. Numbers and flags may be read on any thread; all else belongs to the
// main thread.
#pragma once

#include <atomic>
#include <cstdint>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

bool IsPreferenceStored(const char* key);
// How values are stored: a flag as 1 or 0, a list of numbers with "-" between them.
bool ReadPreference(const char* key, bool otherwise);
int ReadPreference(const char* key, int otherwise);
float ReadPreference(const char* key, float otherwise);
std::string ReadPreference(const char* key, const std::string& otherwise);
std::vector<int64_t> ReadPreference(const char* key, const std::vector<int64_t>& otherwise);

void WritePreference(const char* key, bool value);
void WritePreference(const char* key, int value);
void WritePreference(const char* key, float value);
void WritePreference(const char* key, const std::string& value);
void WritePreference(const char* key, const std::vector<int64_t>& value);

class SettingBase {
 public:
  SettingBase(const SettingBase&) = delete;
  SettingBase& operator=(const SettingBase&) = delete;

  virtual void Load() = 0;
  static void LoadAll();

 protected:
  SettingBase();
  ~SettingBase() = default;
};

template <typename T>
class Setting : public SettingBase {
 public:
  struct Rules {
    T (*loaded)(T);     // what to make of a stored value
    T (*limited)(T);    // and of one that is set
    void (*written)();  // tells others
  };

  // The key must be a literal.
  Setting(const char* key, T otherwise, Rules rules = {})
      : _key(key), _otherwise(otherwise), _rules(rules), _value(std::move(otherwise)) {}

  std::conditional_t<std::is_arithmetic_v<T>, T, const T&> operator()() const { return _value; }

  // When it cannot be written, which throws, the value stays.
  void Set(T value) {
    if (_rules.limited) value = _rules.limited(std::move(value));
    Write(value);
    _value = std::move(value);
    if (_rules.written) _rules.written();
  }

  // For this run only.
  void Hold(T value) { _value = std::move(value); }
  // False until it is set for the first time.
  bool IsStored() const { return IsPreferenceStored(_key); }

  void Load() override {
    T value = Read();
    _value = _rules.loaded ? _rules.loaded(std::move(value)) : std::move(value);
  }

 protected:
  virtual T Read() const { return ReadPreference(_key, _otherwise); }
  virtual void Write(const T& value) const { WritePreference(_key, value); }

  const char* const _key;

 private:
  T _otherwise;
  Rules _rules;
  std::conditional_t<std::is_arithmetic_v<T>, std::atomic<T>, T> _value;
};

#include "core/settings/Setting.h"

#include "core/text/StringUtils.h"
#include "engine/platform/Preferences.h"

namespace {

std::vector<SettingBase*>& All() {
  static std::vector<SettingBase*> all;
  return all;
}

}  // namespace

SettingBase::SettingBase() {
  All().push_back(this);
}

void SettingBase::LoadAll() {
  for (SettingBase* setting : All()) setting->Load();
}

bool IsPreferenceStored(const char* key) {
  return Preferences::Has(key);
}

bool ReadPreference(const char* key, bool otherwise) {
  return Preferences::GetInt(key, otherwise) == 1;
}
int ReadPreference(const char* key, int otherwise) {
  return Preferences::GetInt(key, otherwise);
}
float ReadPreference(const char* key, float otherwise) {
  return Preferences::GetFloat(key, otherwise);
}
std::string ReadPreference(const char* key, const std::string& otherwise) {
  return Preferences::GetText(key, otherwise);
}
std::vector<int64_t> ReadPreference(const char* key, const std::vector<int64_t>& otherwise) {
  return StringUtils::FromHyphenSeparatedStringToList(
      Preferences::GetText(key, StringUtils::ToHyphenSeparatedString(otherwise)));
}

void WritePreference(const char* key, bool value) {
  Preferences::SetInt(key, value);
}
void WritePreference(const char* key, int value) {
  Preferences::SetInt(key, value);
}
void WritePreference(const char* key, float value) {
  Preferences::SetFloat(key, value);
}
void WritePreference(const char* key, const std::string& value) {
  Preferences::SetText(key, value);
}
void WritePreference(const char* key, const std::vector<int64_t>& value) {
  Preferences::SetText(key, StringUtils::ToHyphenSeparatedString(value));
}

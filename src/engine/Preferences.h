// Small values that outlive the program, by key. A value set is read back at once; the file is replaced as a whole soon
// after a change, on Flush, when the program pauses and when it quits. Main thread only.
#pragma once

#include <string>
#include <string_view>

namespace Preferences {

int GetInt(std::string_view key, int otherwise = 0);
float GetFloat(std::string_view key, float otherwise = 0);
std::string GetText(std::string_view key, std::string_view otherwise = "");

void SetInt(std::string_view key, int value);
void SetFloat(std::string_view key, float value);
void SetText(std::string_view key, std::string_view value);

bool Has(std::string_view key);
void Delete(std::string_view key);
void Flush();

}  // namespace Preferences

// Small values that outlive the program, by key. A value set is read back at once; the file is replaced as a whole soon
// after a change, on Flush, when the program pauses and when it quits. Main thread only.
//
// The file is `preferences.txt` in Folders::Persistent, one value a line. One that is damaged is set aside under
// another name, and the program starts with defaults. While one cannot be read, every call here is an IoError, so that
// nothing is written over it.
#pragma once

#include <string>
#include <string_view>

namespace Preferences {

// `otherwise` is the answer for a key that is missing or holds a value of another kind.
int GetInt(std::string_view key, int otherwise = 0);
float GetFloat(std::string_view key, float otherwise = 0);
std::string GetText(std::string_view key, std::string_view otherwise = "");

void SetInt(std::string_view key, int value);
void SetFloat(std::string_view key, float value);
void SetText(std::string_view key, std::string_view value);

bool Has(std::string_view key);
void Delete(std::string_view key);

// Returns when all values are on the disk. False when that refuses them: then they are tried again later.
bool Flush();

// ---- For the engine ----

// Once a frame: writes in the background what changed a second ago.
void SaveIfDue();
// Forgets what is in memory and reads the file again; the first use does it by itself.
void Load();

}  // namespace Preferences

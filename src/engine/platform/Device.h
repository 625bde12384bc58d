// What the program runs on. Each fact can be set on the command line, so that a phone's and a tablet's layouts run on a
// PC; by default the PC presents itself as an Android phone with the window's size, of which only language, model and
// system are the machine's own.
#pragma once

#include <string>
#include <string_view>

namespace Device {

enum class Platform { Android, Ios, Linux, Windows, MacOs, WindowsStore };
// clang-format off
enum class Language {
  Afrikaans, Arabic, Basque, Belarusian, Bulgarian, Catalan, Chinese, Czech, Danish, Dutch, English, Estonian, Faroese,
  Finnish, French, German, Greek, Hebrew, Hungarian, Icelandic, Indonesian, Italian, Japanese, Korean, Latvian,
  Lithuanian, Norwegian, Polish, Portuguese, Romanian, Russian, SerboCroatian, Slovak, Slovenian, Spanish, Swedish,
  Thai, Turkish, Ukrainian, Vietnamese, ChineseSimplified, ChineseTraditional, Unknown
};
// clang-format on
enum class Orientation { LandscapeLeft, AutoRotation };

struct Edges {
  int left = 0, right = 0, bottom = 0, top = 0;
};

struct Facts {
  Platform platform = Platform::Android;
  int screenWidth = 1280, screenHeight = 720;  // pixels
  Edges cutouts;                               // pixels that a camera or a round corner takes; SDL knows none
  float dpi = 320;
  int memoryMegabytes = 3072;
  int processors = 8;
  int apiLevel = 30;
  Language language = Language::English;
  std::string model, system;
  std::string id;  // proves who owns a wallet or a room: never log it
  bool developmentBuild = false;
};

const Facts& Get();
void Set(Facts facts);

// Facts as written on the command line, one or several between commas; the rest stays as it is:
//   "phone"  "tablet"  "desktop"                        whole devices, each with its screen
//   "screen=1280x800,dpi=213,memory=512,processors=2"   also platform, api, language, model, system, id, development
//   "cutouts=90x90x0x0"                                 at the left, the right, the bottom and the top
// Platforms and languages go by their names above. Anything else is an ArgumentError that says what is possible.
void SetFromText(std::string_view text);

// Unless an id was given: takes the one in the data folder, which the first start makes up. So two folders are two
// players.
void LoadId();

// ---- The machine itself ----

// What Get begins with. A phone tells all but its density.
Facts ThisMachine();
// That comes when the window is open.
void AskForDensity();

void SetOrientation(Orientation orientation);
void KeepScreenOn(bool on);

// Before the first thread starts: all of them share two heaps, else each short-lived one leaves a half-empty one
// behind.
void ShareHeaps();
// Hands the memory that is free back to the system; the C library would keep the most that was ever needed.
void ReturnFreeMemory();

}  // namespace Device

// What the program runs on. Each fact can be set on the command line, so that a phone's and a tablet's layouts run on a
// PC; by default the PC presents itself as an Android phone with the window's size.
#pragma once

#include <string>

namespace Device {

enum class Platform { Android, Ios, Linux, Windows, MacOs, WindowsStore };
enum class Language {
  Afrikaans, Arabic, Basque, Belarusian, Bulgarian, Catalan, Chinese, Czech, Danish, Dutch, English, Estonian, Faroese,
  Finnish, French, German, Greek, Hebrew, Hungarian, Icelandic, Indonesian, Italian, Japanese, Korean, Latvian,
  Lithuanian, Norwegian, Polish, Portuguese, Romanian, Russian, SerboCroatian, Slovak, Slovenian, Spanish, Swedish,
  Thai, Turkish, Ukrainian, Vietnamese, ChineseSimplified, ChineseTraditional, Unknown
};
enum class Orientation { LandscapeLeft, AutoRotation };

struct Facts {
  Platform platform = Platform::Android;
  int screenWidth = 1280, screenHeight = 720;  // pixels
  float dpi = 320;
  int memoryMegabytes = 3072;
  int processors = 8;
  int apiLevel = 30;
  Language language = Language::English;
  std::string model, id;
  bool developmentBuild = false;
};

const Facts& Get();
void Set(Facts facts);

void SetOrientation(Orientation orientation);
void KeepScreenOn(bool on);

}  // namespace Device

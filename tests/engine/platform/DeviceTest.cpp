/*
 * Checks where the facts about the device come from: the machine itself, a text from the command
 * line, or a file in the data folder that holds the id. SDL's questions about platform and density
 * are answered by functions defined here, so that one PC can play each kind of machine. The facts
 * are shared by the whole process, so each test keeps a copy and puts it back at its end.
 */
#include "engine/platform/Device.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <string_view>

#include "engine/Errors.h"
#include "engine/Log.h"
#include "support/TemporaryFolder.h"

// These stand in front of SDL's.
static const char* platform = "Linux";
const char* SDL_GetPlatform() {
  return platform;
}
// Zero is SDL's sign of success; without it the density would not count as known.
int SDL_GetDisplayDPI(int, float* dpi, float*, float*) {
  *dpi = 420;
  return 0;
}

TEST(Device, APhoneKnowsWhatItIsAndAPcIsWhateverItIsTold) {
  // The second variable holds the defaults, which a PC is expected to report instead of its own
  // hardware.
  const Device::Facts before = Device::Get(), standard;
  for (const char* name : {"Linux", "Android", "iOS"}) {
    // The assignment switches the platform and names it in failure messages at once.
    SCOPED_TRACE(platform = name);
    const bool isPhone = std::string_view(name) != "Linux";
    const Device::Facts facts = Device::ThisMachine();
    EXPECT_EQ(facts.memoryMegabytes, isPhone ? SDL_GetSystemRAM() : standard.memoryMegabytes);
    EXPECT_EQ(facts.processors, isPhone ? SDL_GetCPUCount() : standard.processors);
    EXPECT_EQ(facts.platform == Device::Platform::Ios, std::string_view(name) == "iOS");

    Device::Set(facts);
    // The density is asked for separately and goes into the facts that were just set; on Linux the
    // default has to survive the question.
    Device::AskForDensity();
    EXPECT_EQ(Device::Get().dpi, isPhone ? 420 : standard.dpi);
  }
  platform = "Linux";
  Device::Set(before);
}

TEST(Device, TakesItsFactsFromTheCommandLine) {
  const Device::Facts before = Device::Get();
  EXPECT_EQ(before.platform, Device::Platform::Android);

  // A bare word sets a group of facts, here height and density, and the pairs after it set single
  // ones. What is not mentioned keeps its value, as the processors show.
  Device::SetFromText("tablet,memory=512,language=ChineseTraditional");
  EXPECT_EQ(Device::Get().screenHeight, 800);
  EXPECT_EQ(Device::Get().dpi, 213);
  EXPECT_EQ(Device::Get().memoryMegabytes, 512);
  EXPECT_EQ(Device::Get().language, Device::Language::ChineseTraditional);
  EXPECT_EQ(Device::Get().processors, before.processors);

  for (const char* text : {"toaster", "screen=wide", "screen=1280", "dpi=", "dpi=-1", "cutouts=90", "cutouts=1x2x3x4x5",
                           "memory=1x", "language=Elvish"}) {
    EXPECT_THROW(Device::SetFromText(text), ArgumentError) << text;
  }
  EXPECT_EQ(Device::Get().dpi, 213) << "a mistake changes nothing";
  Device::Set(before);
}

TEST(Device, HasAnIdForEachDataFolderUnlessOneIsGiven) {
  const Device::Facts before = Device::Get();
  // Plays a start of the program: an empty id makes LoadId look into the data folder, a given one
  // is kept.
  const auto idAtStart = [](const char* given) {
    Device::SetFromText(given);
    Device::LoadId();
    return Device::Get().id;
  };
  TemporaryFolder folder;
  const std::string first = idAtStart("id=");
  EXPECT_EQ(first.size(), 32u);
  EXPECT_EQ(idAtStart("id=mine"), "mine");
  EXPECT_EQ(idAtStart("id="), first);

  // A disk that fails once makes nobody a stranger to his own rooms.
  const std::filesystem::path file = folder / "device-id", aside = folder / "aside";
  std::filesystem::rename(file, aside);
  std::filesystem::create_symlink("/proc/self/mem", file);  // every read of its beginning fails
  // The log entry about the failed read is the cue to put the real file back over the link, so the
  // next try finds the old id.
  const Subscription mending = Log::Written.Subscribe(
      [&](Log::Kind, const std::string&, const std::string&) { std::filesystem::rename(aside, file); });
  EXPECT_EQ(idAtStart("id="), first);

  TemporaryFolder other;
  EXPECT_NE(idAtStart("id="), first);
  Device::Set(before);
}

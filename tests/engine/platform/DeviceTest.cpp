#include "engine/platform/Device.h"

#include <gtest/gtest.h>

#include "engine/Errors.h"
#include "support/TemporaryFolder.h"

TEST(Device, TakesItsFactsFromTheCommandLine) {
  const Device::Facts before = Device::Get();
  EXPECT_EQ(before.platform, Device::Platform::Android);

  Device::SetFromText("tablet,memory=512,language=ChineseTraditional");
  EXPECT_EQ(Device::Get().screenHeight, 800);
  EXPECT_EQ(Device::Get().dpi, 213);
  EXPECT_EQ(Device::Get().memoryMegabytes, 512);
  EXPECT_EQ(Device::Get().language, Device::Language::ChineseTraditional);
  EXPECT_EQ(Device::Get().processors, before.processors);

  for (const char* text : {"toaster", "screen=wide", "screen=1280", "dpi=", "dpi=-1", "memory=1x", "language=Elvish"}) {
    EXPECT_THROW(Device::SetFromText(text), ArgumentError) << text;
  }
  EXPECT_EQ(Device::Get().dpi, 213) << "a mistake changes nothing";
  Device::Set(before);
}

TEST(Device, HasAnIdForEachDataFolderUnlessOneIsGiven) {
  const Device::Facts before = Device::Get();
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
  TemporaryFolder other;
  EXPECT_NE(idAtStart("id="), first);
  Device::Set(before);
}

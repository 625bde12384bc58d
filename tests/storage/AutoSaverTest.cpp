#include "storage/AutoSaver.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <future>
#include <thread>

#include "engine/Engine.h"
#include "engine/Errors.h"
#include "engine/ExitCode.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Texture.h"
#include "engine/platform/Device.h"
#include "engine/platform/Input.h"
#include "engine/scene/SceneObject.h"
#include "storage/ScreenShot.h"
#include "support/TemporaryFolder.h"

TEST(AutoSaver, SavesEvery20SecondsUnlessItStillDoes) {
  Engine::Start({.output = Graphics::Output::Nothing, .isSimulated = true});
  std::vector<std::promise<void>> saves;
  bool isDiskFast = false;
  auto& saver = SceneObject::Create("Saver").Add<AutoSaver>([&] {
    std::promise<void>& save = saves.emplace_back();
    if (isDiskFast) save.set_value();
    return save.get_future().share();
  });
  std::string failure;
  Subscription failed = saver.Failed.Subscribe([&](const std::exception& error) { failure = error.what(); });
  const auto wait = [](int seconds) {
    for (int frame = 0; frame < 60 * seconds; frame++) Engine::RunFrame();
  };
  wait(19);
  EXPECT_EQ(saves.size(), 0u);
  wait(2);
  EXPECT_EQ(saves.size(), 1u);
  wait(20);
  EXPECT_EQ(saves.size(), 1u);

  saves[0].set_exception(std::make_exception_ptr(DiskFullError("The disk is full")));
  wait(1);
  EXPECT_EQ(failure, "The disk is full");
  wait(20);
  EXPECT_EQ(saves.size(), 2u);

  saves[1].set_value();
  saver.SetTimerRunning(false);
  wait(50);
  EXPECT_EQ(saves.size(), 2u);
  isDiskFast = true;
  Input::PauseChanged.Raise(true);
  EXPECT_EQ(saves.size(), 3u);
  Input::PauseChanged.Raise(false);
  Engine::Stop();
  EXPECT_EQ(saves.size(), 4u);
  EXPECT_EQ(ExitCode::Get(), 0);
}

TEST(AutoSaver, EndsTheProgramWithAnErrorWhenTheLastSaveFails) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const auto quitWithAFullDisk = [] {
    Engine::Start({.output = Graphics::Output::Nothing, .isSimulated = true});
    SceneObject::Create("Saver").Add<AutoSaver>(
        [] { return std::async(std::launch::async, [] { throw DiskFullError("Cannot write a file"); }).share(); });
    Engine::RunFrame();
    Engine::Stop();
    std::fflush(stderr);
    std::_Exit(ExitCode::Get());
  };
  EXPECT_EXIT(quitWithAFullDisk(), testing::ExitedWithCode(1), "The world was not saved. Your device is full");
}

TEST(AutoSaver, IsDoneBeforeTheProgramRests) {
  Engine::Start({.output = Graphics::Output::Nothing, .isSimulated = true});
  std::atomic<int> written = 0;
  SceneObject::Create("Saver").Add<AutoSaver>([&] {
    return std::async(std::launch::async,
                      [&] {
                        std::this_thread::sleep_for(std::chrono::milliseconds(50));
                        ++written;
                      })
        .share();
  });
  Engine::RunFrame();
  Input::PauseChanged.Raise(true);
  EXPECT_EQ(written, 1);
  Input::PauseChanged.Raise(false);
  EXPECT_EQ(written, 1);
  Engine::Stop();
}

TEST(ScreenShot, IsShapedLikeTheScreen) {
  TemporaryFolder folder;
  for (auto [width, height, expected] : {std::tuple(1920, 1080, 910), {2048, 1536, 682}}) {
    Device::Facts facts = Device::Get();
    facts.screenWidth = width;
    facts.screenHeight = height;
    Device::Set(facts);
    Engine::Start({.output = Graphics::Output::Memory, .isSimulated = true});
    auto& camera = SceneObject::Create("Eye").Add<Camera>(Renderer::Layer::World);
    TakeScreenShot(camera, folder / "Saved/Creative/screen.png");
    const auto picture = Texture::FromPicture(Folders::ReadFile(folder / "Saved/Creative/screen.png"));
    EXPECT_EQ(picture->Width(), expected);
    EXPECT_EQ(picture->Height(), 512);
    Engine::Stop();
  }
  Device::Set({});
}

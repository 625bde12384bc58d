/*
 * Starts the whole program in processes of their own, where each test judges it by its exit code
 * and by what it writes to stderr. Start uses a temporary data folder and no picture output, and
 * RunGuarded turns an error into a message.
 */
#include "frontend/Application.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "core/settings/Constants.h"
#include "core/settings/OnlineSettings.h"
#include "engine/Errors.h"
#include "engine/animation/Clip.h"
#include "engine/drawing/Texture.h"
#include "engine/scene/Scenes.h"
#include "frontend/DataFolderLock.h"
#include "frontend/menu/EulaWnd.h"
#include "game/Game.h"
#include "support/ScriptedPeer.h"
#include "support/ScriptedServices.h"
#include "support/TemporaryFolder.h"

namespace {

// Each start is that of a program of its own.
struct ApplicationDeathTest : testing::Test {
  void Start() const {
    StartApplication({.data = folder / ""}, {.output = Graphics::Output::Nothing, .isSimulated = true},
                     ScriptedServices().All());
  }
  TemporaryFolder folder;
};

TEST_F(ApplicationDeathTest, KeepsOutOfTheDataFolderOfAnotherCopy) {
  const auto tryToStart = [this] {
    const bool hasStarted = RunGuarded([this] { Start(); });
    // _Exit does not flush, and the message that the test looks for could be lost.
    std::fflush(stderr);
    std::_Exit(hasStarted ? 0 : 1);
  };
  {
    // Held by the test itself while its child process tries to start. The second try comes after
    // this scope, when the folder is free again.
    const DataFolderLock otherCopy(folder / "");
    EXPECT_EXIT(tryToStart(), testing::ExitedWithCode(1), "Another copy.*--data");
  }
  EXPECT_EXIT(tryToStart(), testing::ExitedWithCode(0), "");
}

// A request that was waited for would hold the program for 5 s or more.
TEST_F(ApplicationDeathTest, ShowsItsMenuAndEndsWhileTheServerIsSilent) {
  const auto play = [this] {
    static ScriptedListener silent;
    Start();
    // Set before the first scene is loaded, so that its requests go to the listener that does not
    // answer.
    OnlineSettings::Set(OnlineSettings::Web, "http://127.0.0.1:" + std::to_string(silent.Port()));
    LoadFirstScene({});
    for (int frame = 0; frame < 3; frame++) Engine::RunFrame();
    if (!Scenes::FindOnly<EulaWnd>()) std::_Exit(1);
    // The program must end with a request still open, so wait until one has come in.
    DeliverUntil([] { return silent.HasCaller(); });
    // If stopping takes 2 s, the signal ends the process, and the exit code 0 is missed.
    alarm(2);
    Engine::Stop();
    std::exit(0);
  };
  EXPECT_EXIT(play(), testing::ExitedWithCode(0), "");
}

TEST_F(ApplicationDeathTest, NamesAMissingAssetAndStops) {
  const auto play = [this](auto load) {
    Start();
    RunGuarded(load);
    // Reached only if the missing asset did not stop the program, so 0 means failure here.
    std::_Exit(0);
  };
  EXPECT_EXIT(play([] { Texture::FromAsset("textures/none.png"); }), testing::ExitedWithCode(1), "textures/none.png");
  EXPECT_EXIT(play([] { ClipSet::FromAsset("clips/none.txt"); }), testing::ExitedWithCode(1), "clips/none.txt");
}

}  // namespace

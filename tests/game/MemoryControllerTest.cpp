/*
 * Plays several runs of the program within one test to see how MemoryController judges the end of
 * the last one. What a run leaves in the preferences is loaded by the next, and an end in front
 * without OnQuit counts as a crash, which is reported and shrinks the view distance.
 */
#include "game/MemoryController.h"

#include "core/settings/Globals.h"
#include "engine/platform/Input.h"
#include "engine/scene/SceneObject.h"
#include "services/reports/AnalyticsWrapper.h"
#include "support/ServicesTest.h"

namespace {

class MemoryControllerTest : public ServicesTest {
 protected:
  MemoryControllerTest() {
    OptionsStorage::IsApplicationStarted.Set(false);
    OptionsStorage::ChunkletLookRadius.Set(4);
    // A key and a session are set up first, so that events reach the fake phone, where Sent counts
    // them.
    OnlineSettings::Set(OnlineSettings::AnalyticsKey, "key");
    AnalyticsWrapper::StartSession();
  }
  ~MemoryControllerTest() override { OptionsStorage::ChunkletLookRadius.Set(4); }

  // The program starts again, with what is on the disk. Answers the radii that the menu would tell of.
  std::string Restart() {
    MemoryController::Instance().Object().Destroy();
    Preferences::Load();
    OptionsStorage::IsApplicationStarted.Load();
    std::string told;
    MemoryController& memory = MemoryController::Instance();
    const Subscription menu =
        memory.ViewDistanceReduced.Subscribe([&](int from, int to) { told += fmt::format("{} to {}", from, to); });
    memory.CheckLastRun();
    // Must add nothing to the text; a second reduction would make it longer than the "4 to 3" that
    // the tests expect.
    memory.CheckLastRun();  // back in the menu after a game
    return told;
  }

  int Sent(const std::string& name) {
    const auto& events = phone.analytics->events;
    return int(std::count_if(events.begin(), events.end(), [&](const auto& event) { return event.first == name; }));
  }
};

}  // namespace

// The third crash is still reported, hence three events, but a radius of 2 is kept and the menu
// tells nothing.
TEST_F(MemoryControllerTest, ARunThatEndsInFrontCostsOneRingOfLandDownToTwo) {
  EXPECT_EQ(Restart(), "4 to 3");
  EXPECT_EQ(Restart(), "3 to 2");
  EXPECT_EQ(Restart(), "");
  EXPECT_EQ(OptionsStorage::ChunkletLookRadius(), 2);
  EXPECT_EQ(Sent("ApplicationCrashedLastTime"), 3);
}

TEST_F(MemoryControllerTest, NeitherAnOrderlyEndNorOneInTheBackgroundIsACrash) {
  MemoryController::Instance().OnQuit();
  EXPECT_EQ(Restart(), "");
  Input::PauseChanged.Raise(true);
  EXPECT_EQ(Restart(), "");
  // Focus lost and regained puts the program in front again, so the same kind of end now counts.
  Input::FocusChanged.Raise(false);
  Input::FocusChanged.Raise(true);
  EXPECT_EQ(Restart(), "4 to 3");
}

TEST_F(MemoryControllerTest, TwoWarningsInOneGameAreOneReport) {
  for (int game = 1; game <= 2; ++game) {
    // Lives for one round of the loop, as for one game. Two warnings in each round give totals of
    // 1 and then 2.
    const Subscription playing = MemoryController::Instance().ReportNextWarning();
    Input::MemoryRanLow.Raise();
    Input::MemoryRanLow.Raise();
    EXPECT_EQ(Sent("MemoryWarning"), game);
  }
}

/*
 * Plays small journeys in a simulated engine that draws nothing, and checks both the verdict and
 * the log. The fixture starts the engine and adds steps and values of its own. Its Play writes the
 * text to trip.txt, empties the collected log and hands the file to Journey::Play, so the checks
 * that follow see the messages of the latest run alone. The engine runs on between two plays of
 * one test, so what the first leaves behind, such as a game that has ended, is still there for the
 * second.
 */
#include "driver/Journey.h"

#include <gmock/gmock.h>

#include <fstream>

#include "engine/Engine.h"
#include "engine/Errors.h"
#include "engine/Log.h"
#include "engine/platform/Input.h"
#include "engine/scene/SceneObject.h"
#include "support/TemporaryFolder.h"

using testing::HasSubstr;

namespace {

class JourneyTest : public testing::Test {
 protected:
  JourneyTest() {
    Engine::Start({.output = Graphics::Output::Nothing, .isSimulated = true});
    Journey::AddValue("height", [](Journey::Words& words) { return words.NextPoint().y; });
    Journey::AddValue("touches", [this](Journey::Words&) { return _touches; });
    Journey::AddStep("break down", [](Journey::Words&) {
      struct Broken : Component {
        void OnFrame() override { throw Error("Broken"); }
      };
      SceneObject::Create("Broken").Add<Broken>();
    });
    Journey::AddStep("count touches",
                     [this](Journey::Words&) { SceneObject::Create("Counter").Add<Counter>(_touches); });
  }
  // This body runs before the members are destroyed, so _touches and _log still exist while the
  // engine stops.
  ~JourneyTest() override { Engine::Stop(); }

  bool Play(const std::string& text) {
    // The unnamed stream closes at the end of this statement, so the text is on disk before the
    // journey is read.
    std::ofstream(_folder / "trip.txt") << text;
    _log.clear();
    return Journey::Play(_folder / "trip.txt", _folder.Path());
  }

  // Adds up the fingers seen at each input call, so one finger held through three calls counts 3.
  struct Counter : Component {
    explicit Counter(int& sum) : touches(sum) {}
    void OnInput() override { touches += int(Input::Touches().size()); }
    int& touches;
  };

  int _touches = 0;
  std::string _log;
  // Declared after _log and so destroyed before it, since the callback appends to that string.
  Subscription _listening = Log::Written.Subscribe(
      [this](Log::Kind, const std::string& message, const std::string&) { _log += message + "\n"; });
  TemporaryFolder _folder;
};

}  // namespace

TEST_F(JourneyTest, HoldsWhenEveryExpectationDoes) {
  EXPECT_TRUE(
      Play("# comment\n\nwait 2 frames  # and another\nexpect height 1 2.5 3 = 2.5\nexpect height 0 3 0 > 2\n"
           "expect height 0 3 0 != 4\nexpect has object Nobody = false\nwait until frame > 5"))
      << _log;
  // One finger dragged over 5 frames must be counted 7 times in all.
  EXPECT_TRUE(Play("count touches\ndrag 100 100 to 200 100 in 5 frames\nexpect touches = 7")) << _log;
}

TEST_F(JourneyTest, NamesTheLineThatFailed) {
  for (const auto& [text, message] : std::vector<std::pair<std::string, std::string>>{
           {"wait 1 frame\nexpect height 0 7 0 = 8", "trip.txt:2: Expected height 0 7 0 = 8, but it is 7"},
           {"expect height 0 7 0 < seven", "trip.txt:1: \"7\" and \"seven\" are not both numbers"},
           {"\ndance", "trip.txt:2: There is no step \"dance\""},
           {"expect luck = 1", "There is no value \"luck = 1\""},
           {"wait 3 apples", "trip.txt:1: Time passes in frames, seconds or minutes, not in apples"},
           {"touch 1", "trip.txt:1: The line ends too early"},
           {"wheel 1 2", "trip.txt:1: What does \"2\" mean here?"},
           {"break down\nwait 1 frame", "Error: Broken"}}) {
    EXPECT_FALSE(Play(text)) << text;
    EXPECT_THAT(_log, HasSubstr(message));
  }
  EXPECT_FALSE(Journey::Play(_folder / "missing.txt", _folder.Path()));
}

TEST_F(JourneyTest, HearsOfWhatGoesWrongWhileTheGameEnds) {
  Journey::AddStep("end badly", [](Journey::Words&) {
    struct Clumsy : Component {
      void OnQuit() override { throw Error("Dropped"); }
    };
    SceneObject::Create("Clumsy").Add<Clumsy>();
  });
  // The play itself still succeeds, because OnQuit throws only when the engine stops. The failure
  // count has to rise after the last line.
  EXPECT_TRUE(Play("end badly\nwait 1 frame"));
  Engine::Stop();
  EXPECT_EQ(Journey::CountFailures(), 1);
  // The fixture's destructor stops an engine, so one has to run again.
  Engine::Start({.output = Graphics::Output::Nothing, .isSimulated = true});
}

TEST_F(JourneyTest, AGameThatEndsTooEarlyHasFailed) {
  Journey::AddStep("quit", [](Journey::Words&) { Engine::Quit(); });
  EXPECT_FALSE(Play("expect the end"));
  EXPECT_TRUE(Play("quit\n\nexpect the end  # by itself\n")) << _log;
  // The engine was not started anew after "quit", so already the first line fails.
  EXPECT_FALSE(Play("expect frame > 0\nwait 1 frame")) << "it goes on without the game";
  EXPECT_THAT(_log, HasSubstr("trip.txt:1: The game has ended"));
  EXPECT_THROW(Journey::RunUntil([] { return true; }, "Too late"), InvalidOperationError)
      << "a step that tries again and again would go on for ever";
}

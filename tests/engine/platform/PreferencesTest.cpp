/*
 * Checks that settings survive whatever may happen to their file: odd characters, damage, failed
 * reads, a full disk and a sudden end of the program. Values live in memory after Load, reach the
 * file by Flush or, some time after a change, by SaveIfDue, and are read back by another Load. The
 * tests look at the file itself as well as at the values. Failures are staged with links to
 * /proc/self/mem and /dev/full, and some are mended from within a log listener, between one try
 * and the next.
 */
#include "engine/platform/Preferences.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <thread>

#include "engine/Engine.h"
#include "engine/ExitCode.h"
#include "engine/Log.h"
#include "support/TemporaryFolder.h"
#include "support/WaitFor.h"

namespace {

class PreferencesTest : public testing::Test {
 protected:
  // The folder is a member and thus exists before Load looks into it. In the same way the
  // destructor flushes while the folder is still there.
  PreferencesTest() { Preferences::Load(); }
  ~PreferencesTest() override { Preferences::Flush(); }

  // A missing file reads as empty text.
  std::string FileText() const {
    std::ifstream file(_folder / "preferences.txt");
    return {std::istreambuf_iterator(file), {}};
  }
  void WriteFile(const std::string& text) {
    // The stream is a temporary: it is closed at the end of this statement, so Load sees the whole
    // text.
    std::ofstream(_folder / "preferences.txt") << text;
    Preferences::Load();
  }

  TemporaryFolder _folder;
};

}  // namespace

TEST_F(PreferencesTest, ComeBackAsTheyWere) {
  // Tabs and newlines separate the fields of the file and the backslash begins an escape, so these
  // must be escaped. The last byte is no valid UTF-8 and has to come through unchanged.
  const std::string text = "tab\t line\n back\\slash \r \xC3\xA9 \xFF";
  Preferences::SetInt("lowest", -2147483647 - 1);
  Preferences::SetFloat("third", 1 / 3.0f);
  // Smaller than the smallest normal float, about 1.18e-38, so it is lost if small values are
  // rounded to zero.
  Preferences::SetFloat("tiny", 1e-38f);
  Preferences::SetText("key with\ttab", text);
  Preferences::SetInt("gone", 1);
  Preferences::Delete("gone");
  Preferences::Flush();
  // Replaces the values in memory, so that those checked below come from the file.
  Preferences::Load();
  EXPECT_EQ(Preferences::GetInt("lowest"), -2147483647 - 1);
  EXPECT_EQ(Preferences::GetFloat("third"), 1 / 3.0f);
  EXPECT_EQ(Preferences::GetFloat("tiny"), 1e-38f);
  EXPECT_EQ(Preferences::GetText("key with\ttab"), text);
  EXPECT_FALSE(Preferences::Has("gone"));
  EXPECT_EQ(Preferences::GetInt("third", 7), 7) << "a float is no integer";
}

TEST_F(PreferencesTest, AreSavedSoonAfterAChangeWithoutAFlush) {
  const auto changed = std::chrono::steady_clock::now();
  Preferences::SetInt("volume", 3);
  // No file exists before the first save, so any text in it means that SaveIfDue has written.
  WaitFor([&] {
    Preferences::SaveIfDue();
    return !FileText().empty();
  });
  EXPECT_GE(std::chrono::steady_clock::now() - changed, std::chrono::seconds(1))
      << "a value that keeps changing is not written each time";
  EXPECT_NE(FileText().find("int\tvolume\t3\n"), std::string::npos);
}

TEST_F(PreferencesTest, StartWithDefaultsWhenTheFileIsDamaged) {
  const std::string whole = "Tarnwick preferences 1\nint\tcoins\t5\nend\n";
  WriteFile(whole);
  EXPECT_EQ(Preferences::GetInt("coins"), 5);

  for (const std::string& damaged : {
           // Takes off the last line and the newline before it. Each entry that is left is sound;
           // only the missing "end" shows that something may be lost.
           whole.substr(0, whole.size() - 5),                              // cut off
           std::string(whole.size(), '\0'),                                // a lost sector
           std::string("Tarnwick preferences 1\nint\tcoins\t5x\nend\n"),   // a bad number
           std::string("Tarnwick preferences 1\nwhat\tcoins\t5\nend\n"),   // a kind that is none
           std::string("Tarnwick preferences 1\ntext\tname\t\\q\nend\n"),  // a bad escape
           std::string(),
       }) {
    std::string told;
    Subscription listening = Log::Written.Subscribe([&](Log::Kind kind, const std::string& text, const std::string&) {
      // Anything logged that is no error clears the text, so the complaint about the damage must
      // be the last thing told.
      told = kind == Log::Kind::Error ? text : "";
    });
    WriteFile(damaged);
    EXPECT_EQ(Preferences::GetInt("coins", -1), -1);
    EXPECT_NE(told.find("damaged"), std::string::npos) << damaged;
    // The damaged file is kept under another name, and the settings start empty.
    EXPECT_TRUE(std::filesystem::exists(_folder / "preferences.damaged.txt"));
    EXPECT_EQ(FileText(), "");
  }
}

TEST_F(PreferencesTest, AreNeverTakenForEmptyWhenTheyCannotBeRead) {
  const std::filesystem::path file = _folder / "preferences.txt";
  std::filesystem::create_symlink("/proc/self/mem", file);  // every read of its beginning fails
  EXPECT_THROW(Preferences::Load(), IoError);
  // A change is refused as well: saving it would replace a file whose other values are merely out
  // of reach. The link being still there shows that nothing was written over it.
  EXPECT_THROW(Preferences::SetInt("coins", 0), IoError);
  EXPECT_TRUE(std::filesystem::is_symlink(file));

  int failures = 0;
  Subscription mending = Log::Written.Subscribe([&](Log::Kind, const std::string&, const std::string&) {
    ++failures;
    // The link has to go first, as opening it for writing would follow it to its target.
    std::filesystem::remove(file);
    std::ofstream(file) << "Tarnwick preferences 1\nint\tcoins\t5\nend\n";
  });
  // Asks for the file again: the first read fails and is logged, the listener mends the file, and
  // the second read finds the 5.
  EXPECT_EQ(Preferences::GetInt("coins"), 5);
  EXPECT_EQ(failures, 1);
}

TEST_F(PreferencesTest, SurviveAFullDisk) {
  Preferences::SetInt("saved", 1);
  Preferences::Flush();
  std::filesystem::create_symlink("/dev/full", _folder / "preferences.txt.new");
  Preferences::SetInt("saved", 2);
  // The new content goes to a second file first, so the failure leaves the saved 1 alone. The
  // change stays pending, and the next Flush writes it without another SetInt.
  EXPECT_FALSE(Preferences::Flush());
  EXPECT_NE(FileText().find("saved\t1"), std::string::npos);
  EXPECT_TRUE(Preferences::Flush());  // there is room again
  EXPECT_NE(FileText().find("saved\t2"), std::string::npos);
}

TEST_F(PreferencesTest, AreAnErrorOfTheProgramWhenTheyAreLostWithIt) {
  // In this style the child starts the test program afresh instead of going on from a fork, which
  // does not go well with threads.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const auto quitWithAFullDisk = [this] {
    Engine::Start({.output = Graphics::Output::Nothing, .isSimulated = true});
    std::filesystem::create_symlink("/dev/full", _folder / "preferences.txt.new");
    Preferences::SetInt("coins", 5);
    Engine::Stop();
    // _Exit does not flush streams, and the message is looked for in what the child wrote to
    // stderr.
    std::fflush(stderr);
    std::_Exit(ExitCode::Get());
  };
  EXPECT_EXIT(quitWithAFullDisk(), testing::ExitedWithCode(1), "The settings were not saved");
}

// Kills a program that writes again and again: every value it had flushed must be there, and none of a half write.
TEST_F(PreferencesTest, SurviveTheEndOfTheProgramAtAnyMoment) {
  for (int run = 0; run < 20; ++run) {
    // Through this pipe the child reports each number once it is flushed, so the parent knows what
    // must be on disk.
    int flushed[2];
    ASSERT_EQ(pipe(flushed), 0);
    pid_t child = fork();
    if (child == 0) {
      for (int i = 1;; ++i) {
        Preferences::SetInt("first", i);
        // Makes the file long, so that the kill has a better chance to fall into the middle of a
        // write.
        Preferences::SetText("padding", std::string(20000, 'x'));
        Preferences::SetInt("second", i);
        Preferences::Flush();
        if (write(flushed[1], &i, sizeof i) != sizeof i) _exit(1);
      }
    }
    // With its own writing end closed, the parent's last read reports the end of the pipe once the
    // child is dead, instead of waiting forever.
    close(flushed[1]);
    int last = 0;
    // Waits for the first flush, so that a file exists before the kill.
    ASSERT_EQ(read(flushed[0], &last, sizeof last), ssize_t(sizeof last));
    // From 0 to 5.7 milliseconds, to hit a different moment in each run.
    std::this_thread::sleep_for(std::chrono::microseconds(run * 300));
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    // Reads on to the last number reported before the kill.
    while (read(flushed[0], &last, sizeof last) > 0) {
    }
    close(flushed[0]);

    Preferences::Load();
    EXPECT_GE(Preferences::GetInt("first"), last);
    // One more is allowed: the child may have died after a flush but before reporting it. Equal
    // first and second values show that no mixture of two saves was read.
    EXPECT_LE(Preferences::GetInt("first"), last + 1);
    EXPECT_EQ(Preferences::GetInt("first"), Preferences::GetInt("second"));
  }
}

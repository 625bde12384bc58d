// Each test begins with the same chance and the same patience, a second after the one before it. Its log is shown only
// when it fails or ends the program.

#include <gtest/gtest.h>
#include <stdio_ext.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>

#include "engine/Patience.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "support/WaitFor.h"

// Called before a sanitizer ends the program. Null where there is none.
extern "C" [[gnu::weak]] void __sanitizer_set_death_callback(void (*callback)());
// The one for undefined behaviour is a library of its own, and heard as a signal.
extern "C" const char* __ubsan_default_options() {
  return "abort_on_error=1";
}

namespace {

// Until the end of a test its log waits in the buffer of stderr. A child that prints must flush it.
char log[1 << 20];

void ShowLogOfDying() {
  if (write(STDERR_FILENO, log, __fpending(stderr)) < 0) return;  // there is nobody left to tell
}

void HoldLog() {
  setvbuf(stderr, log, _IOFBF, sizeof log);
  if (__sanitizer_set_death_callback) __sanitizer_set_death_callback(ShowLogOfDying);
  for (const int signal : {SIGABRT, SIGBUS, SIGFPE, SIGILL, SIGINT, SIGSEGV, SIGTERM}) {
    struct sigaction action {};
    sigaction(signal, nullptr, &action);
    if (action.sa_handler != SIG_DFL) continue;  // a sanitizer's
    action.sa_handler = [](int same) {
      ShowLogOfDying();
      raise(same);
    };
    action.sa_flags = int(SA_RESETHAND);
    sigaction(signal, &action, nullptr);
  }
}

class EachTest : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override {
    Random::SetSeed(1);
    Patience::Factor = kPatienceOfTests;
    Time::BeginFrame(1);
  }
  void OnTestEnd(const testing::TestInfo& test) override {
    if (test.result()->Failed()) std::fflush(stderr);
    flockfile(stderr);
    __fpurge(stderr);
    funlockfile(stderr);
  }
};

}  // namespace

int main(int count, char** words) {
  testing::InitGoogleTest(&count, words);
  testing::UnitTest::GetInstance()->listeners().Append(new EachTest);
  HoldLog();
  const int result = RUN_ALL_TESTS();
  const bool hasRun = testing::UnitTest::GetInstance()->test_to_run_count() > 0 || GTEST_FLAG_GET(list_tests);
  if (!hasRun) std::fprintf(stderr, "No test has such a name\n");
  return hasRun ? result : 1;
}

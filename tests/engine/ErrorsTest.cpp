/*
 * Checks that failures can be told in full: the trace names the functions that were running, the
 * description gives kind and message, and RunGuarded reports to the listener instead of letting
 * the exception out.
 */
#include "engine/Errors.h"

#include <gmock/gmock.h>

#include <vector>

using testing::HasSubstr;

// Inlined, the function would have no frame of its own on the stack, and its name could be missing
// from the trace.
[[gnu::noinline]] void LoseTheKey() {
  throw ArgumentError("key", "The key is lost");
}
[[gnu::noinline]] int AskTooFar(const std::vector<int>& list) {
  // at checks the index and throws from within the standard library, not through the program's own
  // Error.
  return list.at(7);
}

TEST(Errors, TraceNamesTheFunctionsThatWereRunning) {
  try {
    LoseTheKey();
    FAIL();
  } catch (const Error& error) {
    EXPECT_THAT(CurrentTrace(), HasSubstr("LoseTheKey()"));
    EXPECT_EQ(error.Parameter(), "key");
    EXPECT_THAT(Describe(error), HasSubstr("ArgumentError: The key is lost\n"));
  }
}

TEST(Errors, LibrariesLeaveTracesToo) {
  try {
    AskTooFar({1, 2, 3});
    FAIL();
  } catch (const std::exception&) {
    EXPECT_THAT(CurrentTrace(), HasSubstr("AskTooFar(std::"));
  }
}

TEST(Errors, FailuresAtTheEdgeReachTheListener) {
  std::string heard, heardTrace;
  SetFailureListener([&](const std::string& message, const std::string& trace) {
    heard = message;
    heardTrace = trace;
  });
  EXPECT_FALSE(RunGuarded(LoseTheKey));
  EXPECT_TRUE(RunGuarded([] {}));
  // The listener refers to this test's local strings, so it must be gone before they are.
  SetFailureListener(nullptr);
  EXPECT_EQ(heard, "ArgumentError: The key is lost");
  EXPECT_THAT(heardTrace, HasSubstr("LoseTheKey()"));
}

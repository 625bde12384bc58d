/*
 * Counts how often AskDisk runs a step that fails once: twice where the failure may pass, once
 * where asking again is no use.
 */
#include "engine/platform/AskDisk.h"

#include <gtest/gtest.h>

#include "engine/Errors.h"

namespace {

template <typename Failure>
int TriesAfter() {
  int tries = 0;
  const auto failOnce = [&] {
    // The second try succeeds, so a count of 1 means that the error came straight through.
    if (++tries == 1) throw Failure("It fails");
  };
  try {
    AskDisk(failOnce);
  } catch (const Failure&) {
  }
  return tries;
}

TEST(AskDisk, AsksAgainOnlyWhereAnotherAnswerMayCome) {
  EXPECT_EQ(TriesAfter<DiskError>(), 2);
  EXPECT_EQ(TriesAfter<AccessDeniedError>(), 2);
  EXPECT_EQ(TriesAfter<DiskFullError>(), 1);
  EXPECT_EQ(TriesAfter<IoError>(), 1) << "what is damaged stays so, and may take long to read";
}

}  // namespace

// Each test begins with the same chance and the same patience, whichever ran before it.

#include <gtest/gtest.h>

#include "engine/Patience.h"
#include "engine/Random.h"
#include "support/WaitFor.h"

namespace {

class SameBeginning : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override {
    Random::SetSeed(1);
    Patience::Factor = kPatienceOfTests;
  }
};

}  // namespace

int main(int count, char** words) {
  testing::InitGoogleTest(&count, words);
  testing::UnitTest::GetInstance()->listeners().Append(new SameBeginning);
  return RUN_ALL_TESTS();
}

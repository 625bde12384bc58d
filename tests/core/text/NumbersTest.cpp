/*
 * Checks that only a complete number within range is parsed.
 */
#include "core/text/Numbers.h"

#include <gtest/gtest.h>

#include "engine/Errors.h"

TEST(Numbers, AreReadWholeOrNotAtAll) {
  EXPECT_EQ(ParseFloat(" +0.99 "), 0.99f);
  EXPECT_EQ(ParseFloat("-1e3"), -1000);
  for (const char* text : {"", "free", "5x", "5 6", "0,99", "1e40", "nan", "inf"}) {
    EXPECT_THROW(ParseFloat(text), ArgumentError) << text;
  }

  // The lowest int is written as a difference because 2147483648 alone does not fit an int.
  EXPECT_EQ(TryParseInt("-2147483648"), -2147483647 - 1);
  for (const char* text : {"", "0x10", "1.5", "2147483648"}) EXPECT_EQ(TryParseInt(text), std::nullopt) << text;
}

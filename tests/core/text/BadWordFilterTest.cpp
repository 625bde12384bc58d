/*
 * Checks that a bad word is found despite case, colour tags, symbols or digits around it, but not
 * as part of a longer word.
 */
#include "core/text/BadWordFilter.h"

#include <gtest/gtest.h>

TEST(BadWordFilter, FindsWholeWordsHoweverTheyAreDressed) {
  for (const char* text :
       {"shit", "Oh, SHIT!", "sHiT", "sh[ff0000]it", "[00FF00]ass[-]", "s[b]hi[/b]t", "BigAss99", "«ass»"}) {
    EXPECT_TRUE(BadWordFilter::Contains(text)) << text;
  }
  for (const char* text :
       {"", "Classic", "grass and glass", "[ff0000]pass", "as s", "cockatoo", "Spaß", "assé", "[", "\xC3"}) {
    EXPECT_FALSE(BadWordFilter::Contains(text)) << text;
  }
}

#include "store/JsonUtils.h"

#include <gmock/gmock.h>

using JsonUtils::Block;

TEST(JsonUtils, ReadsTheBlocksOfAPriceList) {
  const std::pair<const char*, std::vector<Block>> cases[] = {
      {"{\r\n \"id\" : \"a b\",\r\r\nprice: 5,\n}\n{\nid:c\n}", {{{"id", "a b"}, {"price", "5"}}, {{"id", "c"}}}},
      {"{\nurl: http://host:80/\nurl: x\n}", {{{"url", "http://host:80/&x"}}}},
      {"{\nnothing\n:a\nb:\nc: \nd: \"\ne: ,\n}", {{{"e", ""}}}},
      {"  {\nid: a\n  }\n  {\nid: b\n}", {{{"id", "a&b"}}}},
      {"{\nid: a\n}\nprice: 1\n}", {{{"id", "a"}, {"price", "1"}}}},
      {"{\nid: never closed", {}},
  };
  for (const auto& [text, blocks] : cases) EXPECT_EQ(JsonUtils::ParsePurchasesList(text), blocks) << text;
}

TEST(JsonUtils, NamesTheKeysOfAWalletByTheirBlocks) {
  EXPECT_EQ(JsonUtils::ParseSavedPurchases("{\nId: a,\nOut: {\nIn: {\nKey: 1\n},\nKey: 2\n}\nId: b,\n}"),
            (Block{{"Id", "a&b"}, {"In_Out_Key", "1"}, {"Out_Key", "2"}}));
}

TEST(JsonUtils, FindsParametersInBrackets) {
  using testing::Pair;
  EXPECT_THAT(JsonUtils::ParseAdditionalParams("]xa:b] [2: 20] or [1:1:0][:3][4]").All(),
              testing::ElementsAre(Pair("xa", "b"), Pair("2", " 20"), Pair("1", "1:0")));
  EXPECT_THROW(JsonUtils::ParseAdditionalParams("[1:2][1:3]"), ArgumentError);
}

/*
 * Feeds small XML documents to the cross-promotion reader and checks the ads, labels and built-in
 * tiles that come out. Reading has two steps: deserializing, which gives up on the whole document
 * at one bad value, and PostProcess, which filters ads and settles the built-in tiles. The link of
 * those tiles lives in the global Constants, so one read can affect the next.
 */
#include "services/promotion/CrossAdsConfiguration.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/settings/Constants.h"
#include "core/settings/PlatformDependentConstants.h"

using testing::ElementsAre;
using testing::FieldsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

class CrossAdsConfigurationTest : public testing::Test {
 protected:
  // Reading can change the global link, so it is put back even when a test fails.
  ~CrossAdsConfigurationTest() override { Constants::SetCrossAdsURL(PlatformDependentConstants::CrossAdsLink()); }

  // The content is pasted in unescaped, so a test can also pass broken XML.
  static CrossAdsConfiguration Read(const std::string& content, const std::string& attributes = "") {
    auto configuration = CrossAdsConfiguration::DeserializeConfiguration("<configuration " + attributes + ">" +
                                                                         content + "</configuration>");
    configuration.PostProcess();
    return configuration;
  }

  static std::string Ad(int id, const std::string& labels = "", const std::string& url = "market://details?id=a") {
    return fmt::format("<ad id='{}'>{}<imageURL>https://a.example/a.png</imageURL><url>{}</url></ad>", id, labels, url);
  }
};

}  // namespace

TEST_F(CrossAdsConfigurationTest, ReadsLabels) {
  // The color lacks g and a, which become 0, and the spaces around the 3 are ignored. The empty
  // second label shows the defaults, such as white, font size 40 and width 200.
  const auto configuration =
      Read(Ad(7,
              "<label x='1.5' y='-2e1' rotationZ='10' width='11' height='12' fontSize='13' maxLines='2' align='Right' "
              "effect='Outline8' gradient='1' other='skipped'><color><r>1</r><b> 3 </b></color>"
              "<text languageCode='EN'>Play [FF0000]it[-] now</text></label><label/><other/>"),
           "adToShowFirstId='7'");
  EXPECT_EQ(configuration.adToShowFirstId, 7);
  ASSERT_THAT(configuration.xmlCrossAds, SizeIs(1));
  // The bracketed tags, the "it" between them and the spaces are all missing from the tile name.
  EXPECT_EQ(configuration.xmlCrossAds[0].TileName(), "7: Playnow");
  EXPECT_THAT(configuration.xmlCrossAds[0].labels,
              ElementsAre(FieldsAre(XMLLabel::Alignment::Right, SizeIs(1), Color{1, 0, 3, 0},
                                    XMLLabel::Effect::Outline8, 13, true, 12, 2, 1.5f, -20, 10, 11),
                          FieldsAre(XMLLabel::Alignment::Automatic, IsEmpty(), Color{255, 255, 255, 255},
                                    XMLLabel::Effect::None, 40, false, 40, 0, 0, 0, 0, 200)));
}

TEST_F(CrossAdsConfigurationTest, OneBadValueVoidsTheDocument) {
  // Each label has one fault, such as a decimal comma, a color part above 255 or a missing end
  // tag. The sound first ad is lost with it, and the built-in tiles return to the default three
  // although the document gave an empty list.
  for (std::string label : {"<label x='1,5'/>", "<label x='inf'/>", "<label width='1.5'/>", "<label align='center'/>",
                            "<label gradient='yes'/>", "<label><color><a>256</a></color></label>", "<label>"}) {
    const auto configuration = Read("<builtInAds/>" + Ad(1) + Ad(2, label));
    EXPECT_THAT(configuration.xmlCrossAds, IsEmpty()) << label;
    EXPECT_THAT(configuration.builtInAds->items, ElementsAre("Build", "Multiplayer", "PVP"));
  }
  EXPECT_THAT(CrossAdsConfiguration::DeserializeConfiguration("<other>" + Ad(1) + "</other>").xmlCrossAds, IsEmpty());
}

// Ad 1 has no image, ads 2 to 4 have links that are refused, and ad 5 is disabled.
TEST_F(CrossAdsConfigurationTest, KeepsTwentyAdsWithGoodLinks) {
  // Dropping the three characters "<ad" from Ad(5) lets its id follow the enabled attribute in a
  // single tag.
  std::string labels, ads = "<ad id='1'><url>https://a.example</url></ad>" + Ad(2, "", "file:///etc/passwd") +
                            Ad(3, "", "javascript:alert(1)") + Ad(4, "", "a.example") + "<ad enabled='false'" +
                            Ad(5).substr(3);
  for (int i = 0; i < 12; ++i) labels += "<label/>";
  // Ids 6 to 30 make 25 good ads, of which 20 stay, 6 to 25. Id 26 is thus the first one cut, and
  // asking to show it first falls back to a random ad.
  for (int id = 6; id < 31; ++id) ads += Ad(id, labels);
  const auto configuration = Read(ads, "adToShowFirstId='26'");
  ASSERT_THAT(configuration.xmlCrossAds, SizeIs(20));
  EXPECT_EQ(configuration.xmlCrossAds[0].id, 6);
  EXPECT_THAT(configuration.xmlCrossAds[0].labels, SizeIs(10));
  EXPECT_EQ(configuration.adToShowFirstId, CrossAdsConfiguration::RandomAdId);
}

TEST_F(CrossAdsConfigurationTest, ChoosesTheBuiltInTilesAndTheirLink) {
  EXPECT_THAT(Read("<builtInAds><name>PVP</name></builtInAds>").builtInAds->items, ElementsAre("PVP"));
  EXPECT_THAT(Read("<builtInAds/>").builtInAds->items, IsEmpty());
  EXPECT_THAT(Read("<builtInAds enabled='0'><name>PVP</name></builtInAds>").builtInAds->items, IsEmpty());

  // Read for its side effect: the link is stored globally. The refused link in the next read
  // leaves it as it was.
  Read("", "builtInURL='https://b.example/'");
  EXPECT_THAT(Read("", "builtInURL='file:///etc/passwd'").builtInAds->items, SizeIs(3));
  EXPECT_EQ(Constants::CrossAdsURL(), "https://b.example/");
  // With no link to open, the default tiles disappear too.
  Constants::SetCrossAdsURL("");
  EXPECT_THAT(Read("").builtInAds->items, IsEmpty());
}

TEST(XMLLabel, FallsBackToTheCaptionOfENInCapitals) {
  // The order matters: a match ignores case and takes the first hit, so "EN" gives "small". An
  // unknown language falls back to the exact key "EN", and without that key to an empty text under
  // the language asked for.
  const XMLLabel both{.captions = {{"en", "small"}, {"DE", "deutsch"}, {"EN", "capital"}}};
  EXPECT_EQ(both.GetCaptions("de").text, "deutsch");
  EXPECT_EQ(both.GetCaptions("EN").text, "small");
  EXPECT_EQ(both.GetCaptions("fr").text, "capital");
  EXPECT_THAT((XMLLabel{.captions = {{"en", "small"}}}.GetCaptions("fr")), FieldsAre("fr", ""));
}

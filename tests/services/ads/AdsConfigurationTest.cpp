#include "services/ads/AdsConfiguration.h"

#include "core/settings/PlatformDependentConstants.h"
#include "services/ads/Rules.h"
#include "support/ServicesTest.h"

using testing::ElementsAre;
using testing::FieldsAre;
using testing::IsEmpty;

namespace {

class AdsConfigurationTest : public ServicesTest {
 protected:
  std::vector<Location> PlacesOf(std::string_view type, std::string_view places) {
    AdsConfiguration read;
    EXPECT_TRUE(read.Parse(Rules(Service(type, "mediation", 1, "top-key", places)), true));
    return read.AdConfigs.begin()->second.at(0).locations;
  }

  AdsConfiguration rules;
};

}  // namespace

TEST_F(AdsConfigurationTest, ReadsTheBuiltInRules) {
  ASSERT_TRUE(rules.Parse(PlatformDependentConstants::KestruneAdsDefaultConfig(), true));
  ASSERT_EQ(rules.AdsProviders.size(), 1u);
  EXPECT_EQ(rules.ProviderOf(AdProvider::Mediation)->EnabledAdsTypes(), AdsType::All);
  EXPECT_EQ(rules.ConfigsOf(AdsType::Banner).at(0).locations.size(), 8u);
  EXPECT_EQ(rules.ConfigsOf(AdsType::Fullscreen).at(0).weight, 900);
  EXPECT_THAT(rules.ConfigsOf(AdsType::Rewarded).at(0).locations, IsEmpty());
  EXPECT_THAT((std::vector{rules.FullscreenCooldown, rules.BannerStartFrom, rules.FullscreenStartFrom,
                           rules.ReloadOnFailTimeout}),
              ElementsAre(60, 15, 5, 10));
}

TEST_F(AdsConfigurationTest, KeepsTheColourUnlessThereIsAGoodOne) {
  for (const auto& [text, color] : std::vector<std::pair<std::string, Color>>{{"red", {0, 0, 0, 0}},
                                                                              {" 80FF0001 ", {255, 0, 1, 128}},
                                                                              {"0x11223344", {255, 0, 1, 128}},
                                                                              {"123456789", {255, 0, 1, 128}},
                                                                              {"ff00", {0, 255, 0, 0}}}) {
    EXPECT_TRUE(
        rules.Parse(Rules(Service("Rewarded", "mediation", 1, "k"), "bannerBackgroundColor='" + text + "'"), true));
    EXPECT_EQ(rules.BannerBackgroundColor, color) << text;
  }
}

TEST_F(AdsConfigurationTest, ReadsPlaces) {
  using enum AdBannerType;
  const Location plain{LocationType::Help, true, 0, 0, Parent::None, UniversalBanner320X50, AdPivot::TopCentered, 120,
                       Parent::Hotbar};
  EXPECT_THAT(PlacesOf("Banner", "<loc name='Help'/><all><loc name='3' enabled='' size='' freq='' x='a'/></all>"),
              ElementsAre(plain, plain));
  EXPECT_THAT(PlacesOf("banner",
                       "<loc name='Chest' enabled='true' x='5' y='-7' parent='menuButton' parent2='Stats' "
                       "size='TabletsIABBanner468x60' pivot='topLeft' freq='abc'/>"),
              ElementsAre(Location{LocationType::Chest, false, 5, -7, Parent::MenuButton, TabletsIABBanner468x60,
                                   AdPivot::TopLeft, 0, Parent::Stats}));
  EXPECT_THAT(PlacesOf("Banner", "<loc name='Help' size='9' pivot='BOTTOMLEFT' parent='2' parent2='hotBar'/>"),
              ElementsAre(Location{LocationType::Help, true, 0, 0, Parent::None, UniversalSmartBanner,
                                   AdPivot::TopCentered, 120, Parent::None}));
  EXPECT_THAT(PlacesOf("Banner", "<loc/><loc name='help'/><loc name='Help' size='huge'/><loc name='Help'/>"),
              ElementsAre(plain));
  EXPECT_THAT(PlacesOf("Fullscreen", "<loc name='Help' x='5' size='huge'/>"),
              ElementsAre(Location{LocationType::Help, true}));
}

TEST_F(AdsConfigurationTest, GivesEachServiceItsSliceAndPutsTheHeaviestFirst) {
  ASSERT_TRUE(rules.Parse(
      Rules(Service("Fullscreen", "wsa_vungle", 100, "a_b") + Service("Fullscreen", "stats", 5, "x") +
            Service("Fullscreen", "mediation", 900, "k") + Service("Fullscreen", "wsa_adduplex", 100, "a_b")),
      true));
  EXPECT_THAT(rules.ConfigsOf(AdsType::Fullscreen),
              ElementsAre(FieldsAre(AdProvider::Mediation, 900, IsEmpty(), 101, 1001),
                          FieldsAre(AdProvider::Wsa_adduplex, 100, IsEmpty(), 1002, 1102),
                          FieldsAre(AdProvider::Wsa_vungle, 100, IsEmpty(), 0, 100)));
  EXPECT_EQ(rules.AdTotalWeights.at(AdsType::Fullscreen), 1103);

  ASSERT_TRUE(rules.Parse(Rules(Service("Rewarded", "mediation", INT_MAX, "k")), true));
  EXPECT_EQ(rules.AdTotalWeights.at(AdsType::Rewarded), INT_MAX);
  EXPECT_EQ(rules.ConfigsOf(AdsType::Fullscreen).size(), 3u);
}

TEST_F(AdsConfigurationTest, ProvidersGetWhatMemoryAndThePlayerAllow) {
  const std::string banner = Service("Banner", "mediation", 1, "top-k"),
                    video = Service("Rewarded", "Mediation", 1, "k");
  const std::string fullscreen = Service("Fullscreen", "mediation", 1, "k");
  struct Case {
    std::string services, attributes;
    bool showAds;
    std::optional<AdsType> types;
  };
  for (const Case& one : std::vector<Case>{
           {banner + fullscreen, "", true, AdsType::Banner | AdsType::Fullscreen},
           {banner + fullscreen, "", false, std::nullopt},
           {banner + video, "", false, AdsType::Banner | AdsType::Rewarded},
           {banner + video, "minMemorySizeForMediationBanner='3073'", true, AdsType::Rewarded},
           {banner + video + fullscreen, "minMemorySizeForMediationFullscreen='3073'", true, AdsType::Banner},
           {video, "minMemorySizeForMediationFullscreen='3072'", true, AdsType::Rewarded},
           {video, "minMemorySizeForMediationFullscreen='3073'", true, std::nullopt}}) {
    AdsConfiguration read;
    EXPECT_TRUE(read.Parse(Rules(one.services, one.attributes), one.showAds));
    const AbstractAdsProvider* provider = read.ProviderOf(AdProvider::Mediation);
    EXPECT_EQ(provider ? std::optional(provider->EnabledAdsTypes()) : std::nullopt, one.types) << one.services;
  }
}

TEST_F(AdsConfigurationTest, RefusesBadDocuments) {
  const std::string good = Service("Rewarded", "mediation", 1, "k");
  std::string deep = good;
  for (int i = 0; i < 40; ++i) deep = Rules(deep);
  for (const std::string& text : std::vector<std::string>{
           "", "Welcome to the hotel's network", "<services>" + good, Rules(""), Rules(good) + Rules(good), deep,
           "<!DOCTYPE a [<!ENTITY e SYSTEM 'file:///etc/passwd'>]>" + Rules(good),
           Rules(good + "<service type='Banner'><weight>1</weight><id>top-k</id></service>"),
           Rules(good + "<service type='Banner'><name>mediation</name><weight>1</weight></service>"),
           Rules(good + "<service type='Banner'><name>mediation</name><weight>1.5</weight><id>top-k</id></service>"),
           Rules(good + Service("All", "mediation", 1, "k")), Rules(Service("Banner", "mediation", 1, "k")),
           Rules(Service("Banner", "mediation", 1, "top-k-k")), Rules(Service("Banner", "wsa_microsoft", 1, "top_a")),
           Rules(Service("Fullscreen", "wsa_microsoft", 1, "a_b_c"))}) {
    EXPECT_FALSE(rules.Parse(text, true)) << text;
    EXPECT_THAT(rules.AdConfigs, IsEmpty());
  }
  EXPECT_TRUE(rules.Parse("\xEF\xBB\xBF<?xml version='1.0'?>\n<!-- ours -->" + Rules(good) + "\n", true));
}

TEST(AdsConfiguration, MasksIdsForTheLog) {
  EXPECT_EQ(AdsConfiguration::WithoutIds("<idea>1</idea><id>top-key</id><id a='b'>key</id ><id>cut o"),
            "<idea>1</idea><id>********</id><id>********</id ><id>********");
}

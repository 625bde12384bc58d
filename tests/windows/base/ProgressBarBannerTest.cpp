/*
 * Checks where the advertising banner stands while the progress bar is shown. A case puts its
 * placement into the ad rules, shows the bar and plays the mediation's callbacks by hand. It then
 * compares the pivot and, for a banner at the top, the announced corner. Disabling the bar must
 * take the banner away again.
 */
#include "services/ads/Rules.h"
#include "support/ServicesTest.h"
#include "windows/base/ProgressBar.h"

namespace {

struct BannerCase {
  const char* place;
  AdPivot pivot;
  float fromTop;  // pixels to the banner's upper edge, unless it stands at the bottom
};

class ProgressBarBannerTest : public ServicesTest, public testing::WithParamInterface<BannerCase> {};

TEST_P(ProgressBarBannerTest, StandsWhereTheRulesSay) {
  const std::string place = fmt::format("<loc name='ProgressBar' {}/>", GetParam().place);
  ASSERT_TRUE(StartAds(Rules(Service("Banner", "mediation", 100, "top-key", place))));
  // If no corner is ever announced, the -1 turns into 720 + 1 = 721 below, which matches none of
  // the cases at the top.
  Vector2 corner(-1);
  const Subscription displayed = AdsManager::BannerAdDisplayed.Subscribe([&](Vector2 told) { corner = told; });
  ProgressBar::Get().SetProgress(1);
  // The banner comes with a delay: there is none after 25 frames and exactly one after 35.
  Frames(25);
  EXPECT_THAT(phone.adMediation->banners, testing::IsEmpty());
  Frames(10);
  ASSERT_EQ(phone.adMediation->banners.size(), 1u);
  EXPECT_EQ(AdsManager::LastAdPivot(), GetParam().pivot);
  for (auto what : {IAdMediation::Callback::What::Loaded, IAdMediation::Callback::What::Shown}) {
    phone.adMediation->tell({*phone.adMediation->banners.begin(), what, 50});
  }
  Frames();
  if (GetParam().pivot == AdPivot::TopCentered) {
    // The corner is measured upwards from the bottom of a screen 720 high, so 64 from the top
    // means a y of 656.
    EXPECT_EQ(720 - corner.y, GetParam().fromTop);
  }
  ProgressBar::Get().SetEnabled(false);
  EXPECT_THAT(phone.adMediation->banners, testing::IsEmpty());
}

// The button is 80 high, and its upper edge 600 below the screen's.
INSTANTIATE_TEST_SUITE_P(Places, ProgressBarBannerTest,
                         testing::Values(BannerCase{"x='10' y='5'", AdPivot::TopCentered, 64},
                                         BannerCase{"parent='ProgressBarCancel' y='-150'", AdPivot::TopCentered, 560},
                                         BannerCase{"parent='ProgressBarCancel' y='-200'", AdPivot::BottomCentered}));

}  // namespace

// The services against the real server and the documents that ship with it.

#include "engine/platform/Folders.h"
#include "services/Downloader.h"
#include "services/ads/AdNames.h"
#include "services/promotion/CrossAdsConfiguration.h"
#include "services/reports/ProblemReportSender.h"
#include "support/RealServer.h"
#include "support/ServicesTest.h"

using DocumentsTest = ServicesTest;

TEST_F(DocumentsTest, TheQuietOnesHaveOnlyVideos) {
  const RealServer server;
  ASSERT_TRUE(StartAds());
  const IAdMediation::Setup& setup = *phone.adMediation->setup;
  EXPECT_TRUE(setup.hasRewardedVideos && !setup.hasBanners && !setup.hasInterstitials);
}

TEST_F(DocumentsTest, AllAdsHasEveryAdAtEveryPlaceFromTheStart) {
  const RealServer server("all-ads");
  ASSERT_TRUE(StartAds());
  phone.adMediation->loaded = {IAdMediation::Kind::Interstitial, IAdMediation::Kind::RewardedVideo};
  for (const auto& place : std::span(kLocationTypeNames).subspan(1)) {
    EXPECT_TRUE(AdsManager::ShowBannerAd(place.value)) << place.name;
    EXPECT_TRUE(AdsManager::IsFullscreenAdCachedForLocation(place.value)) << place.name;
  }
  EXPECT_TRUE(AdsManager::IsRewardedAdCached());
}

TEST_F(DocumentsTest, EachSetHasATileWithAPicture) {
  for (const char* documents : {"quiet", "all-ads"}) {
    const RealServer server(documents);
    Downloader& downloader = Downloader::Instance();
    std::optional<DownloadedImage> picture;
    Subscription text = downloader.GetRequestSent.Subscribe([&](const std::string& document, const std::string&) {
      auto configuration = CrossAdsConfiguration::DeserializeConfiguration(document);
      configuration.PostProcess();
      downloader.DownloadImage(configuration.xmlCrossAds.at(0).imageURL, "");
    });
    Subscription image = downloader.ImageDownloaded.Subscribe(
        [&](const DownloadedImage& result, const std::string&) { picture = result; });
    downloader.SendGetRequest(Constants::CrossAdsConfigURL(), "");
    ASSERT_TRUE(FramesUntil([&] { return picture.has_value(); }));
    EXPECT_TRUE(picture->texture) << picture->error;
    EXPECT_EQ(Constants::CrossAdsURL(), server.WebAddress() + "/site/");
  }
  Constants::SetCrossAdsURL(PlatformDependentConstants::CrossAdsLink());
}

TEST_F(DocumentsTest, ALongReportArrivesWhole) {
  const RealServer server;
  ProblemReportSender sender("trnw", "72", Constants::ProblemReportServerUrl(), nullptr);
  sender.SendProblemReport("", "The sheep ate my hut", ProblemReportType::General, std::string(1'500'000, 'x'), "", "");
  ASSERT_TRUE(FramesUntil([&] { return !server.Reports().empty(); }));
  const Bytes file = Folders::ReadFile(server.Reports()[0]);
  const std::string_view report(reinterpret_cast<const char*>(file.data()), file.size());
  EXPECT_NE(report.find("name=\"message\";\r\n\r\nThe sheep ate my hut\r\n"), report.npos);
  EXPECT_TRUE(report.size() > 1'500'000 && report.ends_with("--\r\n"));
}

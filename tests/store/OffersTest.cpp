// Free coins, against a scripted social network.
#include <mutex>

#include "services/ads/AdsManager.h"
#include "store/offers/FreeCoinsManager.h"
#include "support/Shop.h"

namespace {

using testing::ElementsAre;
using enum CoinsGainFailedReason;

const std::string kLookup = "/1.1/users/lookup.json?screen_name=";
const std::string kFollowers = "/1.1/followers/ids.json?screen_name=tarnwick&cursor=";
const std::string kPosts = "/1.1/statuses/user_timeline.json?include_rts=true&screen_name=";

class Offers : public Shop {
 protected:
  void SetUp() override {
    OnlineSettings::Set(OnlineSettings::Social, web);
    OnlineSettings::Set(OnlineSettings::SocialKey, "key");
    OnlineSettings::Set(OnlineSettings::SocialSecret, "se cret");
    OpenWith(Entry("sponsored_video", "FREE_COINS", "description: [1:10][2:20]\nconsumable: 0") +
             Entry("twitter_follow", "FREE_COINS", "description: tarnwick\npurchased_amount: 100") +
             Entry("twitter_post", "FREE_COINS", "description: Play " + web + "/game!\npurchased_amount: 200") +
             Entry("community_kestrune", "FREE_COINS", "description: " + web + "/site\npurchased_amount: 50"));
    FreeCoinsManager& manager = FreeCoinsManager::Instance();
    _gained = manager.CoinsGained.Subscribe([this](const FreeCoinsItem&) { ++ends; });
    _failed = manager.CoinsGainFailed.Subscribe([this](CoinsGainFailedReason reason) {
      failures.push_back(reason);
      ++ends;
    });
  }

  static FreeCoinsItem& Offer(std::string_view id) { return dynamic_cast<FreeCoinsItem&>(*Store().GetItem(id)); }

  static void LeaveAndReturn() {
    OptionsStorage::OnApplicationPause(true);
    OptionsStorage::OnApplicationPause(false);
  }
  void Try(std::string_view id, const std::string& typed = "") {
    const int before = ends;
    Offer(id).GetFreeCoins(typed);
    LeaveAndReturn();
    ASSERT_TRUE(RunUntil([&] { return ends > before; }));
  }

  void Answer(const std::string& path, std::string reply) {
    std::lock_guard lock(_mutex);
    _replies[path] = std::move(reply);
  }

 private:
  // The token goes to who knows the secret; the API wants it, and other pages must not get it.
  void Serve(TestServer::Client& client) {
    const std::string request = client.ReceiveUntil("\r\n\r\n");
    if (request.starts_with("POST /oauth2/token ")) {
      const bool isKnown = client.Receive(29) == "grant_type=client_credentials" &&
                           request.find("Authorization: Basic a2V5OnNlJTIwY3JldA==\r\n") != request.npos;
      return client.Send(isKnown ? Reply(R"({"access_token": "T0KEN"})") : Reply("", "403 Forbidden"));
    }
    const std::string path = request.substr(std::min<size_t>(4, request.size()), request.find(" HTTP") - 4);
    const bool hasToken = request.find("Authorization: Bearer T0KEN\r\n") != request.npos;
    std::lock_guard lock(_mutex);
    const bool isFound = _replies.contains(path) && hasToken == path.starts_with("/1.1/");
    client.Send(isFound ? _replies[path] : Reply("Not here", "404 Not Found"));
  }

  std::mutex _mutex;
  std::map<std::string, std::string> _replies;
  TestServer _server{[this](TestServer::Client& client) { Serve(client); }};
  Subscription _gained, _failed;

 protected:
  const std::string web = AddressOf(_server);
  std::vector<CoinsGainFailedReason> failures;
  int ends = 0;
};

TEST_F(Offers, VideosPayByTheirNumberAndOnlyWhenWatchedToTheEnd) {
  FreeCoinsItem& video = Offer("sponsored_video");
  video.GetFreeCoins("");
  EXPECT_THAT(failures, ElementsAre(NoRewardedAds));

  phone.adMediation->loaded.insert(IAdMediation::Kind::RewardedVideo);
  AdsManager::StartSession();
  ASSERT_TRUE(RunUntil(AdsManager::IsRewardedAdCached));
  for (auto [isFinished, coins] : {std::pair(false, 0), {true, 10}, {true, 30}, {true, 50}}) {
    const int before = ends;
    video.UpdateInfo();
    video.GetFreeCoins("");
    video.GetFreeCoins("");  // a second touch must not pay twice
    phone.adMediation->CloseVideo(isFinished);
    ASSERT_TRUE(RunUntil([&] { return ends > before; }));
    EXPECT_EQ(Wallet().Coins(), coins);
  }
  EXPECT_THAT(failures, ElementsAre(NoRewardedAds, RewardedDidNotFinish));
}

TEST_F(Offers, AVisitPaysOnceWhenThePageIsThere) {
  Try("community_kestrune");
  Answer("/site", Reply(""));
  Try("community_kestrune");
  EXPECT_THAT(failures, ElementsAre(ProblemToVisitWebSite, ProblemToVisitWebSite));
  EXPECT_EQ(FreeCoinsManager::Instance().CurrentItem(), &Offer("community_kestrune"));

  Answer("/site", Reply("Welcome"));
  Try("community_kestrune");
  Try("community_kestrune");
  EXPECT_EQ(Wallet().Coins(), 50);
  EXPECT_EQ(FreeCoinsManager::Instance().CurrentItem(), nullptr);
  EXPECT_EQ(phone.browser->opened.back(), web + "/site");
}

TEST_F(Offers, ACheckPaysItsOwnOffer) {
  Answer("/site", Reply("Welcome"));
  Offer("twitter_follow").GetFreeCoins("ann");  // given up before the player left
  Offer("community_kestrune").GetFreeCoins("");
  LeaveAndReturn();
  Offer("twitter_post").GetFreeCoins("ann");
  ASSERT_TRUE(RunUntil([&] { return Wallet().Coins() > 0; }));
  EXPECT_EQ(Wallet().Coins(), 50);
  EXPECT_EQ(FreeCoinsManager::Instance().CurrentItem(), &Offer("twitter_post"));
  EXPECT_THAT(failures, testing::IsEmpty());
}

TEST_F(Offers, AFollowerIsFoundOnAnyPage) {
  Answer(kLookup + "nobody", Reply("[]"));
  Answer(kLookup + "odd", Reply("<html>"));
  Answer(kLookup + "bob", Reply(R"([{"id": 9007199254740992}])"));
  Answer(kLookup + "a%26b%20%C3%A4", Reply(R"([{"id": 3}, {"id": 9007199254740993}, {}])"));
  Answer(kFollowers + "-1", Reply(R"({"ids": [1, 2], "next_cursor": 77})"));
  Answer(kFollowers + "77", Reply(R"({"ids": [9007199254740993], "next_cursor": 77})"));
  for (const char* name : {"unknown", "nobody", "odd", "bob"}) Try("twitter_follow", name);
  EXPECT_EQ(failures, std::vector(4, CheckTwitterFollowProblem));
  EXPECT_EQ(Wallet().Coins(), 0);

  Try("twitter_follow", "a&b ä");
  EXPECT_EQ(Wallet().Coins(), 100);
  EXPECT_TRUE(Wallet().IsItemAlreadyBought("twitter_follow"));
  EXPECT_EQ(phone.browser->opened.back(), web + "/tarnwick");
}

TEST_F(Offers, APostCountsWhenItsLinkEndsAtOurs) {
  const auto post = [&](const std::string& path) { return R"({"text": "Look: )" + web + path + R"(."})"; };
  Answer("/home", Reply("The game"));
  Answer("/other", Reply("Another"));
  for (const char* path : {"/game", "/short"}) Answer(path, Reply("", "302 Found\r\nLocation: /home"));
  Answer(kPosts + "late&count=3", Reply("[{}, " + post("/other") + ", " + post("/gone") + ", " + post("/short") + "]"));
  Answer(kPosts + "ann&count=3", Reply(R"([{"text": "Hello"}, )" + post("/gone") + ", " + post("/short") + "]"));

  Try("twitter_post", "late");
  OnlineSettings::Set(OnlineSettings::SocialSecret, "wrong");
  Try("twitter_post", "ann");
  EXPECT_THAT(failures, ElementsAre(CheckTweetProblem, CheckTweetProblem));

  OnlineSettings::Set(OnlineSettings::SocialSecret, "se cret");
  Try("twitter_post", "ann");
  EXPECT_EQ(Wallet().Coins(), 200);
  EXPECT_THAT(phone.browser->opened.back(), testing::StartsWith(web + "/intent/tweet?text=Play%20http%3A%2F%2F"));
}

TEST(OfferChecks, FindsTheLinksOfAText) {
  const std::pair<const char*, const char*> cases[] = {
      {"see (https://a.example/x?y=1), now", "https://a.example/x?y=1"},
      {"www.a.example/ and http://b", "www.a.examplehttp://b"},
      {"awww.no http:// www.!", ""},
  };
  for (const auto& [text, links] : cases) EXPECT_EQ(OfferChecks::LinksOf(text), links);
}

}  // namespace

/*
 * Shows the advertising tiles of a menu from a configuration that a scripted site serves. Make
 * puts the picture and the configuration on the site before it builds the container, which loads
 * them over the following frames. The tests therefore wait with FramesUntil before they look at
 * the active tile, and then close and show the container again to see whose turn it is.
 */
#include "frontend/menu/CrossAdContainer.h"

#include "core/text/LanguageWrapper.h"
#include "engine/interface/Interface.h"
#include "engine/interface/Pointer.h"
#include "support/ServicesTest.h"

using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {

class CrossAdContainerTest : public ServicesTest {
 protected:
  // The address is shared by the whole program, so it is set back for the tests that follow.
  ~CrossAdContainerTest() override { Constants::SetCrossAdsURL(PlatformDependentConstants::CrossAdsLink()); }

  void Make(const std::string& content, const std::string& attributes = "") {
    const Bytes png = Texture(400, 200, std::vector<Color>(400 * 200)).ToPng();
    site.Put("/wide.png", {reinterpret_cast<const char*>(png.data()), png.size()});
    site.Put(Constants::CrossAdsConfigURL(), "<configuration " + attributes + ">" + content + "</configuration>");
    tiles = CrossAdContainer::Make(Ui(Interface::Root()).Layers("Menu").FullScreen());
  }

  // Only wide.png is on the site, so an ad with another picture name stays without one.
  std::string Ad(int id, const std::string& picture, const std::string& labels = "") const {
    return fmt::format("<ad id='{0}'><url>https://a.example/{0}</url><imageURL>{1}/{2}</imageURL>{3}</ad>", id,
                       site.Address(), picture, labels);
  }

  CrossAd* Shown() const {
    for (CrossAd* tile : tiles->Object().FindAllInChildren<CrossAd>()) {
      if (tile->IsActive()) return tile;
    }
    return nullptr;
  }

  // The names of the tiles of so many showings.
  std::vector<std::string> Round(int count) const {
    std::vector<std::string> names;
    while (count-- > 0) {
      // Closing first makes each Show a new showing, which passes the turn to the next tile.
      tiles->Close();
      tiles->Show();
      names.push_back(Shown() ? Shown()->Object().Name() : "none");
    }
    return names;
  }

  // Becomes empty when the container removes itself, which one of the tests waits for.
  Handle<CrossAdContainer> tiles;
};

}  // namespace

TEST_F(CrossAdContainerTest, WithoutAServerTheBuiltInTilesTakeTurnsUntilTheirLinkIsFollowed) {
  OnlineSettings::Reset();
  Make("");
  tiles->Show();
  ASSERT_TRUE(FramesUntil([&] { return Shown(); }));
  // The order is left open, but in three showings each built-in tile comes once.
  EXPECT_THAT(Round(3), UnorderedElementsAre("Build", "Multiplayer", "PVP"));

  Frames(1);
  EXPECT_EQ(Interface::At({100, 620}), nullptr);
  Frames(45);
  Widget* tile = Interface::At({170, 550});
  ASSERT_NE(tile, nullptr);
  std::string link;
  tiles->Listen(tiles->Clicked, [&](CrossAd& clicked) { link = clicked.URL(); });
  tile->Object().Find<Touchable>()->OnClick();
  EXPECT_EQ(link, "market://details?id=com.tarnwick.other");
  // One click is enough to keep all three built-in tiles away.
  EXPECT_THAT(Round(1), ElementsAre("none"));
}

TEST_F(CrossAdContainerTest, TheChosenTileComesFirstAndOneWithoutAPictureNever) {
  Make("<builtInAds><name>PVP</name></builtInAds>" + Ad(1, "lost.png") +
           Ad(2, "wide.png",
              "<label><text languageCode='EN'>[FF0000]Red land</text><text languageCode='de'>Rot</text></label>"),
       "adToShowFirstId='2'");
  tiles->Show();
  ASSERT_TRUE(FramesUntil([&] { return Shown(); }));
  const Ui tile(Shown()->Object());
  // The picture of 400 by 200 keeps its shape of two to one.
  EXPECT_EQ(tile.GetWidget().Size(), Vector2(180, 90));
  const Control<Label> label = tile["Label 1"];
  // The colour mark in brackets is not part of the text that is read back.
  EXPECT_EQ(label->Text(), "Red land");
  LanguageWrapper::SwitchLanguage("de");
  EXPECT_EQ(label->Text(), "Rot");
  // The language is shared as well, so it must not stay German.
  LanguageWrapper::SwitchLanguage("en");
  // The chosen ad has had its turn already, so PVP is next and the two alternate. Ad 1 has no
  // picture and is passed over.
  EXPECT_THAT(Round(4), ElementsAre("PVP", "2: Redland", "PVP", "2: Redland"));
}

TEST_F(CrossAdContainerTest, AShowThatWasClosedIsForgotten) {
  Make("");
  tiles->Show();
  tiles->Close();
  // Waits for the ads themselves, because a Show that was remembered would bring up a tile just
  // when they arrive.
  ASSERT_TRUE(FramesUntil([&] { return !tiles->AllAds().empty(); }));
  EXPECT_EQ(Shown(), nullptr);
}

TEST_F(CrossAdContainerTest, GoesWhenThereAreNoTiles) {
  Make("<builtInAds/>");
  tiles->Show();
  EXPECT_TRUE(FramesUntil([&] { return !tiles; }));
}

TEST_F(CrossAdContainerTest, EachBlowOfTheMinerTakesABlockAndThenAllComeBack) {
  Make("<builtInAds><name>Build</name></builtInAds>");
  tiles->Show();
  ASSERT_TRUE(FramesUntil([&] { return Shown(); }));
  std::vector<long> counts;
  for (int frame = 0; frame < 4 * 60; ++frame) {
    const long count = std::ranges::count_if(
        Shown()->Object().Children(), [](SceneObject* child) { return child->Name() == "Block" && child->IsActive(); });
    // Notes a count only when it changes, so 240 frames shrink to the steps: three blocks go one
    // by one, and then all three are back.
    if (counts.empty() || counts.back() != count) counts.push_back(count);
    Frames(1);
  }
  EXPECT_THAT(counts, ElementsAre(3, 2, 1, 0, 3));
}

/*
 * Reads bars and labels back from the drawn HUD and compares them with the state of the player.
 * IconsOf turns the ten pictures of a bar into a short text, which covers fill, highlight and
 * poison in one comparison. The debug overlays are checked in a running scene, and their texts and
 * colours also directly through static functions.
 */
#include "engine/platform/Preferences.h"
#include "hud/debug/DebugOverlays.h"
#include "store/Account.h"
#include "support/HudScene.h"

namespace {

// Such as "3 life-full, 7 life-empty".
std::string IconsOf(const Ui& bar) {
  // Equal neighbours are counted together, in the order of the icons.
  std::vector<std::pair<int, std::string>> runs;
  for (int i = 0; i < 10; i++) {
    const Rectangle part = Control<Sprite>(bar[std::to_string(i)])->GetPicture().part;
    // Stays when a picture matches none of the known names, so an unexpected icon shows up in the
    // failed comparison.
    std::string found = "?";
    for (const char* stem : {"life", "eat", "armor"}) {
      for (const char* fill : {"-full", "-half", "-empty"}) {
        for (const char* look : {"", "-hl", "-poisoned", "-hl-poisoned"}) {
          const std::string name = std::string(stem) + fill + look;
          // A sprite knows just its part of the picture, so the name is found by trying the
          // combinations. Not every one exists, hence the question before Get.
          if (Pictures::Has(name) && Pictures::Get(name).part == part) found = name;
        }
      }
    }
    // A new run starts at 0 because the line below counts this icon too.
    if (runs.empty() || runs.back().second != found) runs.emplace_back(0, found);
    runs.back().first++;
  }
  std::string text;
  for (const auto& [count, name] : runs) text += fmt::format("{}{} {}", text.empty() ? "" : ", ", count, name);
  return text;
}

std::string TextOf(const Ui& label) {
  return Control<Label>(label)->Text();
}

}  // namespace

TEST(StatsUI, TwoPointsAreAnIconAndPoisonStaysUntilItIsTakenAway) {
  const Screen screen;
  const Control<LivesUI> bar = Ui(Interface::Root()).Row("Lives").Add<LivesUI>();
  // Values are held between 0 and 20: -3 looks like 0 and 25 like 20. An odd point is a half icon,
  // so 7 gives three full and one half.
  for (const auto& [value, icons] : std::map<int, std::string>{
           {-3, "10 life-empty"}, {7, "3 life-full, 1 life-half, 6 life-empty"}, {25, "10 life-full"}}) {
    bar->SetValue(value);
    EXPECT_EQ(IconsOf(bar), icons);
  }
  // 13 points are six full icons and a half one. Highlight and poison change these but not the
  // empty ones.
  bar->SetValue(13, true, true);
  EXPECT_EQ(IconsOf(bar), "6 life-full-hl-poisoned, 1 life-half-hl-poisoned, 3 life-empty");
  bar->SetValue(20);
  EXPECT_EQ(IconsOf(bar), "10 life-full");
  bar->SetValue(20, false, std::nullopt);
  EXPECT_EQ(IconsOf(bar), "10 life-full-poisoned");
}

TEST(PlayerStats, ShowsEffectsThatWereThereBeforeAndHealthBlinksAlsoBehindAWindow) {
  HudScene scene;
  // Added before the game starts, so the bar has to read the effects present at that moment and
  // not wait for a change.
  scene.player.AddPotionEffect({Potion::Hunger, 1000});
  HUD& hud = scene.Play();
  EXPECT_EQ(IconsOf(scene.Part("Hunger")), "10 eat-full-poisoned");
  scene.player.SetFoodLevel(18);
  EXPECT_EQ(IconsOf(scene.Part("Hunger")), "9 eat-full-poisoned, 1 eat-empty");

  // 20 points less 5 are 15, hence seven full icons and a half one, highlighted by the hit.
  scene.player.DamageEntity(5, nullptr);
  EXPECT_EQ(IconsOf(scene.Part("Lives")), "7 life-full-hl, 1 life-half-hl, 2 life-empty");
  // The blink has to end while the HUD is off, or the bar would come back still highlighted. The
  // food bar is kept up to date in that state as well.
  hud.SetEnabled(false);
  Screen::RunFrames(8);
  EXPECT_EQ(IconsOf(scene.Part("Lives")), "7 life-full, 1 life-half, 2 life-empty");

  scene.player.RemoveAllPotionEffects();
  scene.player.SetFoodLevel(4);
  EXPECT_EQ(IconsOf(scene.Part("Hunger")), "2 eat-full, 8 eat-empty");
}

TEST(PlayerStats, ArmourShowsOnlyWhileItIsWornAndTheHudIsOn) {
  HudScene scene;
  HUD& hud = scene.Play();
  EXPECT_FALSE(scene.Shows("Armor"));

  hud.SetEnabled(false);
  scene.Bag().WearArmor(scene.Hold(BlockSet::IronHelmet));
  // Told while the HUD is off, the bar must stay hidden; it appears once the HUD is enabled.
  hud.OnArmorChanged();
  EXPECT_FALSE(scene.Shows("Armor"));
  hud.SetEnabled(true);
  EXPECT_TRUE(scene.Shows("Armor"));
  EXPECT_EQ(IconsOf(scene.Part("Armor")), "1 armor-full, 9 armor-empty");
}

TEST(PositionInfo, ComesWithTheCompassAndFollowsThePlayer) {
  HudScene scene;
  scene.Play();
  EXPECT_FALSE(scene.Shows("PositionInfo"));
  // Unlocking the compass shows the panel at once, without a restart of the HUD.
  Account::Instance().UnlockCompass();
  EXPECT_TRUE(scene.Shows("PositionInfo"));

  scene.player.SetPosition(Vector3i(-3, 64, 17));
  std::set<std::string> letters;
  for (float yaw : {0, 90, 180, 270}) {
    scene.player.Look(FromEuler({0, yaw, 0}));
    // Gives the label time to follow the new heading.
    Screen::RunFrames(32);
    letters.insert(TextOf(scene.Part("Direction")));
    EXPECT_EQ(TextOf(scene.Part("Direction")) == "W", scene.player.GetPlayerDirection() == CardinalDirections::West);
  }
  // Four headings must give four different letters; the set sorts them, so their order here says
  // nothing. West is also compared with the player's own direction, which rules out a swapped or
  // mirrored compass.
  EXPECT_THAT(letters, testing::ElementsAre("E", "N", "S", "W"));
  // Chunks are rounded down: -3 lies in chunk -1, while cutting off the fraction would give 0.
  EXPECT_EQ(TextOf(scene.Part("X")["Chunk"]), "-1");
  EXPECT_EQ(TextOf(scene.Part("Z")["Chunk"]), "1");
}

TEST(DebugOverlays, ExistInDebugModeOnlyAndTabIsRemembered) {
  {
    // In a block of its own, so that this scene and its HUD are gone before the next is made.
    HudScene plain;
    plain.Play();
    EXPECT_FALSE(plain.Shows("Debug"));
  }
  HudScene scene;
  // Both are set before Play. With the stored 0 the overlay exists but is fully transparent.
  OptionsStorage::IsDebugBuild.Hold(true);
  Preferences::SetInt("DEBUG_INFO", 0);
  scene.Play();
  EXPECT_EQ(scene.Part("Debug").GetWidget().Alpha(), 0);
  Input::SimulateKeyDown(Key::Tab);
  // A little over a second, enough for the overlay to appear and for the frame rate to be
  // measured.
  Screen::RunFrames(62);
  Input::SimulateKeyUp(Key::Tab);
  EXPECT_EQ(scene.Part("Debug").GetWidget().Alpha(), 1);
  EXPECT_EQ(Preferences::GetInt("DEBUG_INFO"), 1);
  EXPECT_EQ(TextOf(scene.Part("FPSDebug")), "FPS: 60.0");
}

TEST(DebugOverlays, TimesAndColours) {
  // A day has 24000 units and starts at 6 in the morning, 1000 to the hour. 6500 is therefore
  // 12:30 PM, and the whole day added in front changes nothing. The last pair is coarser than the
  // chunk and rounded down, so 33 gives 1 and -1 stays -1.
  EXPECT_EQ(PlayerDebug::TextOf(TimeDate(24000 + 6500), {-1, 33}), "time: 12:30 PM Chnk:-1,33, fl:-1,1");
  EXPECT_EQ(PlayerDebug::TextOf(TimeDate(18100), {0, 0}), "time: 12:06 AM Chnk:0,0, fl:0,0");
  // The colours change with the rate: 9.99 is still Danger, 29.9 still Accent, and 30 itself is
  // already Good.
  EXPECT_EQ(FPSDebug::ColorOf(9.99f), Theme::Danger);
  EXPECT_EQ(FPSDebug::ColorOf(29.9f), Theme::Accent);
  EXPECT_EQ(FPSDebug::ColorOf(30), Theme::Good);
}

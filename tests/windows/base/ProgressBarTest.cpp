/*
 * Checks the progress bar's texts, its gliding fill, its cancelling and its life as a single
 * instance, and at the end the turning loader. Setting a progress is also what brings the bar up,
 * so the tests show it that way again after it was disabled or cancelled. The fill is 600 wide
 * when full, and widths are compared with that.
 */
#include "windows/base/ProgressBar.h"

#include <gmock/gmock.h>

#include "engine/scene/Scenes.h"
#include "support/Screen.h"
#include "windows/base/Loader.h"

namespace {

class ProgressBarTest : public testing::Test, protected Screen {
 protected:
  std::string TextOf(const char* name) { return Control<Label>(ui[name])->Text(); }

  ProgressBar& bar = ProgressBar::Get();
  // Built from the bar, so it has to be declared after it: members are initialised in the order of
  // their declaration.
  Ui ui{bar.Object()};
};

TEST_F(ProgressBarTest, KeepsItsTitleAndOutlivesTheScene) {
  bar.SetLabel(Verbatim("Waiting"));
  EXPECT_FALSE(ui["Gauge"].IsShown());
  bar.SetEnabled(false);
  // Nothing else shows the bar after it was disabled, and the title set before that must still be
  // there. At 40 percent the fill is 0.4 * 600 = 240 wide.
  bar.SetProgress(40);
  Scenes::Register("Next", [] {});
  Scenes::Load("Next");
  RunFrames();
  ASSERT_EQ(Window::Top(), &bar);
  EXPECT_EQ(TextOf("TitleLabel"), "Waiting");
  EXPECT_EQ(TextOf("PercentageLabel"), "40%");
  EXPECT_NEAR(AreaOf(ui["Fill"]).width, 240, 0.01);
}

TEST_F(ProgressBarTest, GlidesUpWhileItIsSeen) {
  bar.SetProgress(20);
  EXPECT_EQ(TextOf("PercentageLabel"), "20%");
  bar.SetProgress(95);
  // The value changes at once, while label and fill follow over the next frames. After 30 frames
  // the fill is between 240 and 300 wide, on its way from 120 to 570.
  EXPECT_EQ(bar.Progress, 95);
  EXPECT_EQ(TextOf("PercentageLabel"), "20%");
  RunFrames(30);
  EXPECT_GT(AreaOf(ui["Fill"]).width, 600 * 0.4f);
  EXPECT_LT(AreaOf(ui["Fill"]).width, 600 * 0.5f);
  RunFrames(90);
  EXPECT_EQ(TextOf("PercentageLabel"), "95%");
  // A lower value is not glided to but shown immediately.
  bar.SetProgress(5);
  EXPECT_EQ(TextOf("PercentageLabel"), "5%") << "it begins anew";
}

TEST_F(ProgressBarTest, CancelsByButtonAndKeyWhileItIsShown) {
  int cancels = 0;
  const Subscription heard = bar.CancelButtonClicked.Subscribe([&] { cancels++; });
  bar.SetProgress(40);
  Click(ui["CancelLoading"]);
  // Cancelling hid the bar and set its progress to 0, so it is shown again for the key. The second
  // Escape finds it hidden and must not count, which leaves two cancels.
  bar.SetProgress(40);
  Press(Key::Escape);
  Press(Key::Escape);
  EXPECT_EQ(cancels, 2);
  EXPECT_EQ(bar.Progress, 0);
  EXPECT_FALSE(bar.Enabled());
}

TEST_F(ProgressBarTest, ThereIsOnlyOne) {
  // The second bar does away with itself while it is made, so the handle is already empty and the
  // instance is still the first one.
  const Handle<ProgressBar> second = Window::Make<ProgressBar>();
  EXPECT_FALSE(second);
  EXPECT_EQ(ProgressBar::Instance(), &bar);
  bar.Object().Destroy();
  EXPECT_EQ(ProgressBar::Instance(), nullptr);
}

TEST_F(ProgressBarTest, TheLoaderTurnsInStepsOnlyWhenAskedTo) {
  const Control<Loader> loader = Loader::AddTo(Ui(Interface::Root()));
  // Show by itself is not enough: the loader stays hidden until it is enabled.
  loader.Show();
  EXPECT_FALSE(loader.IsShown());
  loader->SetEnabled(true);
  RunFrames(16);
  EXPECT_NEAR(ToEuler(loader.Object().LocalRotation()).z, 300, 0.1);
}

}  // namespace

// Every control of the kit on one page and one sheet: to look at, and for the journey "controls".
#include "driver/Sweep.h"
#include "ui/Window.h"
#include "windows/base/Backdrop.h"
#include "windows/base/Loader.h"

namespace {

// A page with tabs, rows and tiles side by side and buttons in the bar below. Only the coin
// counter outlives Build as a member, because only it changes later.
class SamplePage : public Window {
 protected:
  void Build(Ui ui) override {
    const PageUi page = ui.Page(Verbatim("Every control"));
    _coins = page.corner.Coins();
    _coins->SetAmount(1250);
    const Ui columns = page.content.Row("Columns").Flex();
    const Ui tabs = columns.Column("Tabs");
    for (const char* icon : {"person", "gamepad", "screen", "sound"}) tabs.Tab(icon, icon, {});
    BuildRows(columns.ScrollColumn("Rows").Inset().Flex());
    BuildTiles(columns.ScrollCells("Tiles", {0, 190}, 2).Inset().Flex(0.7f));
    page.bar.IconButton("Refresh", "refresh");
    // It is made unusable so that the page shows this look beside that of the buttons which can be
    // pressed.
    page.bar.Button("Disabled", Term("Common_SEND_AGAIN")).SetUsable(false);
    // The handler reads the counter anew at each press, so presses add up: 1250, 1251, 1252.
    page.bar.MainButton("Earn", Term("Common_OK"), [this] { _coins->SetAmount(_coins->Amount() + 1); });
  }

 private:
  static void BuildRows(const Ui& rows) {
    rows.Field("Name", Term("EmailForFeedback"));
    // The sweep "SamplePage-popup" finds this widget by the path SamplePage/Choice, so a new name
    // here needs a new path there.
    const Control<PopupList> popup = rows.Popup("Choice");
    popup->SetItems({Term("Common_YES"), Term("Common_NO"), Term("Common_CHANGE"), Term("Common_EXPORT")});
    const Ui volume = rows.Row("Volume");
    volume.Icon("Icon", "sound");
    volume.Slider("Slider")->SetValue(0.3f);
    const Ui ticks = rows.Row("Ticks");
    ticks.TickBox("Tick", Term("Common_RECOVER"))->SetOn(true);
    ticks.Link("Link", Term("Common_SEND"));
    // The icon's name is also the name of its row, so a name listed twice would give two rows that
    // a path could not tell apart.
    for (const char* icon : {"globe", "shirt", "store", "gift", "rating", "shield", "mail"}) {
      rows.RowButton(icon, icon, Term("GameMenuWnd_BACK_GAME")).Line("Value", Verbatim(12)).Tint(Theme::Accent);
    }
  }

  static void BuildTiles(const Ui& tiles) {
    for (const char* icon : {"coins", "hammer", "key", "wing", "video", "flag", "eye", "pencil"}) {
      const Ui tile = tiles.Tile(icon).Gather(0.5f);
      tile.Icon("Icon", icon, 96);
      tile.Heading("Name", Term("Common_Furnace")).Centred();
      // The 99 and ff0000 fill the two blanks. The second lands between brackets, just where a
      // colour code would stand.
      tile.Note("Price", Marked("[f2b33d]{0}[-] [{1}]", 99, "ff0000")).Centred();
      tile.Line("Bonus", Verbatim("+10%"))
          .TextSize(Theme::SmallText)
          .Tint(Theme::Good)
          .Over(Side::TopRight, {-34, -20});
    }
  }

  // Set in Build before the button that uses it is made, so the button's handler finds it filled.
  Control<CoinCounter> _coins;
};

// A sheet with far more slots than fit at once, so that scrolling and the chosen look can be seen.
class SampleSheet : public Window {
 public:
  SampleSheet() : Window(Role::Sheet) {}

 protected:
  void Build(Ui ui) override {
    const SheetUi sheet = ui.Sheet(Term("COMMON_CHEST"));
    const Ui top = sheet.content.Row("Top");
    top.Tab("Craft", "hammer", Term("Common_CHANGE"));
    top.Tab("Armor", "shield", Term("Common_RECOVER"));
    top.Bar("Bar")->SetValue(0.6f);
    Loader::AddTo(top)->SetEnabled(true);
    const Ui slots = sheet.content.ScrollCells("Slots", Vector2(72)).Gap(Theme::SmallGap).Inset().Flex();
    for (int i = 0; i < 120; i++) {
      // Three digits keep the names of the 120 slots equally long and in the order of their
      // numbers: slot 7 is "007".
      const Control<UIButtonAdv> slot = slots.Slot(fmt::format("{:03}", i), 72);
      // The remainder is 0 for 0, 3, 6 and so on, so every third slot gets the fire and the others
      // the coin.
      slot.Icon("Icon", i % 3 ? "coin" : "fire", 48);
      slot.Line("Count", Verbatim(i)).TextSize(Theme::SmallText).At(Side::BottomRight, {-6, 3});
      // Slot 5 alone is chosen; the others are told explicitly that they are not.
      slot->SetChosen(i == 5);
    }
  }
};

// Takes the role behind other windows, so that it can be shown alone or under the page.
class SampleBackdrop : public Window {
 public:
  SampleBackdrop() : Window(Role::Behind) {}

 protected:
  void Build(Ui ui) override { Backdrop::AddTo(ui); }
};

// Each sample is shown through the sweep under a name of its own. Where there is a backdrop, it is
// shown before the page that stands on it.
const Journey::Steps kWindows([] {
  Sweep::Add("SampleBackdrop", [] { Window::Make<SampleBackdrop>().Show(); });
  Sweep::Add("SamplePage", [] {
    Window::Make<SampleBackdrop>().Show();
    Window::Make<SamplePage>().Show();
  });
  Sweep::Add("SamplePage-popup", [] {
    Window::Make<SamplePage>().Show();
    // The page must be shown before this, for the step looks for the popup on it by name.
    Journey::Do("press SamplePage/Choice");
  });
  // Unlike the other samples, the sheet asks for a creative world to be shown in.
  Sweep::Add("SampleSheet", [] { Window::Make<SampleSheet>().Show(); }, {.world = Sweep::World::Creative});
});

}  // namespace

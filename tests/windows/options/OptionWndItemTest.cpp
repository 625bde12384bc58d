/*
 * Checks how a row of the options window reacts to being unusable or switched off. A small window
 * with two rows, one showing text and one a mark, stands in for the real one. The tests click a
 * row or set its value and then look at the part that shows it.
 */
#include "windows/options/OptionWndItem.h"

#include <gtest/gtest.h>

#include "support/Screen.h"

namespace {

class RowsWnd : public Window {
 public:
  // Set by Build and null until then. The window's controls own the rows; these only point at
  // them.
  OptionWndItem *name = nullptr, *pack = nullptr;

 protected:
  void Build(Ui ui) override {
    const Ui card = ui.Card();
    name = &OptionWndItem::AddTo(card, "Name", "pencil", Verbatim("Name"), OptionWndItem::Display::Text);
    pack = &OptionWndItem::AddTo<TextureOptionWndItem>(card, "Pack", "brush", {}, OptionWndItem::Display::Mark);
  }
};

class OptionWndItemTest : public testing::Test, protected Screen {
 protected:
  OptionWndItemTest() { _rows.Show(); }
  static Ui ValueOf(const OptionWndItem* row) { return Ui(row->Object())["Value"]; }

  RowsWnd& _rows = Window::Make<RowsWnd>();
};

TEST_F(OptionWndItemTest, OneThatIsNotUsableHearsNothing) {
  int clicks = 0;
  _rows.Listen(_rows.name->Clicked, [&] { clicks++; });
  // The row starts and ends usable, so only the click in the middle is lost, and the last one
  // proves that the row can be woken again.
  for (bool isUsable : {true, false, true}) {
    _rows.name->SetUsable(isUsable);
    Click(Ui(_rows.name->Object()));
  }
  EXPECT_EQ(clicks, 2);
}

TEST_F(OptionWndItemTest, OneThatIsSwitchedOffKeepsItsTextButAPackStillShowsAndHides) {
  _rows.name->SetValue(std::string("Ann"));
  _rows.name->SetEnabled(false);
  _rows.name->SetValue(std::string("Bob"));
  EXPECT_EQ(Control<Label>(ValueOf(_rows.name))->Text(), "Ann");

  // Unlike the text row, which ignores "Bob" while it is off, the pack's row still takes a value
  // when it is off and hides its mark.
  _rows.pack->SetEnabled(false);
  _rows.pack->SetValue(false);
  EXPECT_FALSE(ValueOf(_rows.pack).IsShown());
}

}  // namespace

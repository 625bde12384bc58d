/*
 * Builds the list anew at each opening, on a layer over the window with a blocker behind it that
 * closes it when pressed, and destroys it on closing. One list is open at a time, in whichever
 * object it belongs to. A picked row closes the list first and then goes through the same choice
 * as code does, so listeners of the choice find it closed.
 */
#include "ui/PopupList.h"

#include <algorithm>

#include "engine/interface/Panel.h"
#include "ui/Window.h"

namespace {

Handle<PopupList> openOne;

// Both in the list's parent's space.
void PlaceBeside(const Ui& list, const Rectangle& button, const Rectangle& room) {
  const float wanted = list.GetWidget().Measured(button.width).size.y;
  const float top = button.y + button.height;
  const float below = button.y - room.y, above = room.y + room.height - top;
  // Prefers below whenever the list fits there. With 284 below and 324 above, a list of 250 opens
  // down, while one of 400 opens up and is cut to 324.
  const bool opensDown = wanted <= below || below >= above;
  const float height = std::min(wanted, opensDown ? below : above);
  list.GetWidget().PlaceIn({button.x, opensDown ? button.y - height : top, button.width, height});
}

}  // namespace

void PopupList::OnCreated() {
  Listen(Object().Find<UIButtonAdv>()->Clicked, [this] { Open(); });
  Listen(Interface::SafeAreaChanged, [this] { Close(); });
}

void PopupList::SetItems(std::vector<Caption> items, int chosen) {
  Close();
  _items = std::move(items);
  // Without items the upper bound is -1 and wins over the 0, which marks that nothing is chosen.
  _chosen = std::min(std::max(chosen, 0), int(_items.size()) - 1);
  ShowChosen();
}

void PopupList::Choose(int index) {
  if (index < 0 || index >= int(_items.size())) throw ArgumentOutOfRangeError("index", "The list has no such item");
  if (std::exchange(_chosen, index) == index) return;
  ShowChosen();
  Changed.Raise(index);
}

void PopupList::ShowChosen() {
  Ui(Object()).Set(_chosen < 0 ? Caption() : _items[size_t(_chosen)]);
}

void PopupList::Open() {
  CloseTheOpenOne();
  if (_items.empty() || !IsActive()) return;
  if (InputField::Selected()) InputField::Selected()->Deselect();
  const Window* window = Object().FindInParents<Window>();
  const Ui outside = Ui(window ? window->Object() : Interface::Root()).Layers("Popup").FullScreen();
  outside.Add<Panel>(1);
  const Control<Touchable> blocker = outside.Add<Touchable>();
  blocker->Listen(blocker->Pressed, [this](bool) { Close(); });
  _list = outside.Object();
  openOne = this;

  const Control<UIScrollViewAdv> list = outside.ScrollColumn("Items").Frame("popup").Padding(Theme::Gap).Free();
  list.Gap(Theme::SmallGap);
  Ui chosen;
  for (int i = 0; i < int(_items.size()); i++) {
    const auto row = list.Compact().RowButton(std::to_string(i), {}, _items[size_t(i)], [this, i] { Pick(i); });
    row->SetChosen(i == _chosen);
    RowMade.Raise(row.Object(), i);
    if (i == _chosen) chosen = row;
  }

  // The layout must be done before the rows are measured and the bounds are read below.
  Interface::Layout(*_list);
  Rectangle room = Interface::Bounds(*_list, Interface::SafeArea());
  room.y += Theme::ScreenMargin;
  room.height -= 2 * Theme::ScreenMargin;
  PlaceBeside(list, Interface::Bounds(*_list, Object()), room);
  list->Reveal(chosen.Object());
  Toggled.Raise(true);
}

void PopupList::Pick(int index) {
  // Compared before Choose overwrites the old choice.
  const bool isNew = index != _chosen;
  Close();
  Choose(index);
  if (isNew) Picked.Raise(index);
}

void PopupList::Close() {
  if (!_list) return;
  _list->Destroy();
  Toggled.Raise(false);
}

bool PopupList::CloseTheOpenOne() {
  // Closing leaves openOne set, so whether its list still exists must be asked as well.
  if (!openOne || !openOne->IsOpen()) return false;
  openOne->Close();
  return true;
}

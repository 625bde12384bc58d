// How the controls are put together and styled.
#include "engine/interface/Panel.h"
#include "ui/Ui.h"

using Look = UIButtonAdv::Look;

// ---- Buttons ----

float Ui::IconSize() const {
  // Keeps the icon in proportion to the control: at the full height it is exactly Theme::Icon, and
  // in a compact place it shrinks by the same factor as the height.
  return Theme::Icon * _controlHeight / Theme::Control;
}

Ui Ui::NewButtonRow(std::string name) const {
  // Gathering in the middle shows only while no child is flexible; a caption that takes the free
  // width leaves nothing to centre.
  return Row(std::move(name)).Height(_controlHeight).Padding({Theme::Gap, Theme::SmallGap}).Gather(0.5f);
}

// Turns a finished place into a button on the same object, so the frame, icons and texts in it
// become parts of one touch area.
template <typename T>
Control<T> Ui::BecomeButton(Look look, Action clicked) const {
  const Control<T> button = Add<T>(look);
  // An empty action is not registered, since calling an empty std::function throws.
  if (clicked) button->Listen(button->Clicked, std::move(clicked));
  return button;
}

Control<UIButtonAdv> Ui::Button(std::string name, Caption caption, Action clicked) const {
  // A least width, not a fixed one, so a long caption can widen the button.
  const Ui button = NewButtonRow(std::move(name)).Least({Theme::ButtonWidth, 0});
  // Heading takes the free width in a row. Hug gives that back, so the caption is as long as its
  // words and stays centred together with an icon added later.
  button.Heading("Caption", std::move(caption)).Centred().Hug();
  return button.BecomeButton<UIButtonAdv>(Look::Plain, std::move(clicked));
}

Control<UIButtonAdv> Ui::MainButton(std::string name, Caption caption, Action clicked) const {
  const Control<UIButtonAdv> button = Button(std::move(name), std::move(caption), std::move(clicked));
  // Uses the same flag as a button that is chosen later on, so SetChosen(false) would put this one
  // out.
  button->SetChosen(true);
  return button;
}

template <typename T>
Control<T> Ui::NewIconButton(std::string name, std::string_view icon, Look look, Action clicked) const {
  // The control height on both sides makes it square, and in a compact place the button and its
  // icon shrink together.
  const Ui button = Layers(std::move(name)).Size(Vector2(_controlHeight));
  button.Icon("Icon", icon, IconSize());
  return button.BecomeButton<T>(look, std::move(clicked));
}

Control<UIIconButton> Ui::IconButton(std::string name, std::string_view icon, Action clicked) const {
  return NewIconButton<UIIconButton>(std::move(name), icon, Look::Plain, std::move(clicked));
}

Control<UIIconButton> Ui::HudButton(std::string name, std::string_view icon, Action clicked) const {
  return NewIconButton<UIIconButton>(std::move(name), icon, Look::Hud, std::move(clicked));
}

Control<UIStateButton> Ui::StateButton(std::string name, std::string_view icon, std::string_view activeIcon,
                                       Action clicked) const {
  const auto button = NewIconButton<UIStateButton>(std::move(name), icon, Look::Hud, std::move(clicked));
  // Lies over the first icon at the same size, and starts hidden because the button is not active
  // yet.
  button.Icon("IconActive", activeIcon, IconSize()).Hide();
  return button;
}

Control<UIButtonAdv> Ui::RowButton(std::string name, std::string_view icon, Caption caption, Action clicked) const {
  // This second Padding replaces the one from NewButtonRow.
  const Ui row = NewButtonRow(std::move(name)).Padding({Theme::ScreenMargin, Theme::SmallGap});
  if (!icon.empty()) row.Icon("Icon", icon, IconSize());
  // Without Hug the caption takes the free width, which pushes whatever is added later to the
  // right end.
  row.Heading("Caption", std::move(caption));
  return row.BecomeButton<UIButtonAdv>(Look::Plain, std::move(clicked));
}

Control<ListItem> Ui::Item(std::string name, Caption caption, std::string_view icon) const {
  const Ui row = RowButton(std::move(name), icon, std::move(caption));
  if (icon.empty()) return row.Add<ListItem>();
  // The result is looked up as a ListItem, so ListImageItem has to remain a kind of ListItem, or
  // the conversion throws.
  return Ui(row.Add<ListImageItem>());
}

Control<UIButtonAdv> Ui::Tile(std::string name, Action clicked) const {
  // Only the least size is given, so the tile grows with what is put in it.
  const Ui tile = Column(std::move(name)).Padding(Theme::Gap).Gap(Theme::SmallGap).Least(Vector2(_controlHeight));
  return tile.BecomeButton<UIButtonAdv>(Look::Plain, std::move(clicked));
}

Control<UIButtonAdv> Ui::Slot(std::string name, float size, Action clicked) const {
  return Layers(std::move(name)).Size(Vector2(size)).BecomeButton<UIButtonAdv>(Look::Slot, std::move(clicked));
}

Control<UIButtonAdv> Ui::Link(std::string name, const Caption& caption, Action clicked) const {
  // The second Height replaces the control height, so a link is equally high in compact and in
  // normal places.
  const Ui link = NewButtonRow(std::move(name)).Height(Theme::SmallestTouch).Least({Theme::SmallestTouch, 0});
  link.Heading("Caption", Marked("[u]{0}[/u]", caption)).TextSize(Theme::BodyText).Tint(Theme::Accent).Centred().Hug();
  return link.BecomeButton<UIButtonAdv>(Look::Bare, std::move(clicked));
}

// ---- Choices ----

Control<Toggle> Ui::Tab(std::string name, std::string_view icon, Caption caption, Action chosen) const {
  const Ui row = NewButtonRow(std::move(name)).Least({_controlHeight, 0});
  if (!icon.empty()) row.Icon("Icon", icon, IconSize());
  // Must be asked before the caption is moved away. With an icon alone the padding goes, and Least
  // keeps the tab at least as wide as it is high.
  if (caption.IsEmpty()) {
    row.Padding(0);
  } else {
    row.Heading("Caption", std::move(caption)).Centred().Hug();
  }
  const Control<Toggle> tab = row.Add<Toggle>(Look::Plain);
  tab->JoinSiblings();
  // Toggled carries a bool, which an Action cannot take, so a small function drops it.
  if (chosen) tab->Listen(tab->Toggled, [chosen = std::move(chosen)](bool) { chosen(); });
  return tab;
}

Control<Toggle> Ui::TickBox(std::string name, Caption caption, std::function<void(bool)> changed) const {
  const Ui row = Row(std::move(name)).Height(_controlHeight).Least({_controlHeight, 0});
  // Icon returns the tick, not the box, so the Tint at the end colours the tick alone.
  row.Layers("Box")
      .Size(Vector2(Theme::TickBox))
      .Frame("field")
      .Icon("Tick", "tick", Theme::TickBox)
      .Tint(Theme::Accent);
  row.Heading("Caption", std::move(caption));
  // The toggle sits on the whole row, so a tap on the caption counts as well as one on the box.
  const Control<Toggle> box = row.Add<Toggle>(Look::Bare);
  if (changed) box->Listen(box->Toggled, std::move(changed));
  return box;
}

Control<Slider> Ui::Slider(std::string name, std::function<void(float)> changed) const {
  // Flexible in a row only. In a column Flex works on the height, and would turn the fixed control
  // height into a least one and let the slider grow tall.
  const Ui area = Layers(std::move(name)).Height(_controlHeight).Least({Theme::ButtonWidth, 0}).Flex(IsRow() ? 1 : 0);
  // Half a knob is kept free at either end, so the knob's middle can reach both ends of the track
  // without leaving the area.
  const Control<FillBar> track = area.Padding({Theme::Knob / 2, 0}).Bar("Track");
  const Control<Sprite> knob = area.Icon("Knob", "knob", Theme::Knob);
  const Control<::Slider> slider = area.Add<::Slider>(*track, *knob);
  if (changed) slider->Listen(slider->Moved, std::move(changed));
  return slider;
}

Control<PopupList> Ui::Popup(std::string name, std::function<void(int)> chosen) const {
  // The empty caption still makes a label, which takes the free width and holds the arrow at the
  // right end.
  const Ui button = RowButton(std::move(name), {}, {}).Least({Theme::ButtonWidth, 0});
  button.Icon("Arrow", "arrow-down", Theme::SmallIcon);
  const Control<PopupList> list = button.Add<PopupList>();
  if (chosen) list->Listen(list->Picked, std::move(chosen));
  return list;
}

Control<InputField> Ui::Field(std::string name, Caption hint) const {
  const Ui frame = Layers(std::move(name)).Frame("field").Height(_controlHeight).Least({Theme::ButtonWidth, 0});
  frame.Padding({Theme::ScreenMargin, Theme::SmallGap}).Flex(IsRow() ? 1 : 0);
  const Ui opening = frame.Layers("Opening").Add<::Panel>(0, true);
  // Free, so a long text neither widens the field nor is placed by the layers.
  const Control<Label> text = opening.Line("Text").Free();
  const Control<UILabelAdvanced> hintLabel = opening.Heading("Hint", std::move(hint)).Tint(Theme::Dim).Alpha(0.7f);
  // A child of the text, so it moves along with it. It is free, so its size is set at once.
  const Control<Sprite> caret = text.Image("Caret").Tint(Theme::Accent).Free().Size({Theme::Caret, Theme::ButtonText});
  return frame.Add<InputField>(*text, *hintLabel, *caret);
}

// ---- Gauges ----

Control<FillBar> Ui::Bar(std::string name) const {
  const Ui track = Layers(std::move(name)).Frame("inset").Height(Theme::Bar).Flex(IsRow() ? 1 : 0);
  return track.Add<FillBar>(*Control<Sprite>(track.Image("Fill", "bar").Tint(Theme::Accent)));
}

Control<CoinCounter> Ui::Coins(std::string name) const {
  const Ui row = Row(std::move(name)).Gap(Theme::SmallGap);
  row.Icon("Icon", "coin", Theme::Knob);
  // The amount is a Line, which is as wide as its number, so the row grows and shrinks with it.
  return row.Add<CoinCounter>(*row.Line("Amount"));
}

// Places, holders, texts and pictures. The controls are made in UiControls.cpp.
#include "ui/Ui.h"

#include "engine/interface/Interface.h"
#include "engine/interface/Panel.h"
#include "engine/platform/Input.h"
#include "ui/Window.h"

namespace {

// Keeps a card at the top while the screen's keyboard covers the lower part.
class KeyboardDodger : public Component {
 public:
  // Acts only in the frame where the keyboard comes or goes. A card at {0.5, 0.5} goes to {0.5, 1}
  // and back to {0.5, 0.5}; x and the offset stay as they are.
  void OnLateFrame() override {
    const bool dodges = Input::IsTyping() && Input::HasScreenKeyboard();
    if (dodges == _dodges) return;
    _dodges = dodges;
    const Ui card(Object());
    const Wishes wishes = card.GetWidget().GetWishes();
    // Read before At overwrites the wish. On the way back place.y is 1, so only the remembered
    // height can restore it.
    if (dodges) _height = wishes.place.y;
    card.At({wishes.place.x, dodges ? 1 : _height}, wishes.offset);
  }

 private:
  bool _dodges = false;
  float _height = 0;  // where it stood before
};

}  // namespace

// ---- The place ----

Ui::Ui(SceneObject& object) : _object(object), _inside(object) {
  // For an object that scrolls, children belong in the viewport's content. Looking here lets a Ui
  // made afresh from the object, as in operator[], add to the same place as the first one.
  if (const auto* viewport = object.Find<Viewport>()) _inside = viewport->Content().Object();
}

// The gate for nearly all the other methods: a default Ui and one whose object is destroyed both
// end in this error instead of a null access.
SceneObject& Ui::Object() const {
  if (!_object) throw InvalidOperationError("This place of the interface was never made, or is destroyed");
  return *_object;
}

// Without an inner place the children go into the object itself, and a dead Ui still throws
// through Object().
SceneObject& Ui::Inside() const {
  return _inside ? *_inside : Object();
}

// The conversion to Control throws an ArgumentError when the object has no Widget, so callers need
// no null check.
Widget& Ui::GetWidget() const {
  return *Control<Widget>(*this);
}

Ui Ui::operator[](std::string_view name) const {
  SceneObject* object = Object().FindBelow(name);
  if (!object) throw ArgumentError("name", "There is no \"" + std::string(name) + "\" in \"" + Object().Name() + "\"");
  Ui found(*object);
  // A Ui made from an object alone starts with the full control height. Copying it keeps controls
  // small when they are added to a place looked up through a compact Ui.
  found._controlHeight = _controlHeight;
  return found;
}

// The child gets the control height as well, so one Compact at the top reaches all that is built
// below it through the returned places.
Ui Ui::NewChild(std::string name) const {
  Ui child(SceneObject::Create(std::move(name), &Inside()));
  child._controlHeight = _controlHeight;
  return child;
}

// Runs once, after the widget is added, since GetWidget throws without one. The object must have a
// parent; when no widget is found above it, its own depth stays.
void Ui::InheritDepth() const {
  if (const Widget* around = Object().Parent()->FindInParents<Widget>()) GetWidget().SetDepth(around->Depth());
}

// Asks the stack that holds the children, so a list that scrolls sideways counts as a row. Without
// a stack, as in a grid, the answer is false.
bool Ui::IsRow() const {
  const Stack* stack = Inside().Find<Stack>();
  return stack && stack->GetStyle().kind == Stack::Kind::Row;
}

// ---- The three kinds of window ----

// A window that has chosen its own shade keeps it.
void Ui::Shade(Color color) const {
  Window* window = Object().FindInParents<Window>();
  if (window && window->Shade() == Theme::Clear) window->SetShade(color);
}

Ui::Action Ui::BackAction() const {
  // The window is looked up now but held by a Handle, so a click that comes after its end does
  // nothing.
  return [window = Handle(Object().FindInParents<Window>())] {
    if (window) window->OnBack();
  };
}

Ui Ui::Card(float width) const {
  Shade(Theme::CardShade);
  // The panel, width and place go to the outer object, while children added to the card land in
  // the scrolled column.
  const Ui card = ScrollColumn("Card").Panel().Padding(Theme::Padding).Width(width).At(Side::Middle);
  card.Object().Add<KeyboardDodger>();
  return card;
}

PageUi Ui::Page(Caption title) const {
  Shade(Theme::PageShade);
  const Ui page = Column("Page").Most({Theme::PageWidth, 0});
  const Ui strip = page.Row("Strip").Panel().Padding({Theme::Padding, 0}).Height(Theme::TitleStrip);
  PageUi parts;
  // Align(0) takes back the centring that Title does. The flexible title uses up the strip's free
  // width and so pushes the corner to the right end.
  parts.title = strip.Title("Title", std::move(title)).Align(0).Flex();
  parts.corner = strip.Compact().Row("Corner");
  parts.content = page.Column("Content").Flex();
  parts.bar = page.Row("Bar");
  parts.back = parts.bar.Button("Back", Term("SinglePlayerWnd_BACK"), BackAction());
  // Takes the free width after Back, so buttons added to the bar later stand at the right.
  parts.bar.Spacer();
  return parts;
}

SheetUi Ui::Sheet(Caption title, Action close) const {
  // Compact comes first, so every place made from the room, and each control added to those, uses
  // the small height.
  const Ui room = Compact().Column("Above the hot bar").Gap(0).Most({Theme::PageWidth, 0});
  SheetUi parts;
  parts.frame = room.Column("Sheet").Panel().Flex();
  // Empty layers that only keep the lower part free; the flexible frame above gets the rest.
  room.Layers("Hot bar").Height(Theme::HotBarRoom);
  const Ui strip = parts.frame.Row("Strip");
  strip.Layers("Indent").Width(Theme::SmallGap);
  parts.title = strip.Title("Title", std::move(title)).Align(0).Flex();
  parts.corner = strip.Row("Corner");
  parts.close = strip.IconButton("Close", "close", close ? std::move(close) : BackAction());
  parts.content = parts.frame.Column("Content").Flex();
  return parts;
}

// ---- What holds others ----

Ui Ui::NewStack(std::string name, Stack::Style style) const {
  return Child<Stack>(std::move(name), style);
}

Ui Ui::Column(std::string name) const {
  return NewStack(std::move(name), {.kind = Stack::Kind::Column, .gap = Theme::Gap});
}

Ui Ui::Row(std::string name) const {
  return NewStack(std::move(name), {.kind = Stack::Kind::Row, .gap = Theme::Gap});
}

Ui Ui::Layers(std::string name) const {
  return NewStack(std::move(name), {.kind = Stack::Kind::Layers});
}

Ui Ui::Buttons(std::string name) const {
  return NewStack(std::move(name), {.kind = Stack::Kind::Row, .gap = Theme::Gap, .isEven = true});
}

Control<CellGrid> Ui::Cells(std::string name, Vector2 cell, int columns) const {
  return Child<CellGrid>(std::move(name), cell, columns, Theme::Gap);
}

Ui Ui::NewScrollView(std::string name, int axis, const std::function<Ui(Ui)>& makeContent) const {
  Ui view = NewChild(std::move(name));
  // The viewport comes first because InheritDepth needs a widget. Add returns another Ui, so view
  // still has itself as its inner place here.
  view.Add<Viewport>(axis).InheritDepth();
  // While makeContent runs, the content becomes a direct child of view. Only after that are later
  // children sent into the content; the other way round there would be nothing to point at.
  view._inside = makeContent(view).Object();
  // The colons are needed, as inside Ui the plain name Panel means the method.
  view.Add<::Panel>(0, true);
  view.Add<UIScrollViewAdv>();
  return view;
}

Control<UIScrollViewAdv> Ui::ScrollColumn(std::string name) const {
  return NewScrollView(std::move(name), 1, [](Ui view) { return view.Column("Scrolled"); });
}

Control<UIScrollViewAdv> Ui::ScrollRow(std::string name) const {
  return NewScrollView(std::move(name), 0, [](Ui view) { return view.Row("Scrolled"); });
}

Control<UIScrollViewAdv> Ui::ScrollCells(std::string name, Vector2 cell, int columns) const {
  return NewScrollView(std::move(name), 1, [=](Ui view) -> Ui { return view.Cells("Scrolled", cell, columns); });
}

Ui Ui::Spacer() const {
  return Layers("Spacer").Flex();
}

Ui Ui::Rule() const {
  // Asks the parent's direction: in a row only the width is fixed, in a column only the height.
  // The 0 is no wish, so the line stretches the other way.
  return Image("Rule").Tint(Theme::Rule).Size(IsRow() ? Vector2(Theme::RuleWidth, 0) : Vector2(0, Theme::RuleWidth));
}

// ---- Texts ----

Ui Ui::NewLabel(std::string name, Caption caption, float lineHeight, Label::Fit fit) const {
  const Control<UILabelAdvanced> label = Child<UILabelAdvanced>(std::move(name), lineHeight);
  label->SetFit(fit, {Theme::ButtonWidth, lineHeight});
  label->SetAlignment(0);
  // The text may shrink to SmallText but no further, and has a second line to use.
  if (fit == Label::Fit::Shrink) {
    label->SetSmallestHeight(Theme::SmallText);
    label->SetLineLimit(2);
  }
  // A label can be added to a button that is lit already, so it asks for that at birth. Outside a
  // button the answer is false.
  const UIButtonAdv* button = Inside().FindInParents<UIButtonAdv>();
  label->SetOnLight(button && button->IsLit());
  label->Set(std::move(caption));
  // In a row, texts that wrap or shrink take the free width. A cut line, and any text in a column,
  // gets a share of 0 and keeps its own length.
  return label.Flex(IsRow() && fit != Label::Fit::Cut ? 1 : 0);
}

Control<UILabelAdvanced> Ui::Title(std::string name, Caption caption) const {
  return NewLabel(std::move(name), std::move(caption), Theme::TitleText, Label::Fit::Shrink).Centred();
}

Control<UILabelAdvanced> Ui::Heading(std::string name, Caption caption) const {
  return NewLabel(std::move(name), std::move(caption), Theme::ButtonText, Label::Fit::Shrink);
}

Control<UILabelAdvanced> Ui::Text(std::string name, Caption caption) const {
  return NewLabel(std::move(name), std::move(caption), Theme::BodyText, Label::Fit::Wrap);
}

Control<UILabelAdvanced> Ui::Note(std::string name, Caption caption) const {
  return NewLabel(std::move(name), std::move(caption), Theme::SmallText, Label::Fit::Wrap).Tint(Theme::Dim);
}

Control<UILabelAdvanced> Ui::Line(std::string name, Caption caption) const {
  return NewLabel(std::move(name), std::move(caption), Theme::ButtonText, Label::Fit::Cut);
}

// ---- Pictures ----

Control<Sprite> Ui::Icon(std::string name, std::string_view picture, float size) const {
  return Child<Sprite>(std::move(name), Pictures::Get(picture), Vector2(size)).Size(Vector2(size));
}

Control<Sprite> Ui::Image(std::string name, std::string_view picture) const {
  // An empty name is not looked up but gives a blank picture. The size of 0 is no wish, so the
  // image stretches until Size is called.
  return Child<Sprite>(std::move(name), picture.empty() ? SpritePicture() : Pictures::Get(picture), Vector2(0));
}

// ---- Its size and place ----

template <typename Change>
Ui Ui::Wish(Change change) const {
  Widget& widget = GetWidget();
  // Reads all the wishes, changes some and writes them back, so that chained calls add up instead
  // of erasing each other.
  Wishes wishes = widget.GetWishes();
  change(wishes);
  widget.SetWishes(wishes);
  // A free widget is not arranged, so its size is set at once, for each axis with a wish above 0:
  // at 40 by 20, a wish of {100, 0} gives 100 by 20. Free passes through here too, so it may come
  // before or after Size.
  if (wishes.isFree) widget.SetSize(glm::mix(widget.Size(), wishes.size, glm::greaterThan(wishes.size, Vector2(0))));
  return *this;
}

Ui Ui::Width(float units) const {
  return Wish([=](Wishes& wishes) { wishes.size.x = units; });
}
Ui Ui::Height(float units) const {
  return Wish([=](Wishes& wishes) { wishes.size.y = units; });
}
Ui Ui::Size(Vector2 units) const {
  return Wish([=](Wishes& wishes) { wishes.size = units; });
}
Ui Ui::Least(Vector2 units) const {
  return Wish([=](Wishes& wishes) { wishes.least = units; });
}
Ui Ui::Most(Vector2 units) const {
  return Wish([=](Wishes& wishes) { wishes.most = units; });
}

// A control gives up its own length along the stack.
Ui Ui::Flex(float share) const {
  // The direction is that of the parent, not of this object: 0 is x in a row, 1 is y in anything
  // else.
  const int axis = Ui(*Object().Parent()).IsRow() ? 0 : 1;
  return Wish([=](Wishes& wishes) {
    wishes.share = share;
    // A fixed length would leave nothing to share, so it becomes the least one: Width(300).Flex()
    // in a row gives least.x 300 and size.x 0. A Width set after Flex stays fixed.
    if (share > 0 && wishes.size[axis] > 0) wishes.least[axis] = std::exchange(wishes.size[axis], 0.0f);
  });
}

// Clears the share only. A length that Flex has turned into a least one remains so.
Ui Ui::Hug() const {
  return Flex(0);
}

// Sets both values, so a call without an offset puts an earlier offset back to zero.
Ui Ui::At(Vector2 side, Vector2 offset) const {
  return Wish([=](Wishes& wishes) {
    wishes.place = side;
    wishes.offset = offset;
  });
}

Ui Ui::Pin(Vector2 side) const {
  GetWidget().SetPivot(side);
  return At(side);
}

Ui Ui::Over(Vector2 side, Vector2 offset) const {
  return At(side, offset).Wish([](Wishes& wishes) { wishes.isBadge = true; });
}

Ui Ui::Free() const {
  return Wish([](Wishes& wishes) { wishes.isFree = true; });
}

Ui Ui::FullScreen() const {
  SceneObject* screen = &Interface::LastingRoot();
  // Anchored to the root of the interface instead of the parent, from 0 to 1 both ways.
  GetWidget().SetAnchors({{screen, 0}, {screen, 1}, {screen, 0}, {screen, 1}});
  return *this;
}

Ui Ui::Depth(int depth) const {
  // Everything below moves by the same difference, which keeps its order: from 2, with a child at
  // 5, Depth(10) adds 8 and gives 10 and 13.
  const int way = depth - GetWidget().Depth();
  for (Widget* widget : Object().FindAllInChildren<Widget>()) widget->SetDepth(widget->Depth() + way);
  return *this;
}

// ---- What is in it ----

template <typename Change>
Ui Ui::Restyle(Change change) const {
  // Goes through Inside, so a scrolling list changes the stack of its content. With no stack
  // there, as in a grid, the conversion throws an ArgumentError.
  Stack& stack = *Control<Stack>(Ui(Inside()));
  Stack::Style style = stack.GetStyle();
  change(style);
  stack.SetStyle(style);
  return *this;
}

Ui Ui::Gap(float units) const {
  auto* grid = Inside().Find<CellGrid>();
  if (!grid) return Restyle([=](Stack::Style& style) { style.gap = units; });
  grid->SetGap(units);
  return *this;
}

Ui Ui::Padding(float units) const {
  return Padding(Vector2(units));
}

Ui Ui::Padding(Vector2 units) const {
  // A scrolling list is padded at its viewport, whereas Gap goes to its content.
  auto* viewport = Object().Find<Viewport>();
  if (!viewport) return Restyle([=](Stack::Style& style) { style.padding = units; });
  viewport->SetPadding(units);
  return *this;
}

Ui Ui::Gather(float where) const {
  return Restyle([=](Stack::Style& style) { style.gather = where; });
}

Ui Ui::Compact() const {
  // Changes a copy: only what is added through the result is small, and this Ui and the controls
  // already made stay as they are.
  Ui compact = *this;
  compact._controlHeight = Theme::SmallestTouch;
  return compact;
}

// ---- Its look ----

Ui Ui::Frame(std::string_view picture) const {
  const Control<Sprite> sprite = *this;
  sprite->SetPicture(Pictures::Get(picture));
  // Replaces an earlier tint, so Tint has to come after Frame, Panel or Inset.
  sprite->SetTint(Theme::White);
  return *this;
}

Ui Ui::Panel() const {
  GetWidget().SetTakesTouches(true);
  // Sets the padding as well, so a Padding of one's own must follow Panel, as it does in Card.
  return Frame("panel").Padding(Theme::Gap);
}

Ui Ui::Inset() const {
  return Frame("inset").Padding(Theme::Gap);
}

Ui Ui::Tint(Color color) const {
  // A label and a button take the colour through their own methods, so they are asked for before
  // the plain widget.
  if (auto* label = Object().Find<UILabelAdvanced>()) {
    label->SetTextColor(color);
  } else if (auto* button = Object().Find<UIButtonAdv>()) {
    button->SetTint(color);
  } else {
    GetWidget().SetTint(color);
  }
  return *this;
}

Ui Ui::Alpha(float alpha) const {
  GetWidget().SetAlpha(alpha);
  return *this;
}

UILabelAdvanced& Ui::FirstLabel() const {
  auto* label = Object().FindInChildren<UILabelAdvanced>();
  if (!label) throw InvalidOperationError("\"" + Object().Name() + "\" has no text");
  return *label;
}

Ui Ui::TextSize(float lineHeight) const {
  FirstLabel().SetLineHeight(lineHeight);
  return *this;
}

Ui Ui::Align(float x) const {
  FirstLabel().SetAlignment(x);
  return *this;
}

Ui Ui::Lines(int limit) const {
  FirstLabel().SetLineLimit(limit);
  return *this;
}

// ---- While it lives ----

Ui Ui::Set(Caption caption) const {
  FirstLabel().Set(std::move(caption));
  return *this;
}

Ui Ui::SetPicture(std::string_view picture) const {
  // Only a stack is searched for an icon. A plain picture, or a stack without an icon, changes its
  // own picture, which for the stack is its frame.
  const bool hasIcon = Object().Find<Stack>() && Object().FindBelow("Icon");
  Control<Sprite>(hasIcon ? (*this)["Icon"] : *this)->SetPicture(Pictures::Get(picture));
  return *this;
}

Ui Ui::SetShown(bool shown) const {
  Object().SetActive(shown);
  return *this;
}

Ui Ui::SetUsable(bool usable) const {
  // Throws for anything that is not a Touchable, before its look changes. Being usable again sets
  // the alpha to 1, whatever it was before.
  Control<Touchable>(*this)->SetUsable(usable);
  return Alpha(usable ? 1 : Theme::DisabledAlpha);
}

Ui Ui::MoveToEnd() const {
  SceneObject* parent = Object().Parent();
  // Leaving the parent and coming back makes it the last child. The parent is read first, because
  // Object().Parent() is another one in between.
  Object().Attach(parent->Parent());
  Object().Attach(parent);
  GetWidget().NeedsArranging();
  return *this;
}

void Ui::Clear() const {
  // A reference to the live list, not a copy: each Destroy has to shorten it at once, or the loop
  // would not end.
  const std::vector<SceneObject*>& children = Inside().Children();
  while (!children.empty()) children.back()->Destroy();
}

void Ui::Destroy() const {
  // Asks the handle directly, so destroying an empty or dead Ui does nothing, while Object() would
  // throw.
  if (_object) _object->Destroy();
}

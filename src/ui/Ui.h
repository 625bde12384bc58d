// A place in a window's tree. Each call adds a named, styled child and returns it; docs/windows.md is the guide.
//
//   Ui card = ui.Card();
//   card.Title("Title", Term("NewGameWnd_Title"));
//   _name = card.Field("Name", Term("NewGameWnd_Hint"));      // a Control<InputField>: _name->Text()
//   Ui buttons = card.Buttons();
//   buttons.MainButton("Ok", Term("Common_OK"), [this] { Create(); });
//   buttons.IconButton("Rename", "pencil", [this] { Rename(); }).Hide();
//
// Nobody computes places: columns and rows arrange what is in them, see Stack.h, and do it again when a text, the
// language or the safe area changes, or when something is shown or hidden. A Ui is a handle: copy it and keep it.
// Handlers play their own sound.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>

#include "engine/Errors.h"
#include "engine/interface/CellGrid.h"
#include "engine/interface/Stack.h"
#include "engine/scene/SceneObject.h"
#include "ui/Caption.h"
#include "ui/CoinCounter.h"
#include "ui/InputField.h"
#include "ui/ListItem.h"
#include "ui/Pictures.h"
#include "ui/PopupList.h"
#include "ui/Slider.h"
#include "ui/Theme.h"
#include "ui/Toggle.h"
#include "ui/UIButtonAdv.h"
#include "ui/UILabelAdvanced.h"
#include "ui/UIScrollViewAdv.h"

template <typename T>
class Control;
struct PageUi;
struct SheetUi;

// For Ui::At: corners and sides of the room that a widget gets. Those named ...Edge stretch along it.
namespace Side {
constexpr Vector2 TopLeft{0, 1}, Top{0.5f, 1}, TopRight{1, 1};
constexpr Vector2 Left{0, 0.5f}, Middle{0.5f, 0.5f}, Right{1, 0.5f};
constexpr Vector2 BottomLeft{0, 0}, Bottom{0.5f, 0}, BottomRight{1, 0};
constexpr Vector2 TopEdge{Wishes::kStretched, 1}, BottomEdge{Wishes::kStretched, 0};
}  // namespace Side

class Ui {
 public:
  using Action = std::function<void()>;

  Ui() = default;  // no place
  explicit Ui(SceneObject& object);

  // ---- The three kinds of window ----
  // A centred column on a panel. It grows with what is in it, and scrolls when the safe area ends.
  Ui Card(float width = Theme::CardWidth) const;
  // The whole screen. Its Back button does what the back key does.
  PageUi Page(Caption title) const;
  // All above the hot bar, with smaller controls. Without `close`, its close button does what the back key does.
  SheetUi Sheet(Caption title, Action close = {}) const;

  // ---- What holds others ----
  Ui Column(std::string name) const;               // its children are as wide as it is
  Ui Row(std::string name) const;                  // its children are as high as it is
  Ui Layers(std::string name) const;               // children lie over each other: all over it, or At a side
  Ui Buttons(std::string name = "Buttons") const;  // a row whose children have equal widths
  // With 0 columns as many as fit; with a cell width of 0 the columns share the width.
  Control<CellGrid> Cells(std::string name, Vector2 cell, int columns = 0) const;
  // As large as their content while there is room; Flex gives them all that is left. Inset frames them.
  Control<UIScrollViewAdv> ScrollColumn(std::string name) const;
  Control<UIScrollViewAdv> ScrollRow(std::string name) const;
  Control<UIScrollViewAdv> ScrollCells(std::string name, Vector2 cell, int columns = 0) const;
  Ui Spacer() const;  // takes the room that is left
  Ui Rule() const;    // a thin line across a column or a row

  // ---- Texts ----
  Control<UILabelAdvanced> Title(std::string name, Caption caption = {}) const;  // large and centred; shrinks
  // Shrinks, then takes two lines. In a row, this and the next two take the width that is left, unless told to Hug.
  Control<UILabelAdvanced> Heading(std::string name, Caption caption = {}) const;
  Control<UILabelAdvanced> Text(std::string name, Caption caption = {}) const;  // wraps
  Control<UILabelAdvanced> Note(std::string name, Caption caption = {}) const;  // small and dim; wraps
  // One line, cut with "…": for players' words and for numbers. As wide as its text.
  Control<UILabelAdvanced> Line(std::string name, Caption caption = {}) const;

  // ---- Pictures ----
  Control<Sprite> Icon(std::string name, std::string_view picture, float size = Theme::Icon) const;
  // Stretched over its room until it gets a Size. Without a picture it is plain, for a Tint or a texture of one's own.
  Control<Sprite> Image(std::string name, std::string_view picture = {}) const;

  // ---- Buttons: rows, to which icons and texts can be added ----
  Control<UIButtonAdv> Button(std::string name, Caption caption, Action clicked = {}) const;
  Control<UIButtonAdv> MainButton(std::string name, Caption caption, Action clicked = {}) const;         // lit
  Control<UIIconButton> IconButton(std::string name, std::string_view icon, Action clicked = {}) const;  // square
  Control<UIIconButton> HudButton(std::string name, std::string_view icon, Action clicked = {}) const;   // see-through
  // A HUD button that shows its second icon while it is active.
  Control<UIStateButton> StateButton(std::string name, std::string_view icon, std::string_view activeIcon,
                                     Action clicked = {}) const;
  // A line of a list: an icon unless it has none, the caption on the left, and what is added on the right.
  Control<UIButtonAdv> RowButton(std::string name, std::string_view icon, Caption caption, Action clicked = {}) const;
  // The same as a row that carries a value; with an icon it is a ListImageItem.
  Control<ListItem> Item(std::string name, Caption caption = {}, std::string_view icon = {}) const;
  Control<UIButtonAdv> Tile(std::string name, Action clicked = {}) const;  // an empty column that is a button
  // Empty layers in a slot's frame, which is lit all round while it is chosen.
  Control<UIButtonAdv> Slot(std::string name, float size, Action clicked = {}) const;
  Control<UIButtonAdv> Link(std::string name, const Caption& caption,
                            Action clicked = {}) const;  // underlined, no frame

  // ---- Choices. Handlers hear the player only; the events of the controls hear code, too ----
  // Exactly one of the tabs in a row or column is lit, at first the first. It may lack the icon or the caption.
  Control<Toggle> Tab(std::string name, std::string_view icon, Caption caption, Action chosen = {}) const;
  Control<Toggle> TickBox(std::string name, Caption caption, std::function<void(bool)> changed = {}) const;
  Control<::Slider> Slider(std::string name, std::function<void(float)> changed = {}) const;
  Control<PopupList> Popup(std::string name, std::function<void(int)> chosen = {}) const;
  Control<InputField> Field(std::string name, Caption hint = {}) const;

  // ---- Gauges ----
  Control<FillBar> Bar(std::string name) const;
  Control<CoinCounter> Coins(std::string name = "Coins") const;

  // ---- One's own ----
  // A child whose widget is a T, made of the arguments.
  template <typename T, typename... Args>
  Control<T> Child(std::string name, Args&&... args) const;
  // A component on this very object, such as a view that fills it: its OnCreated goes on with Ui(Object()).
  template <typename T, typename... Args>
  Control<T> Add(Args&&... args) const;

  // ---- Its size and place; each of these returns it again ----
  Ui Width(float units) const;
  Ui Height(float units) const;
  Ui Size(Vector2 units) const;  // 0 is no wish
  Ui Least(Vector2 units) const;
  Ui Most(Vector2 units) const;
  Ui Flex(float share = 1) const;                    // of the room that is left along its row or column
  Ui Hug() const;                                    // as long as its content
  Ui At(Vector2 side, Vector2 offset = {}) const;    // in the room that it gets, see Side; no longer stretched
  Ui Pin(Vector2 side) const;                        // At, and it stays at that side when it is scaled
  Ui Over(Vector2 side, Vector2 offset = {}) const;  // takes no room: centred on a side of its parent, as a badge
  Ui Free() const;                                   // takes no room, and stays where code or anchors put it
  Ui FullScreen() const;                             // takes no room, and ignores the safe area
  Ui Depth(int depth) const;                         // higher is drawn later; children that are added inherit it

  // ---- What is in it ----
  Ui Gap(float units) const;
  Ui Padding(float units) const;
  Ui Padding(Vector2 units) const;
  Ui Gather(float where) const;  // children stand at the start (0), in the middle (0.5) or at the end (1)
  Ui Compact() const;            // the controls that are added through the result are as small as in a sheet

  // ---- Its look ----
  Ui Frame(std::string_view picture) const;  // behind a column, a row, layers or a list
  Ui Panel() const;                          // the frame "panel" with padding; it takes touches
  Ui Inset() const;                          // the frame "inset" with padding
  Ui Tint(Color color) const;                // of a text, a picture or a frame
  Ui Alpha(float alpha) const;
  // These are for its text: its own, or the first in it.
  Ui TextSize(float lineHeight) const;
  Ui Align(float x) const;  // 0 left, 0.5 middle, 1 right
  Ui Centred() const { return Align(0.5f); }
  Ui Lines(int limit) const;

  // ---- While it lives ----
  Ui Set(Caption caption) const;                  // its own text, or the first in it
  Ui SetPicture(std::string_view picture) const;  // its own, or its icon's
  Ui Show() const { return SetShown(true); }
  Ui Hide() const { return SetShown(false); }  // takes no room
  Ui SetShown(bool shown) const;
  bool IsShown() const { return _object && _object->IsSwitchedOn(); }
  Ui SetUsable(bool usable) const;  // a control that is not is pale and hears nothing
  Ui MoveToEnd() const;             // of its siblings
  void Clear() const;               // destroys what is in it
  void Destroy() const;

  explicit operator bool() const { return bool(_object); }
  SceneObject& Object() const;
  SceneObject& Inside() const;  // where its children go: of a list that scrolls, the content
  Widget& GetWidget() const;
  Ui operator[](std::string_view name) const;  // the first of that name below it; an ArgumentError when there is none

 private:
  Ui NewChild(std::string name) const;
  Ui NewStack(std::string name, Stack::Style style) const;
  Ui NewLabel(std::string name, Caption caption, float lineHeight, Label::Fit fit) const;
  Ui NewButtonRow(std::string name) const;
  Ui NewScrollView(std::string name, int axis, const std::function<Ui(Ui)>& makeContent) const;
  template <typename T>
  Control<T> BecomeButton(UIButtonAdv::Look look, Action clicked) const;
  template <typename T>
  Control<T> NewIconButton(std::string name, std::string_view icon, UIButtonAdv::Look look, Action clicked) const;
  template <typename Change>
  Ui Wish(Change change) const;
  template <typename Change>
  Ui Restyle(Change change) const;
  void InheritDepth() const;
  void Shade(Color color) const;
  Action BackAction() const;
  bool IsRow() const;
  float IconSize() const;
  UILabelAdvanced& FirstLabel() const;

  Handle<SceneObject> _object, _inside;
  float _controlHeight = Theme::Control;
};

// A place and its component: `_name.Hide()`, `_name->Text()`. Any Ui whose object has a T converts to it.
template <typename T>
class Control : public Ui {
 public:
  Control() = default;
  Control(const Ui& ui) : Ui(ui), _component(ui.Object().Find<T>()) {
    if (!_component) throw ArgumentError("ui", "\"" + ui.Object().Name() + "\" is another kind of control");
  }

  T* operator->() const { return _component.Get(); }
  T& operator*() const { return *_component; }

 private:
  Handle<T> _component;
};

struct PageUi {
  Ui title;
  Ui corner;   // a row at the right end of the title strip: `page.corner.Coins()`
  Ui content;  // a column that takes all the room between the strips
  Ui bar;      // the bottom row; buttons that are added stand on the right, so add the main one last
  Ui back;
};

struct SheetUi {
  Ui frame;  // all of it
  Ui title;
  Ui corner;   // a row left of the close button
  Ui content;  // a column
  Ui close;
};

template <typename T, typename... Args>
Control<T> Ui::Child(std::string name, Args&&... args) const {
  const Ui child = NewChild(std::move(name));
  child.Object().Add<T>(std::forward<Args>(args)...);
  child.InheritDepth();
  return child;
}

template <typename T, typename... Args>
Control<T> Ui::Add(Args&&... args) const {
  Object().Add<T>(std::forward<Args>(args)...);
  return *this;
}

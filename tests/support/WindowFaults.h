// What a player would not want to see in a window as it is laid out now, each fault with the path of its widget:
//   a text outside its box, a term or a notice that is cut, a raw key, a "{0}", a character that no font has;
//   anything that sticks out of its row or column;
//   controls that overlap, leave the safe area outside a list, or are smaller than a thumb.
#pragma once

#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "core/text/LanguageWrapper.h"
#include "core/text/StringUtils.h"
#include "engine/drawing/Font.h"
#include "engine/interface/Panel.h"
#include "engine/interface/PixelArea.h"
#include "engine/platform/Folders.h"
#include "ui/Window.h"

// Lays the interface out, walks one window's active objects depth first and gathers a line of text
// for each fault. Checks on a single object run during the walk; controls are only remembered
// there and compared in pairs afterwards, because an overlap needs the areas of both. Areas are
// compared in pixels, with a small tolerance for rounding. The window is held by reference and its
// controls by pointer, so the scene must not change while Find runs.
class WindowFaults {
 public:
  // Controls below `mayOverlap` may lie over each other: names in the chat.
  static std::vector<std::string> Find(const Window& window, const std::string& mayOverlap = "") {
    // The checks read sizes and areas as they stand, so the layout has to be up to date before the
    // walk begins.
    Interface::Layout();
    WindowFaults faults(window, mayOverlap);
    faults.Visit(window.Object());
    faults.FindOverlaps();
    return faults._found;
  }

 private:
  // A side may pass a border, or two controls may share a strip, by this much: one whole pixel
  // lost to rounding is forgiven, two are not.
  static constexpr float kRounding = 1.1f;  // pixels

  WindowFaults(const Window& window, std::string mayOverlap) : _window(window), _mayOverlap(std::move(mayOverlap)) {}

  void Visit(const SceneObject& object) {
    // An inactive object hides its children too. A window nested in this one is skipped with all
    // that lies below it; the address test keeps the visited window itself from being skipped.
    if (!object.IsActive() || (object.Find<Window>() && &object != &_window.Object())) return;
    if (auto* label = object.Find<Label>()) CheckText(*label);
    if (auto* label = object.Find<UILabelAdvanced>()) CheckTerms(*label);
    if (auto* widget = object.Find<Widget>()) CheckPlace(*widget);
    // CheckControl reads the Widget of the object, so whatever is listed here must have one as
    // well.
    if (object.Find<UIButtonAdv>() || object.Find<Slider>() || object.Find<InputField>()) CheckControl(object);
    for (const SceneObject* child : object.Children()) Visit(*child);
  }

  void CheckText(Label& label) {
    // The worse of the two directions decides, and an excess of up to 1 passes: a text 100.8 wide
    // fits a box of 100, one of 101.5 does not.
    const Vector2 excess = label.TextSize() - label.Size();
    if (!label.Text().empty() && std::max(excess.x, excess.y) > 1) Add(label.Object(), "is larger than its box");
    // NextCharacter moves `at` past the character it reads, so the loop has no step of its own.
    for (size_t at = 0; at < label.Text().size();) {
      const char32_t character = NextCharacter(label.Text(), at);
      if (character != '\n' && !Font::Default().Has(character))
        Add(label.Object(), fmt::format("lacks U+{:04X}", uint32_t(character)));
    }
  }

  void CheckTerms(UILabelAdvanced& label) {
    const std::vector<std::string> keys = label.GetCaption().Keys();
    // Plain text may be cut. It is a fault only if the caption holds keys or the label lies in
    // "Notices".
    if (label.IsCut() && (!keys.empty() || IsIn(label.Object(), "Notices"))) Add(label.Object(), "is cut");
    for (char digit = '0'; digit <= '9'; digit++) {
      if (label.Text().find(std::string{'{', digit, '}'}) != std::string::npos)
        Add(label.Object(), "shows a placeholder");
    }
    for (const std::string& key : keys) {
      std::string text;
      // A key can be found and still be absent from the file of the current language, so the
      // second test searches that file itself.
      if (!LanguageWrapper::TryGet(text, key)) {
        Add(label.Object(), "shows the raw key " + key);
      } else if (!IsTranslated(key)) {
        Add(label.Object(), "lacks a translation of " + key);
      }
    }
  }

  static bool IsTranslated(const std::string& key) {
    static std::map<std::string, std::string> files;
    std::string& text = files[LanguageWrapper::CurrentLanguage()];
    // Each language is read once and kept for later calls. The newline put in front makes even an
    // empty file count as read, and lets a key on the first line match below.
    if (text.empty()) {
      const Bytes file = Folders::ReadAsset("texts/" + LanguageWrapper::CurrentLanguage() + ".txt");
      text = "\n" + StringUtils::ToLower({reinterpret_cast<const char*>(file.data()), file.size()});
    }
    // The newline and the " = " pin both ends of the key: "play" is found neither in "display = "
    // nor in "playlist = ".
    return text.find("\n" + StringUtils::ToLower(key) + " = ") != text.npos;
  }

  void CheckPlace(Widget& widget) {
    const SceneObject &object = widget.Object(), &parent = *object.Parent();
    const Wishes& wishes = widget.GetWishes();
    // Only what a Stack or CellGrid places is held to its parent's area. Widgets that are free,
    // badges, anchored or offset may stand outside it.
    const bool isArranged = (parent.Find<Stack>() || parent.Find<CellGrid>()) && !wishes.isFree && !wishes.isBadge &&
                            !widget.GetAnchors().HoldAnything() && wishes.offset == Vector2(0);
    const bool isPlain = object.LocalScale() == Vector3(1) && object.LocalRotation() == Quaternion(1, 0, 0, 0);
    const bool isEmpty = AreaOf(object).IsEmpty();
    if (isArranged && isPlain && !isEmpty && !IsInside(AreaOf(object), AreaOf(parent)))
      Add(object, "sticks out of " + parent.Name());
  }

  void CheckControl(const SceneObject& object) {
    _controls.push_back(&object);
    bool isInList = false;
    // Starts at the object itself. A Viewport whose range is 0 does not count as a list, so its
    // controls still have to keep to the safe area.
    for (const SceneObject* above = &object; above; above = above->Parent()) {
      isInList |= above->Find<Viewport>() && above->Find<Viewport>()->Range() > 0;
    }
    // The scale counts: a button 100 high at half scale is judged as 50.
    const Vector2 size = object.Find<Widget>()->Size() * Vector2(object.Scale());
    if (std::min(size.x, size.y) < Theme::SmallestTouch - 0.5f) {
      Add(object, fmt::format("is only {:.0f} x {:.0f}", size.x, size.y));
    }
    const bool staysSafe = _window.GetRole() != Window::Role::InFront && !isInList;
    if (staysSafe && !IsInside(AreaOf(object), AreaOf(Interface::SafeArea()))) Add(object, "leaves the safe area");
  }

  void FindOverlaps() {
    std::vector<PixelArea> seen;
    // Worked out once for each control, since every area takes a climb through its ancestors and
    // the loops below look at all pairs.
    for (const SceneObject* control : _controls) seen.push_back(SeenAreaOf(*control));
    for (size_t later = 0; later < _controls.size(); later++) {
      for (size_t first = 0; first < later; first++) {
        const PixelArea common = seen[first].Common(seen[later]);
        if (common.right - common.left <= kRounding || common.top - common.bottom <= kRounding) continue;
        const SceneObject &a = *_controls[first], &b = *_controls[later];
        if (IsIn(a, _mayOverlap) && IsIn(b, _mayOverlap)) continue;
        // The walk notes a parent before its children, so only b can lie below a. A control wholly
        // inside the one that holds it is part of it, not an overlap.
        if (LayerOf(a) != LayerOf(b) || (IsBelow(b, a) && IsInside(AreaOf(b), AreaOf(a)))) continue;
        Add(b, "overlaps " + PathOf(a));
      }
    }
  }

  static PixelArea AreaOf(const SceneObject& object) {
    return PixelsAround(object.Find<Widget>()->Area(), object.LocalToWorld());
  }

  static PixelArea SeenAreaOf(const SceneObject& object) {
    PixelArea area = AreaOf(object);
    for (const SceneObject* above = object.Parent(); above; above = above->Parent()) {
      // What a clipping ancestor cuts away is not seen, so a row scrolled out of its list does not
      // overlap the button beneath the list.
      if (above->Find<Panel>() && above->Find<Panel>()->Clips()) area = area.Common(AreaOf(*above));
    }
    return area;
  }

  // A pop-up list lies over its window on purpose.
  static int LayerOf(const SceneObject& object) {
    const Panel* panel = object.Find<Panel>();
    // Depths add up along the way to the root: a panel of depth 5 within one of depth 10 gives 15.
    return (panel ? panel->Depth() : 0) + (object.Parent() ? LayerOf(*object.Parent()) : 0);
  }

  static bool IsBelow(const SceneObject& object, const SceneObject& above) {
    return object.Parent() && (object.Parent() == &above || IsBelow(*object.Parent(), above));
  }

  static bool IsIn(const SceneObject& object, std::string_view name) {
    return object.Name() == name || (object.Parent() && IsIn(*object.Parent(), name));
  }

  static bool IsInside(const PixelArea& a, const PixelArea& b) {
    // The largest overhang of the four sides decides; it is negative when a lies well within b.
    return std::max({b.left - a.left, b.bottom - a.bottom, a.right - b.right, a.top - b.top}) <= kRounding;
  }

  std::string PathOf(const SceneObject& object) const {
    // The climb ends at the window, so the object has to be the window or lie below it.
    if (&object == &_window.Object()) return object.Name();
    const bool saysNothing = object.Name() == "Safe" || object.Name() == "Scrolled";
    return PathOf(*object.Parent()) + (saysNothing ? "" : "/" + object.Name());
  }

  void Add(const SceneObject& object, const std::string& fault) { _found.push_back(PathOf(object) + " " + fault); }

  const Window& _window;
  std::string _mayOverlap;
  std::vector<const SceneObject*> _controls;
  std::vector<std::string> _found;
};

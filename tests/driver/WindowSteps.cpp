/*
 * Finds widgets by path or caption, touches them with a simulated finger or mouse, and reads what
 * they show. NextWidget turns the words of a step into exactly one shown widget. Reach then
 * scrolls to it, lays the interface out and answers a pixel at which that very widget is hit, and
 * RestFinger presses there and runs frames. Values are read without Reach, so they also work for
 * widgets that are covered. What cannot be done throws NotPossibleError, while a badly worded step
 * throws ArgumentError.
 */
#include "driver/WindowSteps.h"

#include "engine/platform/Input.h"
#include "engine/scene/Scenes.h"
#include "ui/Window.h"

using Journey::NotPossibleError;
using Journey::Words;

namespace {

constexpr int kFramesToOpen = 8;  // until a window has faded in and its field is selected

// ---- Finding ----

template <typename Fits>
void Collect(SceneObject& object, const Fits& fits, std::vector<SceneObject*>& found) {
  // An inactive object hides all that is below it, so its children are not searched either.
  if (!object.IsActive()) return;
  if (fits(object)) found.push_back(&object);
  for (SceneObject* child : object.Children()) Collect(*child, fits, found);
}

template <typename Fits>
std::vector<SceneObject*> FindShown(const Fits& fits) {
  std::vector<SceneObject*> found;
  Collect(Interface::Root(), fits, found);
  Collect(Interface::LastingRoot(), fits, found);
  return found;
}

// Matches from the end: the last name must be the object's own, and the rest may fit any ancestor.
// "ChestWnd/000" finds an object 000 however many others stand between the two. Each ancestor is
// tried in turn, since a name may occur more than once on the way up.
bool HasPath(const SceneObject& object, std::string_view path) {
  const size_t slash = path.rfind('/');
  // Without a slash rfind gives npos, and npos + 1 wraps to 0, so the whole path is compared.
  if (object.Name() != path.substr(slash + 1)) return false;
  if (slash == path.npos) return true;
  for (const SceneObject* above = object.Parent(); above; above = above->Parent()) {
    if (HasPath(*above, path.substr(0, slash))) return true;
  }
  return false;
}

std::vector<SceneObject*> WithPath(const std::string& path) {
  return FindShown([&](const SceneObject& object) { return HasPath(object, path); });
}

// Those of the top window come first.
std::vector<SceneObject*> WithCaption(const std::string& caption) {
  std::vector<SceneObject*> found = FindShown([&](const SceneObject& object) {
    const Label* label = object.Find<Label>();
    return label && label->Text() == caption && object.FindInParents<UIButtonAdv>();
  });
  // From here on the list holds the buttons instead of their labels, for it is the button that
  // takes the touch.
  for (SceneObject*& object : found) object = &object->FindInParents<UIButtonAdv>()->Object();
  std::vector<SceneObject*> onTop = found;
  std::erase_if(onTop, [](SceneObject* object) { return object->FindInParents<Window>() != Window::Top(); });
  // Buttons elsewhere count only when the top window has no match, so an OK in front is not
  // ambiguous with an OK behind it.
  return onTop.empty() ? found : onTop;
}

template <typename T>
T& Next(Words& words, const char* kind) {
  SceneObject& object = NextWidget(words);
  if (!object.Find<T>()) throw NotPossibleError(PathOf(object) + " is no " + kind);
  return *object.Find<T>();
}

// ---- Touching ----

void RestFinger(Vector2 pixel, int frames) {
  Journey::RunUntil([&] { return Pointer::IsMeant(pixel); }, "No touch reaches anything");
  Input::SimulateTouchDown(0, pixel);
  Journey::RunFrames(frames);
  Input::SimulateTouchUp(0, pixel);
  // A window that the touch has opened is ready by the time the next step looks for its widgets.
  Journey::RunFrames(kFramesToOpen);
}

void Slide(Words& words) {
  Slider& slider = Next<Slider>(words, "slider");
  if (!words.Take("to")) throw ArgumentError("words", "Expected \"slide WIDGET to 0.5\"");
  // Called for its scrolling and its checks; the pixel is dropped, as the finger goes to a place
  // on the track instead.
  Reach(slider.Object());
  // The number is a share of the width: on a track that begins at -50 and is 200 wide, 0.25 gives
  // -50 + 50 = 0 in the track's own space.
  const Rectangle track = slider.Track().Object().Find<Widget>()->Area();
  RestFinger(Interface::ToPixels(slider.Track().Object().ToWorld({track.x + track.width * words.NextNumber(), 0, 0})),
             2);
}

// ---- Reading ----

float ValueOf(Words& words) {
  const SceneObject& object = NextWidget(words);
  // The first component found in this order decides, should an object have several.
  if (const auto* slider = object.Find<Slider>()) return slider->Value();
  if (const auto* bar = object.Find<FillBar>()) return bar->Value();
  if (const auto* popup = object.Find<PopupList>()) return float(popup->Chosen());
  if (auto* list = object.Find<UIScrollViewAdv>()) return list->Position();
  throw NotPossibleError(PathOf(object) + " has no value");
}

const Journey::Steps kSteps([] {
  Journey::AddStep("press", [](Words& words) { RestFinger(Reach(NextWidget(words)), 2); });
  Journey::AddStep("slide", Slide);
  Journey::AddStep("point at", [](Words& words) {
    Input::SimulateMouseMove(Reach(NextWidget(words)));
    Journey::RunFrames(1);
  });
  Journey::AddValue("text", [](Words& words) { return TextOf(NextWidget(words)); });
  Journey::AddValue("value", ValueOf);
  Journey::AddValue("tilt of", [](Words& words) { return std::lround(ToEuler(NextWidget(words).LocalRotation()).z); });
  Journey::AddValue("top window", [](Words&) { return Window::Top() ? Window::Top()->Object().Name() : "none"; });
  // Asks by path without NextWidget, so no match gives false and several give true, where
  // NextWidget would throw.
  Journey::AddValue("is shown", [](Words& words) { return !WithPath(words.Next()).empty(); });
  Journey::AddValue("is usable", [](Words& words) { return Next<Touchable>(words, "control").IsUsable(); });
  Journey::AddValue("is chosen", [](Words& words) { return Next<UIButtonAdv>(words, "button").IsChosen(); });
  Journey::AddValue("is typing", [](Words&) { return Input::IsTyping(); });
});

}  // namespace

std::string TextOf(const SceneObject& object) {
  if (const auto* field = object.Find<InputField>()) return field->Text();
  std::string text;
  for (const Label* label : object.FindAllInChildren<Label>()) {
    if (label->IsActive() && !label->Text().empty()) text += (text.empty() ? "" : " ") + label->Text();
  }
  std::replace(text.begin(), text.end(), '\n', ' ');
  return text;
}

SceneObject& NextWidget(Words& words) {
  // A path is a single word, but a caption may have many: "caption Save all for 1 second" gathers
  // "Save all" and leaves "for" to HoldWidget.
  const bool isCaption = words.Take("caption");
  std::string name = words.Next();
  while (isCaption && !words.IsEmpty() && words.Peek() != "for") name += " " + words.Next();
  const std::vector<SceneObject*> found = isCaption ? WithCaption(name) : WithPath(name);
  if (found.empty()) {
    throw NotPossibleError("No \"" + name + "\" is shown" +
                           (Window::Top() ? "; on top is " + Window::Top()->Object().Name() : ""));
  }
  // Two matches stop the step, so that a journey never presses one of them by chance. The paths in
  // the message show how to tell them apart.
  if (found.size() > 1)
    throw NotPossibleError("\"" + name + "\" may be " + PathOf(*found[0]) + " or " + PathOf(*found[1]));
  return *found[0];
}

std::string PathOf(const SceneObject& object) {
  // The root is left out, as it has no parent; what remains is a path that NextWidget understands.
  return object.Parent() && object.Parent()->Parent() ? PathOf(*object.Parent()) + "/" + object.Name() : object.Name();
}

Vector2 Reach(SceneObject& object) {
  // Lists may lie within lists, so each one on the way up has to reveal the object.
  for (SceneObject* above = object.Parent(); above; above = above->Parent()) {
    if (auto* list = above->Find<UIScrollViewAdv>()) list->Reveal(object);
  }
  // Scrolling has moved things, and the area and the hits below must be those of the new places.
  Interface::Layout();
  const Touchable* touchable = object.Find<Touchable>();
  if (!touchable) throw NotPossibleError(PathOf(object) + " cannot be pressed");
  if (!touchable->IsUsable()) throw NotPossibleError(PathOf(object) + " is disabled");

  // Its middle, or beside a control that lies there.
  const Rectangle area = object.Find<Widget>()->Area();
  const Widget* hit = nullptr;
  // In an area of 100 by 40 that begins at 0 0, the points are 50 20, then 50 34, then 10 20. A
  // hit on another object, even a child, does not count.
  for (Vector2 share : {Vector2(0.5f), Vector2(0.5f, 0.85f), Vector2(0.1f, 0.5f)}) {
    const Vector2 pixel =
        Interface::ToPixels(object.ToWorld({area.x + area.width * share.x, area.y + area.height * share.y, 0}));
    hit = Interface::At(pixel);
    if (hit && &hit->Object() == &object) return pixel;
  }
  // Speaks of the last point tried, for hit holds only what was found there.
  throw NotPossibleError(PathOf(object) + (hit ? " is covered by " + PathOf(hit->Object()) : " is out of sight"));
}

void TouchWidget(SceneObject& widget, int frames) {
  RestFinger(Reach(widget), frames);
}

void HoldWidget(Words& words) {
  const Vector2 pixel = Reach(NextWidget(words));
  if (!words.Take("for")) throw ArgumentError("words", "Expected \"hold WIDGET for 1 second\"");
  RestFinger(pixel, words.NextFrames());
}

/*
 * Keeps the shown windows in one list, from the lowest up, and takes from it both their z order
 * and the window that hears the back key. Switching a window's object on or off leads to OnEnabled
 * or OnDisabled, which enter it in the list or strike it out. OnCreated sets up panel, shade and
 * margin before it calls Build, so a window's own content finds its frame ready.
 */
#include "ui/Window.h"

#include <cxxabi.h>

#include <algorithm>
#include <cstdlib>

#include "core/Audio.h"
#include "engine/interface/Panel.h"
#include "engine/platform/Input.h"

namespace {

// Modal windows and sheets share depth 1, by which Top also tells who hears the back key.
int DepthOf(Window::Role role) {
  return role == Window::Role::Behind ? 0 : role == Window::Role::InFront ? 2 : 1;
}

// The only place where the game hears Escape, or a phone's back key.
void OnBackKey() {
  if (PopupList::CloseTheOpenOne()) return;
  Window* top = Window::Top();
  top ? top->OnBack() : Window::BackInScene().Raise();
}

// From the first window on, for good.
void ListenToBackKey() {
  static const Subscription key = Input::EscapePressed.Subscribe(OnBackKey);
}

}  // namespace

// ---- All of them ----

Event<>& Window::BackInScene() {
  static auto& back = *new Event<>;
  return back;
}

std::vector<Window*>& Window::ShownWindows() {
  static auto& shown = *new std::vector<Window*>;
  return shown;
}

Window* Window::Top() {
  const auto top = std::find_if(ShownWindows().rbegin(), ShownWindows().rend(),
                                [](const Window* window) { return DepthOf(window->_role) == DepthOf(Role::Modal); });
  return top == ShownWindows().rend() ? nullptr : *top;
}

std::vector<Window*> Window::AllShown() {
  return ShownWindows();
}

// A local static, because kNameOf registers kinds during static initialisation, perhaps before a
// global set would exist.
std::set<std::string>& Window::KnownKinds() {
  static auto& kinds = *new std::set<std::string>;
  return kinds;
}

std::string Window::RegisterKind(const std::type_info& kind) {
  const std::unique_ptr<char, decltype(&std::free)> full(abi::__cxa_demangle(kind.name(), nullptr, nullptr, nullptr),
                                                         &std::free);
  const std::string name = full ? full.get() : kind.name();
  // "game::DieWnd" is kept as "DieWnd". Without a colon rfind gives npos, and npos + 1 is 0, so
  // the whole name stays.
  return *KnownKinds().insert(name.substr(name.rfind(':') + 1)).first;
}

// ---- One ----

void Window::OnCreated() {
  ListenToBackKey();
  Object().Add<Stack>(Stack::Style{.kind = Stack::Kind::Layers});
  const bool isInWindow = Object().Parent()->FindInParents<Panel>() != nullptr;
  Object().Add<Panel>(isInWindow ? 0 : DepthOf(_role));
  const Ui ui = Ui(Object()).FullScreen();
  _shade = ui.Image("Shade").Tint(Theme::Clear);
  _shade->SetTakesTouches(_role == Role::Modal);
  _content = ui.Layers("Safe");
  SetMargin(Theme::ScreenMargin);
  Build(_content);
}

void Window::SetMargin(float units) {
  SceneObject* safe = &Interface::SafeArea();
  _content.GetWidget().SetAnchors({{safe, 0, units}, {safe, 1, -units}, {safe, 0, units}, {safe, 1, -units}});
}

void Window::Show() {
  // Switching on leads to OnEnabled, which brings it to the top; a window already shown gets no
  // such call.
  IsShown() ? BringToTop() : Object().SetActive(true);
  Interface::Layout(Object());
}

void Window::Hide() {
  Object().SetActive(false);
}

void Window::HideIfShown(Window* window) {
  if (window && window->IsShown()) window->Hide();
}

void Window::OnEnabled() {
  BringToTop();
  Widget& all = *Object().Find<Widget>();
  all.SetAlpha(0);
  _fade = Tweens::Run(Object(), Theme::FadeIn, [&all](float part) { all.SetAlpha(part); });
  OnShown();
  Shown.Raise();
}

void Window::OnDisabled() {
  // Off the list first, so that OnHidden and the listeners of Hidden no longer find this window
  // with Top.
  std::erase(ShownWindows(), this);
  _fade.Finish();
  _whileShown.clear();
  OnHidden();
  if (!Object().IsDestroyed()) Hidden.Raise();
}

void Window::BringToTop() {
  std::vector<Window*>& shown = ShownWindows();
  std::erase(shown, this);
  shown.push_back(this);
  float z = 0;
  // Three windows get z -1, -2 and -3 from the lowest up; x and y stay.
  for (Window* window : shown) window->Object().SetPosition({Vector2(window->Object().Position()), --z});
  Object().Find<Widget>()->NeedsArranging();
  if (_role != Role::Modal) return;
  PopupList::CloseTheOpenOne();
  InputField* field = InputField::Selected();
  // A field inside this window keeps the input.
  if (field && field->Object().FindInParents<Window>() != this) field->Deselect();
}

void Window::OnBack() {
  Audio::PlayButtonClick();
  Hide();
}

Color Window::Shade() const {
  return _shade->Tint();
}

void Window::SetShade(Color color) {
  _shade->SetTint(color);
}

float Window::Scale() const {
  return _content.Object().LocalScale().x;
}

void Window::SetScale(float scale) {
  _content.Object().SetLocalScale(Vector3(scale));
  _content.GetWidget().NeedsArranging();
}

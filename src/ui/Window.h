// What every screen of the game is: built once, then shown and hidden. docs/windows.md is the guide.
//
//   class DieWnd : public Window {
//    public:
//     Event<Result> Closed;                       // a flow awaits it: co_await Next(dieWnd.Closed)
//     void OnBack() override;
//    protected:
//     void Build(Ui ui) override;
//   };
//   DieWnd& dieWnd = Window::Make<DieWnd>(account);
//
// The last window shown is on top, and its shade takes all touches. A hidden window's object is switched off: it costs
// nothing, and its routines end. It goes with its scene.
//
// The back key (Escape) takes one step a press: it closes an open pop-up list, else it goes to the top window's OnBack,
// else to BackInScene. No window listens to the key itself.
#pragma once

#include <algorithm>
#include <set>
#include <string>
#include <typeinfo>
#include <vector>

#include "engine/animation/Tween.h"
#include "engine/interface/Interface.h"
#include "engine/scene/Answer.h"
#include "ui/Ui.h"

class Window : public Component {
 public:
  enum class Role {
    Modal,    // has a shade that takes all touches, and hears the back key
    Sheet,    // hears the back key, but what it does not cover can be touched
    Behind,   // under all those: a backdrop, the HUD
    InFront,  // over all those: a banner's cover
  };

  // Builds a T of the arguments, hidden. Its object bears the name of its class.
  template <typename T, typename... Args>
  static T& Make(Args&&... args);
  // The same below another root or window: Interface::LastingRoot().
  template <typename T, typename... Args>
  static T& MakeIn(SceneObject& parent, Args&&... args);
  // For a window that is made on first use: the one in `kept`, or else a new one, which is put there.
  template <typename T, typename... Args>
  static T& MakeOnce(Handle<T>& kept, Args&&... args);

  // Lays it out at once and brings it to the top, also when it was shown already.
  virtual void Show();
  virtual void Hide();
  bool IsShown() const { return Object().IsActive(); }
  // Also takes none: a window that was never made.
  static void HideIfShown(Window* window);
  Event<> Shown, Hidden;  // on a real change

  // The back key, a page's Back button or a sheet's close button. Unless overridden it clicks and hides.
  virtual void OnBack();

  Role GetRole() const { return _role; }
  Color Shade() const;
  void SetShade(Color color);
  // Of all but the shade. What fills the safe area still does.
  float Scale() const;
  void SetScale(float scale);

  // Whether a banner's cover takes room from the safe area. Interface::SafeAreaChanged tells when that changes.
  static bool IsBesideBanner() { return Interface::SafeInsets() != Interface::Insets(); }

  // ---- All of them ----
  // The uppermost one that hears the back key; none when the scene lies open.
  static Window* Top();
  static std::vector<Window*> AllShown();  // from the lowest up
  template <typename T>
  static bool IsAnyShown();  // of that class
  // The back key was pressed, and there is no top window: the scene pauses, or asks whether to quit.
  static Event<>& BackInScene();
  // The names of all classes that the program can Make.
  static const std::set<std::string>& Kinds() { return KnownKinds(); }

  // Kinds that override one of these call it from theirs.
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  explicit Window(Role role = Role::Modal) : _role(role) {}

  // `ui` is layers over the safe area, less the screen's margin.
  virtual void Build(Ui ui) = 0;
  virtual void OnShown() {}
  virtual void OnHidden() {}  // also when a shown one is destroyed

  // Subscribes until the window is hidden. Call it in OnShown.
  template <typename... Args, typename Handler>
  void ListenWhileShown(Event<Args...>& event, Handler handler) {
    _whileShown.push_back(event.Subscribe(std::move(handler)));
  }
  void SetMargin(float units);  // from the safe area
  void FinishFadingIn() { _fade.Finish(); }

 private:
  static std::vector<Window*>& ShownWindows();  // from the lowest up
  static std::set<std::string>& KnownKinds();
  static std::string RegisterKind(const std::type_info& kind);
  template <typename T>
  static inline const std::string kNameOf = RegisterKind(typeid(T));
  void BringToTop();

  Role _role;
  Control<Sprite> _shade;
  Ui _content;
  Tween _fade;
  std::vector<Subscription> _whileShown;
};

template <typename T, typename... Args>
T& Window::Make(Args&&... args) {
  return MakeIn<T>(Interface::Root(), std::forward<Args>(args)...);
}

template <typename T, typename... Args>
T& Window::MakeIn(SceneObject& parent, Args&&... args) {
  SceneObject& object = SceneObject::Create(kNameOf<T>, &parent);
  object.SetActive(false);
  return object.Add<T>(std::forward<Args>(args)...);
}

template <typename T, typename... Args>
T& Window::MakeOnce(Handle<T>& kept, Args&&... args) {
  if (!kept) kept = Make<T>(std::forward<Args>(args)...);
  return *kept;
}

template <typename T>
bool Window::IsAnyShown() {
  return std::ranges::any_of(ShownWindows(), [](Window* window) { return dynamic_cast<T*>(window) != nullptr; });
}

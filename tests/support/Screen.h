// A running engine without drawing, for tests of windows: 1280 x 720, so that a pixel is a unit.
//
//   class ShopWndTest : public testing::Test, protected Screen {};
//   Click(Ui(shop.Object())["Buy"]);
#pragma once

#include "core/text/LanguageWrapper.h"
#include "engine/Engine.h"
#include "engine/platform/Device.h"
#include "engine/platform/Input.h"
#include "support/TemporaryFolder.h"
#include "ui/Window.h"

class Screen {
 public:
  Screen() {
    Device::Set({});
    Engine::Start({.output = Graphics::Output::Nothing, .isSimulated = true});
  }
  ~Screen() {
    Engine::Stop();
    Interface::SetSafeInsets({});
    LanguageWrapper::SwitchLanguage("en");
  }

  static void RunFrames(int frames = 1) {
    for (int i = 0; i < frames; i++) Engine::RunFrame();
  }

  // Places are units from the middle of the screen. Each of these lets a frame pass.
  static void Down(Vector2 place, int finger = 0) {
    Input::SimulateTouchDown(finger, Interface::ToPixels(place));
    RunFrames();
  }
  static void Move(Vector2 place, int finger = 0) {
    Input::SimulateTouchMove(finger, Interface::ToPixels(place));
    RunFrames();
  }
  static void Up(Vector2 place, int finger = 0) {
    Input::SimulateTouchUp(finger, Interface::ToPixels(place));
    RunFrames();
  }
  static void Click(const Ui& ui) {
    const Vector2 place = MiddleOf(ui);
    while (!Pointer::IsMeant(Interface::ToPixels(place))) RunFrames();
    Down(place);
    Up(place);
  }
  static void Press(Key key) {
    Input::SimulateKeyDown(key);
    Input::SimulateKeyUp(key);
    RunFrames();
  }
  static void Type(std::string_view text) {
    Input::SimulateText(text);
    RunFrames();
  }

  static Rectangle AreaOf(const Ui& ui) {
    Interface::Layout();
    const Rectangle area = ui.GetWidget().Area();
    const Vector3 corner = ui.Object().ToWorld({area.x, area.y, 0}), scale = ui.Object().Scale();
    return {corner.x, corner.y, area.width * scale.x, area.height * scale.y};
  }
  static Vector2 MiddleOf(const Ui& ui) {
    const Rectangle area = AreaOf(ui);
    return {area.x + area.width / 2, area.y + area.height / 2};
  }

 private:
  TemporaryFolder _folder;
};

/*
 * Turns a picture in steps while the component is enabled, and switches itself off when it is
 * enabled without SetEnabled having asked for it.
 */
#include "windows/base/Loader.h"

#include "core/log/SLogger.h"

Control<Loader> Loader::AddTo(const Ui& ui, std::string name) {
  return ui.Icon(std::move(name), "spinner", Theme::Spinner).Hide().Add<Loader>();
}

void Loader::SetEnabled(bool enabled) {
  _enabled = enabled;
  SLogger::Log(LogComponents::GUI, enabled ? "Loader enabled: True" : "Loader enabled: False");
  Object().SetActive(enabled);
}

void Loader::OnEnabled() {
  if (!_enabled) return SetEnabled(false);
  Start(Spin());
}

Routine Loader::Spin() {
  // 12 steps give 30 degrees each, so one turn takes 1.2 seconds.
  const int degrees = SpriteCount == 0 ? 0 : 360 / SpriteCount;
  while (true) {
    Object().SetLocalRotation(FromEuler({0, 0, -float(_step * degrees)}));
    if (++_step > SpriteCount - 1) _step = 0;
    co_await Seconds(0.1f);
  }
}

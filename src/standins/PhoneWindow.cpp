#include "standins/PhoneWindow.h"

#include "core/Audio.h"
#include "engine/Completions.h"
#include "engine/interface/Panel.h"

void PhoneWindow::OnCreated() {
  Window::OnCreated();
  Object().Find<Panel>()->SetDepth(Depth);
}

// A window that the game has opened meanwhile must not get the back key.
void PhoneWindow::OnFrame() {
  if (!dynamic_cast<PhoneWindow*>(Top())) Show();
}

void PhoneWindow::End(std::function<void()> action) {
  Audio::PlayButtonClick();
  Completions::Post(std::move(action));
  Object().Destroy();
}

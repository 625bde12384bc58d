/*
 * Fills its row with a spinner and a label on creation, and switches both together in SetEnabled.
 */
#include "frontend/rooms/BottomItemLoader.h"

Control<BottomItemLoader> BottomItemLoader::AddTo(const Ui& column) {
  return column.Row("Loading").Add<BottomItemLoader>().Hide();
}

void BottomItemLoader::OnCreated() {
  const Ui row = Ui(Object()).Height(Theme::Control).Gather(0.5f);
  _loader = Loader::AddTo(row).Size(Vector2(Theme::Knob));
  row.Heading("Label", Marked("{0}...", Term("MainMenu_LOADING"))).TextSize(Theme::BodyText).Tint(Theme::Dim).Hug();
}

void BottomItemLoader::SetEnabled(bool enabled) {
  Object().SetActive(enabled);
  // Compared first, so that repeating a state does not set the spinner again.
  if (_loader->Enabled() != enabled) _loader->SetEnabled(enabled);
}

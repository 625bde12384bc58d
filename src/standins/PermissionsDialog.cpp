/*
 * Keeps a preference for each permission granted: a request writes it and posts the answer, and
 * later checks find it, also in the next run.
 */
#include "standins/PermissionsDialog.h"

#include "engine/Completions.h"
#include "engine/platform/Preferences.h"

namespace {

std::string KeyOf(const std::string& permission) {
  return "Granted." + permission;
}

}  // namespace

bool PermissionsDialog::IsPermissionGranted(const std::string& permission) const {
  return Preferences::Has(KeyOf(permission));
}

void PermissionsDialog::ShowAlert(const std::string& text, const std::string& button, std::function<void()> pressed) {
  PhoneWindow::Open<PermissionWnd>(text, button, std::move(pressed));
}

void PermissionsDialog::RequestPermissionAsync(const std::vector<std::string>& permissions,
                                               std::function<void(const std::string&, bool)> answered) {
  for (const std::string& permission : permissions) {
    // Only the presence of the key counts, not its value: writing 0 would grant just as well.
    Preferences::SetInt(KeyOf(permission), 1);
    // The bound call has its own copies, since it runs after the caller's list may be gone. There
    // is one answer for each permission, and none for an empty list.
    Completions::Post(std::bind(answered, permission, true));
  }
}

void PermissionWnd::Build(Ui ui) {
  const Ui card = ui.Card();
  card.Text("Text", Verbatim(_text)).Centred();
  card.Note("Note", Verbatim("In place of a phone's dialog")).Centred();
  card.MainButton("Ok", Verbatim(_button), [this] { End(_pressed); });
}

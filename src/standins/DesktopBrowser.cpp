/*
 * Hands a link to the browser and then listens for one loss and return of the focus; when opening
 * throws an ArgumentError, it is logged and no listening starts.
 */
#include "standins/DesktopBrowser.h"

#include "core/log/SLogger.h"
#include "core/settings/OnlineSettings.h"
#include "engine/Errors.h"
#include "engine/platform/Input.h"
#include "engine/web/Web.h"

void DesktopBrowser::Open(const std::string& link) {
  try {
    OpenInBrowser(OnlineSettings::PageOf(link));
  } catch (const ArgumentError& error) {
    return SLogger::LogException(error);
  }
  _focus = Input::FocusChanged.Subscribe([this](bool hasFocus) { OnFocus(hasFocus); });
}

void DesktopBrowser::OnFocus(bool hasFocus) {
  // Lets through only a loss while present and a return while away, so a gain of focus before the
  // first loss does not end the subscription.
  if (hasFocus != _isAway) return;
  _isAway = !hasFocus;
  if (hasFocus) _focus.End();
  Input::SimulatePause(_isAway);
}

#include "driver/Sweep.h"
#include "services/platform/AndroidPermissionsManager.h"
#include "standins/PlaceholderAds.h"
#include "standins/TestTill.h"

namespace {

const Journey::Steps kWindows([] {
  Sweep::Add("TestTillWnd", [] {
    PhoneWindow::Open<TestTillWnd>(IBilling::Product{"coins", "7000 coins", 9.99f}, [](IBilling::Outcome) {});
  });
  Sweep::Add("PermissionWnd", AndroidPermissionsManager::ShowStoragePermissionDialogWindow);
  Sweep::Add("PlaceholderAdWnd", [] { PhoneWindow::Open<PlaceholderAdWnd>(0.0f, [](bool) {}); });
  Sweep::Add("PlaceholderAdWnd-video",
             [] { PhoneWindow::Open<PlaceholderAdWnd>(PlaceholderAdWnd::VideoSeconds, [](bool) {}); });
});

}  // namespace

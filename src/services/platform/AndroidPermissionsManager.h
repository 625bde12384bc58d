// Asks the player for permission to write into the phone's shared storage, where exported skins go.
//
//   if (AndroidPermissionsManager::IsStoragePermissionGranted()) return Export();
//   _granted = AndroidPermissionsManager::PermissionGranted.Subscribe([this] { Export(); });
//   AndroidPermissionsManager::ShowStoragePermissionDialogWindow();
//
// Nothing here throws: what fails is logged. Then a check counts as granted, and a question raises neither event.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Event.h"

namespace AndroidPermissionsManager {

inline constexpr std::string_view StoragePermission = "android.permission.WRITE_EXTERNAL_STORAGE";

bool IsStoragePermissionGranted();
bool IsPermissionGranted(const std::string& permissionName);

// Says why, in the player's language; its one button leads to RequestStoragePermission.
void ShowStoragePermissionDialogWindow();
std::string_view StoragePermissionAlert();  // its text
void RequestStoragePermission();
inline Event<> PermissionGranted, PermissionDenied;  // on the main thread

// Called on the main thread, for each permission. Either may be left empty.
struct AndroidPermissionCallback {
  std::function<void(const std::string&permissionName)> onPermissionGranted, onPermissionDenied;
};
void RequestPermission(const std::vector<std::string>& permissionNames, AndroidPermissionCallback callback);

}  // namespace AndroidPermissionsManager

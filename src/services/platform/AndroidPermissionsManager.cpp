#include "services/platform/AndroidPermissionsManager.h"

#include <utility>

#include <fmt/format.h>

#include "core/log/SLogger.h"
#include "core/text/LanguageWrapper.h"
#include "engine/Completions.h"
#include "engine/Errors.h"
#include "services/platform/PlatformServices.h"

namespace {

constexpr std::pair<std::string_view, std::string_view> kStoragePermissionAlertTranslations[] = {
    {"en", "Please, grant the storage permission for this app"},
    {"de", "Bitte gewähren Sie die Speicherberechtigung für diese App"},
    {"ru", "Пожалуйста, предоставьте доступ к хранилищу для этого приложения"},
    {"es", "Por favor, conceda el permiso de almacenamiento para esta aplicación"},
    {"sv", "Var god bevilja lagringsbehörigheten för den här appen"},
    {"zh", "请提供此应用对存储空间的访问权限"},
    {"ja", "このアプリの保存権限を許可してください"},
    {"ko", "이 응용 프로그램의 저장소에 대한 액세스를 제공하십시오"},
};

template <typename Action>
void Guarded(std::string_view operation, Action action) {
  try {
    action(*PlatformServices::Get().permissions);
  } catch (const std::exception& error) {
    SLogger::LogException(LogComponents::Exceptions,
                          Error(fmt::format("AndroidPermissionsManager {} exception: {}", operation, Describe(error))));
  }
}

}  // namespace

bool AndroidPermissionsManager::IsStoragePermissionGranted() {
  return IsPermissionGranted(std::string(StoragePermission));
}

bool AndroidPermissionsManager::IsPermissionGranted(const std::string& permissionName) {
  bool isGranted = true;
  Guarded("IsPermissionGranted", [&](IPermissions& phone) { isGranted = phone.IsPermissionGranted(permissionName); });
  return isGranted;
}

std::string_view AndroidPermissionsManager::StoragePermissionAlert() {
  for (const auto& [language, text] : kStoragePermissionAlertTranslations) {
    if (language == LanguageWrapper::CurrentLanguage()) return text;
  }
  return kStoragePermissionAlertTranslations[0].second;
}

void AndroidPermissionsManager::ShowStoragePermissionDialogWindow() {
  Guarded("ShowStoragePermissionDialogWindow", [](IPermissions& phone) {
    phone.ShowAlert(std::string(StoragePermissionAlert()), "OK", [] { Completions::Post(RequestStoragePermission); });
  });
}

void AndroidPermissionsManager::RequestStoragePermission() {
  RequestPermission({std::string(StoragePermission)}, {[](const std::string&) { PermissionGranted.Raise(); },
                                                       [](const std::string&) { PermissionDenied.Raise(); }});
}

void AndroidPermissionsManager::RequestPermission(const std::vector<std::string>& permissionNames,
                                                  AndroidPermissionCallback callback) {
  Guarded("RequestPermission", [&](IPermissions& phone) {
    phone.RequestPermissionAsync(permissionNames, [callback](const std::string& permission, bool isGranted) {
      const auto& action = isGranted ? callback.onPermissionGranted : callback.onPermissionDenied;
      if (action) Completions::Post([action, permission] { action(permission); });
    });
  });
}

// What the player allows the game to do on the phone. Any operation may throw; AndroidPermissionsManager guards them.
#pragma once

#include <functional>
#include <string>
#include <vector>

class IPermissions {
 public:
  virtual ~IPermissions() = default;

  virtual bool IsPermissionGranted(const std::string& permission) const = 0;

  // A dialog of the system with a text and one button, which alone closes it. `pressed` may be called on any thread.
  virtual void ShowAlert(const std::string& text, const std::string& button, std::function<void()> pressed) = 0;

  // The system's own question. `answered` is called for each permission, on any thread.
  virtual void RequestPermissionAsync(const std::vector<std::string>& permissions,
                                      std::function<void(const std::string& permission, bool isGranted)> answered) = 0;
};

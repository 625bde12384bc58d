// A PC has no permissions to ask for: the game's explanation is shown, and then all is granted, for good.
#pragma once

#include "services/platform/IPermissions.h"
#include "standins/PhoneWindow.h"

class PermissionsDialog : public IPermissions {
 public:
  bool IsPermissionGranted(const std::string& permission) const override;
  void ShowAlert(const std::string& text, const std::string& button, std::function<void()> pressed) override;
  void RequestPermissionAsync(const std::vector<std::string>& permissions,
                              std::function<void(const std::string&, bool)> answered) override;
};

class PermissionWnd : public PhoneWindow {
 public:
  PermissionWnd(std::string text, std::string button, std::function<void()> pressed)
      : _text(std::move(text)), _button(std::move(button)), _pressed(std::move(pressed)) {}

 private:
  void Build(Ui ui) override;

  std::string _text, _button;
  std::function<void()> _pressed;
};

// Opens links in the PC's browser; those into a phone's store lead to a page of our server. A PC does not pause a
// program for that, so after a page was opened, losing and regaining the focus count as pause and resume, once.
#pragma once

#include "engine/Event.h"
#include "services/platform/IBrowser.h"

class DesktopBrowser : public IBrowser {
 public:
  void Open(const std::string& link) override;

 private:
  void OnFocus(bool hasFocus);

  Subscription _focus;
  bool _isAway = false;
};

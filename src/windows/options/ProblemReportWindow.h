// The form for a problem report: a message, and an address for the answer. It checks neither and sends nothing.
//
//   window.ShowProblemReport();
//   const auto [result, message, email] = co_await Next(window.Closed);
#pragma once

#include <string>

#include "windows/base/InputWnd.h"

class ProblemReportWindow : public InputWnd {
 public:
  // The address is empty each time; the message is as it was left.
  void ShowProblemReport();
  Event<Result, const std::string&, const std::string&> Closed;  // LeftButton sends; the message, then the address

 protected:
  void BuildContent(Ui content) override;
  void OnClosed(Result result) override;

 private:
  Control<InputField> _messageInput;
};

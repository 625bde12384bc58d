/*
 * The base window's input serves as the address field, below a message field added here. At
 * closing both texts are raised together.
 */
#include "windows/options/ProblemReportWindow.h"

void ProblemReportWindow::BuildContent(Ui content) {
  constexpr int kMessageLines = 4;
  _card.Width(Theme::WideCard);
  _message = content.Text("Question");
  _messageInput = content.Field("Message");
  _messageInput->SetLines(kMessageLines);
  _messageInput->ReturnBreaksLine = true;
  content.Text("EmailLabel", Term("EmailForFeedback"));
  _input = content.Field("Email");
}

void ProblemReportWindow::ShowProblemReport() {
  Show(Term("ProblemReportTitle"), Term("EnterMessage"), "", Term("ReportTheProblem"), Term("Common_Cancel"),
       {.focus = false});
}

void ProblemReportWindow::OnClosed(Result result) {
  // Copied first, so the event carries what the fields held before the base class dealt with the
  // closing.
  const std::string message = _messageInput->Text(), email = _input->Text();
  InputWnd::OnClosed(result);
  Closed.Raise(result, message, email);
}

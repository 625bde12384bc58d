/*
 * Registers the basic windows with the sweep, each under a name and with a function that opens it.
 * The registration runs when the program starts, while the windows are made only when their
 * function is called. The contents vary on purpose: short and long texts, an empty field and a
 * filled one.
 */
#include "driver/Sweep.h"
#include "windows/base/InputWnd.h"
#include "windows/base/ProgressBar.h"

namespace {

Caption Question() {
  return Term("Store_RESTORE_PURCHASES_DIALOG", "Wilhelmina Wolkenstein");
}

const Journey::Steps kWindows([] {
  Sweep::Add("DefaultWnd", [] { Window::Make<DefaultWnd>().Show(Term("MainMenu_UPLOADING")); });
  Sweep::Add("MessageWnd", [] { Window::Make<MessageWnd>().Show(Term("MemoryController_Crashed"), Question()); });
  Sweep::Add("MessageWnd-long", [] {
    Caption text = Question();
    // Each round doubles the text, so four rounds give 16 copies of the question.
    for (int i = 0; i < 4; i++) text = Marked("{0} {0}", text);
    Window::Make<MessageWnd>().Show(Term("MemoryController_Crashed"), text);
  });
  Sweep::Add("DialogWnd", [] {
    Window::Make<DialogWnd>().Show(Term("Common_RECOVER"), Question(), Term("Common_SEND_AGAIN"),
                                   Term("GameMenuWnd_BACK_GAME"));
  });
  Sweep::Add("InputWnd", [] {
    Window::Make<InputWnd>().Show(Term("Common_CHANGE"), Question(), "", InputWnd::Ok(), InputWnd::Cancel(),
                                  {.maxChars = 16});
  });
  Sweep::Add("InputCheckboxWnd", [] {
    auto& window = Window::Make<InputCheckboxWnd>();
    // The checkbox gets its caption and state before the window is shown.
    window.SetCheckboxCaption(Term("EmailForFeedback"));
    window.SetChecked(true);
    window.Show(Term("Common_SEND"), Question(),
                "Grüße, привет, こんにちは! This line is longer than its field is wide.", InputWnd::Ok(),
                InputWnd::Cancel(), {.multiLine = true});
  });
  Sweep::Add("ProgressBar", [] { ProgressBar::Get().SetProgress(62, Term("MainMenu_UPLOADING")); });
});

}  // namespace

/*
 * Sets up the field, opens the dialog and returns an answer that OnClosed later fills with the
 * button and the text. The pending question waits in _entry, which OnDisabled drops if nothing
 * closed the window before. The text at closing is also kept for SetPrevText.
 */
#include "windows/base/InputWnd.h"

#include "core/Audio.h"
#include "core/log/SLogger.h"

void InputWnd::BuildContent(Ui content) {
  _message = content.Text("Message").Centred();
  _input = content.Field("Input");
}

void InputWnd::OnCreated() {
  DialogWnd::OnCreated();
  Listen(_input->SelectedChanged, [this](bool isSelected) { OnInputSelect(isSelected); });
}

Answer<InputWnd::Entry> InputWnd::Show(Caption wndName, Caption message, std::string_view inputText, Caption leftBtn,
                                       Caption rightBtn, InputOptions options) {
  constexpr int kLines = 3;
  // Three lines only for plain text: with isPassword set, multiLine is ignored and the field has
  // one.
  _input->SetLines(options.multiLine && !options.isPassword ? kLines : 1);
  _input->Keyboard = options.keyboardType;
  _input->SetLimit(options.maxChars);
  _input->SetPassword(options.isPassword);
  _input->SetText(inputText);
  const Answer<Entry> answer = _entry.Ask();
  DialogWnd::Show(std::move(wndName), std::move(message), std::move(leftBtn), std::move(rightBtn));
  SetFocusOnInput(options.focus);

  const auto followBanner = [this] { OnBannerCoverShowenChanged(IsBesideBanner()); };
  _banner = Interface::SafeAreaChanged.Subscribe(followBanner);
  // Run once by hand, so that the scale also fits a banner that was there before the subscription.
  followBanner();
  return answer;
}

Answer<InputWnd::Entry> InputWnd::Show(Caption label, Caption message, float scale) {
  const Answer<Entry> answer = _entry.Ask();
  DialogWnd::Show(std::move(label), std::move(message), scale);
  return answer;
}

void InputWnd::SetFocusOnInput(bool focus) {
  if (focus) _input->SelectSoon();
}

void InputWnd::SetPrevText() {
  _input->SetText(_prevText);
}

void InputWnd::OnBannerCoverShowenChanged(bool isShown) {
  SetScale(isShown ? 0.8f : 1);
}

void InputWnd::OnClosed(Result result) {
  Audio::PlayButtonClick();
  const std::string text = _input->Text();
  if (result == Result::LeftButton && text.empty()) SLogger::LogWarning(LogComponents::GUI, "Input is empty");
  // Taken out before hiding, because OnDisabled drops whatever _entry still holds and the awaiting
  // routine would get no reply.
  Question<Entry> question = std::move(_entry);
  if (HideOnClose) Hide();
  // Set before Closed is raised, so a handler can already call SetPrevText.
  _prevText = text;
  Closed.Raise(result, text);
  question.Reply({result, text});
}

void InputWnd::OnDisabled() {
  _entry.Drop();
  _banner.End();
  DialogWnd::OnDisabled();
}

void InputCheckboxWnd::BuildContent(Ui content) {
  InputWnd::BuildContent(content);
  _checkbox = content.TickBox("Checkbox", {});
}

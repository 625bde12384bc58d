/*
 * Makes a window ask a question and hand back the answer. Show fills in the captions, opens a
 * question and returns its answer; a button or a submitted field then settles it through OnClosed.
 * MessageWnd and DialogWnd add their text in BuildContent and pass their captions on to the same
 * Show. One flag, `isAnyShowing`, is shared by all these windows.
 */
#include "windows/base/DefaultWnd.h"

#include "core/Audio.h"
#include "core/settings/DeviceInfo.h"

namespace {

bool isAnyShowing = false;

void SetCaption(const Ui& place, Caption caption) {
  if (!place) return;
  place.SetShown(!caption.IsEmpty());
  place.Set(std::move(caption));
}

}  // namespace

void DefaultWnd::Build(Ui ui) {
  _card = ui.Card();
  _title = _card.Title("Title");
  // Needs `_card` to be set, and comes before the buttons: DialogWnd adds its rule to the card
  // here, ahead of them.
  BuildContent(_card.ScrollColumn("Content").Padding({0, Theme::SmallGap}));
  _buttons = _card.Buttons();
  _okButton = _buttons.MainButton("Ok", Ok());
  _cancelButton = _buttons.Button("Cancel", Cancel());
}

void DefaultWnd::OnCreated() {
  // Runs first because it calls Build, which makes the buttons and fields that are listened to
  // below.
  Window::OnCreated();
  if (_okButton) Listen(_okButton->Clicked, [this] { OnClosed(Result::LeftButton); });
  if (_cancelButton) Listen(_cancelButton->Clicked, [this] { OnClosed(Result::RightButton); });
  for (InputField* field : Object().FindAllInChildren<InputField>()) Listen(field->Submitted, [this] { OnSubmit(); });
}

Answer<DefaultWnd::Result> DefaultWnd::Show(Caption label, Caption leftBtn, Caption rightBtn) {
  SetCaption(_title, std::move(label));
  SetCaption(_okButton, std::move(leftBtn));
  SetCaption(_cancelButton, std::move(rightBtn));
  const Answer<Result> answer = _question.Ask();
  Show();
  return answer;
}

void DefaultWnd::Show() {
  // Comes after the scale that MessageWnd or DialogWnd was given, and replaces it on these
  // devices.
  if (ChangeSize && (DeviceInfo::IsTablet() || DeviceInfo::IsDesktop())) SetScale(0.5f);
  isAnyShowing = true;
  Window::Show();
}

void DefaultWnd::Hide() {
  isAnyShowing = false;
  Window::Hide();
}

void DefaultWnd::OnDisabled() {
  // OnClosed has already taken out a question that it answers, so what is dropped here went
  // without a choice.
  _question.Drop();
  if (Object().IsDestroyed()) isAnyShowing = false;
  Window::OnDisabled();
}

void DefaultWnd::OnSubmit() {
  if (!_okButton || (_okButton.IsShown() && _okButton->IsUsable())) OnClosed(Result::LeftButton);
}

// Whoever hears of it may show the window again with another question.
void DefaultWnd::OnClosed(Result result) {
  // Taken out first, since Hide leads to OnDisabled, which drops `_question`. It also keeps this
  // reply apart from a new question that a listener of Closed may ask.
  Question<Result> question = std::move(_question);
  if (HideOnClose) Hide();
  Closed.Raise(result);
  question.Reply(result);
  Audio::PlayButtonClick();
}

bool DefaultWnd::IsShowing() {
  return isAnyShowing;
}

void DefaultWnd::SetIsShowing(bool isShowing) {
  isAnyShowing = isShowing;
}

// ---- MessageWnd ----

void MessageWnd::BuildContent(Ui content) {
  _textLabel = content.Text("Message").Centred();
}

Answer<DefaultWnd::Result> MessageWnd::Show(Caption wndName, Caption text, float scale) {
  SetScale(scale);
  _textLabel.Set(std::move(text));
  // The empty caption hides the Cancel button.
  return DefaultWnd::Show(std::move(wndName), Ok(), {});
}

// ---- DialogWnd ----

void DialogWnd::BuildContent(Ui content) {
  _message = content.Text("Message").Centred();
  _delimiter = _card.Rule();
}

Answer<DefaultWnd::Result> DialogWnd::Show(Caption label, Caption message, float scale) {
  return Show(std::move(label), std::move(message), Ok(), Cancel(), scale);
}

Answer<DefaultWnd::Result> DialogWnd::Show(Caption label, Caption message, Caption leftBtn, Caption rightBtn,
                                           float scale) {
  SetScale(scale);
  // Asked before the next line moves the message away.
  if (_delimiter) _delimiter.SetShown(!message.IsEmpty());
  SetCaption(_message, std::move(message));
  return DefaultWnd::Show(std::move(label), std::move(leftBtn), std::move(rightBtn));
}

/*
 * Keeps the typed text as UTF-8 bytes and edits it by whole characters. At most one field is
 * selected and takes the keys of each frame. Edits by keys and by code alike end in Replace, which
 * filters, cuts, stores and shows the text and raises Changed. The label may show dots instead of
 * the text, so places are converted on the way to and from it. At the end of a frame the label is
 * scrolled and the caret placed.
 */
#include "ui/InputField.h"

#include <algorithm>
#include <cmath>

#include "core/ComponentExtensions.h"
#include "engine/Time.h"
#include "engine/drawing/Font.h"
#include "engine/platform/Input.h"
#include "ui/Window.h"

namespace {

constexpr std::string_view kDot = "•";
constexpr int kLongest = 2000;  // characters, of a field without a limit

Handle<InputField> selected;

int CountCharacters(std::string_view text) {
  int count = 0;
  for (size_t at = 0; at < text.size(); count++) NextCharacter(text, at);
  return count;
}

// A count of zero or less gives 0, and one beyond the end gives the whole size; Replace and Take
// rely on both.
size_t BytesOf(std::string_view text, int characters) {
  size_t at = 0;
  for (; characters > 0 && at < text.size(); characters--) NextCharacter(text, at);
  return at;
}

// Where the caret goes in a text whose line breaks have moved: behind as many characters as `before` has, not counting
// breaks, and behind a break that follows those.
size_t SamePlaceIn(std::string_view text, std::string_view before) {
  // With "ab\nc" before the caret, 3 characters count; in "abc\nd" they end at byte 3, and the
  // break there is passed too, which gives 4.
  int characters = CountCharacters(before) - int(std::count(before.begin(), before.end(), '\n'));
  size_t at = 0;
  while (at < text.size() && (characters > 0 || text[at] == '\n')) {
    if (NextCharacter(text, at) != '\n') characters--;
  }
  return at;
}

}  // namespace

void InputField::OnCreated() {
  Touchable::OnCreated();
  // Read before SetLines, which builds the field's height on it.
  _oneLineHeight = Object().Find<Widget>()->GetWishes().size.y;
  _label.SetPivot({0, 1});
  _caret.SetAlpha(0);
  SetLines(1);
}

// ---- The text ----

// When a listener of Changed corrects what was just typed, the player goes on typing there.
void InputField::SetText(std::string_view text) {
  // Copied first, because Replace overwrites the text and puts the caret at its end.
  const std::string before = _text.substr(0, _caretIndex);
  Replace(0, _text.size(), text);
  if (_isRaisingChanged) MoveCaret(SamePlaceIn(_text, before));
}

void InputField::SetLimit(int characters) {
  _limit = characters;
  if (characters > 0 && CountCharacters(_text) > characters) SetText(_text);
}

void InputField::SetPassword(bool isPassword) {
  _isPassword = isPassword;
  ShowText();
}

void InputField::SetLines(int lines) {
  _lines = std::max(lines, 1);
  _label.SetFit(_lines > 1 ? Label::Fit::Wrap : Label::Fit::Free, {Theme::ButtonWidth, 0});
  const float height = float(_lines) * _label.LineHeight() + 2 * Theme::Gap;
  Ui(Object())
      .Height(_lines > 1 ? std::max(height, _oneLineHeight) : _oneLineHeight)
      .Padding({Theme::ScreenMargin, _lines > 1 ? Theme::Gap : Theme::SmallGap});
  Ui(_hint.Object()).At(_lines > 1 ? Side::TopEdge : Vector2(Wishes::kStretched));
}

void InputField::Replace(size_t begin, size_t end, std::string_view text) {
  std::string added(text);
  // The cast keeps the bytes of characters beyond ASCII, which are negative in a signed char, from
  // passing for control characters.
  std::erase_if(added,
                [this](char character) { return uint8_t(character) < ' ' && (character != '\n' || _lines == 1); });
  std::string changed = _text.substr(0, begin) + _text.substr(end);
  // Only the new text is cut, not what stands around it: with a limit of 5, "xy" typed behind
  // "abcd" has room for 5 - 4 = 1, so just "x" goes in.
  added.resize(BytesOf(added, (_limit > 0 ? _limit : kLongest) - CountCharacters(changed)));
  changed.insert(begin, added);
  MoveCaret(begin + added.size());
  if (changed == _text) return;
  _text = changed;
  ShowText();
  // A listener that sets the text comes back here while the flag is up: its text is stored and
  // shown, but raises nothing, which would otherwise recurse. Listeners get the local copy, which
  // such a call leaves unchanged.
  if (std::exchange(_isRaisingChanged, true)) return;
  Changed.RaiseToAll(changed);
  _isRaisingChanged = false;
}

void InputField::ShowText() {
  std::string dots;
  for (int i = _isPassword ? CountCharacters(_text) : 0; i > 0; i--) dots += kDot;
  _label.SetText(_isPassword ? dots : _text);
  _hint.Object().SetActive(_text.empty());
}

size_t InputField::ToShown(size_t index) const {
  // A dot has 3 bytes whatever it hides: in the password "é1", byte 2 lies behind one character
  // and is shown at byte 3. FromShown goes back by 3 / 3 = 1 character to byte 2.
  return _isPassword ? size_t(CountCharacters(std::string_view(_text).substr(0, index))) * kDot.size() : index;
}

size_t InputField::FromShown(size_t index) const {
  return _isPassword ? BytesOf(_text, int(index / kDot.size())) : index;
}

// ---- Selected ----

InputField* InputField::Selected() {
  return selected.Get();
}

void InputField::Select() {
  if (IsSelected() || !IsActive() || !IsUsable()) return;
  // The former field must go first, since its Deselect stops the typing that is started below.
  if (selected) selected->Deselect();
  selected = this;
  _selectedInFrame = Time::FrameCount();
  MoveCaret(_text.size());
  Input::StartTyping();
  Ui(Object()).Frame("field-lit");
  if (auto* list = Object().FindInParents<UIScrollViewAdv>()) list->Reveal(Object());
  SelectedChanged.Raise(true);
}

void InputField::SelectSoon() {
  const auto selectUnlessCovered = [this] {
    if (!Window::Top() || Window::Top() == Object().FindInParents<Window>()) Select();
  };
  if (IsActive()) ComponentExtensions::DelayedStartPause(*this, selectUnlessCovered, Theme::TypingDelay);
}

void InputField::Deselect() {
  if (!IsSelected()) return;
  selected = nullptr;
  Input::StopTyping();
  // A destroyed field still gives up the keyboard, but its sprites and listeners are left alone.
  if (Object().IsDestroyed()) return;
  _caret.SetAlpha(0);
  Ui(Object()).Frame("field");
  SelectedChanged.Raise(false);
}

void InputField::SelectNext() {
  const Window* window = Object().FindInParents<Window>();
  std::vector<InputField*> fields = (window ? window->Object() : Interface::Root()).FindAllInChildren<InputField>();
  // The field itself stays in the list even when it is inactive, so that its place is found. From
  // the last of three, (2 + 1) % 3 leads to the first.
  std::erase_if(fields,
                [this](InputField* field) { return field != this && (!field->IsActive() || !field->IsUsable()); });
  const auto place = size_t(std::find(fields.begin(), fields.end(), this) - fields.begin());
  if (!fields.empty()) fields[(place + 1) % fields.size()]->Select();
}

void InputField::OnClick() {
  Select();
  // Must follow Select, which puts the caret at the end.
  MoveCaret(FromShown(_label.IndexAt(_label.Object().ToLocal({FingerPlace(), 0}))));
  Touchable::OnClick();
}

// ---- Keys ----

// What follows a Tab in the same frame goes to the next field.
void InputField::OnInput() {
  // A field reached by Tab has got the rest of this frame's keys from the former field's loop, and
  // would take them again here.
  if (!IsSelected() || _selectedInFrame == Time::FrameCount()) return;
  for (const Typed& typed : Input::WhatWasTyped()) {
    // Looked up for each key, since Tab or a listener of Submitted may change the selection.
    if (selected) selected->Take(typed);
  }
  if (!Input::IsTyping()) Deselect();  // the screen's keyboard was put away
}

void InputField::Take(const Typed& typed) {
  const std::string_view before = std::string_view(_text).substr(0, _caretIndex);
  // At the start the count is -1, which gives 0, so Backspace removes nothing. In "aé" the caret
  // goes back from byte 3 to byte 1, over both bytes of the é.
  const size_t previous = BytesOf(before, CountCharacters(before) - 1);
  const size_t next = _caretIndex + BytesOf(std::string_view(_text).substr(_caretIndex), 1);
  switch (typed.key) {
    case Key::None:
      return Replace(_caretIndex, _caretIndex, typed.text);
    case Key::Backspace:
      return Replace(previous, _caretIndex, "");
    case Key::Delete:
      return Replace(_caretIndex, next, "");
    case Key::Left:
      return MoveCaret(previous);
    case Key::Right:
      return MoveCaret(next);
    case Key::Up:
      return MoveCaretByLines(1);
    case Key::Down:
      return MoveCaretByLines(-1);
    case Key::Home:
      return MoveCaret(0);
    case Key::End:
      return MoveCaret(_text.size());
    case Key::Tab:
      return SelectNext();
    case Key::Return:
      return ReturnBreaksLine ? Replace(_caretIndex, _caretIndex, "\n") : Submitted.Raise();
    default:
      return;
  }
}

// ---- The caret ----

void InputField::MoveCaret(size_t index) {
  _caretIndex = index;
  _caretMoved = Time::RealSeconds();
}

void InputField::MoveCaretByLines(int lines) {
  const Vector2 place = _label.PlaceOf(ToShown(_caretIndex)) + Vector2(0, float(lines) * _label.LineHeight());
  MoveCaret(FromShown(_label.IndexAt(place)));
}

// The text slides behind its opening just so far that the caret is seen.
void InputField::OnLateFrame() {
  constexpr float kOutline = 3;
  Widget& opening = *_label.Object().Parent()->Find<Widget>();
  const Rectangle area = opening.Area();
  const float width = std::max(area.width - 2 * kOutline, _label.LineHeight()), half = _label.LineHeight() / 2;
  if (_lines > 1) _label.SetSize({width, 0});
  const Vector2 caret = _label.PlaceOf(IsSelected() ? ToShown(_caretIndex) : 0);
  const auto slide = [this](float from, float to, float room, float length) {
    // Scrolls no further than needed: a caret at 250 in a room of 200 moves the text by 50. The
    // next step leaves no gap behind the end: when the text shrinks to 220, 50 becomes 20, and a
    // text shorter than the room goes back to 0.
    _scrolled = std::min(std::max(_scrolled, to - room), from);
    _scrolled = std::max(0.0f, std::min(_scrolled, length - room));
  };
  if (_lines > 1) {
    slide(-caret.y - half, -caret.y + half, area.height, _label.Size().y);
    _label.Object().SetLocalPosition({area.x + kOutline, area.y + area.height + _scrolled, 0});
  } else {
    slide(caret.x, caret.x, width, _label.Size().x);
    _label.Object().SetLocalPosition({area.x + kOutline - _scrolled, area.y + area.height / 2 + half, 0});
  }
  // Lit for the first 0.5 of each second since the last move, so a caret that is being moved stays
  // visible.
  const bool isLit = std::fmod(Time::RealSeconds() - _caretMoved, 2 * Theme::CaretBlink) < Theme::CaretBlink;
  _caret.SetAlpha(IsSelected() && isLit ? 1 : 0);
  _caret.Object().SetLocalPosition({caret, 0});
}

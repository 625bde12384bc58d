/*
 * Turns a caption into text by rendering its arguments first, each with its marks, and putting
 * them into its format. Text() reads that result once more and keeps only the plain part.
 */
#include "ui/Caption.h"

#include "core/text/LanguageWrapper.h"
#include "core/text/StringUtils.h"
#include "engine/interface/Markup.h"

namespace {

// Texts come from other players, too: none may be so long that laying it out stalls the game.
std::string_view Bounded(std::string_view text) {
  constexpr size_t kLongest = 4000;
  if (text.size() <= kLongest) return text;
  // text[end] is the first byte cut off. While it continues a UTF-8 character, the cut moves back,
  // so no character is split.
  size_t end = kLongest;
  while (end > 0 && (text[end] & 0xC0) == 0x80) end--;
  return text.substr(0, end);
}

}  // namespace

Caption::Caption(Kind kind, std::string_view text, std::vector<Caption> arguments)
    : _kind(kind), _text(Bounded(text)), _arguments(std::move(arguments)) {}

Caption::Caption(std::function<std::string()> compute) : _kind(Kind::Computed), _compute(std::move(compute)) {}

std::string Caption::Text() const {
  MarkedText text;
  text.Read(WithMarks());
  return text.plain;
}

std::string Caption::WithMarks() const {
  if (IsEmpty()) return "";
  if (_kind == Kind::Verbatim) return MarkedText::Literal(_text);
  // Computed anew at each call. The temporary string lives until the statement ends, so the view
  // into it holds while Literal reads it.
  if (_kind == Kind::Computed) return MarkedText::Literal(Bounded(_compute()));
  std::vector<std::string> arguments;
  for (const Caption& argument : _arguments) arguments.push_back(argument.WithMarks());
  return StringUtils::FormatTexts(_kind == Kind::Term ? LanguageWrapper::Get(_text) : _text, arguments);
}

// Its own key comes first, then those of the arguments; repeated keys stay.
std::vector<std::string> Caption::Keys() const {
  std::vector<std::string> keys;
  if (_kind == Kind::Term && !IsEmpty()) keys.push_back(_text);
  for (const Caption& argument : _arguments) {
    for (std::string& key : argument.Keys()) keys.push_back(std::move(key));
  }
  return keys;
}

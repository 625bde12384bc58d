// What a label says.
//
//   Term("DieWnd_YOU_DIED", x, z)      a text of assets/texts, which follows the language
//   Verbatim(room.name)                players' words and numbers, exactly as they are
//   Marked("[f2b33d]{0}[-]: {1}", name, line)
//
// Arguments are numbers, texts or other captions. Texts among them are data: brackets and "{0}" in them change nothing.
#pragma once

#include <fmt/format.h>

#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

class Caption {
 public:
  enum class Kind { Verbatim, Term, Marked, Computed };

  Caption() = default;  // says nothing
  Caption(Kind kind, std::string_view text, std::vector<Caption> arguments = {});
  explicit Caption(std::function<std::string()> compute);

  bool IsEmpty() const { return _kind != Kind::Computed && _text.empty(); }
  // In the current language: as the player reads it, and with its marks, see Markup.h.
  std::string Text() const;
  std::string WithMarks() const;

  Kind GetKind() const { return _kind; }
  // The keys of all terms in it.
  std::vector<std::string> Keys() const;

  template <typename Value>
  static Caption Of(const Value& value) {
    if constexpr (std::is_same_v<Value, Caption>) {
      return value;
    } else if constexpr (std::is_arithmetic_v<Value>) {
      return Caption(Kind::Verbatim, fmt::to_string(value));
    } else {
      return Caption(Kind::Verbatim, value);
    }
  }

 private:
  Kind _kind = Kind::Verbatim;
  std::string _text;
  std::vector<Caption> _arguments;
  std::function<std::string()> _compute;
};

template <typename... Args>
Caption Term(std::string_view key, const Args&... arguments) {
  return Caption(Caption::Kind::Term, key, {Caption::Of(arguments)...});
}

// A text or a number.
template <typename Value>
Caption Verbatim(const Value& value) {
  return Caption::Of(value);
}

// A text of the program's own with marks and placeholders: it joins and colours other captions.
template <typename... Args>
Caption Marked(std::string_view format, const Args&... arguments) {
  return Caption(Caption::Kind::Marked, format, {Caption::Of(arguments)...});
}

// For what translates itself, such as the name of an item: asked again in each new language.
inline Caption Computed(std::function<std::string()> compute) {
  return Caption(std::move(compute));
}

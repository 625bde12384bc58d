#include "services/XmlDocument.h"

#include <charconv>
#include <cstdint>
#include <locale>
#include <sstream>

#include "engine/Errors.h"

namespace {

constexpr int kMaxDepth = 32;  // searches below nested elements cost their number times the document

struct DepthCheck : pugi::xml_tree_walker {
  bool for_each(pugi::xml_node&) override { return depth() < kMaxDepth; }
};

std::string_view Trimmed(std::string_view text) {
  constexpr std::string_view kBlanks = " \t\r\n";
  const size_t first = text.find_first_not_of(kBlanks);
  return first == text.npos ? "" : text.substr(first, text.find_last_not_of(kBlanks) + 1 - first);
}

template <typename Number>
std::optional<Number> Read(std::string_view text, int base) {
  Number number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, base);
  return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

}  // namespace

XmlDocument::XmlDocument(std::string_view text) {
  const pugi::xml_parse_result result =
      _document.load_buffer(text.data(), text.size(), pugi::parse_default | pugi::parse_doctype, pugi::encoding_utf8);
  if (!result) throw IoError(std::string("Not XML: ") + result.description());
  for (pugi::xml_node node : _document) {
    if (node != Root()) throw IoError("A document has one root and no DTD");
  }
  if (DepthCheck check; !_document.traverse(check)) throw IoError("The document is nested too deeply");
}

std::string XmlDocument::TextOf(pugi::xml_node element) {
  std::string text;
  for (pugi::xml_node child : element) text += child.type() == pugi::node_element ? TextOf(child) : child.value();
  return text;
}

std::optional<int> XmlDocument::ToInt(std::string_view text) {
  text = Trimmed(text);
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  return Read<int>(text, 10);
}

std::optional<uint32_t> XmlDocument::ToHexadecimal(std::string_view text) {
  return Read<uint32_t>(Trimmed(text), 16);
}

std::optional<float> XmlDocument::ToFloat(std::string_view text) {
  std::istringstream stream{std::string(Trimmed(text))};
  stream.imbue(std::locale::classic());
  float number = 0;
  return stream >> number && stream.eof() ? std::optional(number) : std::nullopt;
}

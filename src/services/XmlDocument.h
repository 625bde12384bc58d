// An XML document from a server, and the values in it. Numbers have a point, whatever the locale.
#pragma once

#include <cstdint>
#include <optional>
#include <pugixml.hpp>
#include <string>
#include <string_view>

class XmlDocument {
 public:
  // Throws IoError for a text that is no XML, has a DTD, or is nested far deeper than any document of ours. No entity
  // is ever fetched.
  explicit XmlDocument(std::string_view text);

  pugi::xml_node Root() const { return _document.document_element(); }

  // All text in an element and below it.
  static std::string TextOf(pugi::xml_node element);

  // Blanks around them don't matter. Nothing when the text is no such number, or too large.
  static std::optional<int> ToInt(std::string_view text);
  static std::optional<uint32_t> ToHexadecimal(std::string_view text);
  static std::optional<float> ToFloat(std::string_view text);

 private:
  pugi::xml_document _document;
};

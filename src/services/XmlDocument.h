// An XML document from a server.
#pragma once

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

 private:
  pugi::xml_document _document;
};

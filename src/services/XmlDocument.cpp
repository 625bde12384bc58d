/*
 * Parses text into a pugixml tree and throws IoError for what it does not accept, so a constructed
 * document has bounded depth.
 */
#include "services/XmlDocument.h"

#include "engine/Errors.h"

namespace {

constexpr int kMaxDepth = 32;  // searches below nested elements cost their number times the document

struct DepthCheck : pugi::xml_tree_walker {
  bool for_each(pugi::xml_node&) override { return depth() < kMaxDepth; }
};

}  // namespace

XmlDocument::XmlDocument(std::string_view text) {
  // With parse_doctype a DTD becomes a node, which the loop below rejects; by default it would be
  // skipped unnoticed.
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
  // Recursion is bounded by the depth check in the constructor.
  for (pugi::xml_node child : element) text += child.type() == pugi::node_element ? TextOf(child) : child.value();
  return text;
}

/*
 * Reads the layout document with pugixml into plain settings. The small readers turn attributes
 * into points and flags and throw ArgumentError for a malformed one. ParseSkinExportSettings
 * catches that around its whole body, so one bad point rejects the document and no half-filled
 * settings get out.
 */
#include "skins/SkinExportSettings.h"

#include <pugixml.hpp>
#include <sstream>

#include "core/log/SLogger.h"
#include "core/text/Numbers.h"
#include "core/text/StringUtils.h"
#include "engine/Errors.h"

namespace {

// A missing or empty attribute is (0, 0). Empty pieces are skipped, so "16,,32" is (16, 32);
// numbers after the second are parsed but not used, and "5" alone throws.
Vector2 ReadPoint(pugi::xml_attribute attribute) {
  if (!*attribute.value()) return Vector2(0);
  std::vector<int> numbers;
  std::istringstream pieces(attribute.value());
  for (std::string piece; std::getline(pieces, piece, ',');) {
    if (!piece.empty()) numbers.push_back(ParseInt(piece));
  }
  if (numbers.size() < 2) throw ArgumentError(attribute.name(), "A point has two numbers");
  return Vector2(numbers[0], numbers[1]);
}

// Blanks around it and case do not matter: " True " is true. Missing or empty is false, and
// something like "1" throws.
bool ReadFlag(pugi::xml_attribute attribute) {
  const std::string text = StringUtils::ToLower(StringUtils::Trim(attribute.value()));
  if (text != "true" && text != "false" && !text.empty()) throw ArgumentError(attribute.name());
  return text == "true";
}

TextureArea ReadArea(pugi::xml_node point) {
  return {.StartPoint = ReadPoint(point.attribute("start")),
          .EndPoint = ReadPoint(point.attribute("end")),
          .Shift = ReadPoint(point.attribute("shift")),
          .IsClear = ReadFlag(point.attribute("isclear")),
          .IsCopy = ReadFlag(point.attribute("iscopy")),
          .IsMirror = ReadFlag(point.attribute("ismirror"))};
}

}  // namespace

// The handler belongs to the function itself and takes only ArgumentError; other exceptions go on
// to the caller.
std::optional<SkinExportSettings> ParseSkinExportSettings(std::string_view settings) try {
  pugi::xml_document document;
  const pugi::xml_parse_result result = document.load_buffer(settings.data(), settings.size());
  if (!result) throw ArgumentError("settings", result.description());

  const pugi::xml_node root = document.document_element();
  SkinExportSettings parsed{.Width = ParseInt(root.attribute("width").value()),
                            .Height = ParseInt(root.attribute("height").value()),
                            .Scale = ParseFloat(root.attribute("scale").value())};
  for (const pugi::xpath_node& point : document.select_nodes("//point")) parsed.Items.push_back(ReadArea(point.node()));
  return parsed;
} catch (const ArgumentError& error) {
  SLogger::Log(LogComponents::Exceptions, Describe(error));
  return std::nullopt;
}

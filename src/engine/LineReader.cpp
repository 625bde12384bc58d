#include "engine/LineReader.h"

void LineReader::ReadLines(std::string_view text) {
  std::istringstream lines{std::string(text)};
  for (std::string line; std::getline(lines, line);) {
    ++_lineNumber;
    _words = std::istringstream(line.substr(0, line.find('#')));
    std::string first;
    if (_words >> first) ReadLine(first);
  }
}

void LineReader::Fail(const std::string& what) const {
  throw ArgumentError("text", "Line " + std::to_string(_lineNumber) + ": " + what);
}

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

bool LineReader::Takes(std::string_view word) {
  if (IsAtEnd()) return false;
  const auto start = _words.tellg();
  if (Next<std::string>("A word") == word) return true;
  _words.seekg(start);
  return false;
}

bool LineReader::IsAtEnd() {
  return (_words >> std::ws).eof();
}

void LineReader::Fail(const std::string& what) const {
  throw ArgumentError("text", "Line " + std::to_string(_lineNumber) + ": " + what);
}

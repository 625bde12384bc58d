// Reads texts that people write: one thing a line, in words, with comments after #. Each kind of file has a reader that
// derives from it:
//
//   void PlanReader::ReadLine(const std::string& first) {
//     if (first != "bone") Fail("Expected a bone");
//     bones.push_back({Next<std::string>("The bone's name"), Next<float>("The bone's length")});
//   }
//
// What is wrong in a line is an ArgumentError that tells its number.
#pragma once

#include <sstream>
#include <string>
#include <string_view>

#include "engine/Errors.h"
#include "engine/platform/NeededAsset.h"

class LineReader {
 public:
  virtual ~LineReader() = default;

 protected:
  void ReadLines(std::string_view text);
  // Takes the rest of a line out of _words.
  virtual void ReadLine(const std::string& first) = 0;

  [[noreturn]] void Fail(const std::string& what) const;
  template <typename T>
  T Next(const char* what) {
    T value;
    if (!(_words >> value)) Fail(std::string(what) + " is missing");
    return value;
  }

  // Takes the next word if it is this one.
  bool Takes(std::string_view word);
  bool IsAtEnd();  // of the line

  std::istringstream _words;

 private:
  int _lineNumber = 0;
};

// What `read` makes of the text of an asset. Its ArgumentErrors then name the file, too.
template <typename Read>
auto ReadTextAsset(const std::string& name, Read read) {
  const Bytes text = NeededAsset::Read(name);
  try {
    return read(std::string_view(reinterpret_cast<const char*>(text.data()), text.size()));
  } catch (const ArgumentError& error) {
    throw ArgumentError("name", name + ": " + error.what());
  }
}

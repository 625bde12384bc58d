/*
 * Keeps promises as lines appended to one file, and works out the present state by reading the
 * whole file from the top. Allow adds a state to those possible, while Confirm checks against them
 * and then leaves just one. Nothing is kept in memory between calls, so the next run of the
 * program goes on from the same lines.
 */
#include "driver/Promises.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <fstream>
#include <map>

#include "engine/Errors.h"
#include "engine/platform/Folders.h"

namespace {

// Lines are "THING?STATE" for what is allowed, and "THING!STATE" for what is confirmed.
std::filesystem::path File() {
  return Folders::Persistent() / "promises";
}

void Write(const std::string& line) {
  std::ofstream(File(), std::ios::app) << line + '\n';
}

std::map<std::string, std::set<std::string>> Read() {
  std::map<std::string, std::set<std::string>> states;
  std::ifstream lines(File());
  for (std::string line; std::getline(lines, line);) {
    // The first mark divides the line, so a thing must contain neither sign, though a state may.
    // After "Ash!3" and "Ash?none" both states are allowed; "Ash!none" then leaves only "none".
    const size_t mark = line.find_first_of("?!");
    std::set<std::string>& allowed = states[line.substr(0, mark)];
    // A line without a mark makes at() throw.
    if (line.at(mark) == '!') allowed.clear();
    allowed.insert(line.substr(mark + 1));
  }
  return states;
}

}  // namespace

void Promises::Allow(const std::string& thing, const std::string& state) {
  Write(thing + '?' + state);
}

void Promises::Confirm(const std::string& thing, const std::string& state) {
  // Checked before writing, so a broken promise leaves the file unchanged. An empty set means that
  // the thing was never mentioned.
  const std::set<std::string> allowed = StatesOf(thing);
  if (!allowed.empty() && !allowed.contains(state)) {
    throw IoError(fmt::format("A promise is broken. Of {} there is\n  {}\ninstead of\n  {}", thing, state,
                              fmt::join(allowed, "\n  ")));
  }
  Write(thing + '!' + state);
}

std::set<std::string> Promises::StatesOf(const std::string& thing) {
  return Read()[thing];
}

std::vector<std::string> Promises::Things() {
  std::vector<std::string> things;
  for (const auto& [thing, states] : Read()) things.push_back(thing);
  return things;
}

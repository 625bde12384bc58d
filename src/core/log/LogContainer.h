// The newest log entries, kept for problem reports. Any thread.
#pragma once

#include <string>
#include <string_view>

namespace LogContainer {

inline constexpr int MaxQueueCapacity = 4000;

// Adds an entry, and forgets the oldest when there are too many. Dropped while a dump runs.
void EnqueueLog(std::string_view componentName, std::string_view message);

// All entries, the newest first. They stay.
std::string Dump();

// "║║", the time of day, "║", the component, two tabs, "║", the message and a line feed.
std::string CreateLogEntry(std::string_view componentName, std::string_view message);

}  // namespace LogContainer

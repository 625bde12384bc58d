// Ad rules in few words.
#pragma once

#include <string>

#include <fmt/format.h>

// Builds the XML of ad rules as plain strings: the services made here are joined and passed to
// Rules, which wraps them, and nothing is escaped.
inline std::string Service(std::string_view type, std::string_view name, int weight, std::string_view id,
                           std::string_view places = "") {
  return fmt::format("<service type='{}'><name>{}</name><weight>{}</weight><id>{}</id>{}</service>", type, name, weight,
                     id, places);
}

// The attributes land inside the opening tag, the services between the tags.
inline std::string Rules(std::string_view services, std::string_view attributes = "") {
  return fmt::format("<services {}>{}</services>", attributes, services);
}

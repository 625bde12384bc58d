// The service that counts what players do. The game talks to it through AnalyticsWrapper only.
#pragma once

#include <map>
#include <string>

class IAnalytics {
 public:
  using Parameters = std::map<std::string, std::string>;

  struct Setup {
    std::string apiKey;
    bool reportsCrashes = false;
    bool logsVerbosely = false;
  };

  virtual ~IAnalytics() = default;

  // Throws when the service cannot start.
  virtual void Start(const Setup& setup) = 0;
  virtual void Send(const std::string& eventName, const Parameters& parameters) = 0;
};

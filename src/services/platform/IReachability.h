// Whether the phone has a way into the internet. It says nothing about any server.
#pragma once

class IReachability {
 public:
  virtual ~IReachability() = default;

  virtual bool IsInternetReachable() const = 0;
};

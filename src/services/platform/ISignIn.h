// The account that the player has with the phone's game service. The game talks to it through SocialAuth only.
#pragma once

#include <functional>
#include <string>

class ISignIn {
 public:
  struct User {
    bool isAuthenticated = false;
    std::string id, name, state;
    bool isUnderage = false;
  };

  virtual ~ISignIn() = default;

  virtual User LocalUser() const = 0;
  virtual void Authenticate(std::function<void(bool success)> done) = 0;
};

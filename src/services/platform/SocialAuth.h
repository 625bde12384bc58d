// Signing in with the phone's game service. While the player is signed in, servers know the user's id in place of the
// device's (OptionsStorage::DeviceId), and the user's name is suggested as the player's.
//
//   Listen(SocialAuth::AuthenticateCompleted, [this](bool success) { ... });
//   if (SocialAuth::CanAuthenticate()) SocialAuth::Authenticate();
#pragma once

#include <string>
#include <string_view>

#include "engine/Event.h"

namespace SocialAuth {

bool PlatformHasSocial();
// For captions. Throws ArgumentOutOfRangeError on anything but iOS and Android.
std::string_view SocialPlatformName();

// Whether to offer a sign-in: on iOS, to a player without a name, or on the first start while nothing was bought.
bool CanAuthenticate();

// Does nothing, and raises nothing, for a player who is signed in. The game calls it at each start for whoever has
// signed in once.
void Authenticate();
bool IsAuthenticating();                   // the phone has not answered yet
inline Event<bool> AuthenticateCompleted;  // with its success

bool IsAuthenticated();
std::string UserId();
std::string UserName();

}  // namespace SocialAuth

// What whoever publishes the game sets: ids, accounts, keys. Everything here can be read by players, so none of it
// is a secret. Hosts and secrets are OnlineSettings.
#pragma once

#include <string_view>

// Typed into the options it switches debug mode on. 0 leaves a published build without one.
#ifndef TARNWICK_DEVELOPER_CODE
#define TARNWICK_DEVELOPER_CODE 3864
#endif

namespace BuildSettings {

inline constexpr std::string_view BundleId = "com.tarnwick.game";

// Stands in the built-in ad rules, where nothing reads it.
inline constexpr std::string_view AdsServerAddress = "192.0.2.1";

inline constexpr std::string_view PublisherAccount = "Tarnwick";
inline constexpr std::string_view OtherGameId = "com.tarnwick.other";

// Keys that obscure a little and protect nothing. What was written with one value is lost under another.
inline constexpr std::string_view PriceListFileCryptoKey = "Kq7mW4zp#R81tuvB";
inline constexpr std::string_view CoinsPassPhrase = "TWLANTERNHOLLOWS";

}  // namespace BuildSettings

// What whoever publishes the game sets: hosts, accounts, keys. Everything here can be read by players, so none of it
// is a secret.
#pragma once

#include <string_view>

// Typed into the options it switches debug mode on. 0 leaves a published build without one.
#ifndef TARNWICK_DEVELOPER_CODE
#define TARNWICK_DEVELOPER_CODE 3864
#endif

namespace BuildSettings {

inline constexpr std::string_view BundleId = "com.tarnwick.game";

inline constexpr std::string_view MultiplayerServerIp = "rooms.tarnwick.example";
inline constexpr std::string_view ProblemReportServer = "https://reports.tarnwick.example";
inline constexpr std::string_view AdsServer = "https://ads.tarnwick.example";
inline constexpr std::string_view AdsServerAddress = "192.0.2.1";
inline constexpr std::string_view WebSite = "https://www.tarnwick.example/";

inline constexpr std::string_view PublisherAccount = "Tarnwick";
inline constexpr std::string_view OtherGameId = "com.tarnwick.other";

inline constexpr std::string_view AnalyticsKey = "TARNWICKANALYTICS000";                              // 20 signs
inline constexpr std::string_view AdNetworkKey = "000000000000000000000000000000000000000000000000";  // 48 signs

// Keys that obscure a little and protect nothing. What was written with one value is lost under another.
inline constexpr std::string_view PriceListFileCryptoKey = "Kq7mW4zp#R81tuvB";
inline constexpr std::string_view CoinsPassPhrase = "TWLANTERNHOLLOWS";

}  // namespace BuildSettings

// Where the game finds everything outside itself. docs/settings.md explains each setting.
//
//   std::string address = OnlineSettings::Get(OnlineSettings::Ads) + "/reinstall.php";
//
// Until Load has run no server is named, and every address leads to a port of this machine on which nobody listens:
// a test reaches only the server that it names with Set. Any thread may read and set.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace OnlineSettings {

// Web addresses come with scheme and port, and without a slash at the end.
enum Name {
  Server,  // the host that gives the defaults of the next two
  Rooms,   // HOST:PORT of rooms and wallets
  Web,     // gives the defaults of the next five
  Worlds,
  Ads,  // also prices, cross-promotion and the reinstall notice
  Reports,
  Site,         // help, terms, privacy
  Store,        // stands for "market://"
  ReportField,  // name and value of a report's first field

  Social,     // the social network's web site; empty: not offered
  SocialApi,  // the same unless set

  Mail,  // the SMTP host; empty: no mail
  MailPort,
  MailUser,  // the sender unless set
  MailSender,
  MailCaFile,  // certificates to trust in place of the system's

  // Secrets: never log or show them. An empty one switches its feature off.
  MailPassword,
  SocialKey,
  SocialSecret,
  AnalyticsKey,
  AdNetworkKey,
};

// Reads assets/online.txt, then online.txt and secrets.txt of the data folder, then these, each as "name=value". An
// unknown name, a bad value and a secret outside secrets.txt are an ArgumentError.
void Load(const std::vector<std::string>& given);

std::string Get(Name name);

struct Endpoint {
  std::string host;
  int port = 0;
};
Endpoint RoomServer();

// What a browser can open: a "market://" link becomes a page below Store, all others stay.
std::string PageOf(std::string_view link);

// For tests. An empty value brings the default back.
void Set(Name name, std::string value);
void Reset();

}  // namespace OnlineSettings

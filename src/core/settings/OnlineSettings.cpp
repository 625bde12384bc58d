#include "core/settings/OnlineSettings.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <mutex>
#include <optional>

#include <fmt/format.h>

#include "core/text/StringUtils.h"
#include "engine/Errors.h"
#include "engine/platform/Folders.h"

namespace OnlineSettings {
namespace {

enum class Kind { Text, Host, HostAndPort, Port, Address, Secret };

struct Row {
  std::string_view name;
  Kind kind;
  std::string_view fallback;  // after the value of `base`
  std::optional<Name> base;
};
// clang-format off
constexpr Row kRows[] = {  // in the order of Name
    {"server",         Kind::Host},
    {"rooms",          Kind::HostAndPort},
    {"web",            Kind::Address},
    {"worlds",         Kind::Address, "",       Web},
    {"ads",            Kind::Address, "",       Web},
    {"reports",        Kind::Address, "",       Web},
    {"site",           Kind::Address, "/site",  Web},
    {"store",          Kind::Address, "/store", Site},
    {"report-field",   Kind::Text,    "tarnwick"},
    {"social",         Kind::Address},
    {"social-api",     Kind::Address, "",       Social},
    {"mail",           Kind::Host},
    {"mail-port",      Kind::Port,    "587"},
    {"mail-user",      Kind::Text,    "",       MailSender},
    {"mail-sender",    Kind::Text},
    {"mail-ca-file",   Kind::Text},
    {"mail-password",  Kind::Secret},
    {"social-key",     Kind::Secret},
    {"social-secret",  Kind::Secret},
    {"analytics-key",  Kind::Secret},
    {"ad-network-key", Kind::Secret},
};
// clang-format on
static_assert(std::size(kRows) == AdNetworkKey + 1);

constexpr int kRoomsPort = 7443, kWebPort = 7080;
constexpr std::string_view kNobody = "127.0.0.1:1";

struct Values {
  std::mutex mutex;
  std::array<std::string, std::size(kRows)> given;
};
Values& Current() {
  static auto& values = *new Values;  // threads may still ask while the program ends
  return values;
}

std::string Given(Name name) {
  std::lock_guard lock(Current().mutex);
  return Current().given[name];
}

std::string PortOfServer(int port) {
  const std::string host = Given(Server);
  if (host.empty()) return std::string(kNobody);
  return host.find(':') == host.npos ? fmt::format("{}:{}", host, port) : fmt::format("[{}]:{}", host, port);
}

std::optional<int> ReadPort(std::string_view text) {
  int port = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), port);
  if (error != std::errc() || end != text.data() + text.size() || port < 1 || port > 65535) return std::nullopt;
  return port;
}

std::optional<Endpoint> ReadEndpoint(std::string_view text) {
  const size_t colon = text.rfind(':');
  if (colon == text.npos || colon == 0) return std::nullopt;
  const std::optional<int> port = ReadPort(text.substr(colon + 1));
  if (!port) return std::nullopt;
  std::string_view host = text.substr(0, colon);
  if (host.starts_with('[') && host.ends_with(']')) host = host.substr(1, host.size() - 2);
  return Endpoint{std::string(host), *port};
}

// What the value should have been, or nothing when it is fine.
const char* Objection(Kind kind, std::string_view value) {
  if (value.empty()) return nullptr;
  if (kind == Kind::Host && (value.find_first_of("/ []") != value.npos || std::ranges::count(value, ':') == 1)) {
    return "a host without scheme and port";
  }
  if (kind == Kind::HostAndPort && (value.find('/') != value.npos || !ReadEndpoint(value))) return "HOST:PORT";
  if (kind == Kind::Port && !ReadPort(value)) return "a port";
  if (kind == Kind::Address && !value.starts_with("http://") && !value.starts_with("https://")) {
    return "an address that begins with http:// or https://";
  }
  return nullptr;
}

enum class Source { Open, Secrets };

// No error repeats a line of the secrets.
void Assign(std::string_view line, Source source, const std::string& where) {
  const auto fail = [&](const std::string& what) { throw ArgumentError("given", where + ": " + what); };
  const size_t equals = line.find('=');
  if (equals == line.npos) fail("A setting is written name = value");
  const std::string name(StringUtils::Trim(line.substr(0, equals)));
  const std::string_view value = StringUtils::Trim(line.substr(equals + 1));

  const Row* row = std::ranges::find(kRows, name, &Row::name);
  const bool isSecret = row != std::end(kRows) && row->kind == Kind::Secret;
  if (source == Source::Secrets && !isSecret) fail("There is no secret of that name");
  if (row == std::end(kRows)) fail("There is no setting " + name);
  if (source == Source::Open && isSecret) fail(name + " belongs into secrets.txt in the data folder");
  if (const char* wanted = Objection(row->kind, value)) fail(fmt::format("{} is {}, not {}", name, wanted, value));
  Set(static_cast<Name>(row - kRows), std::string(value));
}

// Only whole lines are comments: a password may hold a #.
void AssignLines(const Bytes& file, Source source, const std::string& fileName) {
  std::string_view text(reinterpret_cast<const char*>(file.data()), file.size());
  for (int number = 1; !text.empty(); number++) {
    std::string_view line = text.substr(0, text.find('\n'));
    text.remove_prefix(std::min(text.size(), line.size() + 1));
    if (line.ends_with('\r')) line.remove_suffix(1);
    line = StringUtils::Trim(line);
    if (!line.empty() && line[0] != '#') Assign(line, source, fmt::format("{}, line {}", fileName, number));
  }
}

void AssignDataFile(const char* name, Source source) {
  const std::filesystem::path path = Folders::Persistent() / name;
  if (std::filesystem::exists(path)) AssignLines(Folders::ReadFile(path), source, path.string());
}

}  // namespace

void Load(const std::vector<std::string>& given) {
  Reset();
  AssignLines(Folders::ReadAsset("online.txt"), Source::Open, "assets/online.txt");
  AssignDataFile("online.txt", Source::Open);
  AssignDataFile("secrets.txt", Source::Secrets);
  for (const std::string& setting : given) Assign(setting, Source::Open, "--online");
}

std::string Get(Name name) {
  if (std::string value = Given(name); !value.empty()) return value;
  if (name == Rooms) return PortOfServer(kRoomsPort);
  if (name == Web) return "http://" + PortOfServer(kWebPort);
  const Row& row = kRows[name];
  return (row.base ? Get(*row.base) : "") + std::string(row.fallback);
}

Endpoint RoomServer() {
  return ReadEndpoint(Get(Rooms)).value();
}

std::string PageOf(std::string_view link) {
  constexpr std::string_view kMarket = "market://";
  if (!link.starts_with(kMarket)) return std::string(link);
  return fmt::format("{}/{}", Get(Store), link.substr(kMarket.size()));
}

void Set(Name name, std::string value) {
  while (kRows[name].kind == Kind::Address && value.ends_with('/')) value.pop_back();
  std::lock_guard lock(Current().mutex);
  Current().given[name] = std::move(value);
}

void Reset() {
  std::lock_guard lock(Current().mutex);
  Current().given = {};
}

}  // namespace OnlineSettings

#include "server/WebServer.h"

#include <fmt/chrono.h>
#include <httplib.h>

#include <charconv>

#include "core/text/ReplaceAll.h"
#include "server/Lobby.h"
#include "server/RoomServer.h"
#include "server/UploadCheck.h"

namespace fs = std::filesystem;

namespace {

enum Status {
  kOk = 200,
  kBadRequest = 400,
  kForbidden = 403,
  kNotFound = 404,
  kLengthRequired = 411,
  kTooLarge = 413,
  kFailed = 500
};

constexpr const char *kUploadPath = "/tarnwick-web/upload", *kReportPath = "/send/";
constexpr uint64_t kMaxWorld = 32 << 20, kMaxForm = 4 << 10, kMaxReport = 4 << 20;

template <typename Number>
std::optional<Number> NumberBetween(std::string_view before, std::string_view text, std::string_view after) {
  if (!text.starts_with(before)) return std::nullopt;
  const char* end = text.data() + text.size();
  Number number = 0;
  const auto [rest, error] = std::from_chars(text.data() + before.size(), end, number);
  return error == std::errc() && std::string_view(rest, end) == after ? std::optional(number) : std::nullopt;
}

// Before the body is read. The library's own limit holds neither for chunked nor for compressed bodies.
int CheckPost(const httplib::Request& request) {
  if (request.path != kUploadPath && request.path != kReportPath) return kNotFound;
  const auto length = NumberBetween<uint64_t>("", request.get_header_value("Content-Length"), "");
  if (!length || request.has_header("Transfer-Encoding")) return kLengthRequired;
  if (request.has_header("Content-Encoding")) return kBadRequest;
  return *length > (request.path == kUploadPath ? kMaxWorld + kMaxForm : kMaxReport) ? kTooLarge : kOk;
}

std::string ReadText(const fs::path& file) {
  const Bytes bytes = Folders::ReadFile(file);
  return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

// This server as the client has reached it.
std::string WebAddress(const httplib::Request& request, int port) {
  const std::string host = request.get_header_value("Host");
  const auto isPlain = [](unsigned char character) {
    return std::isalnum(character) || std::string_view(".-_:[]").find(char(character)) != std::string_view::npos;
  };
  return !host.empty() && std::ranges::all_of(host, isPlain) ? "http://" + host
                                                             : fmt::format("http://127.0.0.1:{}", port);
}

}  // namespace

WebServer::WebServer(const std::string& address, int port, RoomServer& rooms, fs::path data, fs::path documents)
    : _rooms(rooms),
      _data(std::move(data)),
      _documents(std::move(documents)),
      _server(std::make_unique<httplib::Server>()) {
  fs::create_directories(_data / "rooms");
  fs::create_directories(_data / "reports");

  // The library would let a second server bind the same port.
  _server->set_socket_options([](socket_t socket) {
    const int on = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  });
  _server->set_tcp_nodelay(true);
  _server->set_keep_alive_max_count(1);  // a refused body must not be read as the next request
  constexpr int kPatienceSeconds = 30;   // the library's 5 are too few for a client that stalls
  _server->set_keep_alive_timeout(kPatienceSeconds);
  _server->set_read_timeout(kPatienceSeconds);
  _server->set_write_timeout(kPatienceSeconds);
  _server->set_exception_handler([](const Request&, Response& response, std::exception_ptr error) {
    RunGuarded([&] { std::rethrow_exception(error); });
    response.body.clear();
    response.status = kFailed;
  });
  _server->set_pre_routing_handler([this](const Request& request, Response& response) {
    auto& changeable = const_cast<Request&>(request);
    changeable.ranges.clear();
    // Taken apart as a form, a report would lose the names of its fields.
    if (request.path == kReportPath) changeable.headers.erase("Content-Type");

    const bool isPost = request.method == "POST";
    response.status = isPost ? CheckPost(request) : request.method == "GET" ? Get(request, response) : kNotFound;
    using Handling = httplib::Server::HandlerResponse;
    return isPost && response.status == kOk ? Handling::Unhandled : Handling::Handled;
  });
  _server->Post(kUploadPath,
                [this](const Request& request, Response& response) { response.status = TakeWorld(request, response); });
  _server->Post(kReportPath,
                [this](const Request& request, Response& response) { response.status = TakeReport(request); });

  _port = port == 0 ? _server->bind_to_any_port(address) : _server->bind_to_port(address, port) ? port : -1;
  if (_port < 0) throw IoError(fmt::format("Cannot listen on {}, port {}", address, port));
  _thread = std::thread([this] { _server->listen_after_bind(); });
  while (!_server->is_running()) std::this_thread::yield();  // before that, stopping does nothing
}

WebServer::~WebServer() {
  _server->stop();
  _thread.join();
}

fs::path WebServer::ArchiveOf(int32_t roomId) const {
  return _data / "rooms" / fmt::format("{}.tar.gz", roomId);
}

int WebServer::Get(const Request& request, Response& response) {
  const auto roomId = NumberBetween<int32_t>("/tarnwick-web/rooms/", request.path, "/game.tar.gz");
  return roomId ? SendWorld(*roomId, request, response) : SendDocument(request, response);
}

int WebServer::SendWorld(int32_t roomId, const Request& request, Response& response) {
  bool isMember = false;
  _rooms.Call([&](Lobby& lobby) { isMember = lobby.MayDownload(roomId, request.remote_addr); });
  if (!isMember) return kForbidden;
  response.set_content(ReadText(ArchiveOf(roomId)), "application/gzip");
  return kOk;
}

int WebServer::SendDocument(const Request& request, Response& response) {
  const std::string& path = request.path;
  if (!path.starts_with('/') || path.find("/.") != path.npos || path.find('\0') != path.npos) return kNotFound;
  fs::path file = _documents / fs::path(path).relative_path();
  std::error_code ignored;
  // One page stands for all that help, terms and store link to.
  if (path.starts_with("/site/") && !file.has_extension()) file = _documents / "site/index.html";
  if (!fs::is_regular_file(file, ignored)) return kNotFound;

  std::string content = ReadText(file);
  if (file.extension() == ".png" || file.extension() == ".jpg") {
    response.set_content(content, file.extension() == ".png" ? "image/png" : "image/jpeg");
    return kOk;
  }
  content = ReplaceAll(content, "{web}", WebAddress(request, _port));
  response.set_content(content, file.extension() == ".html" ? "text/html; charset=utf-8" : "text/plain; charset=utf-8");
  return kOk;
}

int WebServer::TakeWorld(const Request& request, Response& response) {
  const auto token = request.files.find("uploadToken"), file = request.files.find("file");
  if (token == request.files.end() || file == request.files.end()) return kBadRequest;
  std::optional<int32_t> roomId;
  _rooms.Call([&](Lobby& lobby) { roomId = lobby.RedeemToken(token->second.content); });
  if (!roomId) return kForbidden;

  const std::string& archive = file->second.content;
  if (archive.size() > kMaxWorld) return kTooLarge;
  if (!IsWorldArchive(archive)) return kBadRequest;
  Folders::ReplaceFile(ArchiveOf(*roomId), std::as_bytes(std::span(archive)));

  bool isOpen = false;
  _rooms.Call([&](Lobby& lobby) { isOpen = lobby.OpenRoom(*roomId); });
  if (!isOpen) {
    fs::remove(ArchiveOf(*roomId));
    return kForbidden;
  }
  if (!_rooms.WaitForDisk()) return kFailed;
  response.set_content("OK", "text/plain");
  return kOk;
}

int WebServer::TakeReport(const Request& request) {
  const std::string name = fmt::format("{:%Y%m%d-%H%M%S}-{:.8}.txt", fmt::gmtime(std::time(nullptr)), RandomToken());
  Folders::ReplaceFile(_data / "reports" / name, std::as_bytes(std::span(request.body)));
  return kOk;
}

/*
 * Answers HTTP requests through libmicrohttpd, whose single thread calls the handlers that Start
 * registers. A GET is answered at once with a world's archive or a document. A POST goes through
 * Handle, which checks its head and makes a Post, then Take for each piece of the body, then
 * Finish. Finish suspends the connection and gives the Post to a keeper thread, which stores the
 * content, writes the answer and resumes the connection, so that Finish runs again and sends it.
 * Questions about rooms go to the lobby through RoomServer::Call, which waits for the rooms'
 * thread.
 */
#include "server/WebServer.h"

#include <fcntl.h>
#include <fmt/chrono.h>
#include <microhttpd.h>
#include <sys/resource.h>

#include <asio/post.hpp>
#include <asio/thread_pool.hpp>
#include <charconv>
#include <condition_variable>
#include <cstring>
#include <functional>
#include <mutex>
#include <optional>
#include <vector>

#include "core/text/ReplaceAll.h"
#include "server/Listen.h"
#include "server/Lobby.h"
#include "server/RoomServer.h"
#include "server/UnnamedFile.h"
#include "server/UploadCheck.h"

namespace fs = std::filesystem;

namespace {

enum Status : unsigned {
  kOk = 200,
  kBadRequest = 400,
  kForbidden = 403,
  kNotFound = 404,
  kLengthRequired = 411,
  kTooLarge = 413,
  kFailed = 500,
  kNoPlace = 507
};

constexpr const char *kUploadPath = "/tarnwick-web/upload", *kReportPath = "/send/";
// An upload may announce 32 MB and 4 KB, the 4 KB being for the token and the form's own lines;
// TakeField still holds the file in it to 32 MB.
constexpr uint64_t kMaxWorld = 32 << 20, kMaxForm = 4 << 10, kMaxReport = 4 << 20;
constexpr size_t kMaxReports = 1000;
constexpr uintmax_t kMaxReportsTogether = 256 << 20;

constexpr uintmax_t kSpared = 256 << 20;  // of the disk, for wallets and changes: worlds and reports leave it free

constexpr size_t kMaxHead = 16 << 10;  // also the most that is read of a body at a time
// A connection starts with the first as its timeout. Get, and Handle for a body that it accepts,
// change it to the second.
constexpr unsigned kSecondsForHead = 10, kSecondsOfSilence = 30;

constexpr const char* kPlainText = "text/plain; charset=utf-8";

struct Answer {
  Status status = kOk;
  std::string content;
  const char* type = kPlainText;
  // An Answer does not close it; the response that Send makes from it does.
  int file = -1;  // in place of the content
};

// It is read as the client takes it.
Answer WholeFile(const fs::path& path, const char* type) {
  const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  return file < 0 ? Answer{kFailed} : Answer{.type = type, .file = file};
}

// The number has to fill all the space between the two texts: "/tarnwick-web/rooms/12/game.tar.gz"
// gives 12, but "12x" in that place, nothing at all, or a number too large for the type gives
// none.
template <typename Number>
std::optional<Number> NumberBetween(std::string_view before, std::string_view text, std::string_view after) {
  if (!text.starts_with(before)) return std::nullopt;
  const char* end = text.data() + text.size();
  Number number = 0;
  const auto [rest, error] = std::from_chars(text.data() + before.size(), end, number);
  return error == std::errc() && std::string_view(rest, end) == after ? std::optional(number) : std::nullopt;
}

// A missing header and an empty one both come back as an empty text.
std::string HeaderOf(MHD_Connection* connection, const char* name) {
  const char* value = MHD_lookup_connection_value(connection, MHD_HEADER_KIND, name);
  return value ? value : "";
}

std::string AddressOf(MHD_Connection* connection) {
  const sockaddr* address = MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CLIENT_ADDRESS)->client_addr;
  asio::ip::tcp::endpoint endpoint;  // the rooms' addresses are written by the same hand
  // The length depends on the family, as an IPv4 address is shorter than a sockaddr_in6 and
  // copying that much could read past its end.
  std::memcpy(endpoint.data(), address, address->sa_family == AF_INET6 ? sizeof(sockaddr_in6) : sizeof(sockaddr_in));
  return endpoint.address().to_string();
}

// Before the body is read.
Status CheckPost(MHD_Connection* connection, const std::string& path) {
  if (path != kUploadPath && path != kReportPath) return kNotFound;
  const auto length = NumberBetween<uint64_t>("", HeaderOf(connection, "Content-Length"), "");
  // A chunked body does not tell its size beforehand, so it is refused like one without a length,
  // and the limit below can be checked before anything is read.
  if (!length || !HeaderOf(connection, "Transfer-Encoding").empty()) return kLengthRequired;
  if (!HeaderOf(connection, "Content-Encoding").empty()) return kBadRequest;
  return *length > (path == kUploadPath ? kMaxWorld + kMaxForm : kMaxReport) ? kTooLarge : kOk;
}

MHD_Result Send(MHD_Connection* connection, const Answer& answer) {
  MHD_Response* response = nullptr;
  if (answer.file < 0) {
    // The library sends after this method has returned, when the answer may be gone, so it needs a
    // copy of its own.
    response = MHD_create_response_from_buffer(answer.content.size(), const_cast<char*>(answer.content.data()),
                                               MHD_RESPMEM_MUST_COPY);
  } else {
    // Seeking to the end gives the size; the response reads from the start of the file all the
    // same.
    response = MHD_create_response_from_fd64(uint64_t(lseek(answer.file, 0, SEEK_END)), answer.file);
  }
  if (!response) return MHD_NO;
  if (answer.status == kOk) MHD_add_response_header(response, "Content-Type", answer.type);
  MHD_add_response_header(response, "Connection", "close");  // a refused body must not be read as the next request
  const MHD_Result result = MHD_queue_response(connection, answer.status, response);
  // Gives up only this method's hold on the response; the queue has its own until it is sent.
  MHD_destroy_response(response);
  return result;
}

// This server as the client has reached it.
std::string WebAddress(const std::string& host, int port) {
  // The client chooses the host, and it gets written into pages, so one with a quote or a slash in
  // it is not used. The character is unsigned because isalnum must not get negative values.
  const auto isPlain = [](unsigned char character) {
    return std::isalnum(character) || std::string_view(".-_:[]").find(char(character)) != std::string_view::npos;
  };
  return !host.empty() && std::ranges::all_of(host, isPlain) ? "http://" + host
                                                             : fmt::format("http://127.0.0.1:{}", port);
}

// The names begin with the time.
void DropOldReports(const fs::path& folder) {
  std::vector<fs::directory_entry> reports(fs::directory_iterator(folder), {});
  std::erase_if(reports, [](const fs::directory_entry& entry) { return !entry.is_regular_file(); });
  // Newest first, so that the loop keeps the first ones and removes from where a limit is passed.
  // With reports of 4 MB, 64 make exactly 256 MB and stay; the 65th brings the sum to 260 MB and
  // goes, as does each older one.
  std::ranges::sort(reports, std::greater());
  uintmax_t bytes = 0;
  for (size_t i = 0; i < reports.size(); i++) {
    bytes += reports[i].file_size();
    if (i >= kMaxReports || bytes > kMaxReportsTogether) fs::remove(reports[i]);
  }
}

}  // namespace

struct WebServer::State {
  // A request with a body, from its head to its answer.
  struct Post {
    State& server;
    const bool isWorld;
    // Made from server.data, so server has to be declared before it.
    UnnamedFile content{server.data};    // of the world, or the report as it came
    Answer answer{};                     // once it is a refusal, the rest of the body is dropped
    std::optional<std::string> token{};  // these two only for a world
    std::optional<int32_t> roomId{};
    // Stays empty for a report, whose body is no form.
    std::unique_ptr<MHD_PostProcessor, decltype(&MHD_destroy_post_processor)> form{nullptr, nullptr};
    // Arriving while the body comes in, Keeping once a keeper has it, Kept when the answer is
    // ready. From Keeping on, the request counts in unanswered.
    enum Stage { Arriving, Keeping, Kept } stage = Arriving;
  };

  State(RoomServer& rooms, fs::path data, fs::path documents)
      : rooms(rooms), data(std::move(data)), documents(std::move(documents)) {}
  void Start(const std::string& address, int wantedPort);
  ~State();

  // ---- On the library's thread ----

  MHD_Result Handle(MHD_Connection* connection, const std::string& path, std::string_view method, void** request);
  Answer Get(MHD_Connection* connection, const std::string& path);
  Answer SendWorld(int32_t roomId, const std::string& address);
  Answer SendDocument(const std::string& path, const std::string& host);
  void Take(Post& post, std::string_view body);
  void TakeField(Post& post, std::string_view name, std::string_view value);
  MHD_Result Finish(MHD_Connection* connection, Post& post);

  // ---- On the keepers' threads ----

  Answer KeepWorld(const Post& post);
  Answer KeepReport(const Post& post);

  fs::path ArchiveOf(int32_t roomId) const { return data / "rooms" / fmt::format("{}.tar.gz", roomId); }

  RoomServer& rooms;
  const fs::path data, documents;
  int port = 0;
  MHD_Daemon* daemon = nullptr;
  size_t maxConnections = 0;
  uintptr_t lastConnection = 0;
  std::map<uintptr_t, int> sockets;  // by the number of their connections

  // Guards unanswered and isEnding between the library's thread and the one that destroys the
  // State. The keepers do not take it: a Post is theirs from the suspending of its connection to
  // the resuming.
  std::mutex mutex;
  std::condition_variable answered;
  int unanswered = 0;  // of those that the keepers have got
  bool isEnding = false;
  // With a single thread for reports, no two of them clear out old reports at the same time.
  asio::thread_pool worldKeeper{2}, reportKeeper{1};  // many reports must not hold up a world
};

// ---- Starting and ending ----

WebServer::WebServer(const std::string& address, int port, RoomServer& rooms, fs::path data, fs::path documents)
    : _state(std::make_unique<State>(rooms, std::move(data), std::move(documents))) {
  // Both folders have to be there before Start, as requests can come in from then on.
  fs::create_directories(_state->data / "rooms");
  fs::create_directories(_state->data / "reports");
  _state->Start(address, port);
}

// Defined here because the unique_ptr can delete a State only where the whole type is known.
WebServer::~WebServer() = default;

int WebServer::Port() const {
  return _state->port;
}

void WebServer::State::Start(const std::string& address, int wantedPort) {
  // The library calls this first with the head alone, when *request is still null, then with each
  // piece of the body, and at last with a size of 0. No exception may pass through the library's C
  // code, hence the guard.
  const auto handle = [](void* self, MHD_Connection* connection, const char* path, const char* method, const char*,
                         const char* body, size_t* size, void** request) {
    MHD_Result result = MHD_NO;  // closes
    const auto post = static_cast<Post*>(*request);
    const bool isHandled = RunGuarded([&] {
      if (post && *size > 0) {
        // Setting the size to 0 tells the library that all bytes were taken; it would offer the
        // rest again.
        post->server.Take(*post, {body, std::exchange(*size, 0)});
        result = MHD_YES;
      } else if (post) {
        result = post->server.Finish(connection, *post);
      } else {
        result = static_cast<State*>(self)->Handle(connection, path, method, request);
      }
    });
    // A failure at the head can still be answered with 500. Once there is a Post, the result stays
    // MHD_NO and the connection closes.
    return isHandled || post ? result : Send(connection, {kFailed});
  };
  // Runs when a request is over, however it ended, and deletes the Post that Handle released. One
  // that is still Arriving was refused or broken off and has never been counted.
  const auto end = [](void* self, MHD_Connection*, void** request, MHD_RequestTerminationCode) {
    const std::unique_ptr<Post> post(static_cast<Post*>(*request));
    if (!post || post->stage == Post::Arriving) return;
    auto& state = *static_cast<State*>(self);
    const std::lock_guard lock(state.mutex);
    state.unanswered--;
    state.answered.notify_all();
  };
  // Who has been here longest makes room for newcomers. The library itself would let them wait.
  const auto greet = [](void* self, MHD_Connection* connection, void** number, MHD_ConnectionNotificationCode code) {
    auto& state = *static_cast<State*>(self);
    if (code == MHD_CONNECTION_NOTIFY_CLOSED) return void(state.sockets.erase(reinterpret_cast<uintptr_t>(*number)));
    *number = reinterpret_cast<void*>(++state.lastConnection);
    // The numbers only grow, so the first in the map is the oldest connection. Descriptors would
    // not do as keys, because the system uses them again.
    state.sockets[state.lastConnection] =
        MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd;
    if (state.sockets.size() <= state.maxConnections) return;
    // Only shut down, not closed: the descriptor belongs to the library, which notices the end and
    // closes it. Erasing the entry now lets the next newcomer push out the next oldest.
    shutdown(state.sockets.begin()->second, SHUT_RDWR);
    state.sockets.erase(state.sockets.begin());
  };
  // As text, a path would end there.
  const auto unescape = [](void*, MHD_Connection*, char* text) {
    return std::strstr(text, "%00") ? std::strlen(text) : MHD_http_unescape(text);
  };

  asio::io_context loop;
  asio::ip::tcp::acceptor acceptor = Listen(loop, address, wantedPort);
  acceptor.native_non_blocking(true);
  // Read back from the socket, since a wanted port of 0 lets the system choose.
  port = acceptor.local_endpoint().port();
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  // A limit of 1024 files gives 256 connections; from 16000 files on it stays at 4000.
  maxConnections = std::min<rlim_t>(files.rlim_cur / 4, 4000);  // the rooms need some too
  // Released, the socket outlives the acceptor and the loop, which end with this method.
  const int socket = acceptor.release();
  // The callbacks may run before this returns, so port and maxConnections are set above. The
  // library's own limit is twice as high, because connections that were shut down count there
  // until it has cleaned them up.
  daemon = MHD_start_daemon(MHD_USE_EPOLL_INTERNAL_THREAD | MHD_ALLOW_SUSPEND_RESUME, uint16_t(port), nullptr, nullptr,
                            +handle, this, MHD_OPTION_LISTEN_SOCKET, socket, MHD_OPTION_NOTIFY_COMPLETED, +end, this,
                            MHD_OPTION_UNESCAPE_CALLBACK, +unescape, nullptr, MHD_OPTION_CONNECTION_MEMORY_LIMIT,
                            kMaxHead, MHD_OPTION_NOTIFY_CONNECTION, +greet, this, MHD_OPTION_CONNECTION_LIMIT,
                            unsigned(2 * maxConnections), MHD_OPTION_CONNECTION_TIMEOUT, kSecondsForHead,
                            MHD_OPTION_SIGPIPE_HANDLED_BY_APP, 1, MHD_OPTION_END);
  if (!daemon) throw IoError("The web server does not start");
}

// The order matters. First no new work is let in, then the daemon, still running, sends the
// answers of all that the keepers have got, and only then does it stop. The mutex is let go before
// that, since the library's thread may be waiting for it in Finish while MHD_stop_daemon waits for
// that thread.
WebServer::State::~State() {
  std::unique_lock lock(mutex);
  isEnding = true;
  answered.wait(lock, [this] { return unanswered == 0; });
  lock.unlock();
  worldKeeper.join();
  reportKeeper.join();
  // Null if Start has thrown.
  if (daemon) MHD_stop_daemon(daemon);
}

// ---- Requests without a body ----

MHD_Result WebServer::State::Handle(MHD_Connection* connection, const std::string& path, std::string_view method,
                                    void** request) {
  if (method == "GET") return Send(connection, Get(connection, path));
  const Status status = method == "POST" ? CheckPost(connection, path) : kNotFound;
  // Refused before the body is read, and with *request still null, so there is no Post to delete.
  if (status != kOk) return Send(connection, {status});

  std::unique_ptr<Post> post(new Post{*this, path == kUploadPath});
  if (post->isWorld) {
    const auto onField = [](void* to, MHD_ValueKind, const char* name, const char*, const char*, const char*,
                            const char* value, uint64_t, size_t size) {
      auto& post = *static_cast<Post*>(to);
      // MHD_NO makes MHD_post_process fail in turn, which Take then notices.
      return RunGuarded([&] { post.server.TakeField(post, name ? name : "", {value, size}); }) ? MHD_YES : MHD_NO;
    };
    post->form = {MHD_create_post_processor(connection, kMaxHead, onField, post.get()), MHD_destroy_post_processor};
    // There is no processor if the Content-Type is not that of a form.
    if (!post->form) return Send(connection, {kBadRequest});
  }
  MHD_set_connection_option(connection, MHD_CONNECTION_OPTION_TIMEOUT, kSecondsOfSilence);
  *request = post.release();
  return MHD_YES;
}

Answer WebServer::State::Get(MHD_Connection* connection, const std::string& path) {
  MHD_set_connection_option(connection, MHD_CONNECTION_OPTION_TIMEOUT, kSecondsOfSilence);
  const auto roomId = NumberBetween<int32_t>("/tarnwick-web/rooms/", path, "/game.tar.gz");
  return roomId ? SendWorld(*roomId, AddressOf(connection)) : SendDocument(path, HeaderOf(connection, "Host"));
}

Answer WebServer::State::SendWorld(int32_t roomId, const std::string& address) {
  bool isMember = false;
  // Call waits until the task has run, so the task may write to a local variable.
  rooms.Call([&](Lobby& lobby) { isMember = lobby.MayDownload(roomId, address); });
  if (!isMember) return {kForbidden};
  return WholeFile(ArchiveOf(roomId), "application/gzip");
}

Answer WebServer::State::SendDocument(const std::string& path, const std::string& host) {
  if (!path.starts_with('/') || path.find("/.") != path.npos) return {kNotFound};
  // Without relative_path the leading slash would make the path absolute, and it would replace the
  // documents folder instead of being added to it.
  fs::path file = documents / fs::path(path).relative_path();
  std::error_code ignored;
  // One page stands for all that help, terms and store link to.
  if (path.starts_with("/site/") && !file.has_extension()) file = documents / "site/index.html";
  if (!fs::is_regular_file(file, ignored)) return {kNotFound};

  if (file.extension() == ".png") return WholeFile(file, "image/png");
  if (file.extension() == ".jpg") return WholeFile(file, "image/jpeg");
  // Whatever is not a picture is taken as text and read whole, since {web} in it becomes this
  // server's address.
  const Bytes bytes = Folders::ReadFile(file);
  const std::string_view content(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  return {.content = ReplaceAll(content, "{web}", WebAddress(host, port)),
          .type = file.extension() == ".html" ? "text/html; charset=utf-8" : kPlainText};
}

// ---- Bodies, as they come in ----

void WebServer::State::Take(Post& post, std::string_view body) {
  if (post.answer.status != kOk) return;
  const bool isTaken = RunGuarded([&] {
    // Looked up anew for each piece, because other uploads fill the same disk meanwhile.
    if (fs::space(data).available < kSpared) return void(post.answer = {kNoPlace});
    if (!post.isWorld) return post.content.Append(body);
    const bool isForm = MHD_post_process(post.form.get(), body.data(), body.size()) == MHD_YES;
    // TakeField may have refused already with a more exact status, which has to stay.
    if (!isForm && post.answer.status == kOk) post.answer = {kBadRequest};
  });
  if (!isTaken) post.answer = {kFailed};
}

// The token comes first: without a good one nothing is kept.
void WebServer::State::TakeField(Post& post, std::string_view name, std::string_view value) {
  constexpr size_t kMaxToken = 64;
  if (post.answer.status != kOk) return;
  if (name == "uploadToken" && !post.roomId) {
    // An empty token counts as given too, and is left to the lobby to judge.
    if (!post.token) post.token.emplace();
    // A value can come in several pieces. With 63 characters held, one more piece makes at most
    // 127, and then the token grows no further.
    if (post.token->size() < kMaxToken) post.token->append(value.substr(0, kMaxToken));
  }
  if (name != "file") return;
  if (!post.roomId) {
    if (!post.token) return void(post.answer = {kBadRequest});
    // Happens at the first piece of the file only: after it either roomId is set or the answer is
    // a refusal.
    rooms.Call([&](Lobby& lobby) { post.roomId = lobby.RedeemToken(*post.token); });
    if (!post.roomId) return void(post.answer = {kForbidden});
  }
  post.content.Append(value);
  if (post.content.Size() > kMaxWorld) post.answer = {kTooLarge};
}

// Called once the body has come in whole, and again once it is kept.
MHD_Result WebServer::State::Finish(MHD_Connection* connection, Post& post) {
  if (post.stage == Post::Arriving && post.answer.status == kOk && post.isWorld) {
    // Destroying the processor tells whether the form was complete. It is released first, so that
    // the unique_ptr does not destroy it again.
    const bool isWhole = MHD_destroy_post_processor(post.form.release()) == MHD_YES;
    // Without a roomId, no file field has come at all.
    if (!isWhole || !post.roomId) post.answer = {kBadRequest};
  }
  if (post.stage == Post::Kept || post.answer.status != kOk) return Send(connection, post.answer);

  const std::lock_guard lock(mutex);
  if (isEnding) return MHD_NO;
  unanswered++;
  post.stage = Post::Keeping;
  // Has to come before the post: a keeper could otherwise resume the connection before it is
  // suspended.
  MHD_suspend_connection(connection);
  asio::post(post.isWorld ? worldKeeper : reportKeeper, [this, connection, &post] {
    if (!RunGuarded([&] { post.answer = post.isWorld ? KeepWorld(post) : KeepReport(post); })) post.answer = {kFailed};
    // Set before resuming, as the library's thread may then send the answer and delete the Post at
    // once; nothing here may touch it after that.
    post.stage = Post::Kept;
    MHD_resume_connection(connection);
  });
  return MHD_YES;
}

// ---- Keeping what has come in ----

Answer WebServer::State::KeepWorld(const Post& post) {
  // Only here does a world come into the memory whole, so the two keeper threads hold at most two
  // of up to 32 MB.
  const Bytes archive = post.content.ReadAll();
  if (!IsWorldArchive(archive)) return {kBadRequest};
  // Stored before the room opens, so that nobody enters a room whose world cannot be downloaded
  // yet.
  Folders::ReplaceFile(ArchiveOf(*post.roomId), archive);

  bool isOpen = false;
  rooms.Call([&](Lobby& lobby) { isOpen = lobby.OpenRoom(*post.roomId); });
  // The lobby can still refuse the room here, and then its archive must not stay behind.
  if (!isOpen) {
    fs::remove(ArchiveOf(*post.roomId));
    return {kForbidden};
  }
  return rooms.WaitForDisk() ? Answer{.content = "OK"} : Answer{kFailed};
}

Answer WebServer::State::KeepReport(const Post& post) {
  // The time is in UTC with digits of fixed width, so the order of the names is the order of time.
  // The eight random characters keep reports of the same second apart.
  const std::string name = fmt::format("{:%Y%m%d-%H%M%S}-{:.8}.txt", fmt::gmtime(std::time(nullptr)), RandomToken());
  Folders::ReplaceFile(data / "reports" / name, post.content.ReadAll());
  DropOldReports(data / "reports");
  return {};
}

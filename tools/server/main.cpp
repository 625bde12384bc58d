// tarnwick-server: the other end of every wire of the game. It is for friends, not for the open internet.

#include <signal.h>
#include <sys/resource.h>

#include <charconv>
#include <cstdio>

#include "engine/Errors.h"
#include "engine/ExitCode.h"
#include "engine/Log.h"
#include "engine/platform/Folders.h"
#include "server/RoomServer.h"
#include "server/WebServer.h"

namespace fs = std::filesystem;

namespace {

constexpr const char* kHelp = R"(The server of Tarnwick's rooms, wallets and documents.

  --listen ADDRESS     127.0.0.1 unless given; 0.0.0.0 is all addresses of this machine
  --data FOLDER        where it keeps players, rooms and reports
  --documents FOLDER   prices, ad rules and pages; also quiet or all-ads
  --rooms-port N       7443 unless given; 0 picks one
  --web-port N         7080 unless given; 0 picks one
)";

struct Options {
  std::string listen = "127.0.0.1";
  fs::path data, documents = "quiet";
  int roomsPort = 7443, webPort = 7080;
};

// The 16 bits set the range: 65535 passes and 65536 is an error. What follows the digits has to be
// the text's closing zero, so "7443x" is refused.
int ReadPort(const std::string& text) {
  uint16_t port = 0;
  const auto [rest, error] = std::from_chars(text.data(), text.data() + text.size(), port);
  if (error != std::errc() || *rest) throw ArgumentError(text, text + " is no port");
  return port;
}

// The folder is first looked for as given, then among those next to the program, found through
// /proc so that the working directory does not matter.
fs::path FindDocuments(const fs::path& given) {
  const fs::path shipped = fs::read_symlink("/proc/self/exe").parent_path() / "assets/documents" / given;
  for (const fs::path& folder : {given, shipped}) {
    if (fs::is_directory(folder)) return folder;
  }
  throw ArgumentError("--documents", "There are no documents " + given.string());
}

// Words are read in pairs of name and value, and a later pair overrides an earlier one. With five
// words the last name, at 4, has no value and is an error.
Options ReadOptions(const std::vector<std::string>& words) {
  Options options;
  for (size_t i = 0; i < words.size(); i += 2) {
    const std::string& name = words[i];
    if (i + 1 == words.size()) throw ArgumentError(name, name + " needs a value; --help lists the options");
    const std::string& value = words[i + 1];
    // clang-format off
    if      (name == "--listen")     options.listen = value;
    else if (name == "--data")       options.data = value;
    else if (name == "--documents")  options.documents = value;
    else if (name == "--rooms-port") options.roomsPort = ReadPort(value);
    else if (name == "--web-port")   options.webPort = ReadPort(value);
    else throw ArgumentError(name, "There is no option " + name + "; --help lists them");
    // clang-format on
  }
  // After the loop, so that the default "quiet" is looked up as well.
  options.documents = FindDocuments(options.documents);
  if (options.data.empty()) options.data = Folders::Persistent() / "server";
  return options;
}

void Serve(const Options& options) {
  sigset_t ends;  // blocked before any thread starts, so that only this one gets them
  sigemptyset(&ends);
  for (int number : {SIGTERM, SIGINT, SIGHUP}) sigaddset(&ends, number);
  pthread_sigmask(SIG_BLOCK, &ends, nullptr);
  // Writing to a connection that the other side has closed would otherwise end the whole process.
  signal(SIGPIPE, SIG_IGN);

  rlimit files{};  // each visitor takes one, and the usual thousand is little
  getrlimit(RLIMIT_NOFILE, &files);
  // Has to happen before the WebServer is made, which works out its number of connections from
  // this limit.
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);

  fs::create_directories(options.data);
  RoomServer rooms(options.listen, options.roomsPort, options.data / "server.db");
  // Made after the rooms and so destroyed before them: while it ends, it still stores worlds and
  // asks the lobby about them.
  WebServer web(options.listen, options.webPort, rooms, options.data, options.documents);
  std::printf("listening: rooms %d, web %d\n", rooms.Port(), web.Port());
  // Into a pipe the line would otherwise stay in the buffer, and whoever waits for the ports would
  // not see them.
  std::fflush(stdout);

  int number = 0;
  // Waits for one of the blocked signals; returning then destroys both servers in order.
  sigwait(&ends, &number);
}

}  // namespace

int main(int count, char** words) {
  try {
    const std::vector<std::string> arguments(words + 1, words + count);
    // Only as the first word; further on, --help is refused like an unknown option.
    if (!arguments.empty() && arguments[0] == "--help") {
      std::fputs(kHelp, stdout);
    } else {
      Serve(ReadOptions(arguments));
    }
    return ExitCode::Get();
  } catch (const std::exception& error) {
    Log::Error(error.what());
    return 1;
  }
}

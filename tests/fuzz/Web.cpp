// Requests to the server's web side, as they cross the wire.

#include "core/text/ReplaceAll.h"
#include "fuzz/Target.h"
#include "server/Lobby.h"
#include "server/RoomServer.h"
#include "server/UploadCheck.h"
#include "server/WebServer.h"
#include "support/ScriptedWeb.h"
#include "support/TemporaryFolder.h"

using namespace Literal;

namespace {

constexpr std::string_view kHeadEnd = "\r\n\r\n";
// The real token is known only once a room exists, so the seeds carry this placeholder and
// ServeWeb swaps it afterwards. Being equally long, the real one leaves a Content-Length that was
// right still right.
const std::string kToken = "in place of that of this session";  // 32 characters, as each has

std::vector<Bytes> Requests() {
  const TemporaryFolder folder;
  return {AsBytes(Upload(kToken, Tar(folder.Path()))),
          AsBytes(PostForm("/send/", "--BOUNDARY\r\nContent-Disposition: form-data; name=\"type\";\r\n\r\nauto")),
          AsBytes(Get("/tarnwick-web/rooms/1/game.tar.gz")), AsBytes(Get("/%70rices.txt?id=%00"))};
}

// Changes the head or the body. The length in the head mostly stays true, or the server would read no further.
Bytes MutateRequest(std::span<const std::byte> request, Chance& chance) {
  // A text without the empty line is all head: find gives npos, which min turns into the size. The
  // second min keeps substr from throwing: with 10 bytes and no empty line, end is 10 and the body
  // starts at 10, not at 14.
  const std::string_view text = AsText(request);
  const size_t end = std::min(text.find(kHeadEnd), text.size());
  std::string head(text.substr(0, end)), body(text.substr(std::min(end + kHeadEnd.size(), text.size())));
  std::string& changed = Pick(chance, 4) == 0 ? head : body;
  changed = AsText(MutateBytes(std::as_bytes(std::span(changed))));

  constexpr std::string_view kLength = "Content-Length: ";
  // If the mutation has destroyed the header's name, nothing is corrected. One time in sixteen a
  // length is left as it is, so that wrong ones get tried too.
  if (const size_t length = head.find(kLength); length != head.npos && Pick(chance, 16) > 0) {
    // When this header is the last one no '\r' follows, because the head was cut before the empty
    // line; the number then reaches to the end of the head.
    const size_t digits = length + kLength.size(), rest = std::min(head.find('\r', digits), head.size());
    head.replace(digits, rest - digits, std::to_string(body.size()));
  }
  return AsBytes(head + std::string(kHeadEnd) + body);
}

void ServeWeb(std::span<const std::byte> request) {
  const TemporaryFolder folder;
  PutFile(folder / "documents/prices.txt", AsBytes("free"));
  RoomServer rooms("127.0.0.1", 0, ":memory:");
  // The client is declared outside the block below because its answer is read after the web server
  // has ended.
  ScriptedPeer owner = ScriptedPeer::To(rooms.Port()), client;
  owner.Send(Frame(1, Str("Ann") + I16(5) + Str("") + Str("device") + Str("") + Str("") + Str("") + Str("")) +
             Frame(14, Str("Hut") + Str("") + U8(0)));
  const std::string token = owner.NextOf(15).substr(20);
  {
    const WebServer web("127.0.0.1", 0, rooms, folder / "data", folder / "documents");
    client = ScriptedPeer::To(web.Port());
    // Swapped after the mutation, so a placeholder that was damaged goes out as it is.
    client.Send(ReplaceAll(AsText(request), kToken, token));
    Require(Ask(web.Port(), Get("/prices.txt")) == (Reply{200, "free"}), "The next client is served");
  }  // has kept what came in, and waits for no more
  const std::string answer = client.ReceiveAll();
  Require(answer.empty() || answer.starts_with("HTTP/1.1 "), "The server speaks HTTP");

  const std::filesystem::path archive = folder / "data/rooms/1.tar.gz";
  bool isOpen = false;
  rooms.Call([&](Lobby& lobby) { isOpen = lobby.MayDownload(1, "127.0.0.1"); });
  Require(isOpen == std::filesystem::exists(archive), "A room is open when its world is there");
  // The archive is read only if the room is open, and then the check above has already shown that
  // the file exists.
  Require(!isOpen || IsWorldArchive(Folders::ReadFile(archive)), "Only worlds are kept");
}

const Target kWeb({"web", Requests, ServeWeb, MutateRequest});

}  // namespace

// Web requests in literal bytes, and archives made by GNU tar.
#pragma once

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "support/ScriptedPeer.h"

namespace Literal {

// Sends HTTP requests as plain text to a server on this machine and takes the status and body out
// of the raw answer. Get, PostForm and Upload build their requests on Head, and Ask sends one over
// a connection of its own. Tar makes a real archive with the shell, whose bytes can go into
// Upload.
struct Reply {
  int status = 0;
  std::string body;
  bool operator==(const Reply&) const = default;
  friend std::ostream& operator<<(std::ostream& out, const Reply& it) { return out << it.status << ' ' << it.body; }
};

inline Reply Ask(int port, const std::string& request, uint32_t from = 1) {
  ScriptedPeer peer = ScriptedPeer::To(port, from);
  peer.Send(request);
  // Reads until the server closes, so a server that keeps the connection open ends in a
  // TimeoutError.
  const std::string answer = peer.ReceiveAll();
  const size_t body = answer.find("\r\n\r\n");
  // In "HTTP/1.1 200" the status starts at 9, and the body comes 4 bytes after the start of the
  // empty line. An answer without that line gives status 0.
  return body == answer.npos ? Reply{} : Reply{std::stoi(answer.substr(9, 3)), answer.substr(body + 4)};
}

// The head of a request, such as "GET /site/". `fields` end with a line break each.
inline std::string Head(const std::string& request, const std::string& fields = "") {
  return request + " HTTP/1.1\r\nHost: friend:7080\r\n" + fields + "\r\n";
}

inline std::string Get(const std::string& path) {
  return Head("GET " + path);
}

// The length is taken from the finished body, in bytes, and the boundary must be the one that
// Upload writes between its parts.
inline std::string PostForm(const std::string& path, const std::string& body) {
  return Head("POST " + path, "Content-Type: multipart/form-data; boundary=BOUNDARY\r\nContent-Length: " +
                                  std::to_string(body.size()) + "\r\n") +
         body;
}

inline std::string Upload(const std::string& token, const std::string& archive) {
  return PostForm("/tarnwick-web/upload",
                  "--BOUNDARY\r\nContent-Disposition: form-data; name=\"uploadToken\"\r\n\r\n" + token +
                      "\r\n--BOUNDARY\r\nContent-Disposition: form-data; name=\"file\"; filename=\"game.tar.gz\"\r\n"
                      "Content-Type: gzip\r\n\r\n" +
                      archive + "\r\n--BOUNDARY--\r\n");
}

inline std::string ContentOf(const std::filesystem::path& file) {
  std::ostringstream content;
  // Binary, as archives contain any byte. A file that cannot be opened gives an empty string.
  content << std::ifstream(file, std::ios::binary).rdbuf();
  return content.str();
}

// What the shell command prints in a folder that holds the two files of a tiny world.
inline std::string Tar(const std::filesystem::path& scratch,
                       const std::string& command = "tar cz level.dat region/r.0.0.mcr") {
  // The world is made anew each time, so nothing is left from an earlier command. The result lies
  // outside it and cannot get into its own archive, and the brackets send the output of a whole
  // pipeline there.
  const std::string script = "cd '" + scratch.string() + "' && rm -rf world && mkdir -p world/region && cd world && " +
                             "echo level > level.dat && echo land > region/r.0.0.mcr && (" + command + ") > ../packed";
  if (std::system(script.c_str()) != 0) throw IoError("Failed: " + command);
  return ContentOf(scratch / "packed");
}

}  // namespace Literal

// The real server against clients that the test plays, byte by byte. Players get the ids 1, 2, ... as they log in.
#pragma once

#include <gtest/gtest.h>

#include "support/RealServer.h"
#include "support/ScriptedWeb.h"
#include "support/TemporaryFolder.h"

using namespace Literal;

inline std::string LoginOf(const std::string& name, const std::string& device) {
  return Frame(
      1, Str(name) + I16(5) + Str("3.8.7") + Str(device) + Str("PC") + Str("Linux") + Str("") + Str("GooglePlay"));
}
inline std::string Create(const std::string& room, const std::string& password = "", int isReadOnly = 0) {
  return Frame(14, Str(room) + Str(password) + U8(isReadOnly));
}
inline std::string Join(const std::string& room, const std::string& password = "") {
  return Frame(18, Str(room) + Str(password) + U8(0), 0, 0, room);
}
inline std::string Put(const std::string& change) {
  return Frame(27, change + Hex("00 00"));
}
inline std::string PayloadOf(const std::string& frame) {
  return frame.substr(20);
}

class ServerFixture : public testing::Test {
 protected:
  using Frames = std::vector<std::string>;

  ~ServerFixture() override { EXPECT_TRUE(server.Stop()); }

  ScriptedPeer LogIn(const std::string& name) {
    ScriptedPeer client = ScriptedPeer::To(server.RoomsPort());
    client.Send(LoginOf(name, "device of " + name));
    EXPECT_EQ(TypeOf(client.Next()), 2);
    return client;
  }
  // All that comes before the answer to a ping that follows the bytes.
  static Frames Say(ScriptedPeer& client, const std::string& bytes = "") {
    client.Send(bytes + Frame(47, U8(0)));
    Frames frames;
    while (TypeOf(frames.emplace_back(client.Next())) != 48) {
      if (frames.back().empty()) throw IoError("The server has closed the connection");
    }
    frames.pop_back();
    return frames;
  }
  static std::string TokenFor(ScriptedPeer& client, const std::string& request) {
    return PayloadOf(Say(client, request).back());
  }
  void Open(ScriptedPeer& client, const std::string& request) {
    EXPECT_EQ(Ask(server.WebPort(), Upload(TokenFor(client, request), archive)), (Reply{200, "OK"}));
    Say(client, Frame(37, Cam(0)));
  }
  ScriptedPeer Guest(const std::string& name, const std::string& room) {
    ScriptedPeer client = LogIn(name);
    Say(client, Join(room) + Frame(37, Cam(0)));
    return client;
  }

  TemporaryFolder folder;
  const std::string archive = Tar(folder.Path());
  RealServer server;
};

// The real session against a server that the test plays, byte by byte. The player is Ann, with the id 7.
#pragma once

#include <gtest/gtest.h>

#include "core/settings/Globals.h"
#include "net/Diary.h"
#include "support/TemporaryFolder.h"

using namespace Literal;

// Offers opening steps that build on each other: PlayInRoom calls LogIn, which calls Connect, and
// each plays the server's part too. LogIn and PlayInRoom read the diary up to the event they end
// on, so a test starts with what follows.
class ScriptedSession : public testing::Test {
 protected:
  static constexpr NetworkWorker::Periods kQuick{.handOverMs = 0, .pingCheckMs = 2, .reconnectMs = 1};

  explicit ScriptedSession(NetworkWorker::Periods periods = kQuick) : session(periods) {
    // Ten minutes each, so no ping or loss disturbs a test that has not lowered them. Being
    // static, the values must be set anew for each test.
    SetTimeouts(600'000, 600'000);
  }
  ~ScriptedSession() override { Globals::IsGameMode = Globals::IsMultiplayerMode = false; }

  static void SetTimeouts(int pingMs, int lossMs) {
    NetworkWorker::PingTimeoutMs = pingMs;
    NetworkWorker::ConnectTimeoutMs = lossMs;
  }

  void Connect() {
    session.Connect("127.0.0.1", listener.Port());
    server = listener.Accept();
    DeliverUntil([&] { return session.IsConnected(); });
  }
  void AdmitAnn() {
    EXPECT_EQ(TypeOf(server.Next()), 1);
    server.Send(Frame(2, I32(7) + Str("Ann") + U8(0)));
  }
  void LogIn() {
    Connect();
    session.Login("Ann", 3, "3.8.7", "device");
    AdmitAnn();
    diary.Until("LoginOk");
  }
  // With Bob, who has the id 8.
  void PlayInRoom() {
    LogIn();
    session.JoinRoom("Hut", "key");
    server.Next();
    server.Send(Frame(19, Hex("00 00")) + Frame(45, Who(8, "Bob") + Cam(8)));
    diary.Until("PlayersListReceived");
    Globals::IsGameMode = Globals::IsMultiplayerMode = true;
  }

  // All that these bytes raise.
  Lines Hear(const std::string& bytes) {
    // The added frame 61 marks the end: once its event is in the diary, the events of the earlier
    // bytes are there too. The marker's own line is then dropped.
    server.Send(bytes + Frame(61, Str("the end")));
    Lines lines = diary.Until("PurchasesLoaded 'the end'");
    lines.pop_back();
    return lines;
  }

  TemporaryFolder folder;
  ScriptedListener listener;
  ScriptedPeer server;
  Multiplayer session;
  Diary diary{session};
};

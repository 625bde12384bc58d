// Connecting, losing the connection and coming back, as the session's users see it.

#include "engine/Patience.h"
#include "net/ScriptedSession.h"

namespace {

// Drives a session through failed connects, closes, silence and returns, and compares the events
// it raises, kept as lines in the diary, with the expected ones. The test plays the server, so it
// has to take and answer requests in the order in which the session sends them. PlayInRoom turns
// both Globals modes on, and a closed link is made again only while both are on. Timeouts are
// static, so cases shorten them only after the opening steps.
class NetworkWorkerTest : public ScriptedSession {
 protected:
  using ScriptedSession::ScriptedSession;

  // Accept takes the call that the session makes by itself after the close, so use this only where
  // a new attempt is expected. The login is then the next frame.
  void BreakTheLink() {
    server.Close();
    server = listener.Accept();
  }
  void ExpectGivenUp() {
    diary.Until("ConnectionLost");
    EXPECT_FALSE(session.IsConnected());
    session.Like();
    // Twenty sleeps of half a millisecond make at least 10 ms against a reconnectMs of 1, so an
    // attempt set off by the loss or by Like would show.
    for (int frame = 0; frame < 20; frame++) usleep(500), Completions::Deliver();
    EXPECT_EQ(diary.Take(), Lines{}) << "the loss is told once";
    EXPECT_FALSE(listener.HasCaller());
  }
};

TEST_F(NetworkWorkerTest, TellsOfAServerThatCannotBeReached) {
  listener.Refuse();
  const Subscription asTheMenuDoes =
      session.LoginFail.Subscribe([&](int8_t, const std::string&) { session.Disconnect(); });
  for (const char* host : {"127.0.0.1", ""}) {
    std::optional<bool> isConnected;
    session.Connect(host, listener.Port(), [&](bool result) { isConnected = result; });
    DeliverUntil([&] { return isConnected.has_value(); });
    EXPECT_FALSE(*isConnected || session.IsConnected());
    EXPECT_EQ(diary.Take(), Lines{"LoginFail -100 ''"});
  }
}

TEST_F(NetworkWorkerTest, TwoWhoConnectAtOnceShareOneConnection) {
  int connected = 0;
  // The sum is 2 only if both callbacks get true, while the single Accept and the missing further
  // caller show that one socket serves both.
  session.Connect("127.0.0.1", listener.Port(), [&](bool result) { connected += result; });
  session.Connect("127.0.0.1", listener.Port(), [&](bool result) { connected += result; });
  server = listener.Accept();
  EXPECT_EQ(Hear(Frame(22)), Lines{"CheckVersionOk"});
  EXPECT_EQ(connected, 2);
  EXPECT_FALSE(listener.HasCaller());
}

TEST_F(NetworkWorkerTest, AnOrderlyCloseSendsTheRestAndLeavesTheNextConnectionAlone) {
  LogIn();
  const std::string wallet(30'000, 'w');
  std::string expected;
  for (int i = 0; i < 20; i++) expected += Frame(58, Str(wallet), 7);
  for (int i = 0; i < 20; i++) session.SavePurchasedItems(wallet);
  session.Disconnect();
  EXPECT_FALSE(session.IsConnected());

  // Connect assigns a new peer to server, so the old one is moved out first to keep its socket
  // open for reading.
  ScriptedPeer old = std::move(server);
  Connect();
  EXPECT_TRUE(old.ReceiveAll() == expected);
  EXPECT_EQ(Hear(Frame(22)), Lines{"CheckVersionOk"});
}

TEST_F(NetworkWorkerTest, AHandlerThatDisconnectsEndsTheBatch) {
  PlayInRoom();
  const Subscription leaving = session.PopupMessage.Subscribe([&](const std::string&) { session.HardDisconnect(); });
  // Both frames go out in one Send. The handler of the first cuts the link, so the second must
  // raise nothing, nor may a ConnectionLost follow a cut made on purpose.
  server.Send(Frame(54, U8(0) + I32(0) + I32(0) + Str("") + Str("Bye")) + Frame(31));
  EXPECT_EQ(server.ReceiveAll(), "");
  Completions::Deliver();
  EXPECT_EQ(diary.Take(), Lines{"PopupMessage 'Bye'"});
  EXPECT_TRUE(session.Enemies().empty());
}

TEST_F(NetworkWorkerTest, RaisesTheLastWordsOfAServerThatCloses) {
  LogIn();
  server.Send(Frame(15, "", 0, -5));
  server.Close();
  EXPECT_EQ(diary.Until("ConnectionLost"), (Lines{"CreateRoomFailed -5", "ConnectionLost"}));
}

TEST_F(NetworkWorkerTest, PingsTellOnceThatThePlayerWasActive) {
  LogIn();
  session.SetUserActive();
  SetTimeouts(5, 600'000);
  // In the hex, 0D is 13, the count of the bytes behind it, and 2F is 47, the type built by Frame
  // below. The last byte is the flag: 1 after SetUserActive, 0 in the next ping.
  EXPECT_EQ(server.Next(), Hex("00000048 0000000D 2F 00 00000007 0000 00000001 01"));
  server.Send(Frame(48));
  EXPECT_EQ(server.Next(), Frame(47, U8(0), 7));
}

TEST_F(NetworkWorkerTest, ASilentLinkIsLostAlsoWhileThePlayerActs) {
  PlayInRoom();
  session.StopPing();
  Patience::Factor = 1;
  SetTimeouts(100, 100);
  session.GraphicsInitialized({}, {});  // starts the ping again
  DeliverUntil([&] {
    // Her own sending goes on all the time, but it must not count as a sign of life from the
    // server.
    if (session.IsConnected()) session.Like();
    return !session.IsConnected();
  });
  EXPECT_NE(server.NextOf(47), "");
  ExpectGivenUp();
}

TEST_F(NetworkWorkerTest, SilenceBeforeTheLoginIsALoss) {
  Connect();
  Patience::Factor = 1;
  SetTimeouts(20, 20);
  EXPECT_EQ(diary.Until("ConnectionLost").size(), 1u);
  EXPECT_EQ(server.ReceiveAll(), "");
}

TEST_F(NetworkWorkerTest, AFrameBeyondTheLimitEndsTheConnection) {
  PlayInRoom();
  // The length says 16,777,217, one more than 16 << 20, and no body follows: the session has to
  // end the link on the header alone.
  server.Send(I32(72) + I32((16 << 20) + 1));
  ExpectGivenUp();
}

TEST_F(NetworkWorkerTest, ComesBackIntoTheRoomThatThePlayerMade) {
  PlayInRoom();
  session.CreateRoom("Mine", "secret", false);
  session.UpdateProfile("Ann", 9);
  for (int time = 0; time < 6; time++) {  // more often than one loss has attempts
    Hear(Frame(46, Who(8, "Bob") + Cam(8)));
    BreakTheLink();
    // The payload starts behind 20 bytes of header. Its first 7 bytes are a two-byte length, three
    // letters and the I16.
    EXPECT_EQ(server.Next().substr(20, 7), Str("Ann") + I16(9));
    server.Send(Frame(2, I32(7) + Str("Ann") + U8(0)));
    EXPECT_EQ(server.Next(), Frame(18, Str("Mine") + Str("secret") + U8(0), 7, 0, "Mine"));
    EXPECT_EQ(Hear(Frame(19, Hex("01 00"))), (Lines{"PlayerLeftRoom 8", "LoginOk 7", "RoomJoined", "Rejoined"}));
  }
}

// Ann has changed six cells. The first change is answered. The next three were Bob's too: his came later in the first,
// hers in the second, and in the third he did the same. In the fifth she has dug her block before the news of it comes.
TEST_F(NetworkWorkerTest, SendsAgainWhatTheRoomMayNotHave) {
  PlayInRoom();
  const auto put = [&](int x) { session.SetBlock({x, 2, 3}, 5, 0, 0, 0); };
  const auto request = [](int x, int type = 5, int before = 0) {
    return Frame(27, Change(x, 2, 3, 0, 0, type) + U8(before) + U8(0), 7);
  };
  for (int x = 0; x < 5; x++) put(x);
  for (int x = 0; x < 5; x++) EXPECT_EQ(server.Next(), request(x));
  session.SetBlock({4, 2, 3}, 0, 5, 0, 0);
  EXPECT_EQ(server.Next(), request(4, 0, 5));
  const auto news = [](int x, int type, int author) { return Frame(29, Change(x, 2, 3, 0, 0, type), author); };
  Hear(Frame(28) + news(1, 41, 8) + news(2, 41, 8) + news(2, 5, 7) + news(3, 5, 8) + news(4, 5, 7));
  BreakTheLink();
  put(5);

  EXPECT_EQ(TypeOf(server.Next()), 1);
  server.Send(Frame(2, I32(7) + Str("Ann") + U8(0)));
  EXPECT_EQ(TypeOf(server.Next()), 18);
  EXPECT_EQ(Hear(Frame(19, Hex("00 00"))).back(), "Rejoined");
  // Cell 1 goes out as Bob's 41, cell 2 as her 5 over his 41, cell 3 unchanged since both put 5.
  // Cell 4 needs both its steps in order. Cell 0 was answered by frame 28 and is left out.
  for (const std::string& again :
       {request(1, 41, 41), request(2, 5, 41), request(3), request(4), request(4, 0, 5), request(5)})
    EXPECT_EQ(server.Next(), again);
  session.SendChatMessage("Done");
  EXPECT_EQ(TypeOf(server.Next()), 10);
}

TEST_F(NetworkWorkerTest, AnInterruptedReturnBeginsAfresh) {
  PlayInRoom();
  BreakTheLink();
  EXPECT_EQ(TypeOf(server.Next()), 1);
  // This cut comes before the login is answered, the next one after the join request. Both times
  // the session starts over with the login.
  BreakTheLink();
  AdmitAnn();
  EXPECT_EQ(TypeOf(server.Next()), 18);
  BreakTheLink();
  AdmitAnn();
  EXPECT_EQ(TypeOf(server.Next()), 18);
  EXPECT_EQ(Hear(Frame(19, Hex("00 00"))).back(), "Rejoined");
}

TEST_F(NetworkWorkerTest, ARefusedLoginEndsTheReturn) {
  PlayInRoom();
  BreakTheLink();
  server.Next();
  server.Send(Frame(2, "", 0, -4));
  ExpectGivenUp();

  // Both modes are still on, so only the refusal keeps the session from asking for Hut again,
  // which would put an 18 before the 49.
  LogIn();
  session.Like();
  EXPECT_EQ(TypeOf(server.Next()), 49) << "a later login leads into no room";
}

TEST_F(NetworkWorkerTest, ARefusedJoinEndsTheReturn) {
  PlayInRoom();
  BreakTheLink();
  AdmitAnn();
  server.Next();
  server.Send(Frame(19, "", 0, -1));
  ExpectGivenUp();
}

TEST_F(NetworkWorkerTest, AReturnWithoutAnAnswerIsALossAlsoWhilePingsAreAnswered) {
  Patience::Factor = 1;
  for (const int unanswered : {1, 18}) {
    PlayInRoom();
    BreakTheLink();
    if (unanswered == 18) AdmitAnn();
    EXPECT_EQ(TypeOf(server.Next()), unanswered);
    // Pings are answered in the loop below, so the 100 ms can only run out on the request itself.
    SetTimeouts(5, 100);
    DeliverUntil([&] {
      while (IsReadable(server.Socket()) && TypeOf(server.Next()) == 47) server.Send(Frame(48));
      return !session.IsConnected();
    });
    ExpectGivenUp();
    // The limits are static and would otherwise hold for PlayInRoom in the next round.
    SetTimeouts(600'000, 600'000);
  }
}

TEST_F(NetworkWorkerTest, GivesUpOnAServerThatAlwaysHangsUp) {
  PlayInRoom();
  // The first break ends the original link, the other three end attempts 1 to 3, and the Close
  // below ends the fourth. No return is completed in between, so no fifth may come.
  for (int attempt = 0; attempt < 4; attempt++) BreakTheLink();
  server.Close();
  ExpectGivenUp();
}

TEST_F(NetworkWorkerTest, AfterAFailedAttemptTheNextWaitsForARequest) {
  PlayInRoom();
  listener.Refuse();
  server.Close();
  EXPECT_EQ(diary.Until("LoginFail"), Lines{"LoginFail -100 ''"});
  // The listener must be open again before SetBlock, because that request sets off the next
  // attempt.
  listener.Listen();
  session.SetBlock({1, 2, 3}, 1, 0, 0, 0);
  server = listener.Accept();
  AdmitAnn();
  EXPECT_EQ(TypeOf(server.Next()), 18) << "the change stays local";
}

TEST_F(NetworkWorkerTest, ALinkThatBreaksWhileTheRoomLoadsIsMadeAgainAfterwards) {
  PlayInRoom();
  session.SetProcessEvents(false);
  server.Close();
  DeliverUntil([&] { return !session.IsConnected(); });
  for (int frame = 0; frame < 20; frame++) usleep(500), Completions::Deliver();
  EXPECT_FALSE(listener.HasCaller());

  session.SetProcessEvents(true);
  session.GraphicsInitialized({}, {});
  server = listener.Accept();
  AdmitAnn();
  EXPECT_EQ(TypeOf(server.Next()), 18);
}

TEST_F(NetworkWorkerTest, DoesNotComeBackInTheMenuNorInAWorldOfOnesOwn) {
  for (std::atomic<bool>* mode : {&Globals::IsGameMode, &Globals::IsMultiplayerMode}) {
    PlayInRoom();
    *mode = false;
    server.Close();
    ExpectGivenUp();
  }
}

TEST_F(NetworkWorkerTest, WhoLeavesWhileTheLinkIsDownTakesNothingIntoTheNextRoom) {
  PlayInRoom();
  // Done first so that the last check, on GraphicsInnited, has something to find cleared.
  session.GraphicsInitialized({}, {});
  server.Close();
  DeliverUntil([&] { return !session.IsConnected(); });
  Globals::IsGameMode = false;
  for (int frame = 0; frame < 20; frame++) usleep(500), Completions::Deliver();
  EXPECT_FALSE(listener.HasCaller());

  LogIn();
  session.JoinRoom("Barn", "");
  EXPECT_EQ(server.Next(), Frame(18, Str("Barn") + Str("") + U8(0), 7, 0, "Barn"));
  EXPECT_TRUE(session.Enemies().empty());
  EXPECT_FALSE(session.GraphicsInnited());
}

class IdlePlayerTest : public NetworkWorkerTest {
 protected:
  IdlePlayerTest() : NetworkWorkerTest({.handOverMs = 0, .reconnectMs = 1, .maxIdleMs = 20}) {}
};

TEST_F(IdlePlayerTest, IsNotBroughtBack) {
  PlayInRoom();
  Patience::Factor = 1;
  usleep(25'000);
  session.Like();  // does not count
  server.Close();
  ExpectGivenUp();
}

class HandOverTest : public NetworkWorkerTest {
 protected:
  HandOverTest() : NetworkWorkerTest(NetworkWorker::Periods{}) {}
};

TEST_F(HandOverTest, RaisesAtMostTenBatchesInASecond) {
  Connect();
  const int64_t start = Time::ClockMilliseconds();
  // Each Hear waits for its own batch. The first may come at once, the other two 100 ms or more
  // after the one before, hence 200.
  for (int batch = 0; batch < 3; batch++) Hear("");
  EXPECT_GE(Time::ClockMilliseconds() - start, 200);
}

}  // namespace

/*
 * Plays the server against a real Multiplayer session over a socket. In one direction tests call a
 * request and compare the bytes the server receives; in the other Hear sends bytes and returns the
 * lines which the diary wrote for the events they raised. LogIn and PlayInRoom bring the session
 * to the state a test starts from, since requests and events depend on it. Frames are built by
 * small helpers for numbers and strings, so that broken ones can be put together just as easily.
 */
#include <gmock/gmock.h>

#include <random>

#include "core/log/SLogger.h"
#include "core/settings/OptionsStorage.h"
#include "core/text/LanguageWrapper.h"
#include "engine/Log.h"
#include "engine/platform/Device.h"
#include "net/ScriptedSession.h"
#include "support/Allocations.h"

namespace {

using MultiplayerTest = ScriptedSession;

// Looks the term up and quotes it the way the diary quotes strings.
std::string Text(const char* term) {
  return "'" + LanguageWrapper::Get(term) + "'";
}

// Fields stand in the order they have in the packet. The zero defaults keep the unnamed ones
// equal, so that a test sees the effect of the one it sets.
std::string Room(const std::string& name, int users = 0, int entrances = 0, int rating = 0) {
  return I32(1) + Str(name) + U8(0) + I16(users) + I16(20) + I32(entrances) + I32(rating) + U8(0);
}
std::string Rooms(int list, int packets, const std::string& rooms) {
  return Frame(25, I32(1) + I32(packets) + I16(9) + U8(list) + rooms);
}
std::string Blocks(int packets, const std::string& changes) {
  return Frame(40, I32(1) + I32(packets) + changes);
}

TEST_F(MultiplayerTest, SendsEachRequestAsTheProtocolHasIt) {
  Connect();
  session.CheckVersion("GooglePlay", 72);
  // Written out in full, unlike the frames below. The 0000001C is 28: a header of 12 bytes and a
  // payload of 16, namely a two-byte length, the ten letters of "GooglePlay" and the four-byte
  // version. The 48 is 72 in hex, and the same 72 also opens the frame.
  EXPECT_EQ(server.Next(), Hex("00000048 0000001C 15 00 00000000 0000 00000010 000A") + "GooglePlay" + Hex("00000048"));
  session.Login("Ann", 258, "3.8.7", "device");
  EXPECT_EQ(server.Next(), Frame(1, Str("Ann") + Hex("0102") + Str("3.8.7") + Str("device") + Str(Device::Get().model) +
                                        Str(Device::Get().system) + Str("") + Str("GooglePlay")));
  // The reply gives the player the id 7, which the requests below carry in their headers.
  Hear(Frame(2, I32(7) + Str("Ann") + U8(0)));

  // 300 characters but 600 bytes: a report keeps 300 characters, so only the x added below falls
  // off.
  std::string umlauts;
  for (int i = 0; i < 300; i++) umlauts += "ä";
  // clang-format off
  const std::pair<std::function<void()>, std::string> cases[] = {
      {[&] { session.SendChatMessage("hä"); },                   Frame(10, "hä", 7)},
      {[&] { session.CreateRoom("Hut", "key", true); },          Frame(14, Str("Hut") + Str("key") + U8(1), 7)},
      {[&] { session.JoinRoom("Hut", "key"); },                  Frame(18, Str("Hut") + Str("key") + U8(0), 7, 0, "Hut")},
      {[&] { session.ListRooms(RoomType::RoomsByRating, 50); },  Frame(24, Hex("03 00000032"), 7)},
      {[&] { session.SetBlock({53, 70, 73}, 1, 2, 3, 4); },      Frame(27, Hex("0005 0046 0009 0003 0004 01 03 02 04"), 7)},
      {[&] { session.SetBlock({-1, 0, -17}, 0, 0, 0, 0); },      Frame(27, Hex("000F 0000 000F FFFF FFFE 00 00 00 00"), 7)},
      {[&] { session.MyLocationChanged({1, 2, 3}, {0, 0, 0}); }, Frame(30, Cam(7, kOneTwoThree), 7)},
      {[&] { session.ActionPerform(ActionType::HoldStart); },    Frame(34, Hex("00000007 02"), 7)},
      {[&] { session.GraphicsInitialized({0, 0, 0}, {1, 2, 3}); }, Frame(37, Cam(7, kZeros, kOneTwoThree), 7)},
      {[&] { session.Like(); },                                  Frame(49, "", 7)},
      {[&] { session.Dislike(); },                               Frame(50, "", 7)},
      {[&] { session.RoomSearch("cat", 1); },                    Frame(51, Str("cat") + I32(1), 7)},
      {[&] { EXPECT_TRUE(session.ReportAbuse(8, umlauts + "x")); }, Frame(52, I32(8) + Str(umlauts), 7)},
      {[&] { session.UpdateProfile("Anna", -2); },               Frame(55, Str("Anna") + Hex("FFFE"), 7)},
      {[&] { session.PersistPurchases("coins"); },               Frame(58, Str("coins"), 7)},
      {[&] { session.LoadPurchasedItems(); },                    Frame(60, "", 7)},
  };
  // clang-format on
  for (const auto& [request, frame] : cases) {
    // Block positions are split into an offset and a chunk: 53 is 3 * 16 + 5 and 73 is 4 * 16 + 9.
    // Negative ones round down, so -1 becomes offset 15 in chunk -1 and -17 offset 15 in chunk -2,
    // sent as FFFF and FFFE. A division that rounds towards zero would put them into the wrong
    // chunk.
    request();
    EXPECT_EQ(server.Next(), frame);
  }
}

TEST_F(MultiplayerTest, RefusesRequestsBeforeTheLogin) {
  Connect();
  EXPECT_THROW(session.CreateRoom("Hut", "", true), InvalidOperationError);
  EXPECT_THROW(session.GraphicsInitialized({}, {}), InvalidOperationError);
  // Saving purchases does not throw but is dropped silently, which the empty stream at the end
  // confirms.
  session.PersistPurchases("coins");
  EXPECT_FALSE(session.IsOwner() || session.IsReadOnly() || session.GraphicsInnited());
  EXPECT_EQ(session.JoinedRoomName(), "");
  session.Disconnect();
  EXPECT_EQ(server.ReceiveAll(), "");
}

TEST_F(MultiplayerTest, RaisesWhatTheServerSays) {
  PlayInRoom();
  // Times are in milliseconds, in eight bytes with the upper four zero here: 90,000 reads as 1 min
  // 30 s and 3,600,000 as 60 minutes.
  const std::string ninetySeconds = I32(0) + I32(90'000), anHour = I32(0) + I32(3'600'000);
  // clang-format off
  const std::pair<std::string, Lines> cases[] = {
      {Frame(22, "fine"),                  {"CheckVersionOk"}},
      {Frame(22, "x", 0, -1),              {"CheckVersionFail -1 " + Text("Constants.Messages.UpdateAvailable")}},
      {Frame(22, "x", 0, -2),              {"CheckVersionFail -2 " + Text("Constants.Messages.CriticalUpdateAvailable")}},
      {Frame(22, "odd", 0, 5),             {"CheckVersionFail 5 'odd'"}},
      {Frame(2, "", 0, -5),                {"LoginFail -5 " + Text("Constants.Errors.ErrorLoginBadWord")}},
      {Frame(2, "", 0, -8),                {"LoginFail -8 " + Text("Constants.Errors.ErrorLoginUnknownError")}},
      {Frame(2, ninetySeconds + U8(4) + Str("x"), 0, -4),
       {"LoginFail -4 'You can't play online for another 1 min 30 s. Reason: several players reported you.'"}},
      {Frame(2, ninetySeconds + U8(0) + Str("{0}"), 0, -3), {"LoginFail -3 'You can't play online for another 1 min 30 s. {0}'"}},
      {Frame(15, "token"),                 {"CreateRoomOk 'token'"}},
      {Frame(15, "", 0, -3),               {"CreateRoomFailed -3"}},
      {Frame(19, "No", 0, -3),             {"RoomJoinFailed -3 'No'"}},
      {Frame(19, Hex("01 02 FFFFFF")),     {"RoomJoined"}},
      {Frame(29, Change(5, 70, 9, 3, 4, 171, 2)), {"ModifiedBlock 53,70,73=171:2"}},
      {Frame(31),                          {"PlayerMovedResponse"}},
      {Frame(32, Cam(99, kOneTwoThree)),   {"EnemyMoved 99@-0.5,2,2.5"}},
      {Frame(36, I32(8) + U8(3)),          {"EnemyActioned 8:3"}},
      {Frame(38),                          {"GraphicsInitializedResponse"}},
      {Frame(45),                          {"PlayersListReceived []"}},
      {Frame(33, I16(8)),                  {"PlayerLeftRoom 0"}},
      {Frame(11, U8(0) + Str("Bob") + Str("Bob> I am Bob")), {"ChatMsgReceived '[u]Bob[/u]> I am [u]Bob[/u]' 0"}},
      {Frame(11, U8(0) + Str("") + Str("nobody")),           {"ChatMsgReceived 'nobody' 0"}},
      {Frame(11, U8(0) + Str("") + Str("> hm")),             {"ChatMsgReceived '> hm' 0"}},
      {Frame(11, U8(1) + Str("Bob") + Str("")),              {"ChatMsgReceived 'Bob is here.' 1"}},
      {Frame(11, U8(9) + Str("Bob") + Str("x")),             {}},
      {Frame(54, U8(0) + anHour + Str("") + Str("Hello")),   {"PopupMessage 'Hello'"}},
      {Frame(54, U8(3) + anHour + Str("Bob") + Str("")),     {"PopupMessage 'Bob has reported you. You can't play online for 60 minutes.'"}},
      {Frame(61, I16(-1)),                 {"PurchasesLoaded ''"}},
      {Frame(28, "", 0, -1) + Frame(35) + Frame(48) + Frame(56), {}},
      {Frame(59),                          {"PurchasesSaved"}},
  };
  // clang-format on
  for (const auto& [bytes, lines] : cases) EXPECT_EQ(Hear(bytes), lines);
  // Both come from the reply to joining, whose first byte was 1 and whose second was 2.
  EXPECT_TRUE(session.IsOwner());
  EXPECT_FALSE(session.IsReadOnly()) << "only 1 is true";
}

// Each case starts with an intact length, so it can be stepped over whatever is inside. All of
// them run over one connection, and a case that lost the border between frames would spoil those
// after it. Offsets such as x 16, y 128 or z -1 lie outside a chunk and drop the change, and
// positions that are not numbers drop the move. The longest frame is 16 MiB including its 12 bytes
// of header.
TEST_F(MultiplayerTest, SkipsWhatIsMalformedAndGoesOn) {
  PlayInRoom();
  // clang-format off
  const std::string cases[] = {
      I32(72) + I32(0),
      I32(72) + I32(-5),
      I32(72) + I32(3) + Hex("1F 00 00"),                                // half a header
      I32(72) + I32(12) + Hex("1F 00 00000000 0000 00001000"),           // a payload beyond the frame
      I32(72) + I32(12) + Hex("1F 00 00000000 0000 FFFFFFFF"),
      I32(72) + I32(12) + Hex("1F 00 00000000 7FFF 00000000"),
      Frame(99, "abc"),
      Frame(27, Change(0, 0, 0, 0, 0, 1)),                               // a request
      Frame(46, I32(9) + I16(-2)),
      Frame(11, U8(0) + I16(-1)),
      Frame(29, Change(1, 1, 1, 1, 1, 1).substr(0, 10)),
      Frame(29, Change(16, 0, 0, 0, 0, 1)) + Frame(29, Change(0, 128, 0, 0, 0, 1)) + Frame(29, Change(0, 0, -1, 0, 0, 1)),
      Frame(29, Change(0, 0, 0, 32, 0, 1)) + Frame(29, Change(0, 0, 0, 0, -1, 1)),
      Frame(32, Cam(8, kNotANumber)) + Frame(32, Cam(8, kZeros, kNotANumber)),
      Frame(99, std::string((16 << 20) - 12, 'x')),                      // the longest there is
  };
  // clang-format on
  for (const std::string& bytes : cases) EXPECT_EQ(Hear(bytes), Lines{}) << &bytes - cases;

  // Unlike a move, an arrival with a broken position still counts, but the position must not be
  // taken over.
  Hear(Frame(46, Who(9, "Cy") + Cam(9, kNotANumber)));
  EXPECT_TRUE(session.Enemies().at(9).camera.IsFinite());
}

TEST_F(MultiplayerTest, SurvivesEventsOfRandomBytes) {
  PlayInRoom();
  int exceptions = 0;
  // A log entry with a trace stands for a caught exception.
  const Subscription log = Log::Written.Subscribe(
      [&](Log::Kind, const std::string&, const std::string& trace) { exceptions += !trace.empty(); });
  std::mt19937 random(1);
  std::string bytes;
  for (int i = 0; i < 5000; i++) {
    std::string payload(random() % 80, '\0');
    // Two thirds of the bytes are 0 to 3, so that lengths and counts are often small enough for
    // parsing to get beyond the first field.
    for (char& byte : payload) byte = char(random() % 3 ? random() % 4 : random());
    bytes += Frame(int(random() % 64), payload, 0, random() % 8 ? 0 : -int(random() % 9));
  }
  // Makes sure that the bytes were not simply all rejected.
  EXPECT_GT(Hear(bytes).size(), 500u);
  EXPECT_EQ(exceptions, 0);
}

TEST_F(MultiplayerTest, PutsFramesTogetherHoweverTheyAreCut) {
  LogIn();
  for (char byte : Frame(15, "one") + Frame(15, "two")) {
    // One byte at a time, with a pause, so that lengths, headers and payloads arrive in pieces and
    // must be kept between deliveries.
    server.Send({&byte, 1});
    usleep(300);
    Completions::Deliver();
  }
  EXPECT_EQ(Hear(""), (Lines{"CreateRoomOk 'one'", "CreateRoomOk 'two'"}));
}

TEST_F(MultiplayerTest, RaisesRoomListsWhenAllAreComplete) {
  LogIn();
  // List 4 is complete with its single packet, but list 1 has had only two of three, so neither is
  // raised yet.
  EXPECT_EQ(Hear(Rooms(1, 3, Room("b", 1) + Room("äöü", 5)) + Rooms(4, 1, Room("few", 0, 1) + Room("many", 0, 2)) +
                 Rooms(1, 3, Room("A", 1))),
            Lines{});
  // The third packet releases both lists, and the room cut off after 15 bytes is left out. List 1
  // is sorted by users, most first, and equal ones by name without regard to case, so A comes
  // before b; list 4 goes by entrances.
  EXPECT_EQ(Hear(Rooms(1, 3, Room("c", 3) + Room("cut off").substr(0, 15))),
            (Lines{"SearchRoomListed []", "RoomListed 4 [many few]", "RoomListed 1 [äöü c A b]"}));
  // A packet count of zero does not keep a list waiting, nor does the negative one below. List 3
  // goes by rating.
  EXPECT_EQ(Hear(Rooms(3, 0, Room("bad", 0, 0, -1) + Room("good", 0, 0, 1))),
            (Lines{"SearchRoomListed []", "RoomListed 3 [good bad]"}));
  // Search results keep the order in which the server sent them.
  EXPECT_EQ(Hear(Rooms(0, -4, Room("z") + Room("a"))), Lines{"SearchRoomListed [z a]"});
  EXPECT_EQ(Hear(Rooms(2, 5, Room("none"))), Lines{"SearchRoomListed []"});
}

TEST_F(MultiplayerTest, KeepsNoMoreOfAListThanFitsIntoTheMemory) {
  LogIn();
  size_t bytes = 0;
  const Subscription listed = session.RoomListed.Subscribe([&](RoomType, const std::vector<RoomPack>& rooms) {
    for (const RoomPack& room : rooms) bytes += room.name.size();
  });
  std::string rooms;
  for (int i = 0; i < 20; i++) rooms += Room(std::string(32'000, 'x'));
  // Twenty packets of twenty names with 32,000 bytes each make 12.8 million bytes, of which
  // between 3 and 4 MiB are kept.
  for (int packet = 0; packet < 20; packet++) Hear(Rooms(1, 20, rooms));
  EXPECT_GT(bytes, 3u << 20);
  EXPECT_LE(bytes, 4u << 20);
}

TEST(RoomPack, SortsByWhereTheSearchedWordStands) {
  std::vector<RoomPack> rooms{
      {.name = "my cat"}, {.name = "Catland"}, {.name = "dogs"}, {.name = "ää Cat"}, {.name = "abc cat"}};
  std::ranges::sort(rooms, RoomComparatorByName{"cAt"});
  Lines names;
  for (const RoomPack& room : rooms) names.push_back(room.name);
  // Case is ignored and rooms are ordered by where the word begins; a name without it comes first.
  // The word stands at 0 in "Catland", at 3 in "my cat" and "ää Cat", and at 4 in "abc cat".
  // Counted in bytes, "ää Cat" would have it at 5 and come last.
  EXPECT_EQ(names, (Lines{"dogs", "Catland", "my cat", "ää Cat", "abc cat"}));
}

TEST_F(MultiplayerTest, ForgetsHalfATransferAtTheNextLogin) {
  LogIn();
  EXPECT_EQ(Hear(Blocks(2, Change(9, 9, 9, 0, 0, 9)) + Rooms(1, 2, Room("old"))), Lines{});
  LogIn();
  // If the login had kept the unfinished list 1, list 3 would have to wait for its second packet.
  EXPECT_EQ(Hear(Rooms(3, 1, Room("new"))), (Lines{"SearchRoomListed []", "RoomListed 3 [new]"}));
  // Changes of both packets arrive in one event, without the 9,9,9 from before the login. The
  // change at height 200 and the two odd bytes at the end are dropped.
  EXPECT_EQ(Hear(Blocks(2, Change(1, 0, 0, 0, 0, 1) + Change(0, 200, 0, 0, 0, 1)) +
                 Blocks(2, Change(2, 0, 0, 0, 0, 2) + I16(3))),
            Lines{"ModifiedBlocks [1,0,0=1:0 2,0,0=2:0]"});
}

TEST_F(MultiplayerTest, KnowsWhoIsInTheRoom) {
  PlayInRoom();
  // Id 7 is the player and so no enemy. Id 8 is already known as Bob, and the list does not rename
  // him; 9 leaves again and 10 arrives later.
  Hear(Frame(45, Who(7, "Ann") + Cam(7) + Who(8, "Other") + Cam(8) + Who(9, "Cy") + Cam(9)) + Frame(33, I32(9)) +
       Frame(46, Who(10, "Di", 4) + Cam(10, kOneTwoThree)) + Frame(32, Cam(8, kOneTwoThree)));
  ASSERT_THAT(session.Enemies(), testing::ElementsAre(testing::Key(8), testing::Key(10)));
  EXPECT_EQ(session.Enemies().at(8).name, "Bob");
  for (const auto& [id, enemy] : session.Enemies()) EXPECT_EQ(enemy.camera.at, Vector3(-0.5f, 2, 2.5f));

  // Muting goes by id, while a chat line carries only a name, so the session has to find the id by
  // the current name.
  OptionsStorage::SetEnemyMuted(8, true);
  EXPECT_EQ(Hear(Frame(11, U8(0) + Str("Bob") + Str("Bob> hi"))), Lines{});
  EXPECT_EQ(Hear(Frame(57, Who(8, "Rob", 2)) + Frame(11, U8(0) + Str("Rob") + Str("Rob> hi"))),
            Lines{"PlayerInfoUpdated 8:Rob:2"})
      << "a new name does not help him";
  OptionsStorage::SetEnemyMuted(8, false);
  EXPECT_EQ(Hear(Frame(11, U8(0) + Str("Rob") + Str("Rob> hi"))).size(), 1u);
}

// Each of them would get an avatar and a row in the list.
TEST_F(MultiplayerTest, TakesNoEndlessCrowdIntoTheRoom) {
  PlayInRoom();
  std::string crowd;
  for (int id = 100; id < 5000; id++) crowd += Who(id, "X") + Cam(id);
  size_t listed = 0;
  Subscription hearing = session.PlayersListReceived.Subscribe([&](const auto& players) { listed = players.size(); });
  Hear(Frame(45, crowd));
  // 4,900 players are announced, but the room takes 200 enemies. Bob has one of the places, which
  // leaves 199 for the list.
  EXPECT_EQ(session.Enemies().size(), 200u);
  EXPECT_EQ(listed, 199u) << "Bob was there";
  EXPECT_EQ(Hear(Frame(46, Who(9, "Cy") + Cam(9))), Lines{});
  // One place becomes free, so the same player who was turned away can now enter.
  Hear(Frame(33, I32(8)) + Frame(46, Who(9, "Cy") + Cam(9)));
  EXPECT_TRUE(session.Enemies().contains(9));
}

TEST_F(MultiplayerTest, KeepsOnlyWhoComesAndGoesWhileEventsAreOff) {
  LogIn();
  bool hasArrived = false;
  const Subscription log = Log::Written.Subscribe([&](Log::Kind, const std::string& text, const std::string&) {
    // With events off the diary stays empty, so another sign of arrival is needed. Type 99 is
    // unknown and gets logged, and as the last frame it shows that those before it have been read.
    hasArrived |= text.find("UNPARSED EVENT: 99") != text.npos;
  });
  SLogger::SetEnabled(true);
  SLogger::SetEnabledComponents(LogComponents::All);
  session.SetProcessEvents(false);
  server.Send(Frame(46, Who(10, "Di") + Cam(10)) +
              Frame(45, Who(8, "Bob") + Cam(8, kOneTwoThree) + Who(9, "Cy") + Cam(9)) +
              Frame(29, Change(0, 0, 0, 0, 0, 1)) + Blocks(2, "") + Frame(33, I32(9)) + Frame(33, I32(10)) + Frame(99));
  DeliverUntil([&] { return hasArrived; });
  SLogger::SetEnabled(false);
  EXPECT_EQ(diary.Take(), Lines{});

  session.SetProcessEvents(true);
  // The list comes first although 10 was announced before it, and holds only the player who is
  // still there. Moves of blocks are not made up for, but arrivals and departures are.
  EXPECT_EQ(diary.Take(), (Lines{"PlayersListReceived [8:Bob:0]", "PlayerJoinedRoom 10:Di:0", "PlayerLeftRoom 9",
                                 "PlayerLeftRoom 10"}));
  ASSERT_EQ(session.Enemies().size(), 1u);
  EXPECT_EQ(session.Enemies().at(8).camera.at, Vector3(-0.5f, 2, 2.5f));
}

TEST_F(MultiplayerTest, KeepsTheDeviceIdOutOfTheLog) {
  std::string log;
  const Subscription written =
      Log::Written.Subscribe([&](Log::Kind, const std::string& text, const std::string&) { log += text; });
  SLogger::SetEnabled(true);
  SLogger::SetEnabledComponents(LogComponents::All);
  session.Login("Ann", 0, "3.8.7", "12345secret");
  SLogger::SetEnabled(false);
  // Finding the name shows that the login was logged at all; an empty log would pass the second
  // check by itself.
  EXPECT_THAT(log, testing::AllOf(testing::HasSubstr("Ann"), testing::Not(testing::HasSubstr("12345"))));
}

TEST_F(ScriptedSession, AllocatesNothingWhilePlayersMove) {
  // A diary builds strings for each event, which would be counted along with the session's own
  // allocations.
  Multiplayer quiet(kQuick);  // without a diary
  quiet.Connect("127.0.0.1", listener.Port(), [&](bool) { quiet.Login("Ann", 0, "", ""); });
  server = listener.Accept();
  AdmitAnn();
  DeliverUntil([&] { return quiet.PlayerId() == 7; });

  int moves = 0;
  const Subscription moved = quiet.EnemyMoved.Subscribe([&](const MultiplayerCamera&) { moves++; });
  const std::string frame = Frame(32, Cam(8, kOneTwoThree));
  const auto play = [&] {
    for (const int end = moves + 20; moves < end;) {
      quiet.MyLocationChanged({1, 2, 3}, {});
      server.Send(frame);
      // Waits for each move before the next round, so that every round covers one sending and one
      // receiving.
      DeliverUntil([&moves, before = moves] { return moves > before; });
    }
  };
  // A first run outside the count lets buffers reach the size they need.
  play();
  // The script's own Send takes one for each frame.
  EXPECT_EQ(CountAllocations(play), CountAllocations([&] {
              // The same twenty frames sent by a bare peer; equal counts mean that the session
              // added no allocation of its own.
              for (int i = 0; i < 20; i++) ScriptedPeer().Send(frame);
            }));
}

}  // namespace

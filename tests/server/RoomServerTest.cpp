#include <fmt/format.h>

#include <random>

#include "server/ServerFixture.h"

namespace {

using RoomServerTest = ServerFixture;

std::string Listed(int id, const std::string& name, int hasPassword, int users, int entrances, int rating,
                   int isReadOnly) {
  return I32(id) + Str(name) + U8(hasPassword) + I16(users) + I16(20) + I32(entrances) + I32(rating) + U8(isReadOnly);
}
std::string Page(int total, int list, const std::string& rooms) {
  return I32(1) + I32(1) + I16(total) + U8(list) + rooms;
}
std::string List(int list, int from = 0) {
  return Frame(24, U8(list) + I32(from));
}

TEST_F(RoomServerTest, AnswersOnlyVersionAndLoginToStrangers) {
  ScriptedPeer client = ScriptedPeer::To(server.RoomsPort());
  client.Send(Frame(60) + Frame(47, U8(0)) + Create("Hut") + Frame(99, "abc") + Frame(21, Str("GooglePlay") + I32(72)));
  EXPECT_EQ(client.Next(), Hex("00000048 0000000C 16 00 00000000 0000 00000000"));
  client.Send(Frame(21, Str("GooglePlay") + I32(71)));
  EXPECT_EQ(client.Next(), Frame(22, "", 0, -1));

  const std::pair<std::string, int> names[] = {
      {"", -8}, {"A>B", -7}, {"Jörg", -7}, {std::string(17, 'a'), -6}, {"BigShit", -5}};
  for (const auto& [name, error] : names) {
    client.Send(LoginOf(name, "device"));
    EXPECT_EQ(client.Next(), Frame(2, std::string(11, '\0'), 0, error)) << name;
  }
  for (char byte : LoginOf("Classic", "device")) client.Send({&byte, 1});
  EXPECT_EQ(client.Next(), Frame(2, I32(1) + Str("Classic") + U8(0), 1));
  EXPECT_EQ(Say(client, Frame(30, Cam(1)) + Put(Change(0, 0, 0, 0, 0, 1)) + Frame(10, "hi") + Frame(49)), Frames{})
      << "he is in no room";
}

TEST_F(RoomServerTest, AWalletBelongsToItsDevice) {
  ScriptedPeer ann = LogIn("Ann"), bob = LogIn("Bob");
  ann.Send(Frame(58, Str("coins"), 2));
  EXPECT_EQ(ann.Next(), Frame(59, "", 1));
  EXPECT_EQ(Say(bob, Frame(60, "", 1)), Frames{Frame(61, Str(""), 2)});

  ScriptedPeer again = ScriptedPeer::To(server.RoomsPort());
  again.Send(LoginOf("Anna", "device of Ann"));
  EXPECT_EQ(again.Next(), Frame(2, I32(1) + Str("Anna") + U8(0), 1));
  EXPECT_EQ(Say(again, Frame(60)), Frames{Frame(61, Str("coins"), 1)});
  EXPECT_EQ(ann.ReceiveAll(), "") << "the old connection is closed";
}

TEST_F(RoomServerTest, RelaysWhatPlayersDo) {
  ScriptedPeer ann = LogIn("Ann"), bob = LogIn("Bob");
  Open(ann, Create("Hut", "key"));
  Say(ann, Frame(30, Cam(1, kOneTwoThree)));

  EXPECT_EQ(Say(bob, Join("Hut", "key")),
            (Frames{Frame(19, Hex("00 00"), 2), Frame(45, Who(1, "Ann", 5) + Cam(1, kOneTwoThree), 2)}));
  EXPECT_EQ(Say(ann), (Frames{Frame(46, Who(2, "Bob", 5) + Cam(2), 2), Frame(11, U8(1) + Str("Bob") + Str(""), 2)}));

  const std::string a = Change(15, 127, 15, 31, 31, 1, 2), b = Change(1, 2, 3, 4, 5, 0);
  for (const std::string& change : {Change(15, 127, 15, 31, 31, 3), b, a}) {
    ann.Send(Put(change));
    EXPECT_EQ(ann.Next(), Frame(28, "", 1));
  }
  EXPECT_EQ(Say(bob), Frames{}) << "he is still loading";
  EXPECT_EQ(Say(bob, Frame(37, Cam(2, kZeros, kOneTwoThree))),
            (Frames{Frame(38, "", 2), Frame(40, I32(1) + I32(1) + b + a, 2), Frame(57, Who(1, "Ann", 5), 2),
                    Frame(32, Cam(1, kOneTwoThree), 2)}));
  EXPECT_EQ(Say(ann), Frames{Frame(32, Cam(2, kOneTwoThree), 2)});

  struct Case {
    std::string request;
    Frames toHim, toOthers;
  };
  const std::string line = Frame(11, U8(0) + Str("Bob") + Str("Bob> hi"), 2);
  // clang-format off
  const Case cases[] = {  // he claims to be Ann
      {Frame(30, Cam(1, kZeros, kOneTwoThree), 1), {Frame(31, "", 2)}, {Frame(32, Cam(2, kZeros, kOneTwoThree), 2)}},
      {Frame(30, Cam(2, kNotANumber)),             {Frame(31, "", 2)}, {}},
      {Frame(34, I32(1) + U8(3), 1),               {Frame(35, "", 2)}, {Frame(36, I32(2) + U8(3), 2)}},
      {Frame(34, I32(2) + U8(4)),                  {}, {}},
      {Frame(10, "hi", 1),                         {line}, {line}},
      {Frame(10, std::string(257, 'x')),           {}, {}},
      {Frame(52, I32(1) + Str("'); DROP TABLE rooms; --")), {}, {}},
      {Frame(55, Str("a>b") + I16(6)),             {Frame(56, "", 2, -7)}, {}},
      {Frame(55, Str("Rob") + I16(6)),             {Frame(56, "", 2)}, {Frame(57, Who(2, "Rob", 6), 2)}},
  };
  // clang-format on
  for (const Case& it : cases) {
    EXPECT_EQ(Say(bob, it.request), it.toHim) << &it - cases;
    EXPECT_EQ(Say(ann), it.toOthers) << &it - cases;
  }

  bob.Close();
  EXPECT_EQ(ann.Next(), Frame(33, I32(2), 2));
  EXPECT_EQ(ann.Next(), Frame(11, U8(3) + Str("Rob") + Str(""), 2));
}

TEST_F(RoomServerTest, RefusesChangesAndSaysWhyOnce) {
  ScriptedPeer ann = LogIn("Ann");
  Open(ann, Create("Museum", "", 1));
  ScriptedPeer bob = Guest("Bob", "Museum");
  const std::string stone = Change(0, 0, 0, 0, 0, 1);
  EXPECT_EQ(Say(bob, Put(stone) + Put(stone)),
            (Frames{Frame(28, "", 2, -1), Frame(54, U8(1) + kZeros, 2), Frame(28, "", 2, -1)}));

  Say(ann);
  for (const std::string& change :
       {Change(16, 0, 0, 0, 0, 1), Change(0, 128, 0, 0, 0, 1), Change(0, -1, 0, 0, 0, 1), Change(0, 0, -1, 0, 0, 1),
        Change(0, 0, 0, 32, 0, 1), Change(0, 0, 0, 0, -1, 1), Change(0, 0, 0, 0, 0, 255)}) {
    EXPECT_EQ(Say(ann, Put(change)).at(0), Frame(28, "", 1, -1));
  }
  Say(ann, Put(stone));
  EXPECT_EQ(Say(bob), Frames{Frame(29, stone, 1)}) << "only the owner's good change";
}

TEST_F(RoomServerTest, RefusesRooms) {
  ScriptedPeer ann = LogIn("Ann"), bob = LogIn("Bob");
  Open(ann, Create("Hut", "key"));
  const std::tuple<std::string, int, int> cases[] = {{Create("Hut"), 15, -3},
                                                     {Create("my [ff0000]shit"), 15, -6},
                                                     {Create(std::string(65, 'a')), 15, -7},
                                                     {Create(""), 15, -8},
                                                     {Create("../x"), 15, -8},
                                                     {Create("Hütte"), 15, -8},
                                                     {Join("Nowhere"), 19, -1},
                                                     {Join("Hut"), 19, -3},
                                                     {Join("Hut", "Key"), 19, -3}};
  for (const auto& [request, type, error] : cases) EXPECT_EQ(Say(bob, request), Frames{Frame(type, "", 2, error)});

  Say(bob, Create("Soon"));
  std::vector<ScriptedPeer> guests;
  for (int i = 0; i < 20; i++) guests.push_back(LogIn("Guest" + std::to_string(i)));
  EXPECT_EQ(Say(guests[0], Join("Soon")), Frames{Frame(19, "", 3, -1)}) << "it has no world yet";
  for (int i = 0; i < 20; i++) EXPECT_EQ(Say(guests[i], Join("Hut", "key")).at(0)[9], char(i < 19 ? 0 : -2));

  Say(bob, Join("Nowhere"));
  EXPECT_EQ(TokenFor(guests[19], Create("Soon")).size(), 32u) << "it went with its owner";
}

TEST_F(RoomServerTest, ListsRoomsInPagesOfFifty) {
  ScriptedPeer ann = LogIn("Ann"), bob = LogIn("Bob");
  EXPECT_EQ(PayloadOf(Say(bob, List(1)).at(0)), Page(0, 1, ""));
  for (int i = 1; i <= 50; i++) Open(ann, Create(fmt::format("Room {:02}", i)));
  Open(ann, Create("Zoo room", "key", 1));
  Say(bob, Join("Room 02") + Frame(49) + Frame(50) + Frame(50) + Create("Without a world"));

  const std::string zoo = Listed(51, "Zoo room", 1, 1, 0, 0, 1), disliked = Listed(2, "Room 02", 0, 0, 1, -1, 0);
  const std::string byPlayers = PayloadOf(Say(bob, List(1)).at(0));
  EXPECT_TRUE(byPlayers.starts_with(Page(51, 1, zoo + Listed(1, "Room 01", 0, 0, 0, 0, 0))));
  EXPECT_EQ(byPlayers.size(), 11 + zoo.size() + 49 * disliked.size());
  const std::pair<std::string, std::string> cases[] = {{List(3, 50), Page(51, 3, disliked)},
                                                       {List(3, INT32_MAX), Page(51, 3, "")},
                                                       {List(4, -5), Page(1, 4, zoo)},
                                                       {Frame(51, Str("ROOM") + I32(50)), Page(51, 0, zoo)},
                                                       {Frame(51, Str("%") + I32(0)), Page(0, 0, "")}};
  for (const auto& [request, page] : cases) EXPECT_EQ(PayloadOf(Say(bob, request).at(0)), page);
}

TEST_F(RoomServerTest, AllThatWasAcknowledgedOutlivesAKill) {
  ScriptedPeer ann = LogIn("Ann");
  Open(ann, Create("Hut", "open sesame", 1));
  std::string requests = Frame(49) + Frame(58, Str("coins")) + Put(Change(0, 0, 0, 0, 0, 4)), changes;
  for (int i = 1500; i >= 0; i--) {
    const std::string change = Change(i % 16, i % 128, i / 16 % 16, i / 256, i % 32, 1, i % 7);
    requests += Put(change);
    changes += change;
  }
  ann.Send(requests);
  for (int i = 0; i < 1502; i++) ASSERT_EQ(ann.NextOf(28), Frame(28, "", 1));
  server.Kill();
  for (const auto& file : std::filesystem::recursive_directory_iterator(server.Folder())) {
    if (!file.is_regular_file()) continue;
    const std::string content = ContentOf(file.path());
    EXPECT_TRUE(content.find("sesame") == content.npos && content.find("device of") == content.npos) << file;
  }
  server.Start();

  ScriptedPeer bob = LogIn("Bob");
  EXPECT_EQ(Say(bob, List(3) + Join("Hut")),
            (Frames{Frame(25, Page(1, 3, Listed(1, "Hut", 1, 0, 0, 1, 1)), 2), Frame(19, "", 2, -3)}));
  ann = LogIn("Ann");
  EXPECT_EQ(Say(ann, Frame(60) + Join("Hut", "open sesame") + Frame(37, Cam(1))),
            (Frames{Frame(61, Str("coins"), 1), Frame(19, Hex("01 01"), 1), Frame(45, "", 1), Frame(38, "", 1),
                    Frame(40, I32(1) + I32(2) + changes.substr(0, 12'000), 1),
                    Frame(40, I32(2) + I32(2) + changes.substr(12'000), 1)}));
  EXPECT_TRUE(Ask(server.WebPort(), Get("/tarnwick-web/rooms/1/game.tar.gz")) == (Reply{200, archive}));
}

TEST_F(RoomServerTest, ClosesOnMalformedFramesAndServesTheOthers) {
  ScriptedPeer ann = LogIn("Ann");
  Open(ann, Create("Hut"));
  const std::string cases[] = {I32(72) + I32(0),
                               I32(72) + I32(-1),
                               I32(72) + I32((40 << 10) + 1),
                               I32(72) + I32(12) + Hex("2F 00 00000000 0000 00001000"),
                               I32(72) + I32(12) + Hex("2F 00 00000000 0000 80000000"),
                               Frame(58, I16(-1)),
                               Frame(58, I16(9) + "short"),
                               Frame(27, Change(0, 0, 0, 0, 0, 1))};
  for (const std::string& bytes : cases) {
    ScriptedPeer bob = Guest("Bob", "Hut");
    bob.Send(bytes + Frame(10, "unheard"));
    EXPECT_EQ(bob.ReceiveAll(), "") << &bytes - cases;
    EXPECT_EQ(ann.NextOf(33), Frame(33, I32(2), 2));
    EXPECT_EQ(Say(ann).size(), 1u) << "only that he has left";
  }

  std::mt19937 random(1);
  for (int round = 0; round < 100; round++) {
    ScriptedPeer bob = Guest("Bob", "Hut");
    std::string bytes;
    for (int i = 0; i < 30; i++) {
      std::string payload(random() % 80, '\0');
      for (char& byte : payload) byte = char(random() % 8 ? random() % 3 / 2 : random());
      bytes += Frame(int(random() % 64), payload);
    }
    bob.Send(bytes + I32(72) + I32(0));
    bob.ReceiveAll();
  }
  EXPECT_EQ(Say(ann, Frame(60)).back(), Frame(61, Str(""), 1));
}

TEST_F(RoomServerTest, ClosesOnAClientThatDoesNotRead) {
  ScriptedPeer ann = LogIn("Ann");
  Open(ann, Create("Hut"));
  ScriptedPeer bob = Guest("Bob", "Hut");
  std::string requests = Frame(58, Str(std::string(32'000, 'w')));
  for (int i = 0; i < 1000; i++) requests += Frame(60);
  bob.Send(requests);
  EXPECT_EQ(ann.NextOf(33), Frame(33, I32(2), 2));
}

TEST_F(RoomServerTest, ASecondServerTakesNeitherItsPortsNorItsFolder) {
  const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "tarnwick-server";
  const std::tuple<std::filesystem::path, int, int> cases[] = {
      {folder / "a", server.RoomsPort(), 0}, {folder / "b", 0, server.WebPort()}, {server.Folder(), 0, 0}};
  for (const auto& [data, rooms, web] : cases) {
    const std::string command = fmt::format(R"(timeout 300 "{}" --data "{}" --rooms-port {} --web-port {} 2>/dev/null)",
                                            program, data.string(), rooms, web);
    const int status = std::system(command.c_str());
    EXPECT_EQ(WEXITSTATUS(status), 1) << data;
  }
}

}  // namespace

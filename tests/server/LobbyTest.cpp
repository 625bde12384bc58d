// What takes minutes, or a quarter of a million blocks, with the clock in the test's hand.

#include "server/Lobby.h"

#include <random>

#include "server/ServerFixture.h"

namespace {

struct Notebook : Visitor {
  void Write(std::span<const std::byte> frame) override {
    frames.emplace_back(reinterpret_cast<const char*>(frame.data()), frame.size());
  }
  void Close() override { isClosed = true; }
  size_t Unread() const override { return unread; }

  std::vector<std::string> frames;
  size_t unread = 0;
  bool isClosed = false;
};

class LobbyTest : public testing::Test {
 protected:
  using Frames = std::vector<std::string>;

  Frames Say(const std::shared_ptr<Notebook>& visitor, const std::string& frame, int64_t now = 0) {
    visitor->frames.clear();
    lobby.Hear(visitor, std::as_bytes(std::span(frame)), now);
    return visitor->frames;
  }
  std::shared_ptr<Notebook> Arrive() {
    const auto visitor = std::make_shared<Notebook>();
    lobby.Arrive(visitor, 0);
    return visitor;
  }
  std::shared_ptr<Notebook> LogIn(const std::string& name) {
    const auto visitor = Arrive();
    Say(visitor, LoginOf(name, name));
    return visitor;
  }
  LobbyTest() {
    Say(ann, Create("Hut"));
    lobby.OpenRoom(1);
    Say(ann, Frame(37, Cam(1)));
    Say(bob, Join("Hut"));
  }

  TemporaryFolder folder;
  Registry registry{folder / "server.db"};
  Lobby lobby{registry, [](std::function<void()>) {}};  // what waits for the disk is never answered
  std::shared_ptr<Notebook> ann = LogIn("Ann"), bob = LogIn("Bob");
};

TEST_F(LobbyTest, DismissesTheSilentButWaitsForThoseWhoLoad) {
  Say(ann, Frame(47, U8(0)), 10'000);
  lobby.DismissTheSilent(100'000);
  EXPECT_FALSE(ann->isClosed);
  lobby.DismissTheSilent(100'001);
  EXPECT_TRUE(ann->isClosed);
  lobby.DismissTheSilent(900'000);
  EXPECT_FALSE(bob->isClosed);
  lobby.DismissTheSilent(900'001);
  EXPECT_TRUE(bob->isClosed);
}

// Games know the author of a line by the name, so one that they never heard of could not be muted.
TEST_F(LobbyTest, TheRoomHearsOfANameThatASecondLoginBrings) {
  ann->frames.clear();
  Say(bob, LoginOf("Rob", "Bob"));
  ASSERT_EQ(ann->frames.size(), 1u);
  EXPECT_EQ(ann->frames[0], Frame(57, Who(2, "Rob", 5), 2));
}

TEST_F(LobbyTest, OfTwoWhoChangeOneCellTheLaterHearsHisOwnChange) {
  Say(bob, Frame(37, Cam(2)));
  const auto put = [&](const auto& who, int type, int64_t now) {
    return Say(who, Put(Change(1, 1, 1, 1, 1, type)), now);
  };
  EXPECT_EQ(put(ann, 1, 0), Frames{});
  EXPECT_EQ(put(ann, 2, 1), Frames{});
  EXPECT_EQ(put(bob, 3, 80'000), Frames{Frame(29, Change(1, 1, 1, 1, 1, 3), 2)});
  EXPECT_EQ(put(bob, 4, 80'010), Frames{Frame(29, Change(1, 1, 1, 1, 1, 4), 2)}) << "or the 3 would come last";
  EXPECT_EQ(put(ann, 5, 160'000), Frames{Frame(29, Change(1, 1, 1, 1, 1, 5), 1)});
}

// Links deliver as late as chance wills, in both directions, and players come back into the room.
TEST_F(LobbyTest, HoweverLateTheNewsComesAllEndWithTheSameBlock) {
  struct Game {
    std::string name;
    std::shared_ptr<Notebook> visitor;
    char block = 0;
    Frames requests{};  // on their way
    size_t received = 0;
  };
  std::array<Game, 3> games{{{"Ann"}, {"Bob"}, {"Cy"}}};
  const auto enter = [&](Game& game) {
    game.visitor = LogIn(game.name);
    Say(game.visitor, Join("Hut"));
    Say(game.visitor, Frame(37, Cam(0)));
    game.received = 0;
  };
  const auto deliver = [&](Game& game) {
    if (game.requests.empty()) return false;
    lobby.Hear(game.visitor, std::as_bytes(std::span(game.requests.front())), 0);
    game.requests.erase(game.requests.begin());
    return true;
  };
  const auto receive = [&](Game& game) {
    if (game.received == game.visitor->frames.size()) return false;
    const std::string& frame = game.visitor->frames[game.received++];
    if (TypeOf(frame) == 29 || TypeOf(frame) == 40) game.block = frame[frame.size() - 2];
    return true;
  };

  std::mt19937 random(1);
  for (Game& game : games) enter(game);
  for (int round = 0; round < 300; round++) {
    for (int step = 0; step < 20; step++) {
      Game& game = games[random() % games.size()];
      const unsigned chance = random() % 16;
      if (chance == 0 && game.requests.empty()) enter(game);
      if (chance % 4 == 1) deliver(game);
      if (chance % 4 == 2) receive(game);
      if (chance % 4 != 3) continue;
      game.block = char(1 + random() % 5);
      game.requests.push_back(Put(Change(1, 1, 1, 1, 1, game.block)));
    }
    for (Game& game : games) {
      while (deliver(game)) continue;
    }
    for (Game& game : games) {
      while (receive(game)) continue;
    }
    const int last = registry.FindRoom(1)->changes.All().back().block.blockType;
    for (const Game& game : games) ASSERT_EQ(game.block, last) << game.name << " in round " << round;
  }
}

TEST(ChangeList, KeepsAllInOrderWhileNobodyIsInTheRoom) {
  ChangeList changes;
  for (const auto& [cell, type] : {std::pair(7, 1), {3, 2}, {7, 3}, {5, 4}})
    changes.Add(ChangeList::BlockAt(cell, uint8_t(type), 6), 1);
  changes.Rest();
  EXPECT_TRUE(changes.All().empty()) << "they take little memory";
  changes.Wake();
  changes.Add(ChangeList::BlockAt(3, 5, 6), 1);
  std::vector<std::pair<int, int>> kept;
  for (const ChangeList::Change& change : changes.All())
    kept.emplace_back(ChangeList::CellOf(change.block), change.block.blockType);
  EXPECT_EQ(kept, (std::vector<std::pair<int, int>>{{7, 3}, {5, 4}, {3, 5}}));
  EXPECT_TRUE(changes.All().back().isContested) << "nobody's game is sure to have the one before";
}

TEST(ChangeList, KnowsWhatAPlayerWithoutALinkHasNotHeardOf) {
  ChangeList changes;
  changes.AddAtRest(ChangeList::BlockAt(1, 5, 0));  // as the disk had it when the server started
  changes.Wake();
  changes.Add(ChangeList::BlockAt(2, 5, 1), 1);
  changes.Add(ChangeList::BlockAt(3, 5, 0), 1);
  changes.Add(ChangeList::BlockAt(3, 0, 0), 2);
  changes.Rest();
  changes.Wake();
  const auto isNews = [&](int cell, int type, int data) {
    return changes.IsNewsTo({ChangeList::BlockAt(cell, 41, 0), uint8_t(type), uint8_t(data)});
  };
  EXPECT_FALSE(isNews(0, 4, 0)) << "nobody has changed it";
  EXPECT_FALSE(isNews(1, 4, 0)) << "the player may have heard of later changes, which the disk never got";
  EXPECT_TRUE(isNews(1, 41, 0)) << "he only hands it on, and others may have changed it since";
  EXPECT_FALSE(isNews(0, 41, 0)) << "he sees it, and no list would tell him that it is gone";
  EXPECT_FALSE(isNews(2, 5, 1));
  EXPECT_TRUE(isNews(2, 5, 0));
  EXPECT_TRUE(isNews(3, 5, 0));
  EXPECT_FALSE(isNews(3, 0, 0));
}

TEST_F(LobbyTest, AFullRoomStillTakesChangesOfItsChangedCells) {
  for (int32_t cell = 0; cell < 249'999; cell++) registry.FindRoom(1)->changes.Add(ChangeList::BlockAt(cell, 1, 0), 0);
  EXPECT_EQ(Say(ann, Put(Change(0, 0, 0, 31, 31, 1))), Frames{});
  const Frames refusal = Say(ann, Put(Change(0, 1, 0, 31, 31, 1)));
  ASSERT_EQ(refusal.size(), 2u);
  EXPECT_EQ(refusal[0], Frame(28, "", 1, -1));
  EXPECT_EQ(TypeOf(refusal[1]), 54);
  const std::string again = Change(0, 0, 0, 0, 0, 4);
  EXPECT_EQ(Say(ann, Put(again)), Frames{Frame(29, again, 1)}) << "somebody else's until now";
}

TEST_F(LobbyTest, StrangersHaveTenSecondsUnlessTheyAreOfferedAnUpdate) {
  const auto silent = Arrive(), busy = Arrive(), old = Arrive();
  Say(busy, Frame(21, Str("Market") + I32(72)), 9'000);
  Say(old, Frame(21, Str("Market") + I32(71)), 9'000);
  lobby.DismissTheSilent(10'000);
  EXPECT_FALSE(silent->isClosed || busy->isClosed || old->isClosed);
  lobby.DismissTheSilent(10'001);
  EXPECT_TRUE(silent->isClosed && busy->isClosed);
  EXPECT_FALSE(old->isClosed || ann->isClosed);

  Say(old, LoginOf("Old", "old"), 89'000);
  lobby.DismissTheSilent(90'001);
  EXPECT_FALSE(old->isClosed);
}

TEST_F(LobbyTest, NewcomersTakeThePlaceOfStrangersButNotOfPlayers) {
  const auto first = Arrive(), second = Arrive();
  std::vector<std::shared_ptr<Notebook>> crowd;
  for (int i = 0; i < 1999; i++) crowd.push_back(Arrive());
  EXPECT_TRUE(first->isClosed);
  EXPECT_FALSE(second->isClosed || ann->isClosed || bob->isClosed);
}

TEST_F(LobbyTest, TellsWhetherTheOthersOfTheRoomAreBehind) {
  EXPECT_FALSE(lobby.AreOthersBehind(*ann));
  bob->unread = 300 << 10;
  EXPECT_TRUE(lobby.AreOthersBehind(*ann));
  EXPECT_FALSE(lobby.AreOthersBehind(*bob)) << "he himself does not count";
  EXPECT_FALSE(lobby.AreOthersBehind(*LogIn("Cy"))) << "who is elsewhere does not wait";
}

// Ann has a room and Cy a wallet; Bob has neither.
TEST_F(LobbyTest, ForgetsTheGuestsWhoHaveBeenAwayLongest) {
  const int cy = registry.PlayerOf("Cy"), di = registry.PlayerOf("Di");
  EXPECT_TRUE(registry.SetWallet(cy, "coins"));
  auto flood = [&, count = 0](size_t guests) mutable {
    for (size_t i = 0; i < guests; i++) registry.PlayerOf(std::to_string(count++));
  };
  flood(Registry::kMaxGuests - 2);
  EXPECT_EQ(registry.PlayerOf("Bob"), 2) << "there is still place for all";
  flood(1);
  EXPECT_EQ(registry.PlayerOf("Bob"), 2) << "he has been here since";
  EXPECT_NE(registry.PlayerOf("Di"), di);
  EXPECT_FALSE(registry.SetWallet(di, "coins"));
  EXPECT_EQ(registry.PlayerOf("Ann"), 1);
  EXPECT_EQ(registry.PlayerOf("Cy"), cy);
  EXPECT_EQ(registry.WalletOf(cy), "coins");
}

TEST_F(LobbyTest, AGuestWhoIsConnectedIsNotForgotten) {
  auto flood = [&, count = 0]() mutable {
    for (size_t i = 0; i < Registry::kMaxGuests; i++) registry.PlayerOf(std::to_string(count++));
  };
  Say(bob, LoginOf("Bob", "Bob"));  // once more, and over another connection
  bob = LogIn("Bob");
  flood();
  Say(bob, Create("Museum", "", 1));
  lobby.OpenRoom(2);
  bob = LogIn("Bob");
  EXPECT_EQ(Say(bob, Join("Museum"))[0], Frame(19, U8(1) + U8(1), 2)) << "it is his";

  const int cy = registry.PlayerOf("Cy");
  lobby.Dismiss(LogIn("Cy"));
  flood();
  EXPECT_NE(registry.PlayerOf("Cy"), cy);
}

TEST(Ledger, ConfirmsNothingThatItCouldNotWrite) {
  TemporaryFolder folder;
  Database database(folder / "test.db");
  database.Run("CREATE TABLE notes (text TEXT)");
  database.Run("PRAGMA max_page_count = 4");  // as a full disk
  std::atomic<int> confirmed = 0, tried = 0;
  {
    Ledger ledger(database);
    ledger.Write("INSERT INTO notes VALUES (?)", {"short"});
    ledger.WhenOnDisk([&] { confirmed++; });
    DeliverUntil([&] { return confirmed == 1; });
    ledger.Write("INSERT INTO notes VALUES (?)", {std::string(100'000, 'x')});
    ledger.WhenOnDisk([&] { confirmed++; });
    for (int i = 1; i <= 3; i++) {
      ledger.WhenTried([&] { tried++; });
      DeliverUntil([&] { return tried == i; });
    }
  }
  EXPECT_EQ(confirmed, 1);
}

}  // namespace

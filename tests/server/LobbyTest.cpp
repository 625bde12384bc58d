// What takes minutes, or a quarter of a million blocks, with the clock in the test's hand.

#include "server/Lobby.h"

#include "server/ServerFixture.h"

namespace {

struct Notebook : Visitor {
  void Write(std::span<const std::byte> frame) override {
    frames.emplace_back(reinterpret_cast<const char*>(frame.data()), frame.size());
  }
  void Close() override { isClosed = true; }

  std::vector<std::string> frames;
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
  std::shared_ptr<Notebook> LogIn(const std::string& name) {
    const auto visitor = std::make_shared<Notebook>();
    lobby.Arrive(visitor, 0);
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
  EXPECT_EQ(put(bob, 3, 5000), Frames{Frame(29, Change(1, 1, 1, 1, 1, 3), 2)});
  EXPECT_EQ(put(bob, 4, 5010), Frames{Frame(29, Change(1, 1, 1, 1, 1, 4), 2)}) << "or the 3 would come last";
  EXPECT_EQ(put(ann, 5, 10'010), Frames{});
}

TEST_F(LobbyTest, AFullRoomStillTakesChangesOfItsChangedCells) {
  for (int32_t cell = 0; cell < 249'999; cell++)
    registry.FindRoom(1)->changes.Add(ChangeList::BlockAt(cell, 1, 0), 0, 0);
  EXPECT_EQ(Say(ann, Put(Change(0, 0, 0, 31, 31, 1))), Frames{});
  const Frames refusal = Say(ann, Put(Change(0, 1, 0, 31, 31, 1)));
  ASSERT_EQ(refusal.size(), 2u);
  EXPECT_EQ(refusal[0], Frame(28, "", 1, -1));
  EXPECT_EQ(TypeOf(refusal[1]), 54);
  EXPECT_EQ(Say(ann, Put(Change(0, 0, 0, 0, 0, 4))), Frames{});
}

TEST(Ledger, ConfirmsNothingThatItCouldNotWrite) {
  TemporaryFolder folder;
  Database database(folder / "test.db");
  database.Run("CREATE TABLE notes (text TEXT)");
  database.Run("PRAGMA max_page_count = 4");  // as a full disk
  std::atomic<int> confirmed = 0;
  {
    Ledger ledger(database);
    ledger.Write("INSERT INTO notes VALUES (?)", {"short"});
    ledger.WhenOnDisk([&] { confirmed++; });
    DeliverUntil([&] { return confirmed == 1; });
    ledger.Write("INSERT INTO notes VALUES (?)", {std::string(100'000, 'x')});
    ledger.WhenOnDisk([&] { confirmed++; });
  }
  EXPECT_EQ(confirmed, 1);
}

}  // namespace

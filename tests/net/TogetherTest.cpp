// Real sessions against the real server.

#include <gtest/gtest.h>

#include <map>
#include <random>

#include "core/settings/Globals.h"
#include "net/Diary.h"
#include "support/RealServer.h"
#include "support/ScriptedWeb.h"
#include "support/TemporaryFolder.h"

namespace {

// Runs whole sessions against a server that can be killed, restarted or given a full disk, and
// checks that players end up with the same blocks. A Player connects and logs in while it is
// constructed; the fixture then has Ann make the room and upload its world before Bob joins. Chat
// lines serve as barriers: when one arrives, the changes sent before it have arrived as well.
// Tests wait for them before they break something or compare.
struct Player {
  Multiplayer session{{.handOverMs = 0, .reconnectMs = 1}};
  Diary diary{session};
  // A return repeats the start of play at {1, 2, 3}, which is why others see a camera with a y of
  // 2 after a restart.
  Subscription rejoined = session.Rejoined.Subscribe([this] { session.GraphicsInitialized({1, 1, 1}, {1, 2, 3}); });

  explicit Player(const std::string& name) {
    session.Connect([&](bool) { session.CheckVersion("GooglePlay", 72); });
    diary.Until("CheckVersionOk");
    session.Login(name, 1, "3.8.7", "device of " + name);
    diary.Until("LoginOk");
  }
  void Play() {
    session.GraphicsInitialized({1, 1, 1}, {1, 2, 3});
    diary.Until("GraphicsInitializedResponse");
  }
  // The server has heard all before, and has it on the disk: only then does it answer a login.
  void Settle(const std::string& name) {
    session.Login(name, 1, "3.8.7", "device of " + name);
    diary.Until("LoginOk");
  }
  std::string Await(std::string_view event) { return diary.Until(event).back(); }
};

class TogetherTest : public testing::Test {
 protected:
  TogetherTest() {
    ann.session.CreateRoom("Hut", "key", false);
    // The name CreateRoomOk has 12 characters, and a space and a quote make 14; the token is the
    // 32 after them.
    const std::string token = ann.Await("CreateRoomOk").substr(14, 32);
    EXPECT_EQ(Literal::Ask(server.WebPort(), Literal::Upload(token, Literal::Tar(folder.Path()))).body, "OK");
    ann.Play();
    bob.session.JoinRoom("Hut", "key");
    bob.Play();
    Globals::IsGameMode = Globals::IsMultiplayerMode = true;
  }
  ~TogetherTest() override {
    Globals::IsGameMode = Globals::IsMultiplayerMode = false;
    EXPECT_TRUE(server.Stop());
  }
  // The server has heard of his changes.
  void AwaitBobsChanges() {
    bob.session.SendChatMessage("Done");  // follows them
    bob.Await("ChatMsgReceived '[u]Bob");
  }
  // Both have heard of all changes so far.
  void Meet() {
    ann.session.SendChatMessage("Done");
    bob.Await("ChatMsgReceived '[u]Ann");
    AwaitBobsChanges();
    ann.Await("ChatMsgReceived '[u]Bob");
  }

  static void Put(Player& player, int x, int type, int before) {
    player.session.SetBlock({x, 64, 0}, uint8_t(type), uint8_t(before), 0, 0);
  }
  // She comes back when she processes events again.
  void BreakTheLinkOfAnn() {
    // With events off she cannot come back until the test allows it; otherwise a reconnectMs of 1
    // would bring her back almost at once.
    ann.session.SetProcessEvents(false);
    { const Player sameDevice("Ann"); }  // the server hangs up on the first
    DeliverUntil([&] { return !ann.session.IsConnected(); });
  }

  // A member only so that the assignment runs before ann and bob, declared below, are constructed
  // and connect. The value itself is just 600,000 turned into true.
  const bool patience = (NetworkWorker::PingTimeoutMs = NetworkWorker::ConnectTimeoutMs = 600'000);
  TemporaryFolder folder;
  RealServer server;
  Player ann{"Ann"}, bob{"Bob"};
};

TEST_F(TogetherTest, ThreeBuildAndChat) {
  // The x of -9.5 reaches Bob as 10, mirrored, and the z of 20.5 as 20.
  ann.session.MyLocationChanged({0.5f - 10, 65, 20.5f}, {0, 0, 1});
  EXPECT_EQ(bob.Await("EnemyMoved 1@10"), "EnemyMoved 1@10,65,20");
  ann.session.SetBlock({511, 127, 17}, 5, 0, 2, 0);
  EXPECT_EQ(bob.Await("ModifiedBlock"), "ModifiedBlock 511,127,17=5:2");
  bob.session.SetBlock({0, 1, 0}, 0, 1, 0, 0);
  bob.session.SendChatMessage("hello");
  EXPECT_EQ(ann.Await("ChatMsgReceived '[u]"), "ChatMsgReceived '[u]Bob[/u]> hello' 0");

  Player cy("Cy");
  cy.session.RoomSearch("hU", 0);
  EXPECT_EQ(cy.Await("SearchRoomListed"), "SearchRoomListed [Hut]");
  cy.session.JoinRoom("Hut", "kex");
  EXPECT_EQ(cy.Await("RoomJoin"), "RoomJoinFailed -3 ''");
  cy.session.JoinRoom("Hut", "key");
  cy.Await("RoomJoined");
  cy.Play();
  EXPECT_EQ(cy.Await("ModifiedBlocks"), "ModifiedBlocks [511,127,17=5:2 0,1,0=0:0]");
  EXPECT_EQ(cy.session.Enemies().at(1).camera.at, Vector3(10, 65, 20));

  cy.session.Disconnect();
  EXPECT_EQ(ann.Await("PlayerLeftRoom"), "PlayerLeftRoom 3");
}

TEST_F(TogetherTest, AllComeBackToAServerThatWasKilled) {
  ann.session.SetBlock({1, 2, 3}, 4, 0, 0, 0);
  ann.session.SavePurchasedItems("coins");
  ann.Settle("Ann");
  // What was settled above survives the kill on the disk. The digging below does not, so the
  // sessions themselves have to bring it back.
  server.SetDiskFull(true);
  for (Player* player : {&ann, &bob}) {  // both dig the same blocks
    player->session.SetBlock({5, 6, 7}, 0, 1, 0, 0);
    player->session.SetBlock({1, 2, 3}, 0, 4, 0, 0);
  }
  Meet();
  server.Kill();
  server.Start();

  for (Player* player : {&ann, &bob}) {
    player->Await("Rejoined");
    EXPECT_EQ(player->Await("ModifiedBlocks"), "ModifiedBlocks [5,6,7=0:0 1,2,3=0:0]");
    DeliverUntil([&] {
      return player->session.Enemies().size() == 1 && player->session.Enemies().begin()->second.camera.at.y == 2;
    });
  }
  EXPECT_EQ(ann.session.PlayerId(), 1);
  EXPECT_TRUE(ann.session.IsOwner());
  EXPECT_FALSE(bob.session.IsOwner());
  ann.session.LoadPurchasedItems();
  EXPECT_EQ(ann.Await("PurchasesLoaded"), "PurchasesLoaded 'coins'");
}

TEST_F(TogetherTest, WhatOthersDidWhileALinkWasBrokenStays) {
  Put(bob, 1, 5, 0);
  Put(bob, 2, 5, 0);
  ann.Await("ModifiedBlock 2,");
  BreakTheLinkOfAnn();

  Put(ann, 1, 0, 5);  // what she has seen of him
  Put(ann, 2, 0, 5);
  Put(ann, 4, 4, 0);
  Put(ann, 5, 4, 0);
  // Bob changes cells 2 and 4 while she is away, so his 41 stays in both. Nobody else touched 1
  // and 5, so her 0 and 4 are accepted there.
  Put(bob, 2, 41, 5);
  Put(bob, 4, 41, 0);
  AwaitBobsChanges();

  ann.session.SetProcessEvents(true);
  EXPECT_EQ(ann.Await("ModifiedBlocks"), "ModifiedBlocks [2,64,0=41:0 4,64,0=41:0 1,64,0=0:0 5,64,0=4:0]");
  // The space at the end keeps this from matching ModifiedBlocks.
  EXPECT_EQ(bob.Await("ModifiedBlock "), "ModifiedBlock 1,64,0=0:0");
  EXPECT_EQ(bob.Await("ModifiedBlock "), "ModifiedBlock 5,64,0=4:0");
}

// She has heard of Bob's first block, but not of his second one, which the disk has.
TEST_F(TogetherTest, OldNewsDoesNotReplaceWhatTheDiskHas) {
  // With the disk full, 4 and 5 are not stored, so Ann's session may still hold the 5 as something
  // to bring back after the kill. It must not replace the later 41.
  server.SetDiskFull(true);
  Put(ann, 1, 4, 0);
  Meet();
  Put(bob, 1, 5, 4);
  Meet();
  BreakTheLinkOfAnn();
  Put(bob, 1, 41, 5);
  AwaitBobsChanges();
  server.SetDiskFull(false);
  { const Player newcomer("Cy"); }  // is let in once all is on the disk
  server.Kill();
  server.Start();

  ann.session.SetProcessEvents(true);
  EXPECT_EQ(ann.Await("ModifiedBlocks"), "ModifiedBlocks [1,64,0=41:0]");
}

// What a player sees of the cells that both change.
struct Land {
  Player& player;
  std::map<int, int> blocks{};

  Subscription one = player.session.ModifiedBlock.Subscribe([this](const BlockInfo& block) { Take(block); });
  Subscription all = player.session.ModifiedBlocks.Subscribe([this](const std::vector<BlockInfo>& changes) {
    for (const BlockInfo& block : changes) Take(block);
  });

  void Take(const BlockInfo& block) { blocks[block.x] = block.blockData; }
  void Put(int x, int data) {
    const auto before = blocks.find(x);
    const bool isFirst = before == blocks.end();
    // The old value has to be read before the map is overwritten. An unseen cell given 7 is sent
    // as 1:7 over 0:0; given 8 next, as 1:8 over 1:7.
    player.session.SetBlock({x, 64, 0}, 1, isFirst ? 0 : 1, uint8_t(data), isFirst ? 0 : uint8_t(before->second));
    blocks[x] = data;
  }
};

TEST_F(TogetherTest, BuildersWhoseLinksBreakSeeTheSameInTheEnd) {
  Land lands[] = {{ann}, {bob}};
  std::mt19937 random(1);
  int data = 0;
  const auto build = [&] {
    // Sixteen cells for 40 changes in each run of 20 builds make clashes certain, and the running
    // number gives neighbouring changes different values, so a lost or swapped one shows.
    for (Land& land : lands) land.Put(int(random() % 16), ++data % 256);
  };
  for (int round = 0; round < 5; round++) {
    for (int i = 0; i < 20; i++) {
      build();
      Completions::Deliver();
    }
    server.Kill();
    build();  // nobody has noticed yet
    server.Start();
    int back = 0;
    const Subscription first = ann.session.Rejoined.Subscribe([&] { back++; });
    const Subscription second = bob.session.Rejoined.Subscribe([&] { back++; });
    DeliverUntil([&] {
      // Building goes on until both are back, so changes also fall into the middle of a return.
      if (back < 2) build();
      return back == 2;
    });
  }
  Meet();
  EXPECT_EQ(lands[0].blocks, lands[1].blocks);

  Player cy("Cy");
  // Subscribed before the join, so that it catches the list with which the server brings a
  // newcomer up to date.
  Land late{cy};
  cy.session.JoinRoom("Hut", "key");
  cy.Play();
  cy.Await("ModifiedBlocks");
  EXPECT_EQ(late.blocks, lands[0].blocks);
}

}  // namespace

// Whose the coins are, on a device whose player signs in and out.
#include <random>

#include "support/Shop.h"

namespace {

class SigningInAndOut : public Shop {
 protected:
  void Buy(int coins) {
    Wallet().AddCoins(coins);
    Wallet().AddPurchase("coins", true);
  }
  void SignIn(const std::string& user) {
    phone.signIn->user = {.isAuthenticated = true, .id = user};
    Wallet().SetMarketOperationVersion(-1);
  }
  // The end of the program signs the player out.
  void End(bool isKilled) {
    if (isKilled) Preferences::Load();  // forgets what is not on the disk
    phone.signIn->user = {};
    isOnline = false;
    Restart();
  }
  void Compare() {
    isOnline = true;
    _sending = Wallet().PersistRequested.Subscribe([this](const std::string& wallet) {
      if (!isOnline) return;
      copies[phone.signIn->user.id] = wallet;
      Wallet().NoteSaved(wallet);
    });
    Wallet().CompareWithServer(copies[phone.signIn->user.id]);
  }

  std::map<std::string, std::string> copies;  // the server's, by user; that of the device has no name
  bool isOnline = false;

 private:
  Subscription _sending;
};

// Each purchase gives eight times as many coins as the one before, so each has a digit of its own.
TEST_F(SigningInAndOut, NeitherLosesNorDoublesWhatWasPaid) {
  constexpr const char* kUsers[] = {"Ada", "Bob"};
  for (unsigned seed = 0; seed < 500; ++seed) {
    std::mt19937 random(seed);
    const auto below = [&](unsigned count) { return int(random() % count); };
    Restart(Disk::Wiped);
    copies.clear();
    for (const char* user : kUsers) {
      if (below(3) > 0) copies[user] = fmt::format("Coins: 0\nMarketOperationVersion: {}", below(8));
    }
    std::string story;
    int purchases = 0;
    for (int steps = 4 + below(14); steps > 0; --steps) {
      const int step = below(10);
      if (step < 3 && purchases < 9) {
        story += fmt::format(" buy {:o},", 1 << 3 * purchases);
        Buy(1 << 3 * purchases++);
      } else if (step < 5 && !phone.signIn->user.isAuthenticated) {
        const char* user = kUsers[below(2)];
        story += fmt::format(" sign in as {},", user);
        SignIn(user);
      } else if (step < 8) {
        story += " meet the server,";
        Compare();
      } else if (step == 8) {
        story += " lose the link,";
        isOnline = false;
      } else {
        const bool isKilled = below(2) == 0;
        story += isKilled ? " be killed," : " end,";
        End(isKilled);
      }

      std::vector<int> balances{Wallet().Coins()};
      for (const auto& [user, copy] : copies) {
        if (!copy.empty()) balances.push_back(std::stoi(copy.substr(copy.find("Coins: ") + 7)));
      }
      for (int digit = 0; digit < purchases; ++digit) {
        int most = 0;
        for (int balance : balances) most = std::max(most, balance >> 3 * digit & 7);
        ASSERT_EQ(most, 1) << "purchase " << digit << " in one wallet, after" << story << " seed " << seed;
      }
    }
  }
}

// Older releases did not note the owner. They kept apart what was bought before any server had answered.
TEST_F(SigningInAndOut, AWalletOfAnOlderReleaseFindsItsOwner) {
  const struct {
    int isApart;
    std::string replaced;
    int coins;
  } cases[] = {{0, "", 200}, {1, "", 300}, {1, "Coins: 40", 260}};
  for (const auto& [isApart, replaced, coins] : cases) {
    Restart(Disk::Wiped);
    Preferences::SetInt("Coins", 100);
    Preferences::SetInt("MarketOperationversion", 3);
    Preferences::SetInt("WalletApart", isApart);
    Preferences::SetText("WalletToReplace", replaced);
    Restart();
    Wallet().CompareWithServer("Coins: 200\nMarketOperationVersion: 5");
    EXPECT_EQ(Wallet().Coins(), coins);
  }
}

}  // namespace

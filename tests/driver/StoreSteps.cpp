// The wallet, the store's windows for the sweep, and a second run of the program on what the first has stored.

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>

#include "core/settings/OnlineSettings.h"
#include "core/settings/OptionsStorage.h"
#include "driver/GameSteps.h"
#include "driver/Sweep.h"
#include "engine/platform/Folders.h"
#include "engine/platform/Preferences.h"
#include "net/Multiplayer.h"
#include "player/Player.h"
#include "skins/SkinHelper.h"
#include "windows/store/FreeCoinsWnd.h"
#include "windows/store/SkinListWnd.h"
#include "windows/store/SkinPreviewWnd.h"
#include "windows/store/StoreWnd.h"

using Journey::Words;
namespace fs = std::filesystem;

namespace {

// ---- The next start ----

std::string nextJourney;

int RunThisProgram(std::vector<std::string> words) {
  words.insert(words.begin(), fs::read_symlink("/proc/self/exe"));
  std::vector<char*> pointers;
  for (std::string& word : words) pointers.push_back(word.data());
  pointers.push_back(nullptr);
  pid_t process = 0;
  int status = -1;
  if (posix_spawn(&process, pointers[0], nullptr, nullptr, pointers.data(), environ) == 0) waitpid(process, &status, 0);
  return status;
}

// This run holds the lock of its data folder, so the next one gets a copy.
void StartAgain(Words& words) {
  if (nextJourney.empty()) throw Journey::NotPossibleError("No step was given for the next start");
  Preferences::Flush();
  Multiplayer::Instance().Disconnect();  // the last wallet still leaves
  const fs::path data = Folders::Persistent().string() + "-next", journey = data / "journey.txt";
  fs::copy(Folders::Persistent(), data, fs::copy_options::recursive);
  if (words.Take("without the preferences") && !fs::remove(data / "preferences.txt")) throw IoError("There are none");
  std::ofstream(journey) << std::exchange(nextJourney, "");
  const int status = RunThisProgram({"--journey", journey, "--data", data, "--pictures", Journey::PictureFolder(),
                                     "--online", "rooms=" + OnlineSettings::Get(OnlineSettings::Rooms), "--online",
                                     "web=" + OnlineSettings::Get(OnlineSettings::Web)});
  Folders::DeleteTree(data);
  if (status != 0) throw InvalidOperationError("The next start went wrong");
}

// ---- The sweep ----

std::string nameBefore;
int coinsBefore = 0;

void PrepareTheStore() {
  StoreService& store = StoreService::Instance();
  nameBefore = OptionsStorage::PlayerName();
  coinsBefore = store.Wallet().Coins();
  OptionsStorage::PlayerName.Set("Wilhelmina");
  store.Wallet().SetCoins(1234567);
  if (store.IsInitialized() && store.Initialised()) return;
  store.Init();
  Journey::RunUntil([&] { return store.IsConfigLoaded(); }, "No price list came");
  store.RestorePurchaseRoutine();
  store.InitBillerInternal();
  Journey::RunUntil([&] { return store.IsInitialized() && store.Initialised(); }, "The store did not open");
}

void AddState(std::string name, std::function<void()> show) {
  const auto prepareAndShow = [show] {
    PrepareTheStore();
    show();
    Journey::RunFrames(2);
  };
  const auto undo = [] {
    OptionsStorage::PlayerName.Set(nameBefore);
    Account::Instance().SetCoins(coinsBefore);
  };
  Sweep::Add(std::move(name), prepareAndShow, {.undo = undo});
}

void AddWindows() {
  AddState("StoreWnd", [] { Window::Make<StoreWnd>().SetEnabledState(true, true); });
  AddState("StoreWnd-coins",
           [] { Window::Make<StoreWnd>(StoreWnd::StoreTypeEnum::Coins).SetEnabledState(true, false); });
  AddState("FreeCoinsWnd", [] { Window::Make<FreeCoinsWnd>().Show(); });
  AddState("SkinListWnd", [] { Window::Make<SkinListWnd>().Show("", false); });
  AddState("SkinListWnd-locked", [] { Window::Make<SkinListWnd>().Show("medieval", false); });
  AddState("SkinPreviewWnd", [] {
    auto& preview = Window::Make<SkinPreviewWnd>();
    preview.Init(1, 1);
    preview.Show();
  });
  AddState("BuyItemWnd", [] {
    auto& dialog = Window::Make<BuyItemWnd>();
    dialog.Init(*StoreService::Instance().GetItem("resurrections"));
    dialog.Show();
  });
  AddState("BuyItemWnd-coins", [] {
    auto& dialog = Window::Make<BuyItemWnd>();
    dialog.Init(Term("Store_NOT_ENOUGHT_COINS_TITLE"), Term("Store_NeedXCoins", 12345), "coins3",
                BuyItemWnd::DialogType::MoreCoins);
    dialog.Show();
  });
}

const Journey::Steps kSteps([] {
  Journey::AddStep("next start:", [](Words& words) { nextJourney += words.Rest() + "\n"; });
  Journey::AddStep("feel a blow", [](Words&) { ThePlayer().NotifyPlayerDamaged.Raise(); });
  Journey::AddStep("start again", StartAgain);
  Journey::AddStep("be a customer with", [](Words& words) {
    OptionsStorage::PlayerName.Set("Customer");
    Account::Instance().SetCoins(words.NextInt());
    words.Take("coins");
  });

  Journey::AddValue("wallet coins", [](Words&) { return Account::Instance().Coins(); });
  Journey::AddValue("wallet version", [](Words&) { return Account::Instance().MarketOperationVersion(); });
  Journey::AddValue("owns", [](Words& words) { return Account::Instance().IsItemAlreadyBought(words.Next()); });
  Journey::AddValue("has the compass", [](Words&) { return Account::Instance().IsCompassUnlocked(); });
  Journey::AddValue("gets ads", [](Words&) { return OptionsStorage::ShowAds(); });
  Journey::AddValue("worn skin", [](Words&) { return SkinHelper::GetSkin(OptionsStorage::Skin()).Id; });
  Journey::AddValue("exported pictures", [](Words&) {
    return std::distance(fs::directory_iterator(Folders::Pictures()), fs::directory_iterator());
  });
  AddWindows();
});

}  // namespace

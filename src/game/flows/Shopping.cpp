#include "game/flows/Shopping.h"

#include "game/Game.h"
#include "player/Player.h"
#include "store/Account.h"

void Shopping::OnCreated() {
  if (!Globals::IsSurvival()) return;
  Listen(Account::Instance().ResourcePurchased, [this](const ItemStack& stack) { OnResourcesPurchased(stack); });
}

// ---- What was bought ----

void Shopping::OnResourcesPurchased(const ItemStack& stack) {
  _game.Player().Inventory().AddOrDrop(stack);
  if (!_saving.IsRunning()) _saving = Start(SaveAfterLastStack());
}

Routine Shopping::SaveAfterLastStack() {
  co_await EndOfFrame();
  _game.SaveNow();
}

// What the pages of the store have in common: the player's coins in the title strip, a list that is dimmed while
// something is awaited, and dialogs that hide with the page. Back always works.
#pragma once

#include <vector>

#include "store/StoreService.h"
#include "windows/base/Dialogs.h"
#include "windows/base/Loader.h"

class WalletPage : public Window, protected Dialogs {
 protected:
  enum class State {
    Ready,
    Dimmed,   // the controls are off
    Loading,  // and the loader turns
  };

  explicit WalletPage(StoreService& store) : _store(store) {}

  // Its content is layers, for the list.
  PageUi BuildPage(const Ui& ui, Caption title);
  // A button outside the list that works only while the page is Ready.
  Ui AddControl(const Ui& control) { return _controls.emplace_back(control); }
  void SetState(State state);

  // The click of a touch, which also tells a room that the player is still there.
  static void Acknowledge();

  // Kinds that override one of these call it from theirs.
  void OnShown() override;
  void OnHidden() override { HideDialogs(); }

  StoreService& _store;

 private:
  Control<CoinCounter> _coins;
  Ui _veil;
  Control<Loader> _loader;
  std::vector<Ui> _controls;
};

#include "windows/store/WalletPage.h"

#include "core/Audio.h"
#include "engine/interface/Panel.h"
#include "net/Multiplayer.h"

PageUi WalletPage::BuildPage(const Ui& ui, Caption title) {
  constexpr int kOverTheList = 1;
  PageUi page = ui.Page(std::move(title));
  _coins = page.corner.Coins();
  const Ui room = page.content.Layers("Room").Flex();
  page.content = room.Layers("List");
  _veil = room.Layers("Veil").Frame("inset").Hide();
  _veil.Add<Panel>(kOverTheList).GetWidget().SetTakesTouches(true);
  _loader = Loader::AddTo(_veil);
  return page;
}

void WalletPage::SetState(State state) {
  _veil.SetShown(state != State::Ready);
  if (_loader->Enabled() != (state == State::Loading)) _loader->SetEnabled(state == State::Loading);
  for (const Ui& control : _controls) control.SetUsable(state == State::Ready);
}

void WalletPage::Acknowledge() {
  Audio::PlayButtonClick();
  Multiplayer::Instance().SetUserActive();
}

void WalletPage::OnShown() {
  SetState(State::Ready);
  _coins->SetAmountWithoutPulse(_store.Wallet().Coins());
  ListenWhileShown(_store.Wallet().CoinsValueChanged, [this](int coins) { _coins->SetAmount(coins); });
}

// A locked skin from near: a figure that the player turns by dragging, its name and its price. Both buttons hide it;
// the back key does nothing.
#pragma once

#include "skins/SkinPack.h"
#include "store/StoreService.h"
#include "ui/Window.h"
#include "windows/base/PlayerIcon.h"
#include "windows/store/OfferParts.h"

class SkinPreviewWnd : public Window {
 public:
  explicit SkinPreviewWnd(StoreService& store = StoreService::Instance()) : _store(store) {}

  void Init(int skinIndx, int skinPackIndx);
  Event<> Closed;  // before the purchase is asked for

  void OnBack() override {}

 protected:
  void Build(Ui ui) override;

 private:
  void OnClose();

  StoreService& _store;
  const Skin* _skin = nullptr;
  OfferCard _card;
  Control<PlayerIcon> _playerIcon;
};

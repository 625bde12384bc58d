// The purchase dialog: one item with its price, or a message that something is lacking, with the way to get it.
//
//   BuyItemWnd& dialog = Window::Make<BuyItemWnd>();
//   dialog.Init(title, message, "gold_small_pack", BuyItemWnd::DialogType::MoreResources);
//   dialog.Show();
//   if (co_await Next(dialog.Closed) == BuyItemWnd::Result::BuyItem) OpenStore();
//
// Each of its buttons hides it. The back key closes only the message about resources.
#pragma once

#include "store/StoreService.h"
#include "ui/Window.h"
#include "windows/store/OfferParts.h"

class BuyItemWnd : public Window {
 public:
  enum class Result { Close, BuyItem };
  enum class DialogType {
    MoreCoins,      // has only the button that leads to them
    MoreResources,  // has Buy and Close
  };

  explicit BuyItemWnd(StoreService& store = StoreService::Instance()) : _store(store) {}

  void Init(const StoreItem& item);
  void Init(Caption title, Caption message, std::string_view spriteName, DialogType type);
  bool IsDialog() const { return !_item; }  // a message

  bool Enabled() const { return IsShown(); }
  void SetEnabled(bool enabled) { enabled ? Show() : Hide(); }

  void OnClose(Result result);
  Event<Result> Closed;                // after the purchase was asked for; StoreService tells how that ends
  Event<DialogType> DialogBuyPressed;  // of a message, before Closed

  void OnBack() override;

 protected:
  void Build(Ui ui) override;

 private:
  void Fill(Caption name, Caption description, std::string_view spriteName);
  void OnBuyBtnClicked();

  StoreService& _store;
  const StoreItem* _item = nullptr;
  DialogType _previewDialogType = DialogType::MoreCoins;
  OfferCard _card;
  Ui _itemIcon, _buyBtn, _buyMoreCoinsBtn, _closeBtn;
};

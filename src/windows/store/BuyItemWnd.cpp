/*
 * One card serves for a store item and for a plain message, told apart by whether _item is set.
 * Init chooses the mode before a showing, and Fill shows or hides the card's parts to suit.
 */
#include "windows/store/BuyItemWnd.h"

void BuyItemWnd::Build(Ui ui) {
  _card = OfferCard::AddTo(ui, Theme::OfferPicture);
  _itemIcon = _card.picture.Icon("Icon", {}, Theme::OfferIcon);
  _buyBtn = _card.buttons.MainButton("Buy", Term("Store_BUY"), [this] { OnBuyBtnClicked(); });
  _buyMoreCoinsBtn = _card.buttons.MainButton("MoreCoins", Term("Store_BUY_MORE_COINS"), [this] { OnBuyBtnClicked(); });
  _closeBtn = _card.buttons.Button("Close", Term("Common.Close"), [this] { OnClose(Result::Close); });
}

void BuyItemWnd::Init(const StoreItem& item) {
  // Only the address is kept, and the captions below refer to the item as well, so it must outlive
  // its use here.
  _item = &item;
  _card.price.Set(Verbatim(item.Price));
  _card.price["Currency"].SetPicture(item.IsGameMarketItem() ? "coins_icon" : "dollar");
  const Caption description = item.Description().empty() ? Caption() : Computed([&item] { return item.Description(); });
  Fill(NameOf(item), description, item.Id);
}

void BuyItemWnd::Init(Caption title, Caption message, std::string_view spriteName, DialogType type) {
  _item = nullptr;
  _previewDialogType = type;
  Fill(std::move(title), std::move(message), spriteName);
}

void BuyItemWnd::Fill(Caption name, Caption description, std::string_view spriteName) {
  _card.name.Set(std::move(name));
  // Tested before the next line moves the caption away.
  _card.description.SetShown(!description.IsEmpty());
  _card.description.Set(std::move(description));
  _card.price.SetShown(!IsDialog());
  _itemIcon.SetPicture(spriteName);
  // The type may be left over from an earlier message, so it counts only while there is no item.
  const bool lacksCoins = IsDialog() && _previewDialogType == DialogType::MoreCoins;
  _buyMoreCoinsBtn.SetShown(lacksCoins);
  _buyBtn.SetShown(!lacksCoins);
  _closeBtn.SetShown(!lacksCoins);
}

// A purchase that fails may show the dialog again, as a message, before this returns.
void BuyItemWnd::OnBuyBtnClicked() {
  // Hiding comes first: done after the purchase, it would take away the message that a failure has
  // just shown.
  Hide();
  _item ? _store.Purchase(*_item) : DialogBuyPressed.Raise(_previewDialogType);
  Closed.Raise(Result::BuyItem);
}

void BuyItemWnd::OnClose(Result result) {
  Hide();
  Closed.Raise(result);
}

void BuyItemWnd::OnBack() {
  if (IsDialog() && _previewDialogType == DialogType::MoreResources) OnClose(Result::Close);
}

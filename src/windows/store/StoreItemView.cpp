#include "windows/store/StoreItemView.h"

#include "windows/store/OfferParts.h"

void StoreItemView::OnCreated() {
  const Control<UIButtonAdv> tile = Ui(Object());
  Listen(tile->Clicked, [this] { Clicked.Raise(_item); });

  const Ui picture = tile.Layers("Picture").Height(Theme::WareIcon);
  picture.Icon("Glow", "glow", Theme::WareIcon + Theme::Padding);
  picture.Icon("Icon", _item.Id, Theme::WareIcon);
  tile.Heading("Name", NameOf(_item)).TextSize(Theme::BodyText).Centred().Flex();

  const bool isForCoins = _item.IsGameMarketItem();
  const std::string amount = isForCoins ? GroupedNumber(_item.Price) : _item.PriceString;
  const Ui price = AddPriceTag(tile).Height(Theme::PricePlate).Set(Verbatim(amount));
  price["Currency"].SetShown(isForCoins && _item.Price != 0);
  if (!amount.empty()) price.Frame("inset");

  if (_item.DiscountPercent <= 0) return;
  AddBadge(picture, "Bonus").At(Side::TopRight).Set(Verbatim(fmt::format("{}%\nFREE", _item.DiscountPercent)));
}

#include "windows/store/StoreItemView.h"

#include "windows/store/OfferParts.h"

void StoreItemView::OnCreated() {
  const Control<UIButtonAdv> tile = Ui(Object());
  Listen(tile->Clicked, [this] { Clicked.Raise(_item); });

  const Ui picture = tile.Layers("Picture").Height(_iconSize).Flex();
  picture.Icon("Glow", "glow", _iconSize + Theme::Padding).Over(Side::Middle);
  picture.Icon("Icon", _item.Id, _iconSize);
  tile.Heading("Name", NameOf(_item)).TextSize(Theme::BodyText).Centred().Height(2 * Theme::SmallText);

  const bool isForCoins = _item.IsGameMarketItem();
  const std::string amount = isForCoins ? GroupedNumber(_item.Price) : _item.PriceString;
  const Ui price = AddPriceTag(tile).Height(Theme::PricePlate).Set(Verbatim(amount));
  price["Currency"].SetShown(isForCoins && _item.Price != 0);
  if (!amount.empty()) price.Frame("inset");

  if (_item.DiscountPercent <= 0) return;
  AddBadge(picture, "Bonus").At(Side::TopRight).Set(Verbatim(fmt::format("{}%\nFREE", _item.DiscountPercent)));
}

/*
 * The parts are built once and refilled by Init for each skin, so GetSkin and UpdatePrice need an
 * Init before them.
 */
#include "windows/store/SkinItemView.h"

#include "windows/store/OfferParts.h"

void SkinItemView::OnCreated() {
  _tile = Ui(Object()).Padding({Theme::SmallGap * 2, Theme::Gap}).Gap(0).Gather(0.5f);
  _playerIcon = _tile.Child<PlayerIcon>("Figure", Vector2(Theme::TileFigure)).Height(Theme::TileFigure);
  _name = _tile.Heading("Name").TextSize(Theme::SmallText).Centred().Height(2 * Theme::SmallText);
  _priceField = AddPriceTag(_tile, "Price", Theme::BodyText);
  Listen(_tile->Clicked, [this] { Clicked.Raise(*this); });
}

void SkinItemView::Init(const Skin& skin, int skinPackIndex) {
  // The skin is kept by address and the name caption refers to it, so it must outlive both.
  _skin = &skin;
  _playerIcon->Init(skin.Index, skinPackIndex, true);
  _name.Set(Computed([&skin] { return skin.DisplayName(); }));
  _priceField.Set(Verbatim(skin.Price));
  UpdatePrice();
  // A reused tile may still be marked from its last skin.
  SetSelected(false);
}

void SkinItemView::UpdatePrice() {
  _priceField.SetShown(!_skin->IsUnlocked);
}

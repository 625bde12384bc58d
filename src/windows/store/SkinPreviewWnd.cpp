#include "windows/store/SkinPreviewWnd.h"

#include "skins/SkinHelper.h"

void SkinPreviewWnd::Build(Ui ui) {
  _card = OfferCard::AddTo(ui, Theme::PreviewFigure + 2 * Theme::Gap);
  _card.description.Hide();
  const Vector2 size{Theme::OfferPicture, Theme::PreviewFigure};
  _playerIcon = _card.picture.Child<PlayerIcon>("Figure", size).Size(size);
  _playerIcon->RotationByMouse(true);
  _card.buttons.MainButton("Buy", Term("Store_BUY"), [this] {
    OnClose();
    if (_skin) _store.Purchase(_skin->Id);
  });
  _card.buttons.Button("Close", Term("Common.Close"), [this] { OnClose(); });
}

void SkinPreviewWnd::Init(int skinIndx, int skinPackIndx) {
  _skin = &SkinHelper::GetSkin(SkinHelper::Packed(skinPackIndx, skinIndx));
  _card.name.Set(Computed([skin = _skin] { return skin->DisplayName(); }));
  _card.price.Set(Verbatim(_skin->Price));
  _playerIcon->Init(skinIndx, skinPackIndx, false);
}

void SkinPreviewWnd::OnClose() {
  Hide();
  Closed.Raise();
}

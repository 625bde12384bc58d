#include "world/blocks/SignTileEntity.h"

void SignTileEntity::SetTitle(std::string title) {
  _title = std::move(title);
  MarkChanged();
  TitleChanged().Raise(*this);
}

Event<const SignTileEntity&>& SignTileEntity::TitleChanged() {
  static Event<const SignTileEntity&> changed;
  return changed;
}

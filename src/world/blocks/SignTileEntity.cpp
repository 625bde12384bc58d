/*
 * Keeps a sign's text within MaxTitleBytes and announces changes through one event shared by all
 * signs.
 */
#include "world/blocks/SignTileEntity.h"

void SignTileEntity::SetTitle(std::string title) {
  Restore(std::move(title));
  MarkChanged();
  TitleChanged().Raise(*this);
}

void SignTileEntity::Restore(std::string title) {
  if (title.size() <= MaxTitleBytes) return void(_title = std::move(title));
  // If a three-byte character fills bytes 510 to 512, end steps back from 512 to 510 and drops it
  // whole.
  size_t end = MaxTitleBytes;
  while (end > 0 && (title[end] & 0xC0) == 0x80) --end;  // not within a character
  _title = title.substr(0, end);
}

Event<const SignTileEntity&>& SignTileEntity::TitleChanged() {
  static Event<const SignTileEntity&> changed;
  return changed;
}

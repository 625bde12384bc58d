/*
 * Lays out the row so that the name takes the width which the two marks leave, with the note on a
 * line below.
 */
#include "frontend/rooms/RoomListItem.h"

void RoomListItem::OnCreated() {
  const Ui row = Ui(Object()).Gap(0).Gather(0.5f);
  const Ui top = row.Row("Top").Gap(Theme::SmallGap);
  top.Line("Name").Flex();
  _readOnlySprite = top.Icon("ReadOnly", "eye", Theme::SmallIcon);
  _lockSprite = top.Icon("Lock", "lock", Theme::SmallIcon);
  _bottomLabel = row.Note("Players");
}

void RoomListItem::SetBottomText(const RoomPack& room) {
  _bottomLabel.Set(Term("RoomListItem_RATING", room.userCount, room.maxUserCount, room.rating));
}

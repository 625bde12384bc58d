// The row of one room: its name, marks for a password and for read-only, and below them its players and rating.
//
//   RoomListItem& row = *list.Tile("00000").Add<RoomListItem>();
#pragma once

#include "net/wire/Records.h"
#include "ui/Ui.h"

class RoomListItem : public ListItem {
 public:
  bool HasPassword() const { return _lockSprite.IsShown(); }
  void SetHasPassword(bool hasPassword) { _lockSprite.SetShown(hasPassword); }
  bool IsReadOnly() const { return _readOnlySprite.IsShown(); }
  void SetIsReadOnly(bool isReadOnly) { _readOnlySprite.SetShown(isReadOnly); }
  void SetBottomText(const RoomPack& room);

  void OnCreated() override;

 private:
  Ui _bottomLabel, _lockSprite, _readOnlySprite;
};

// A scrolling list of rooms that grows page by page. After a page of exactly 50 new rooms it asks for more, once, when
// the player reaches its end.
//
//   _list = RoomList::AddTo(column, "Rooms", RoomType::RoomsByRating);
//   Listen(_list->EndReached, [&](RoomType type, int count) { session.ListRooms(type, count); });
//   _list->AddItems(rooms);
#pragma once

#include <vector>

#include "frontend/rooms/BottomItemLoader.h"
#include "frontend/rooms/RoomListItem.h"

class RoomList : public Component {
 public:
  static Control<RoomList> AddTo(const Ui& column, std::string name, RoomType type);  // takes the room that is left
  explicit RoomList(RoomType type) : _type(type) {}

  RoomType Type() const { return _type; }
  bool IsEmpty() const { return _rows.Count() == 0; }

  // Hides the loading row. Rooms that are shown already are taken out of `rooms`.
  void AddItems(std::vector<RoomPack>& rooms);
  void Clear();
  void ScrollToStart() { _panel->ResetPosition(); }
  void SetLoading(bool isLoading) { _bottomItemLoader->SetEnabled(isLoading); }
  // A row that cannot be chosen, below all rooms, until the list is cleared or gains a room.
  void ShowRemark(Caption remark);

  Event<RoomType, int> EndReached;  // with the index of the first room that is wanted; the loading row is shown
  Event<const RoomPack&> RoomClicked;

  void OnCreated() override;

 private:
  void AddRow(const RoomPack& room);
  void OnBottomReached();

  const RoomType _type;
  Control<UIScrollViewAdv> _panel;
  Ui _table, _remark;
  Control<BottomItemLoader> _bottomItemLoader;
  RowPool<RoomListItem> _rows;
  bool _hasMore = false;
};

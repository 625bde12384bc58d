/*
 * Keeps pooled rows for the rooms that arrive and asks its owner for more through EndReached. A
 * full page arms _hasMore, reaching the bottom disarms it, and the owner's answer comes back
 * through AddItems.
 */
#include "frontend/rooms/RoomList.h"

#include <unordered_set>

namespace {

constexpr size_t kLongestPage = 10 * RoomsPacket::kPageSize;  // a server could send rows enough to fill the memory

}  // namespace

Control<RoomList> RoomList::AddTo(const Ui& column, std::string name, RoomType type) {
  return column.ScrollColumn(std::move(name)).Inset().Flex().Add<RoomList>(type);
}

void RoomList::OnCreated() {
  _panel = Ui(Object());
  _table = _panel.Column("Table").Gap(Theme::SmallGap).Hide();
  _remark = _panel.Heading("Remark").Centred().Tint(Theme::Dim).Height(Theme::Control).Hide();
  _bottomItemLoader = BottomItemLoader::AddTo(_panel);
  _rows = RowPool<RoomListItem>(
      [this](const std::string& name) -> RoomListItem& { return *_table.Tile("00" + name).Add<RoomListItem>(); });
  Listen(_panel->BottomReached, [this] { OnBottomReached(); });
}

void RoomList::AddItems(std::vector<RoomPack>& rooms) {
  SetLoading(false);
  std::unordered_set<int32_t> shown;
  for (size_t row = 0; row < _rows.Count(); row++) shown.insert(_rows[row].GetValue<RoomPack>()->id);
  // The caller's vector shrinks too, so it can tell whether anything new came. A page of 50 with 2
  // rooms already shown leaves 48 and does not arm the next request.
  std::erase_if(rooms, [&](const RoomPack& room) { return shown.contains(room.id); });
  if (rooms.size() > kLongestPage) rooms.resize(kLongestPage);

  for (const RoomPack& room : rooms) AddRow(room);
  if (rooms.size() == RoomsPacket::kPageSize) _hasMore = true;
}

void RoomList::AddRow(const RoomPack& room) {
  _table.Show();
  _remark.Hide();
  // Rows come from a pool and may have shown another room, so both marks are set even when they
  // are off.
  RoomListItem& row = _rows.Get();
  row.SetText(Verbatim(room.name));
  row.SetHasPassword(room.hasPassword);
  row.SetIsReadOnly(room.isReadOnly && _type != RoomType::RoomsReadOnly);  // there all of them are
  row.SetBottomText(room);
  row.SetValue(room);
  row.OnClick([this](ListItem& clicked) { RoomClicked.Raise(*clicked.GetValue<RoomPack>()); });
}

void RoomList::Clear() {
  _rows.PutAllBack();
  _table.Hide();
  _remark.Hide();
  _hasMore = false;
  ScrollToStart();
}

void RoomList::ShowRemark(Caption remark) {
  _remark.Set(std::move(remark)).Show();
}

void RoomList::OnBottomReached() {
  // Disarmed before asking, so further scrolling at the end sends no second request. With 50 rows
  // the next page starts at index 50.
  if (!std::exchange(_hasMore, false)) return;
  SetLoading(true);
  EndReached.Raise(_type, int(_rows.Count()));
}

// A row of a list: it shows a text, reports clicks, and carries a value for its owner. It sits on a button, which
// Ui::Item makes; a kind of one's own is added to any: `list.Tile("Room").Add<RoomListItem>()`.
#pragma once

#include <any>
#include <functional>
#include <string>
#include <vector>

#include "engine/Maths.h"
#include "engine/scene/Component.h"
#include "ui/Caption.h"

class UIButtonAdv;
class UIScrollViewAdv;

class ListItem : public Component {
 public:
  std::string Text() const;
  void SetText(Caption caption);
  Color TextColor() const;
  void SetTextColor(Color color);
  bool Enabled() const;  // whether it is shown
  void SetEnabled(bool enabled);
  void EnableBackground(bool enabled);
  UIButtonAdv& Button() const;
  UIScrollViewAdv* DragScrollView() const;  // the list around it, if any
  // For a row outside a column: as wide as the anchor.
  void SetAnchor(SceneObject& anchor);

  // The handler hears until the row goes back to its pool.
  void OnClick(std::function<void(ListItem&)> handler);

  void SetValue(std::any value) { _value = std::move(value); }
  // None when the value is of another type.
  template <typename T = std::string>
  const T* GetValue() const {
    return std::any_cast<T>(&_value);
  }

  virtual void OnGetFromPool();
  virtual void OnPutToPool();

 private:
  std::any _value;
  std::vector<Subscription> _clicks;
};

class ListImageItem : public ListItem {
 public:
  const std::string& SpriteName() const { return _spriteName; }  // as it was last set
  void SetSprite(std::string name);

 private:
  std::string _spriteName;
};

// The rows of one list, used again and again in the order in which they stand.
//
//   _rows = RowPool<ListItem>([list](std::string name) -> ListItem& { return *list.Item(name); });
//   _rows.PutAllBack();
//   for (const Room& room : rooms) _rows.Get().SetText(Verbatim(room.name));
template <typename Row>
class RowPool {
 public:
  RowPool() = default;
  // Rows are named "000", "001" and so on.
  explicit RowPool(std::function<Row&(std::string name)> make) : _make(std::move(make)) {}

  Row& Get() {
    if (_used == _rows.size()) _rows.emplace_back(_make(fmt::format("{:03}", _used)));
    Row& row = *_rows[_used++];
    row.OnGetFromPool();
    return row;
  }
  void PutAllBack() {
    while (_used > 0) _rows[--_used]->OnPutToPool();
  }

  size_t Count() const { return _used; }
  Row& operator[](size_t index) const { return *_rows[index]; }

 private:
  std::function<Row&(std::string)> _make;
  std::vector<Handle<Row>> _rows;
  size_t _used = 0;
};

#include "windows/store/SkinPackDropDownMenu.h"

#include <algorithm>

#include "core/Audio.h"
#include "core/log/SLogger.h"
#include "skins/SkinPackSet.h"
#include "store/StoreService.h"

void SkinPackItemView::OnCreated() {
  const Control<UIButtonAdv> row = Ui(Object());
  if (_index % 2 == 1 && !row->IsChosen()) row.Tint(Theme::OtherRow);
  row.Icon("Icon", _skinPack.Id, Theme::PackIcon);
  row["Caption"].MoveToEnd();

  const auto available = std::ranges::count(_skinPack.Skins, true, &Skin::IsAvailable);
  const auto unlocked = std::ranges::count(_skinPack.Skins, true, &Skin::IsUnlocked);
  if (unlocked == available) {
    row.Icon("Check", "tick", Theme::SmallIcon);
  } else if (unlocked > 0) {
    row.Line("Count", Verbatim(fmt::format("{}/{}", unlocked, available))).TextSize(Theme::BodyText);
  }
}

void SkinPackDropDownMenu::OnCreated() {
  _list = Ui(Object());
  _icon = _list.Icon("Icon", {}, Theme::PackIcon);
  _list["Caption"].MoveToEnd();
  const Ui arrow = _list["Arrow"].MoveToEnd();

  Listen(_list->RowMade, [this](SceneObject& row, int i) { row.Add<SkinPackItemView>(*_rows[size_t(i)], i); });
  Listen(_list->Toggled, [arrow](bool isOpen) {
    if (arrow) arrow.SetPicture(isOpen ? "arrow-up" : "arrow-down");
  });
  Listen(Object().Find<UIButtonAdv>()->Clicked, Audio::PlayButtonClick);
  Listen(_list->Picked, [this](int row) {
    Audio::PlayButtonClick();
    OnItemSelected(row);
  });
}

void SkinPackDropDownMenu::Fill() {
  SLogger::Log(LogComponents::Store, "Initialized skin pack");
  _rows.clear();
  _selected = nullptr;
  std::vector<Caption> names;
  for (const SkinPack* pack : SkinPackSet::Instance().SkinPacks()) {
    const bool isEmpty = std::ranges::none_of(pack->Skins, &Skin::IsAvailable);
    if (!_store.GetItem(pack->Id) && (isEmpty || !pack->IsUnlocked())) continue;
    _rows.push_back(pack);
    names.push_back(Term("SKIN_" + pack->Id));
  }
  _list->SetItems(std::move(names));
}

void SkinPackDropDownMenu::SetSelectedItem(std::string_view id) {
  if (_rows.empty()) return;
  const auto found = std::ranges::find(_rows, id, &SkinPack::Id);
  OnItemSelected(found == _rows.end() ? 0 : int(found - _rows.begin()));
}

void SkinPackDropDownMenu::SetSelectedItemIndex(int indx) {
  SetSelectedItem(SkinPackSet::Instance().GetSkinPackAt(indx).Id);
}

int SkinPackDropDownMenu::SelectedIndex() const {
  return _selected ? SkinPackSet::Instance().GetSkinPackIndex(*_selected) : 0;
}

void SkinPackDropDownMenu::OnItemSelected(int row) {
  _selected = _rows[size_t(row)];
  _list->Close();
  _list->Choose(row);
  _icon.SetPicture(_selected->Id);
  ItemSelected.Raise(*_selected);
}

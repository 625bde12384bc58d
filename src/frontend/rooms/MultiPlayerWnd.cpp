/*
 * Shows three room lists side by side, each with its own RoomType, which ties requests to answers.
 * Refresh asks the session for the start of every list, and a list that is scrolled to its end
 * asks for more. The answers arrive through RoomListed and are sorted by type in PopulateRoomList.
 * The window leaves by Close, which reports the player's choice as a Result.
 */
#include "frontend/rooms/MultiPlayerWnd.h"

#include "core/Audio.h"
#include "core/ComponentExtensions.h"
#include "net/Multiplayer.h"
#include "services/ads/AdsManager.h"

void MultiPlayerWnd::Build(Ui ui) {
  const PageUi page = ui.Page(Term("MainMenu_MULTIPLAYER"));
  const Ui lists = page.content.Buttons("Lists").Flex();
  _lists = {BuildList(lists, "Online", "people", "MultiPlayerWnd_ONLINE_USERS", RoomType::RoomsByPlayerNumber),
            BuildList(lists, "Entrance", "eye", "MultiPlayerWnd_READONLY", RoomType::RoomsReadOnly),
            BuildList(lists, "Rating", "rating", "MultiPlayerWnd_RATING", RoomType::RoomsByRating)};
  page.bar.Button("Refresh", Term("MultiPlayerWnd_REFRESH"), [this] {
    Audio::PlayButtonClick();
    Refresh();
  });
  page.bar.Button("Search", Term("MultiPlayerWnd_SEARCH"), [this] { Close(Result::Search); });
  page.bar.MainButton("Upload", Term("MultiPlayerWnd_UPLOAD"), [this] { Close(Result::Upload); });

  Listen(_session.RoomListed, [this](RoomType type, std::vector<RoomPack>& rooms) { PopulateRoomList(rooms, type); });
  // Of an empty list this is all that the session tells, and it does not say which list it was.
  Listen(_session.SearchRoomListed, [this](const std::vector<RoomPack>&) {
    for (const Control<RoomList>& list : _lists) {
      list->SetLoading(false);
      // A list that already has rooms keeps them and gets no remark.
      if (list->IsEmpty()) list->ShowRemark(Term("SearchWnd_NORESULTS"));
    }
  });
}

Control<RoomList> MultiPlayerWnd::BuildList(const Ui& row, const char* name, const char* icon, const char* title,
                                            RoomType type) {
  const Ui column = row.Column(name).Gap(Theme::SmallGap);
  const Ui head = column.Row("Head").Height(Theme::Knob).Gather(0.5f);
  head.Icon("Icon", icon, Theme::SmallIcon);
  head.Heading("Title", Term(title)).Hug();

  const Control<RoomList> list = RoomList::AddTo(column, "Rooms", type);
  // Passes on the list's count, where Refresh passes 0 to begin from the start.
  Listen(list->EndReached, [this](RoomType wanted, int count) { _session.ListRooms(wanted, count); });
  Listen(list->RoomClicked, [this](const RoomPack& room) {
    // Raised before closing, so that the room is known by the time Closed reports Join.
    RoomSelected.Raise(room);
    Close(Result::Join);
  });
  return list;
}

void MultiPlayerWnd::OnShown() {
  ComponentExtensions::DelayedStart(
      *this, [] { AdsManager::ShowBannerAd(LocationType::MultiplayerSelectMap); }, 0.5f);
}

void MultiPlayerWnd::Close(Result result) {
  // For an upload the window stays open while the listeners act on the result; for the others it
  // is already hidden when they hear of it.
  if (result != Result::Upload) Hide();
  Closed.Raise(result);
}

// ---- The lists ----

void MultiPlayerWnd::Refresh() {
  // Emptied before asking, since answers are added to whatever a list holds and would otherwise
  // follow the old rooms.
  ClearLists();
  for (const Control<RoomList>& list : _lists) _session.ListRooms(list->Type(), 0);
}

void MultiPlayerWnd::PopulateRoomList(std::vector<RoomPack>& rooms, RoomType type) {
  for (const Control<RoomList>& list : _lists) {
    // The three types differ, so a page of rooms ends up in one list only.
    if (list->Type() == type) list->AddItems(rooms);
  }
}

void MultiPlayerWnd::ClearLists() {
  for (const Control<RoomList>& list : _lists) {
    list->Clear();
    // Shows that an answer is awaited; if no rooms come, the SearchRoomListed listener turns it
    // off.
    list->SetLoading(true);
  }
}

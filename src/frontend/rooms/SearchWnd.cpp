/*
 * Shows search results page by page. Closing stores the text, Search asks for the first page, and
 * the list's EndReached asks for later ones. The subscription in _nextPage lives from a request to
 * its answer, so pages that come after clearing or hiding are dropped.
 */
#include "frontend/rooms/SearchWnd.h"

#include <algorithm>

#include "core/Audio.h"
#include "core/settings/Constants.h"
#include "net/Multiplayer.h"
#include "services/ads/AdsManager.h"

void SearchWnd::Build(Ui ui) {
  HideOnClose = false;
  const PageUi page = ui.Page({});
  _title = page.title;
  page.back.Set(Cancel());
  const Ui question = page.content.Row("Question");
  _input = question.Field("Input", Term("MainMenu_ROOMNAME"));
  _okButton = question.MainButton("Ok", {});

  const Ui found = page.content.Column("Found").Gap(Theme::SmallGap).Flex();
  found.Heading("Heading", Term("SearchWnd_SEARCH_RESULTS")).Centred();
  _results = RoomList::AddTo(found, "Rooms", RoomType::RoomsSearch);
  Listen(_results->EndReached, [this](RoomType, int count) { AskForPage(count); });
  Listen(_results->RoomClicked, [this](const RoomPack& room) {
    Audio::PlayButtonClick();
    Hide();
    ItemSelected.Raise(room);
  });
}

void SearchWnd::Open() {
  const Caption search = Term("MainMenu_SEARCH");
  Show(search, {}, "", search, Cancel(), {.maxChars = Constants::InputMaxLengths::RoomName});
  ClearLists();
}

void SearchWnd::OnShown() {
  AdsManager::ShowBannerAd(LocationType::SearchWorld);
}

void SearchWnd::OnClosed(Result result) {
  // Later pages use this stored text and not the field, so typing between two pages does not mix
  // two searches.
  _lastSearchText = _input->Text();
  _input->Deselect();  // the screen's keyboard would cover the results
  InputWnd::OnClosed(result);
}

// ---- The results ----

void SearchWnd::Search() {
  ClearLists();
  _results->SetLoading(true);
  AskForPage(0);
}

void SearchWnd::AskForPage(int fromIndex) {
  // Subscribed before the request is sent; the assignment replaces the subscription of an earlier
  // request.
  _nextPage = _session.SearchRoomListed.Subscribe([this](std::vector<RoomPack>& rooms) { AppendItems(rooms); });
  _session.RoomSearch(_lastSearchText, fromIndex);
}

void SearchWnd::AppendItems(std::vector<RoomPack>& rooms) {
  _nextPage.End();
  AddItems(rooms);
}

void SearchWnd::AddItems(std::vector<RoomPack>& rooms) {
  // Sorts within this page only; being stable, it keeps the server's order among rooms that
  // compare equal.
  std::ranges::stable_sort(rooms, RoomComparatorByName{_lastSearchText});
  _results->AddItems(rooms);
  if (rooms.empty()) _results->ShowRemark(Term("SearchWnd_NORESULTS"));
  _results->ScrollToStart();
}

void SearchWnd::ClearLists() {
  _nextPage.End();
  _results->Clear();
  _results->SetLoading(false);
}

// Finds rooms by a part of their name. It stays open when it "closes": its owner judges the text, and then lets it
// search or hides it.
//
//   search.Open();
//   const auto [button, text] = co_await Next(search.Closed);     // Search is the left button, Cancel the right one
//   search.Search();
#pragma once

#include "frontend/rooms/RoomList.h"
#include "windows/base/InputWnd.h"

class Multiplayer;

class SearchWnd : public InputWnd {
 public:
  explicit SearchWnd(Multiplayer& session) : _session(session) {}

  void Open();    // with an empty field and no results
  void Search();  // for the text with which it closed last, in place of the results that it shows
  // A page of results: the earlier the text stands in a name, the higher that room.
  void AddItems(std::vector<RoomPack>& rooms);
  void ClearLists();

  Event<const RoomPack&> ItemSelected;  // hidden by then

 protected:
  void Build(Ui ui) override;
  void OnShown() override;
  void OnHidden() override { _nextPage.End(); }
  void OnClosed(Result result) override;
  void OnBannerCoverShowenChanged(bool) override {}  // a page needs no shrinking: its list gives way

 private:
  void AskForPage(int fromIndex);
  void AppendItems(std::vector<RoomPack>& rooms);

  Multiplayer& _session;
  Control<RoomList> _results;
  std::string _lastSearchText;
  Subscription _nextPage;
};

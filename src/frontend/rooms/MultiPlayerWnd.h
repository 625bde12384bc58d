// The rooms of the server in three lists: by players online, those that are only to look at, and by rating.
//
//   rooms.Show();
//   rooms.Refresh();
//   const MultiPlayerWnd::Result result = co_await Next(rooms.Closed);
#pragma once

#include <array>

#include "frontend/rooms/RoomList.h"
#include "ui/Window.h"

class Multiplayer;

class MultiPlayerWnd : public Window {
 public:
  enum class Result { Cancel, Upload, Search, Join };
  explicit MultiPlayerWnd(Multiplayer& session) : _session(session) {}

  // Empties the lists and asks for the first page of each. The player must be logged in.
  void Refresh();
  // Pages that the session receives come here by themselves. Those of a search are ignored.
  void PopulateRoomList(std::vector<RoomPack>& rooms, RoomType type);
  void ClearLists();  // and shows their loading rows

  void Close() { Close(Result::Cancel); }
  void OnBack() override { Close(); }
  Event<const RoomPack&> RoomSelected;  // before Closed(Join)
  Event<Result> Closed;                 // hidden by then, but for Upload

 protected:
  void Build(Ui ui) override;
  void OnShown() override;

 private:
  Control<RoomList> BuildList(const Ui& row, const char* name, const char* icon, const char* title, RoomType type);
  void Close(Result result);

  Multiplayer& _session;
  std::array<Control<RoomList>, 3> _lists;
};

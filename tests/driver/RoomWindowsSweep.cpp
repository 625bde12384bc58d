#include "driver/Sweep.h"
#include "frontend/rooms/CreateRoomWnd.h"
#include "frontend/rooms/MultiPlayerWnd.h"
#include "frontend/rooms/SearchWnd.h"
#include "net/Multiplayer.h"

namespace {

constexpr const char* kNames[] = {"Harbour town", "WWWWWWWWWWWWWWWW", "Sky castle", "Our farm", "The great maze",
                                  "Hut",          "Tree houses",      "Old mine"};

std::vector<RoomPack> SampleRooms(size_t count = std::size(kNames)) {
  std::vector<RoomPack> rooms;
  for (int i = 0; i < int(count); i++) {
    rooms.push_back({.id = i,
                     .name = kNames[i],
                     .hasPassword = i % 3 == 1,
                     .userCount = int16_t(20 - 2 * i),
                     .maxUserCount = 20,
                     .rating = i == 1 ? -123456 : 90 - 11 * i,
                     .isReadOnly = i % 2 == 1});
  }
  return rooms;
}

void ShowRooms() {
  MultiPlayerWnd& window = Window::Make<MultiPlayerWnd>(Multiplayer::Instance());
  window.Show();
  window.ClearLists();
  std::vector<RoomPack> many = SampleRooms(), few = SampleRooms(2);
  window.PopulateRoomList(many, RoomType::RoomsByPlayerNumber);
  window.PopulateRoomList(few, RoomType::RoomsReadOnly);
}

void ShowResults(std::vector<RoomPack> rooms) {
  SearchWnd& window = Window::Make<SearchWnd>(Multiplayer::Instance());
  window.Open();
  window.AddItems(rooms);
}

void ShowForm() {
  std::vector<SavedGame> worlds;
  for (const char* name : kNames) worlds.emplace_back(std::filesystem::path("nowhere") / name, name);
  CreateRoomWnd& window = Window::Make<CreateRoomWnd>();
  window.SelectedItemGame = worlds[1];
  window.Show(worlds);
}

const Journey::Steps kWindows([] {
  Sweep::Add("MultiPlayerWnd", ShowRooms);
  Sweep::Add("SearchWnd", [] { ShowResults(SampleRooms()); });
  Sweep::Add("SearchWnd-nothing", [] { ShowResults({}); });
  Sweep::Add("CreateRoomWnd", ShowForm);
  Sweep::Add("CreateRoomWnd-worlds", [] {
    ShowForm();
    Journey::Do("press CreateRoomWnd/World");
  });
});

}  // namespace

// From the multiplayer button into a room: logging in, the lists, the search, opening a room of one's own or joining
// somebody's, and the way of its world to the server or from it.
//
// A refusal is told, and leads back to the window in which the player can mend it. A lost connection, at whatever step,
// is told and leads to the main buttons; so is a request that has no answer after 30 seconds.
#pragma once

#include <functional>
#include <optional>

#include "frontend/rooms/CreateRoomWnd.h"
#include "frontend/rooms/MultiPlayerWnd.h"
#include "frontend/rooms/SearchWnd.h"

class FileHelper;
class GameLauncher;
class MainMenu;
class MenuPrompts;

class RoomFlow : public Component {
 public:
  RoomFlow(MainMenu& menu, MenuPrompts& prompts, GameLauncher& launcher);

  void OnCreated() override;

 private:
  template <typename A, typename B>
  Wait ServersAnswer(const Answer<A>& yes, const Answer<B>& no);
  Routine LoseConnectionUnless(std::function<bool()> isAnswered);

  Routine Connect();
  Routine OfferUpdate(bool isRequired, std::string words);
  Routine LogIn();

  void ShowRooms();
  void ShowRoomsAfresh();
  Routine ChooseRoom();
  Routine SearchRoom();

  Routine CreateRoom();
  Routine CompressAndUploadMap(SavedGame game, std::string uploadToken);

  Routine JoinRoom(RoomPack room);
  Routine LoadMultiplayerMap(RoomPack room);

  Routine TellThenShowRooms(Caption error, Caption title);
  Routine TellThenReturnToMainMenu(Caption error, Caption title = Term("Constants.Errors.Error"));
  void OnConnectionLost();
  void ReturnToMainMenu();
  void Abandon();
  void Stop();

  MainMenu& _menu;
  MenuPrompts& _prompts;
  GameLauncher& _launcher;
  Multiplayer& _session;
  Handle<FileHelper> _files;
  Handle<MultiPlayerWnd> _rooms;
  Handle<SearchWnd> _search;
  Handle<CreateRoomWnd> _createRoom;
  std::optional<SavedGame> _worldToUpload;  // chosen in the list of worlds
  Subscription _connectionLost;             // for as long as the player is in this flow
  bool _hasAskedForRooms = false;           // since the login
};

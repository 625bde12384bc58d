/*
 * Runs a visit to the multiplayer server as a chain of routines that start one another:
 * connecting, version check, login, the room lists, and then a room that is joined or created. A
 * step subscribes to its possible outcomes before it sends its request, so an outcome that comes
 * at once is not missed. The subscription in _connectionLost doubles as the mark that a visit is
 * going on. The ways back to the main buttons pass through Stop, which ends the routines and file
 * transfers; Abandon also hangs up.
 */
#include "frontend/rooms/RoomFlow.h"

#include "core/Audio.h"
#include "core/settings/Constants.h"
#include "core/settings/OptionsStorage.h"
#include "core/text/StringUtils.h"
#include "core/text/WorldName.h"
#include "frontend/menu/GameLauncher.h"
#include "frontend/menu/MainMenu.h"
#include "frontend/menu/MenuPrompts.h"
#include "net/Multiplayer.h"
#include "services/platform/PlatformServices.h"
#include "services/reports/AnalyticsWrapper.h"
#include "storage/archives/FileHelper.h"
#include "store/StoreService.h"

using Button = DefaultWnd::Result;
using Fade = MainMenu::Fade;

namespace {

// On the loading bar.
constexpr int kPackedProgress = 5, kDownloadedProgress = 30, kLastUnpackingProgress = 20;

constexpr float kSecondsToAnswer = 30;

// A step ends with one of two events.
template <typename A, typename B>
Wait Either(const Answer<A>& a, const Answer<B>& b) {
  return Until([&] { return a.IsGiven() || b.IsGiven(); });
}

// The server's own words, or ours for its code.
Caption Reason(const std::tuple<int8_t, std::string>& refusal, std::string (*ofCode)(int8_t)) {
  const auto& [code, words] = refusal;
  return Verbatim(words.empty() ? ofCode(code) : words);
}

void CountStart(const char* how) {
  AnalyticsWrapper::LogEventWithParameters("StartMultiPlayer", {{"StartGame", how}});
}

}  // namespace

RoomFlow::RoomFlow(MainMenu& menu, MenuPrompts& prompts, GameLauncher& launcher)
    : _menu(menu), _prompts(prompts), _launcher(launcher), _session(Multiplayer::Instance()) {}

void RoomFlow::OnCreated() {
  _files = Object().Add<FileHelper>();
  Listen(_prompts.MultiplayerEntered, [this](const std::optional<SavedGame>& worldToUpload) {
    // Set on each entry, also to nothing, so that LogIn does not offer a world from an earlier
    // visit again.
    _worldToUpload = worldToUpload;
    Start(Connect());
  });
  Listen(_files->UploadProgressChanged, [this](int progress) { _launcher.SetProgress(progress); });
  Listen(_launcher.Cancelled, [this] { Stop(); });
  // ReturnToMainMenu ends the subscription but keeps the connection, so outside a visit nothing is
  // hung up here.
  Listen(_menu.ClosingAllWindows, [this] { _connectionLost ? Abandon() : Stop(); });
}

// ---- Waiting for the server ----

// The spinner has no button, and a server may answer pings and nothing else.
template <typename A, typename B>
Wait RoomFlow::ServersAnswer(const Answer<A>& yes, const Answer<B>& no) {
  // The watch runs beside the step and copies its answers, since it sleeps on after the step has
  // ended. With an answer after 5 seconds the step goes on at once, and the watch wakes at 30,
  // finds it given and does nothing.
  Start(LoseConnectionUnless([yes, no] { return yes.IsGiven() || no.IsGiven(); }));
  return Either(yes, no);
}

Routine RoomFlow::LoseConnectionUnless(std::function<bool()> isAnswered) {
  co_await Seconds(kSecondsToAnswer);
  if (!isAnswered()) OnConnectionLost();
}

// ---- Logging in ----

Routine RoomFlow::Connect() {
  StoreService::Instance().StopRestoringPurchases();  // it would log in too, and hang up when its patience ends
  _connectionLost = _session.ConnectionLost.Subscribe([this] { OnConnectionLost(); });
  _menu.SetLoaderState(true, Fade::Light);
  const auto failed = Next(_session.LoginFail);
  _session.Connect();
  co_await Until([&] { return _session.IsConnected() || failed.IsGiven(); });
  // LoadMultiplayerMap switches this off and does not switch it on again itself, so each new visit
  // does.
  _session.SetProcessEvents(true);
  if (failed.IsGiven()) {
    co_return void(Start(TellThenReturnToMainMenu(Reason(failed.Value(), Multiplayer::GetErrorLoginMessage))));
  }

  const auto passed = Next(_session.CheckVersionOk);
  const auto refused = Next(_session.CheckVersionFail);
  _session.CheckVersion(PlatformDependentConstants::MarketName, Constants::ClientBuildNumber);
  co_await ServersAnswer(passed, refused);
  if (passed.IsGiven()) co_return void(Start(LogIn()));

  const auto& [code, words] = refused.Value();
  const bool isRequired = code == GameError::ERROR_VERSION_UPDATE_REQUIRED;
  // An optional update gives isRequired false and hasUpdate true, so the player may decline it and
  // still log in. Any other code ends in the main menu with an unknown error.
  const bool hasUpdate = isRequired || code == GameError::ERROR_VERSION_UPDATE_AVAILABLE;
  Start(hasUpdate
            ? OfferUpdate(isRequired, words)
            : TellThenReturnToMainMenu(Term("Constants.Errors.ErrorLoginUnknownError"), Term("MainMenu_MULTIPLAYER")));
}

Routine RoomFlow::OfferUpdate(bool isRequired, std::string words) {
  // A required update hangs up at once. For an optional one the line is kept with its ping
  // stopped, which StartPing below must undo before the login.
  isRequired ? _session.HardDisconnect() : _session.StopPing();
  const Button answer = co_await _menu.DialogWnd().Show(Term("MainMenu_UPDATE_AVAILABLE"), Verbatim(words),
                                                        Term("MainMenu_DOWNLOAD"), DialogWnd::Cancel());
  if (answer == Button::LeftButton) {
    PlatformServices::Get().browser->Open(PlatformDependentConstants::UpdateLinkAtStore());
  }
  if (answer == Button::LeftButton || isRequired) {
    _session.HardDisconnect();  // nobody has logged in on it, so it is of no use to the wallet
    co_return ReturnToMainMenu();
  }
  _session.StartPing();
  Start(LogIn());
}

Routine RoomFlow::LogIn() {
  const auto admitted = Next(_session.LoginOk);
  const auto refused = Next(_session.LoginFail);
  _session.Login(OptionsStorage::PlayerName(), OptionsStorage::Skin(), Constants::ClientVersion,
                 OptionsStorage::DeviceId());
  co_await ServersAnswer(admitted, refused);
  if (refused.IsGiven()) {
    co_return void(Start(TellThenReturnToMainMenu(Reason(refused.Value(), Multiplayer::GetErrorLoginMessage),
                                                  Term("MainMenu_MULTIPLAYER"))));
  }

  _menu.SetLoaderState(false);
  _hasAskedForRooms = false;
  // CreateRoom uses this window without making it, so it must exist before any way there opens.
  Window::MakeOnce(_createRoom).SelectedItemGame = _worldToUpload;
  Start(_worldToUpload ? CreateRoom() : ChooseRoom());
}

// ---- Finding a room ----

void RoomFlow::ShowRooms() {
  Start(ChooseRoom());
}

void RoomFlow::ShowRoomsAfresh() {
  _hasAskedForRooms = false;
  ShowRooms();
}

Routine RoomFlow::ChooseRoom() {
  using Result = MultiPlayerWnd::Result;
  MultiPlayerWnd& rooms = MainMenu::Page(_rooms, _session);
  rooms.Show();
  // The exchange gives false on the first visit after a login or after ShowRoomsAfresh, and the
  // lists are filled. Back from a search or a refusal it gives true, and they are not asked for
  // again.
  if (!std::exchange(_hasAskedForRooms, true)) rooms.Refresh();

  // RoomSelected is raised before Closed, so it must be listened for before that wait. It is read
  // only for Join, the one case in which it holds a room.
  const Answer<RoomPack> selected = Next(rooms.RoomSelected);
  const Result result = co_await Next(rooms.Closed);
  Audio::PlayButtonClick();
  rooms.Hide();
  switch (result) {
    case Result::Cancel:
      ReturnToMainMenu();
      break;
    case Result::Upload:
      Start(CreateRoom());
      break;
    case Result::Search:
      Start(SearchRoom());
      break;
    case Result::Join:
      CountStart("JoinTheRoom");
      Start(JoinRoom(selected.Value()));
      break;
  }
}

Routine RoomFlow::SearchRoom() {
  SearchWnd& search = MainMenu::Page(_search, _session);
  // One answer serves the whole visit, as a chosen room ends it, while Closed can come once for
  // each search and is awaited anew in every round.
  const Answer<RoomPack> selected = Next(search.ItemSelected);
  search.Open();
  while (true) {
    const auto closed = Next(search.Closed);
    co_await Either(selected, closed);
    if (selected.IsGiven()) co_return void(Start(JoinRoom(selected.Value())));
    if (std::get<Button>(closed.Value()) != Button::LeftButton) break;

    const std::string& text = std::get<std::string>(closed.Value());
    // No fault means a null pointer, and the search runs. After a message Open empties the field,
    // so the text has to be typed again.
    if (const char* fault = text.empty() ? "Constants.Errors.EnterRoomName" : FaultOfWorldName(text)) {
      search.Hide();
      co_await _menu.MessageWnd().Show(Term("MainMenu_SEARCH"), Term(fault));
      search.Open();
    } else {
      search.Search();
    }
  }
  search.Hide();
  ShowRooms();
}

// ---- A room of one's own ----

Routine RoomFlow::CreateRoom() {
  CreateRoomWnd& form = *_createRoom;
  const Caption title = Term("CreateRoomWnd_CREATE_ROOM");
  std::string password;  // outlasts a refusal, or the second try would open the room to everybody
  while (true) {
    std::vector<SavedGame> worlds;
    if (!RunGuarded([&] { worlds = GetCreativeSavedGames(); })) {
      co_return void(Start(TellThenShowRooms(Term("Constants.Errors.ErrorLoginUnknownError"), title)));
    }
    if (worlds.empty()) {
      co_await _menu.MessageWnd().Show(Term("MainMenu_INFORMATION"),
                                       Term("Constants.Messages.CreateWorldInSingleFirst"));
      co_return ShowRooms();
    }
    const Answer<InputWnd::Entry> filledIn = form.Show(worlds);
    form.SetPassword(password);
    const InputWnd::Entry entry = co_await filledIn;
    // Kept before the entry is judged, so that it returns to the form after a name that is not
    // ASCII as well as after a refusal.
    password = form.Password();
    if (entry.result != Button::LeftButton) co_return ShowRoomsAfresh();
    if (!StringUtils::IsASCIIString(entry.text)) {
      co_await _menu.MessageWnd().Show(title, Term("Constants.Messages.EnglishOnly"));
      continue;
    }

    _menu.SetLoaderState(true, Fade::Black);
    const Answer<std::string> token = Next(_session.CreateRoomOk);
    const Answer<int8_t> refused = Next(_session.CreateRoomFailed);
    _session.CreateRoom(entry.text, password, form.IsReadOnly());
    Globals::WorldName = entry.text;
    co_await ServersAnswer(token, refused);
    _menu.SetLoaderState(false);
    if (token.IsGiven()) co_return void(Start(CompressAndUploadMap(*form.SelectedItemGame, token.Value())));

    co_await _menu.MessageWnd().Show(title, Verbatim(Multiplayer::GetErrorCreateRoomMessage(refused.Value())));
    _menu.SetFadeSpriteState(true, Fade::Light);
  }
}

Routine RoomFlow::CompressAndUploadMap(SavedGame game, std::string uploadToken) {
  // The ping rests while the world is packed and sent. The failure branch starts it again, because
  // the player then goes back to the rooms on this same session.
  _session.StopPing();
  const auto packed = Next(_files->MapCompressed);
  // FileUploadFail stands for both stages, so this one answer is awaited twice. If packing fails,
  // the upload is skipped and the check after it still catches the failure.
  const auto uploaded = Next(_files->FileUploadOk), failed = Next(_files->FileUploadFail);
  _launcher.SetProgress(0, Term("MainMenu_COMPRESSING"));
  _files->CompressMap(game.Path());
  co_await Either(packed, failed);
  if (packed.IsGiven()) {
    _launcher.SetProgress(kPackedProgress, Term("MainMenu_UPLOADING"));
    // Lets the frame with the new caption end before the upload begins.
    co_await EndOfFrame();
    _files->UploadMapFile(packed.Value(), uploadToken);
    co_await Either(uploaded, failed);
  }
  if (failed.IsGiven()) {
    _launcher.HideProgressBar();
    _session.StartPing();
    co_return void(
        Start(TellThenShowRooms(Term("Constants.Errors.UploadFileFailed"), Term("CreateRoomWnd_CREATE_ROOM"))));
  }

  CountStart("CreateTheRoom");
  // In the copy, so that neither the guests nor keeping the room can touch the saved world.
  _launcher.LoadGameLevel(SavedGame(FileHelper::UploadedWorld(), game.GameName()), GameLauncher::Mode::Multiplayer);
}

// ---- Somebody's room ----

Routine RoomFlow::JoinRoom(RoomPack room) {
  if (room.hasPassword) {
    constexpr InputOptions kField{.maxChars = Constants::InputMaxLengths::Password, .isPassword = true, .focus = false};
    InputWnd& input = _menu.InputWnd();
    input.Input().SetHint(Term("Constants.Messages.EnterPasswordInput"));
    const InputWnd::Entry entry = co_await input.Show(Term("Constants.Messages.EnterPassword"), {}, "", InputWnd::Ok(),
                                                      InputWnd::Cancel(), kField);
    if (entry.result != Button::LeftButton) co_return ShowRooms();
    // Goes into this routine's own copy of the room, so the list's record is untouched and the
    // next try asks again.
    room.password = entry.text;
  }

  _menu.SetLoaderState(true, Fade::Black);
  const auto joined = Next(_session.RoomJoined);
  const auto refused = Next(_session.RoomJoinFailed);
  _session.JoinRoom(room.name, room.password);
  co_await ServersAnswer(joined, refused);
  _menu.SetLoaderState(false);
  Start(joined.IsGiven()
            ? LoadMultiplayerMap(room)
            : TellThenShowRooms(Reason(refused.Value(), Multiplayer::GetErrorJoinRoomMessage), Verbatim(room.name)));
}

Routine RoomFlow::LoadMultiplayerMap(RoomPack room) {
  Globals::WorldName = room.name;
  const auto downloaded = Next(_files->DownloadFileCompleted), unpacked = Next(_files->MapDecompressed);
  const auto failed = Next(_files->DownloadFileFailed);
  // A download that cannot begin is told before the ping and the events are switched off, so
  // neither has to be put back.
  if (!_files->DownloadMapFile(room.id)) {
    co_return void(Start(TellThenReturnToMainMenu(Term("Constants.Messages.UnauthorizedAccessError"))));
  }
  _session.StopPing();
  _session.SetProcessEvents(false);  // until the room's world stands

  int progress = 0;
  // The download fills the first part of the bar: 50 percent gives 50 * 30 / 100 = 15, and 100
  // gives 30. Both handlers write to the local progress, so they must not outlive this routine; as
  // locals of it, the subscriptions end with it.
  const Subscription downloading = _files->DownloadProgressChanged.Subscribe(
      [&](int percent) { _launcher.SetProgress(progress = percent * kDownloadedProgress / 100); });
  const Subscription unpacking = _files->DecompressProgressEvent.Subscribe([&] {
    if (progress < kLastUnpackingProgress)
      _launcher.SetProgress(++progress, Marked("{0}...", Term("MainMenu_EXTRACTING")));
  });
  _launcher.SetProgress(progress, Marked("{0}...", Term("MainMenu_DOWNLOADING")));
  co_await Either(downloaded, failed);
  if (downloaded.IsGiven()) {
    _files->DecompressMap(downloaded.Value());
    co_await Either(unpacked, failed);
  }
  // A failed download or unpacking counts as a lost connection and not as a refusal: Abandon hangs
  // up and switches the events on again.
  if (failed.IsGiven()) co_return OnConnectionLost();

  _launcher.SetProgress(progress, Marked("{0} {1}...", Term("MainMenu_LOADING"), room.name));
  _launcher.LoadGameLevel(SavedGame(unpacked.Value(), room.name), GameLauncher::Mode::Multiplayer);
}

// ---- The ways back ----

Routine RoomFlow::TellThenShowRooms(Caption error, Caption title) {
  co_await _menu.MessageWnd().Show(title, error);
  _menu.SetFadeSpriteState(true, Fade::Light);
  ShowRooms();
}

Routine RoomFlow::TellThenReturnToMainMenu(Caption error, Caption title) {
  _session.HardDisconnect();  // or the others would see a player who never comes
  _menu.SetLoaderState(false);
  co_await _menu.MessageWnd().Show(title, error);
  ReturnToMainMenu();
}

void RoomFlow::OnConnectionLost() {
  // Must come first: it stops the running routines, and would stop the one that tells the player
  // too if that were already started.
  Abandon();
  Start(TellThenReturnToMainMenu(Term("Constants.Errors.ErrorConnection")));
}

// The connection stays, for the wallet.
void RoomFlow::ReturnToMainMenu() {
  OptionsStorage::LoadPlayerName();  // the server may have given the player another
  Stop();
  _menu.SetLoaderState(false);
  _menu.SetMainButtonsState(true);
}

// At whatever step: also a world that only waits for an ad is not entered any more.
void RoomFlow::Abandon() {
  // Ends the subscription before the hang-up, so that this class cannot take its own
  // HardDisconnect for a lost connection.
  Stop();
  _session.HardDisconnect();
  // The flow may have been stopped after LoadMultiplayerMap switched the events off.
  _session.SetProcessEvents(true);
  _launcher.StopRoutines();
  _launcher.HideProgressBar();
  Window::HideIfShown(_rooms.Get());
  Window::HideIfShown(_search.Get());
  Window::HideIfShown(_createRoom.Get());
  _menu.HideDialogs();
}

// Also runs when nothing is under way, as when the windows close outside a visit, so each call
// here must bear that. The session stays connected; hanging up is left to the callers.
void RoomFlow::Stop() {
  StopRoutines();
  _connectionLost.End();
  _files->StopUploadMapFile();
  _files->StopDownloadMapFile();
}

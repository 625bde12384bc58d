#include "frontend/worlds/SinglePlayerWnd.h"

#include <algorithm>

#include "core/log/SLogger.h"
#include "engine/platform/Folders.h"
#include "services/reports/AnalyticsWrapper.h"

namespace {

// Of a screenshot: 512 rows, on any screen up to four times as wide as it is high.
constexpr uint64_t kMostPixels = 4 * 512 * 512;
constexpr size_t kRowsBehind = 3, kRowsAhead = 8;  // of the first in view, that have their screenshots

std::shared_ptr<Texture> ReadScreenshot(const std::filesystem::path& file) {
  std::error_code ignored;
  if (!std::filesystem::exists(file, ignored)) return nullptr;
  try {
    std::shared_ptr<Texture> screenshot = Texture::FromPicture(Folders::ReadFile(file), kMostPixels);
    screenshot->SetHalvings(2);
    return screenshot;
  } catch (const IoError& error) {
    SLogger::LogException(error);
    return nullptr;
  }
}

}  // namespace

void SinglePlayerWnd::Build(Ui ui) {
  const PageUi page = ui.Page(Term("SinglePlayerWnd_TITLE"));
  const Ui shelf = page.content.Layers("Shelf").Flex();
  _list = shelf.ScrollRow("Worlds").Inset();
  _remark = shelf.Heading("Remark").Centred().Tint(Theme::Dim);
  _rows = RowPool<SavedGameListItem>(
      [this](const std::string& name) -> SavedGameListItem& { return MakeRow("00" + name); });
  page.bar.MainButton("NewGame", Term("SinglePlayerWnd_CREATE"), [this] { Close(Result::NewGame); });
}

SavedGameListItem& SinglePlayerWnd::MakeRow(const std::string& name) {
  SavedGameListItem& row = *_list.Tile(name).Add<SavedGameListItem>();
  Listen(row.Button().Clicked,
         [this, &row] { Choose(row, row.Game().NeedsConverting() ? Result::ConvertMap : Result::LoadLevel); });
  Listen(row.OnDeleteClick, [this, &row] { Choose(row, Result::DeleteGame); });
  Listen(row.OnUploadOnlineButtonClick, [this, &row] { Choose(row, Result::UploadOnline); });
  return row;
}

void SinglePlayerWnd::OnShown() {
  _rows.PutAllBack();
  std::vector<SavedGame> games;
  const bool isRead = RunGuarded([&] { games = GetSavedGames(); });
  AnalyticsWrapper::LogEventWithParameters("SingleplayerMapsCount", {{"count", std::to_string(games.size())}});
  for (const SavedGame& game : games) _rows.Get().Init(game);
  _remark.Set(Term(isRead ? "SinglePlayerWnd_EMPTY" : "Constants.Errors.ErrorLoginUnknownError"));
  _remark.SetShown(games.empty());
  _list->ResetPosition();
  LoadScreenshotsNear(0);
}

void SinglePlayerWnd::Choose(const SavedGameListItem& row, Result result) {
  _selected = row.Game();
  Close(result);
}

void SinglePlayerWnd::Close(Result result) {
  Hide();
  Closed.Raise(result);
}

// ---- Screenshots ----

void SinglePlayerWnd::OnLateFrame() {
  const auto first = size_t(std::max(0.0f, _list->Offset()) / (Theme::WorldTile + Theme::Gap));
  if (first != _firstInView && !_isDecoding) LoadScreenshotsNear(first);
}

void SinglePlayerWnd::LoadScreenshotsNear(size_t first) {
  _firstInView = first;
  const auto known = std::exchange(_screenshots, {});
  std::vector<std::pair<size_t, std::filesystem::path>> wanted;
  for (size_t row = 0; row < _rows.Count(); row++) {
    std::shared_ptr<Texture> screenshot;
    if (row + kRowsBehind >= first && row <= first + kRowsAhead) {
      const std::filesystem::path file = _rows[row].Game().Screenshot();
      if (known.contains(file)) {
        screenshot = _screenshots[file] = known.at(file);
      } else {
        wanted.emplace_back(row, file);
      }
    }
    _rows[row].SetScreenshot(screenshot);
  }
  _isDecoding = !wanted.empty();
  if (_isDecoding) _decoding.Start([this, wanted] { Decode(wanted); });
}

// On the worker.
void SinglePlayerWnd::Decode(const std::vector<std::pair<size_t, std::filesystem::path>>& wanted) {
  for (const auto& one : wanted) {
    _decoding.ThrowIfStopped();
    // The picture must end on the main thread, so only this callback holds it.
    _decoding.Tell([this, one, screenshot = ReadScreenshot(one.second)] {
      _screenshots[one.second] = screenshot;
      _rows[one.first].SetScreenshot(screenshot);
    });
  }
  _decoding.Tell([this] { _isDecoding = false; });
}

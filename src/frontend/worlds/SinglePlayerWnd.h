// The saved worlds side by side, the newest first. It reads them anew each time it is shown, and closes with what the
// player wants; SinglePlayerFlow does it.
#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <optional>

#include "frontend/worlds/SavedGameListItem.h"
#include "storage/Worker.h"
#include "ui/Window.h"

class SinglePlayerWnd : public Window {
 public:
  enum class Result { Cancel, NewGame, LoadLevel, DeleteGame, UploadOnline, ConvertMap };

  Event<Result> Closed;                                         // after it has hidden
  const SavedGame& SelectedGame() const { return *_selected; }  // that the last result is about

  void OnBack() override { Close(Result::Cancel); }
  void OnLateFrame() override;

 protected:
  void Build(Ui ui) override;
  void OnShown() override;
  void OnHidden() override { _decoding.Stop(); }

 private:
  SavedGameListItem& MakeRow(const std::string& name);
  void Choose(const SavedGameListItem& row, Result result);
  void Close(Result result);
  void LoadScreenshotsNear(size_t first);
  void Decode(const std::vector<std::pair<size_t, std::filesystem::path>>& wanted);

  Control<UIScrollViewAdv> _list;
  Ui _remark;  // in place of the worlds while there are none
  RowPool<SavedGameListItem> _rows;
  std::optional<SavedGame> _selected;
  // A screenshot takes 2 MB, so only those near the rows in view are kept. One that cannot be read is none.
  std::map<std::filesystem::path, std::shared_ptr<Texture>> _screenshots;
  size_t _firstInView = 0;
  bool _isDecoding = false;
  Worker _decoding;
};

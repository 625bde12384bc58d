// One world in the list: its picture, name, date and game type, and buttons to upload and to delete it.
#pragma once

#include <memory>

#include "storage/SavedGame.h"
#include "ui/Ui.h"

// On a tile.
class SavedGameListItem : public ListItem {
 public:
  void Init(const SavedGame& game);
  const SavedGame& Game() const { return *GetValue<SavedGame>(); }
  // Without one, a painted landscape stands in.
  void SetScreenshot(std::shared_ptr<Texture> screenshot);

  Event<> OnDeleteClick, OnUploadOnlineButtonClick;

  void OnCreated() override;

 private:
  void CropPicture();

  Control<Sprite> _picture;
  SpritePicture _wholePicture;
  Ui _name, _date, _gameType, _upload;
};

#include "frontend/worlds/SavedGameListItem.h"

#include <algorithm>
#include <ctime>

namespace {

std::string DateText(std::time_t time) {
  std::tm local{};
  localtime_r(&time, &local);
  char text[32];
  return {text, std::strftime(text, sizeof text, "%d/%m/%Y %H:%M", &local)};
}

Caption GameTypeText(const SavedGame& game) {
  if (game.GameType() == GameType::Creative) return Term("NewGameWnd_CREATIVE");
  const Caption mobs = Term(game.MobType() == MobType::Normal ? "NewGameWnd_NORMAL" : "NewGameWnd_PEACEFUL");
  return Marked("{0}\n({1})", Term("NewGameWnd_SURVIVAL"), mobs);
}

}  // namespace

void SavedGameListItem::OnCreated() {
  const Ui tile = Ui(Object()).Compact().Width(Theme::WorldTile).Tint(Theme::WorldShade);
  _picture = tile.Layers("Frame").Frame("inset").Padding(Theme::SmallGap).Flex().Image("Screenshot");
  Listen(_picture->SizeChanged, [this] { CropPicture(); });

  const Ui details = tile.Column("Details").Gap(Theme::SmallGap).Height(Theme::WorldDetails);
  _name = details.Line("Name").Centred();
  _date = details.Note("Date").Centred();
  _gameType = details.Layers("Kind").Flex().Note("GameType").Tint(Theme::Accent).Centred().At(Side::TopEdge);
  _upload =
      details.Button("Upload", Term("SinglePlayerWnd_UPLOAD_ONLINE"), [this] { OnUploadOnlineButtonClick.Raise(); })
          .TextSize(Theme::BodyText)
          .Height(Theme::Thumb);
  details.Button("Delete", Term("SinglePlayerWnd_DELETE"), [this] { OnDeleteClick.Raise(); })
      .TextSize(Theme::BodyText)
      .Height(Theme::Thumb);
}

void SavedGameListItem::Init(const SavedGame& game) {
  SetValue(game);
  _name.Set(Verbatim(game.GameName()));
  _date.Set(Verbatim(DateText(game.DateTime())));
  _gameType.Set(GameTypeText(game));
  _upload.SetShown(game.GameType() == GameType::Creative);
}

void SavedGameListItem::SetScreenshot(std::shared_ptr<Texture> screenshot) {
  _wholePicture = screenshot ? SpritePicture{.texture = std::move(screenshot)} : Pictures::Get("unseen-world");
  CropPicture();
}

// The middle of the picture fills the frame, whatever its shape.
void SavedGameListItem::CropPicture() {
  const Vector2 frame = _picture->Size(), whole = Pictures::SizeOf(_wholePicture);
  SpritePicture picture = _wholePicture;
  if (frame.x > 0 && frame.y > 0) {
    const Vector2 seen = frame * std::min(whole.x / frame.x, whole.y / frame.y);
    picture.part = {picture.part.x + (whole.x - seen.x) / 2, picture.part.y + (whole.y - seen.y) / 2, seen.x, seen.y};
  }
  _picture->SetPicture(std::move(picture));
}

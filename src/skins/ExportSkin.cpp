/*
 * Turns the worn skin's cell of the atlas into a picture file. The constructor reads the layout
 * settings; Export cuts out, scales, rearranges, encodes, writes and registers, giving a frame
 * back between the steps. An exception in any of them ends in the log, and the closing event tells
 * the outcome.
 */
#include "skins/ExportSkin.h"

#include <algorithm>

#include "core/log/SLogger.h"
#include "core/settings/OptionsStorage.h"
#include "engine/drawing/Texture.h"
#include "engine/platform/Folders.h"
#include "skins/SkinHelper.h"

namespace {

constexpr std::string_view kSettings = "skinexportsettings.xml";

Picture CutOut(const Texture& atlas, const Skin& skin) {
  // This is the lower left corner, and rows count upwards from it. Too low a row in the pack's
  // picture gives a negative y.
  const glm::ivec2 corner = SkinHelper::GetSkinVector(skin.Index, atlas.Width(), atlas.Height(), Skin::kHeight);
  if (corner.y < 0 || corner.x + Skin::kWidth > atlas.Width()) throw ArgumentError("atlas", "The skin is not in it");
  Picture cell{Skin::kWidth, Skin::kHeight, {}};
  for (int y = 0; y < cell.height; ++y) {
    // Every pixel is made opaque, whatever the atlas has there.
    for (int x = 0; x < cell.width; ++x) cell.pixels.emplace_back(atlas.Pixel(corner.x + x, corner.y + y)).a = 255;
  }
  return cell;
}

// One name, never a way to another folder.
std::string FileName(std::string name) {
  constexpr std::string_view kForbidden = "/\\:*?\"<>|";
  std::replace_if(
      name.begin(), name.end(),
      [&](unsigned char character) {
        // Unsigned, because the bytes of a UTF-8 letter could be negative as char and would count
        // as control characters. "A/B" becomes "A_B.png".
        return character < ' ' || kForbidden.find(static_cast<char>(character)) != kForbidden.npos;
      },
      '_');
  return name + ".png";
}

}  // namespace

ExportSkin::ExportSkin(SaveToGallery saveToGallery) : _saveToGallery(std::move(saveToGallery)) {
  // Without the document _settings stays empty, as it does for a faulty one, and Export then
  // reports false.
  if (!Folders::HasAsset(kSettings)) return;
  const Bytes text = Folders::ReadAsset(kSettings);
  _settings = ParseSkinExportSettings({reinterpret_cast<const char*>(text.data()), text.size()});
}

Routine ExportSkin::Export() {
  bool isExported = false;
  try {
    if (!_settings) throw InvalidOperationError("There are no settings for the export of skins");
    // Read once, so that picture and name belong to the same skin even if the player changes it
    // during the export.
    const int worn = OptionsStorage::Skin();
    const Skin& skin = SkinHelper::GetSkin(worn);
    Picture picture = CutOut(*SkinHelper::GetSkinPack(worn).Atlas(), skin);
    co_await EndOfFrame();

    picture = ResizeTexture(picture, _settings->Scale);
    picture = ReplaceTexture(picture, _settings->Width, _settings->Height, _settings->Items);
    co_await EndOfFrame();

    const Bytes png = Texture(picture.width, picture.height, std::move(picture.pixels)).ToPng();
    co_await EndOfFrame();

    const std::filesystem::path file = Folders::Pictures() / FileName(skin.DisplayName());
    Folders::ReplaceFile(file, png);
    co_await EndOfFrame();

    const RoutineHandle saving = Start(_saveToGallery(file));
    co_await EndOf(saving);
    // Reached only when no step has thrown.
    isExported = true;
  } catch (const std::exception& error) {
    SLogger::LogException(LogComponents::Store, error);
  }
  ExportFinished.Raise(isExported);
}

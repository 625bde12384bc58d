// Writes the skin that the player wears into the pictures folder, as a PNG named after it.
//
//   ExportSkin& exporter = window.Add<ExportSkin>(GalleryService::SaveFileToGallery);
//   Listen(exporter.ExportFinished, [this](bool isExported) { ... });
//   Start(exporter.Export());
#pragma once

#include <filesystem>
#include <functional>
#include <optional>

#include "engine/scene/Component.h"
#include "skins/SkinExportSettings.h"

class ExportSkin : public Component {
 public:
  // Makes a file known to the device's gallery, and ends when it is.
  using SaveToGallery = std::function<Routine(std::filesystem::path)>;
  explicit ExportSkin(SaveToGallery saveToGallery);

  // One step a frame. A picture of the same name is replaced.
  Routine Export();
  // Once for each export: whether the picture is in the gallery.
  Event<bool> ExportFinished;

 private:
  SaveToGallery _saveToGallery;
  std::optional<SkinExportSettings> _settings;
};

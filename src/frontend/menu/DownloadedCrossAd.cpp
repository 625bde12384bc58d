/*
 * Fetches a tile's picture by its address and, when it arrives, fits it into the tile, writes the
 * captions over it and raises Ready. The picture's texture is also what IsReady looks at, so a
 * tile whose download fails stays unready and is passed over.
 */
#include "frontend/menu/DownloadedCrossAd.h"

#include <algorithm>
#include <cmath>

#include "core/text/LanguageWrapper.h"
#include "services/Downloader.h"

namespace {

// Far beyond what fits on a tile; a document must not make the font draw letters of any size, or a book.
constexpr int kMaxFontSize = 200;
constexpr size_t kMaxCaptionBytes = 2000;

// A larger picture keeps its shape; a smaller one is stretched over the frame.
Vector2 Fitted(Vector2 picture, Vector2 frame) {
  // In a frame of 180 by 180, a picture of 400 by 200 becomes 180 by 90, one of 200 by 400 becomes
  // 90 by 180, and one of 100 by 50 fills the frame.
  if (picture.x <= frame.x && picture.y <= frame.y) return frame;
  const float shape = picture.x / picture.y;
  return glm::trunc(shape > 1 ? Vector2(frame.x, frame.x / shape) : Vector2(frame.y * shape, frame.y));
}

float AlignmentOf(XMLLabel::Alignment alignment) {
  using enum XMLLabel::Alignment;
  return alignment == Left || alignment == Justified ? 0 : alignment == Right ? 1 : 0.5f;
}

}  // namespace

void DownloadedCrossAd::Build(Ui) {
  Downloader& downloader = Downloader::Instance();
  const std::string tag = std::to_string(Id());
  _imageDownloaded =
      downloader.ImageDownloaded.Subscribe([this, tag](const DownloadedImage& image, const std::string& meta) {
        if (meta == tag) OnImageDownloaded(image);
      });
  downloader.DownloadImage(_xmlCrossAd.imageURL, tag);
}

void DownloadedCrossAd::OnImageDownloaded(const DownloadedImage& image) {
  // One answer is enough; a second with the same tag would add the labels again.
  _imageDownloaded.End();
  if (!image.texture) return;
  Background().SetPicture({image.texture});
  Ui(Object()).Size(Fitted(Vector2(image.texture->Width(), image.texture->Height()), Background().Size()));
  int number = 0;
  for (const XMLLabel& entry : _xmlCrossAd.labels) AddLabel(entry, ++number);
  Ready.Raise(*this);
}

void DownloadedCrossAd::AddLabel(const XMLLabel& entry, int number) {
  using enum XMLLabel::Effect;
  // The document's numbers are brought into range first: a size of 0 becomes 1, and 500 becomes
  // 200.
  const auto size = float(std::clamp(entry.fontSize, 1, kMaxFontSize));
  Label& label = *Ui(Object()).Child<Label>(fmt::format("Label {}", number), "", size);
  label.Object().SetLocalPosition({entry.positionX, entry.positionY, 0});
  label.Object().SetLocalRotation(glm::angleAxis(glm::radians(entry.rotationZ), Vector3(0, 0, 1)));
  label.SetFit(Label::Fit::Shrink, Vector2(std::max(entry.width, 1), std::max(entry.height, 1)));
  // Shrinking must not have a lower limit above the size it starts from.
  label.SetSmallestHeight(std::min(size, Theme::SmallText));
  label.SetLineLimit(std::max(entry.maxLines, 0));
  label.SetAlignment(AlignmentOf(entry.alignment));
  label.SetTint(entry.color);
  if (entry.effect == Shadow) label.SetShadow(Theme::Outline);
  if (entry.effect == Outline || entry.effect == Outline8) label.SetOutline(Theme::Outline);
  if (entry.gradientEnabled) label.SetGradient(Theme::White, Theme::Dim);

  // Keeps a reference to the entry, which lives in _xmlCrossAd; that list must not change while
  // the label listens.
  auto updateLocalization = [&label, &entry] {
    label.SetMarkedText(entry.CurrentCaptions().text.substr(0, kMaxCaptionBytes));
  };
  updateLocalization();
  Listen(LanguageWrapper::LanguageChanged, updateLocalization);
}

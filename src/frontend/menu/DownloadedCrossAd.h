// A tile that the ads server describes. It fetches its picture, and is ready once that and its captions are in place.
#pragma once

#include "frontend/menu/CrossAd.h"
#include "services/promotion/CrossAdsConfiguration.h"

struct DownloadedImage;

class DownloadedCrossAd : public CrossAd {
 public:
  explicit DownloadedCrossAd(XMLCrossAd xmlCrossAd) : _xmlCrossAd(std::move(xmlCrossAd)) {}

  int Id() const override { return _xmlCrossAd.id; }
  std::string URL() const override { return _xmlCrossAd.url; }
  bool IsReady() const override { return Background().GetPicture().texture != nullptr; }
  Event<CrossAd&> Ready;  // never, when the picture does not come

  void OnDestroyed() override { _imageDownloaded.End(); }

 private:
  void Build(Ui tile) override;
  void OnImageDownloaded(const DownloadedImage& image);
  void AddLabel(const XMLLabel& entry, int number);

  XMLCrossAd _xmlCrossAd;
  Subscription _imageDownloaded;
};

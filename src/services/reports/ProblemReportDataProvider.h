// What a problem report says about the device.
#pragma once

#include <string>

class IProblemReportDataProvider {
 public:
  virtual ~IProblemReportDataProvider() = default;

  virtual std::string GetDeviceInfo() const = 0;  // one line, for the subject
  virtual std::string GetHeader() const = 0;      // the lines before and after the log
};

// The device as it was when this was made. Its PIN is masked: the player's wallet and rooms can be opened with it.
class ProblemReportDataProvider : public IProblemReportDataProvider {
 public:
  ProblemReportDataProvider();

  std::string GetDeviceInfo() const override;
  std::string GetHeader() const override;

 private:
  std::string _deviceModel, _platform, _operatingSystem;
};

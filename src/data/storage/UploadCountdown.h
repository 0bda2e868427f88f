#pragma once
#include "engine/base/date.h"

// When the next upload is due, and whether there is anything new to upload.
class UploadCountdown {
 public:
  static constexpr int SINGLEDEVICE_ONLINE_THRESHOLD = 600;
  static constexpr int MULTIDEVICE_ONLINE_THRESHOLD = 5;

  void RefreshSaveThreshold(bool isMultideviceMode);
  double SecondsLeftToUpload() const;  // 0 or less: due
  void SetSecondsLeftToUpload(double seconds);
  static int CalculateStamp();  // changes with what the player has
  bool IsStampModified() const { return lastModifiedStamp_ != CalculateStamp(); }
  void ForgetStamp() { lastModifiedStamp_.reset(); }
  void OnUploaded();

 private:
  DateTime lastTimeUploaded_ = DeviceClock::UtcNow();
  int onlineSaveThreshold_ = SINGLEDEVICE_ONLINE_THRESHOLD;
  std::optional<int> lastModifiedStamp_;  // at the last upload
};

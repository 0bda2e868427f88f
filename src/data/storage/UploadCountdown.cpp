/*
 * Reckons from the last upload and a threshold how long the next one has to wait, on the server's
 * clock. A stamp over resources and user values, taken at each upload, tells whether anything has
 * changed since.
 */
#include "data/storage/UploadCountdown.h"

#include "data/player/CurrentGame.h"
#include "data/player/UserInfo.h"
#include "data/resources/QevResourcesManager.h"

void UploadCountdown::RefreshSaveThreshold(bool isMultideviceMode) {
  onlineSaveThreshold_ = isMultideviceMode ? MULTIDEVICE_ONLINE_THRESHOLD : SINGLEDEVICE_ONLINE_THRESHOLD;
}

double UploadCountdown::SecondsLeftToUpload() const {
  double left = (lastTimeUploaded_.AddSeconds(onlineSaveThreshold_) - CurrentGame::ServerTime()).TotalSeconds();
  // With a last upload 1000 seconds in the future and a threshold of 5, 1005 seconds would be
  // left; that is over 600, so the upload is due now.
  return left > SINGLEDEVICE_ONLINE_THRESHOLD ? 0 : left;  // the clock was wrong then
}

void UploadCountdown::SetSecondsLeftToUpload(double seconds) {
  // Shifts the last upload instead of storing a countdown: 60 seconds at a threshold of 600 puts
  // it 540 seconds back.
  lastTimeUploaded_ = CurrentGame::ServerTime().AddSeconds(seconds - onlineSaveThreshold_);
}

int UploadCountdown::CalculateStamp() {
  QevResourcesManager* resources = QevResourcesManager::Instance;
  if (!resources || !resources->GetAllResources()) return 0;
  // Unsigned, so that a large sum wraps around instead of overflowing.
  uint32_t sum = 0;
  for (auto& [name, amount] : *resources->GetAllResources()) sum += uint32_t(amount);
  if (const UserInfo* user = CurrentGame::User())
    sum += uint32_t(user->xp) + uint32_t(user->fame) + uint32_t(user->division);
  return int(sum);
}

void UploadCountdown::OnUploaded() {
  lastTimeUploaded_ = CurrentGame::ServerTime();
  lastModifiedStamp_ = CalculateStamp();
}

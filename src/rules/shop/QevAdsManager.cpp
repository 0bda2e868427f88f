/*
 * Shows videos through the adverts service and passes their outcome on by OnRewardedVideo.
 */
#include "rules/shop/QevAdsManager.h"

#include "core/scenes/ScreenLoan.h"
#include "services/Adverts.h"
#include "services/Services.h"

DESCRIBE(QevAdsManager) { type.Base<Component>(); }

Event<bool> QevAdsManager::OnRewardedVideo;

bool QevAdsManager::IsVideoAvailable() { return Services::Exist() && Services::Get().adverts.IsReady(); }

void QevAdsManager::ShowVideo(const std::string& place) {
  // Without a video OnRewardedVideo isn't raised, so nobody should wait for it then.
  if (!IsVideoAvailable()) return;
  ScreenLoan::OnLent.Raise();
  Services::Get().adverts.Show(place, [](bool watched) { OnRewardedVideo.Raise(watched); });
}

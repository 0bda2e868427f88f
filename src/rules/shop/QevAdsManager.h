#pragma once
#include "engine/world/component.h"

// Videos that the player watches for a reward.
class QevAdsManager : public Component {
 public:
  static Event<bool> OnRewardedVideo;  // watched to its end, or not
  static bool IsVideoAvailable();
  static void ShowVideo(const std::string& place);  // when there is one
  DESCRIBED_CLASS(QevAdsManager)
};

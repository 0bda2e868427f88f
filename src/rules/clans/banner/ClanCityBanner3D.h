#pragma once
#include "engine/world/component.h"

class ClanBanner;

// Flags of a city that carry the banner of its owner's clan; without a clan they are not there. It stands on the
// object around them, whose ClothViews it fills.
class ClanCityBanner3D : public Component {
 public:
  DESCRIBED_CLASS(ClanCityBanner3D)
  void Show(const ClanBanner& banner);

 protected:
  void OnStart() override;

 private:
  void Refresh();
  std::string shown_;  // the code; none at first
};

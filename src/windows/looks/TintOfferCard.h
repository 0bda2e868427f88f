#pragma once
#include "windows/looks/UICustomizationItem.h"

class QevMultiResourceButton;

// A tint of today's offer, a use at a time.
class TintOfferCard : public Component {
 public:
  DESCRIBED_CLASS(TintOfferCard)
  void Show(const TintReward& tint, std::function<void()> bought);

 private:
  Ref<UICustomizationItem> item;
  Ref<Text> tintName, owned;
  Ref<QevMultiResourceButton> buy;
  const TintReward* shown_ = nullptr;
};

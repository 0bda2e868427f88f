#pragma once
#include "core/trade/Offer.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/prices/ResourceFollower.h"

// Stands beside a button that buys or sells for an amount of one resource.
class QevSingleResourceButton : public ResourceFollower {
 public:
  std::string canBuyColor = "saffron", cantBuyColor = "stone";  // its fill; it can be pressed either way
  DESCRIBED_CLASS(QevSingleResourceButton)
  // An offer with one price, or with one amount that it pays out. A press lets the owner take it, as Checkout does.
  void Initialize(const Offer& shown, std::function<void()> takes);

 protected:
  void OnCreate() override;
  void OnResources(ResourceTypes) override { ShowPrice(); }
  std::vector<ResourceTypes> Currencies() const override {
    return TypesOf(offer.gain.empty() ? offer.cost : offer.gain);
  }

 private:
  void ShowPrice();
  Ref<Text> costLabel;  // these two stand where the layout says
  Ref<Image> resourceIcon;
  Offer offer;
  std::function<void()> take;
};

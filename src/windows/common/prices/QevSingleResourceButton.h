#pragma once
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/prices/ResourceFollower.h"

// Stands beside a button that buys or sells for an amount of one resource. What is sold it pays out itself; what is
// bought its owner takes from the player. Missing resources can be had for hard coins on the way.
class QevSingleResourceButton : public ResourceFollower {
 public:
  using Callback = std::function<void(bool paid, int hardCoins)>;
  std::string canBuyColor = "saffron", cantBuyColor = "stone";  // its fill; it can be pressed either way
  DESCRIBED_CLASS(QevSingleResourceButton)
  // The context says what hard coins would be bought for.
  void Initialize(Cost price, const std::string& whatFor, Callback whenPaid, bool buys);

 protected:
  void OnCreate() override;
  void OnResources(ResourceTypes) override { ShowPrice(); }

 private:
  void ShowPrice();
  void OnPressed(Object&);
  void Buy();
  Ref<Text> costLabel;  // these two stand where the layout says
  Ref<Image> resourceIcon;
  Cost cost;
  Callback callback;
  bool isBuying = true;
  std::string context;
};

#pragma once
#include "engine/ui/display.h"
#include "rules/rewards/merchant/MerchantRewardGenerator.h"
#include "windows/common/prices/QevBuyHardButton.h"
#include "windows/common/prices/QevResourceIconPair.h"
#include "windows/common/thumbnails/Thumbnail.h"

// One of the merchant's chests: its price, or how long until there is another, which hard coins make short.
class MerchantChestButton : public Component {
 public:
  // Otherwise a chest for what hard coins can't replace stays closed, and nobody can see how much he needs.
  bool alwaysShowMerchantPreviewWindow = true;
  void Initialize(const MerchantRewardGenerator& chest);
  DESCRIBED_CLASS(MerchantChestButton)

 protected:
  void OnCreate() override;
  void OnDisable() override { countdown_.Stop(); }

 private:
  void ShowPrice();
  void ShowWait();
  void Tick();
  void ShowPicture();
  void OnClick(Object&);
  const MerchantRewardGenerator* chestRewardGenerator = nullptr;
  Ref<Thumbnail> picture;
  Ref<Text> chestName, timerTxt;
  Ref<QevResourceIconPair> price;
  Ref<Rect> offerLabel, timer;
  Ref<QevBuyHardButton> buyHardButton;
  RoutineHandle countdown_;
};

#pragma once
#include "engine/ui/display.h"
#include "rewards/merchant/MerchantRewardGenerator.h"
#include "ui/prices/QevBuyHardButton.h"
#include "ui/prices/QevResourceIconPair.h"
#include "ui/thumbnails/Thumbnail.h"

// One of the merchant's chests: its price, or how long until there is another, which hard coins make short.
class MerchantChestButton : public Component {
 public:
  static constexpr const char* MERCHANT_CHEST_WAIT_ERROR_KEY = "MERCHANT_CHEST_WAIT_ERROR";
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

#pragma once
#include "windows/common/VeltrinButton.h"
#include "windows/rewards/merchant/MerchantFreeChestVIPController.h"

// Leads patrons to their chest as long as today's waits.
class VipChestButton : public Component {
 public:
  DESCRIBED_CLASS(VipChestButton)

 protected:
  void OnCreate() override;

 private:
  void Refresh();
  Ref<MerchantFreeChestVIPController> chest_;
};

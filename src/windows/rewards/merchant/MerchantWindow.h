#pragma once
#include "engine/ui/rows.h"
#include "windows/common/QevWindow.h"
#include "windows/common/displays/CountingBadge.h"
#include "windows/rewards/merchant/MerchantChestButton.h"

// How many the player holds of what the merchant takes.
class MerchantResourcesBarUpdate : public ResourceFollower {
 public:
  void Show(ResourceTypes resource);
  DESCRIBED_CLASS(MerchantResourcesBarUpdate)

 protected:
  void OnResources(ResourceTypes changed) override {
    if (changed == type) UpdateResourceValues();
  }

 private:
  void UpdateResourceValues();
  ResourceTypes type = ResourceTypes::HARD_COIN;
  Ref<Image> icon;
  Ref<Text> value;
};

// The chests that are sold for one kind of tokens.
class MerchantChestColumn : public Component {
 public:
  void Initialize(const std::vector<const MerchantRewardGenerator*>& chests);
  DESCRIBED_CLASS(MerchantChestColumn)

 private:
  Ref<Text> columnName;
  RowList<MerchantResourcesBarUpdate> resources;
  RowList<MerchantChestButton> chestButtons;
};

// On his door: how many chests he gives away.
class MerchantBadge : public CountingBadge {
 public:
  DESCRIBED_CLASS(MerchantBadge)

 protected:
  int Count() const override;
};

class MerchantWindow : public QevWindow {
 public:
  void Open() override;
  DESCRIBED_CLASS(MerchantWindow)

 private:
  RowList<MerchantChestColumn> chestColumns;
};

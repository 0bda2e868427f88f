#pragma once
#include "engine/ui/display.h"
#include "engine/ui/rows.h"
#include "windows/rewards/ChestRewardInfo.h"

// Cards of the kinds of rewards, by what they say of the amount.

class ResourceRewardInfo : public ChestRewardInfo {
 public:
  DESCRIBED_CLASS(ResourceRewardInfo)
};
class OrbRewardInfo : public ChestRewardInfo {
 public:
  DESCRIBED_CLASS(OrbRewardInfo)
};

// Level, the class that can use it, and what it is best at.
class EquipableItemRewardInfo : public ChestRewardInfo {
 public:
  void Initialize(Line reward, bool showThumbnailOnInitialize, bool checkForErrors) override;
  void SetThumbnail() override;
  DESCRIBED_CLASS(EquipableItemRewardInfo)

 protected:
  std::string Amount() const override;

 private:
  Ref<Chip> fighterTypeIcon, mainStatDetail, rank;
  Ref<Rows> rarityImgs;  // one for each step, pale from the item's own on
};

class ConsumableRewardInfo : public ChestRewardInfo {
 public:
  void Initialize(Line reward, bool showThumbnailOnInitialize, bool checkForErrors) override;
  void SetThumbnail() override;
  DESCRIBED_CLASS(ConsumableRewardInfo)

 protected:
  std::string Amount() const override;

 private:
  Ref<Chip> quantity, boostersDurationLabel, consumableImage;
};

class StatueRewardInfo : public ChestRewardInfo {
 public:
  void SetThumbnail() override;
  DESCRIBED_CLASS(StatueRewardInfo)

 protected:
  std::string Amount() const override;
};

class TintRewardInfo : public ChestRewardInfo {
 public:
  void Initialize(Line reward, bool showThumbnailOnInitialize, bool checkForErrors) override;
  DESCRIBED_CLASS(TintRewardInfo)

 protected:
  std::string Amount() const override;

 private:
  Ref<Image> m_item;  // in the tint's colour
};

#pragma once
#include "data/resources/QevResourcesCollection.h"
#include "data/social/Gift.h"
#include "engine/files/assets.h"
#include "rules/rewards/RewardsRegistry.h"

// Makes bundles of rewards out of presents: "Gifts".
class GiftManager : public DataAsset {
 public:
  using Gift = ::Gift;
  using Bundle = std::shared_ptr<RewardsRegistry>;
  struct GiftType {
    std::string id;
    std::string resourcesFolder;  // of its kinds of rewards; empty: they are known by their name
    std::optional<RewardCollection> GenerateRewardCollection(const std::string& rewardId, int quantity) const;
    RewardSO* LoadReward(const std::string& rewardId) const;
    DESCRIBED(GiftType)
  };
  static constexpr const char* SPECIAL_GIFT_TYPE_FOR_ITEMS = "ItemGift";  // its names are those of equipable items
  static constexpr const char* CHEST = "Gift_Chest";                      // what presents lie in
  std::vector<GiftType> giftTypes;

  static const GiftManager& Instance();
  // Marked as a present, with its words. None when nothing in it exists. It is not stored yet.
  Bundle CreateGiftRegistry(const std::string& msg, const std::vector<Gift>& gifts) const;
  Bundle CreateGiftRegistry(const std::string& msg, const QevResourcesCollection::List& gifts) const;
  const GiftType* GetGiftType(const std::string& id) const;
  DESCRIBED_CLASS(GiftManager)

 private:
  std::optional<RewardCollection> Line(const Gift& gift) const;
};

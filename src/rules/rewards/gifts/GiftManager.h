#pragma once
#include "data/resources/QevResourcesCollection.h"
#include "engine/files/assets.h"
#include "rules/rewards/RewardsRegistry.h"

// A present as messages and prizes name it: so many of something of one type.
struct Gift {
  std::string type;
  std::string name;
  int quantity = 0;
  std::string chestPath;
  std::string ToString() const;
  DESCRIBED(Gift)
};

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

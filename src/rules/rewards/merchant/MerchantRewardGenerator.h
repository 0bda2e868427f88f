#pragma once
#include "core/trade/Offer.h"
#include "data/resources/QevResourcesCollection.h"
#include "rules/rewards/ChestRewardGenerator.h"
#include "rules/rewards/merchant/MerchantChestRewardsSO.h"

ENUM(KindOfChest, int, CHALLENGE, MULTIPLAYER, HARDCOINS, EVENT)

// One of the merchant's chests: what it costs, what it holds and how long he then has no other. Those that are on sale
// every day stand in "Balance/MerchantChests".
class MerchantRewardGenerator : public ChestRewardGenerator {
 public:
  using KindOfChest = ::KindOfChest;
  using ChestSize = ::ChestSize;
  using Cost = QevResourcesCollection::List;
  static constexpr int CHEST_LEVEL_DENOMINATOR = 5;  // of the gladiators' levels

  std::string chestName;  // for analytics
  AssetRef<MerchantChestRewardsSO> chestInfoScriptable;
  ChestSize chestQuality = ChestSize::LOW;
  ChestSize chestQualityMessage = ChestSize::LOW;  // of the chances that are shown
  KindOfChest kindOfChest = KindOfChest::CHALLENGE;
  std::string chestPath;         // its model
  std::string chestNameKey;      // its name; the wait belongs to it
  Cost cost;                     // of an event's chest
  int hoursToOpen = 1;           // until there is another; those for hard coins never run out
  std::string consumbleOfferId;  // under which one may be free

  static const std::vector<MerchantRewardGenerator>& GetAll();

  Cost GetChestCost() const;
  const MerchantChestRewardsSO::MerchantInfoByLevel* GetMerchantInfoLevel() const;
  const Recipe& GetChestRewardInfo() const;
  static int GetLootMetalevelForMerchantRewards();
  static int GetChestLevel() { return GetLootMetalevelForMerchantRewards() / CHEST_LEVEL_DENOMINATOR; }
  bool AllCostAreConvertibles() const;
  double GetSecondsToWait() const;  // 0 when there is one
  bool IsOfferAvailable() const;    // the next one is free
  void SkipWait() const;
  Offer OfferNextNow() const;  // that is to say, the rest of the wait
  bool BuyNextNow() const;

  Offer GetOffer() const;
  // Takes that, begins the wait and gives the chest, which then stands in the saved game. None when nothing has
  // changed.
  Bundle Buy() const;
  Bundle GenerateMerchantReward() const;
  DESCRIBED(MerchantRewardGenerator)
};

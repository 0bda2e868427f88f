/*
 * Sells the merchant's chests and keeps the wait between them. GetOffer says whether a chest can
 * be had now and for what; Buy takes that offer, marks a free one as used, starts the wait and
 * generates the reward. Price and content come from a table by the gladiators' level and the
 * chest's quality, while an event's chest brings its own price. Waits and used offers are kept in
 * the player's records under the name key and the offer id, not in these objects.
 */
#include "rules/rewards/merchant/MerchantRewardGenerator.h"

#include "data/player/BelongingsRecords.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameVars.h"
#include "data/player/PurchaseRecords.h"
#include "data/player/RosterRecords.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/files/from_files.h"

DESCRIBE(MerchantRewardGenerator) {
  FIELDS(chestName, chestInfoScriptable, chestQuality, chestQualityMessage, kindOfChest, chestPath, chestNameKey, cost,
         hoursToOpen, consumbleOfferId);
}

namespace {
std::vector<MerchantRewardGenerator> LoadChests() {
  return Assets::LoadTable<MerchantRewardGenerator>("Balance/MerchantChests");
}

ResourceTypes CurrencyOf(KindOfChest kind, ChestSize size) {
  if (kind == KindOfChest::HARDCOINS) return ResourceTypes::HARD_COIN;
  // Whatever isn't a challenge counts as multiplayer here; GetChestCost keeps event chests away.
  bool isChallenge = kind == KindOfChest::CHALLENGE;
  switch (size) {
    case ChestSize::LOW:
      return isChallenge ? ResourceTypes::TOKEN_CHALLENGE_WOOD : ResourceTypes::TOKEN_MULTIPLAYER_WOOD;
    case ChestSize::MID:
      return isChallenge ? ResourceTypes::TOKEN_CHALLENGE_SILVER : ResourceTypes::TOKEN_MULTIPLAYER_SILVER;
    default:
      return isChallenge ? ResourceTypes::TOKEN_CHALLENGE_GOLD : ResourceTypes::TOKEN_MULTIPLAYER_GOLD;
  }
}
}  // namespace

const std::vector<MerchantRewardGenerator>& MerchantRewardGenerator::GetAll() {
  static FromFiles<std::vector<MerchantRewardGenerator>> chests(LoadChests);
  return *chests;
}

int MerchantRewardGenerator::GetLootMetalevelForMerchantRewards() {
  return CurrentGame::gameData ? CurrentGame::Roster().GetFightersTweakedMetalevel() : 0;
}

const MerchantChestRewardsSO::MerchantInfoByLevel* MerchantRewardGenerator::GetMerchantInfoLevel() const {
  return chestInfoScriptable ? chestInfoScriptable->GetMerchantInfo(GetChestLevel(), chestQuality) : nullptr;
}

const MerchantRewardGenerator::Recipe& MerchantRewardGenerator::GetChestRewardInfo() const {
  static const Recipe empty;
  auto* info = GetMerchantInfoLevel();
  return info ? info->chestContent : empty;
}

MerchantRewardGenerator::Cost MerchantRewardGenerator::GetChestCost() const {
  auto* info = kindOfChest == KindOfChest::EVENT ? nullptr : GetMerchantInfoLevel();
  // The fraction is cut off: 2.9 costs 2. Without a table entry the chest's own cost is used, and
  // GetOffer refuses that when it is empty.
  return info ? Cost{{CurrencyOf(kindOfChest, chestQuality), int(info->cost)}} : cost;
}

bool MerchantRewardGenerator::AllCostAreConvertibles() const {
  Cost price = GetChestCost();
  // An empty price counts as convertible, since all_of is true for no parts. A part whose option
  // isn't found does not.
  return std::all_of(price.begin(), price.end(), [](const QevResourcesCollection& part) {
    auto* resources = QevResourcesManager::Instance.Get();
    auto* option = resources ? resources->GetResourceOption(part.type) : nullptr;
    return option && option->isConvertible;
  });
}

double MerchantRewardGenerator::GetSecondsToWait() const {
  if (kindOfChest == KindOfChest::HARDCOINS || !CurrentGame::gameData) return 0;
  return std::max(0.0, CurrentGame::Belongings().TimeToOpenChest(chestNameKey, CurrentGame::ServerTime(), hoursToOpen));
}

void MerchantRewardGenerator::SkipWait() const {
  if (CurrentGame::gameData) CurrentGame::Belongings().DeleteOpenChest(chestNameKey);
}

Offer MerchantRewardGenerator::OfferNextNow() const {
  double seconds = GetSecondsToWait();
  if (seconds <= 0) return {.refusal = {"NO_LONGER_AVAILABLE"}};
  int price = QevResourcesManager::Instance->ConvertToHardCoinForChests(float(seconds));
  return {.cost = {{ResourceTypes::HARD_COIN, price}}};
}
bool MerchantRewardGenerator::BuyNextNow() const {
  // The offer is made anew, so the price is for the seconds left now and not for those left when
  // it was shown.
  return OfferNextNow().Take("Merchant Chest Skip", [&] { SkipWait(); });
}

bool MerchantRewardGenerator::IsOfferAvailable() const {
  return CurrentGame::gameVars && CurrentGame::gameVars->freeChestForGlobalLaunchPromotion &&
         !consumbleOfferId.empty() && CurrentGame::gameData &&
         !CurrentGame::Purchases().IsConsumableOfferConsumed(consumbleOfferId);
}

Offer MerchantRewardGenerator::GetOffer() const {
  if (!CurrentGame::gameData) return {.refusal = {"NO_LONGER_AVAILABLE"}};
  // The wait is checked first, so a free chest has to wait as well.
  if (GetSecondsToWait() > 0) return {.refusal = {"MERCHANT_CHEST_WAIT_ERROR"}};
  if (IsOfferAvailable()) return {};
  Cost price = GetChestCost();
  // An offer with neither cost nor refusal is how the free chest is expressed above, so an empty
  // price has to become a refusal.
  return price.empty() ? Offer{.refusal = {"NO_LONGER_AVAILABLE"}} : Offer{.cost = price};
}

MerchantRewardGenerator::Bundle MerchantRewardGenerator::Buy() const {
  Bundle bundle;
  // The bundle stays null when this function isn't run. Whether the chest is free is asked again
  // inside, before ConsumeOffer changes the answer.
  GetOffer().Take("Merchant Chest", [&] {
    if (IsOfferAvailable()) CurrentGame::Purchases().ConsumeOffer(consumbleOfferId);
    if (kindOfChest != KindOfChest::HARDCOINS)
      CurrentGame::Belongings().AddOpenChest(chestNameKey, CurrentGame::ServerTime());
    bundle = GenerateMerchantReward();
  });
  return bundle;
}

MerchantRewardGenerator::Bundle MerchantRewardGenerator::GenerateMerchantReward() const {
  // The loot gets the full metalevel, while the recipe is looked up by a fifth of it: 23 takes the
  // recipe of level 23 / 5 = 4 and generates at 23.
  return GenerateReward(GetChestRewardInfo(), GetLootMetalevelForMerchantRewards(), chestPath, true, true);
}

/*
 * Holds what the player bought, which offers he was shown or used up, and his savings of hard
 * coins. Most methods just read or set one field; time is passed in by the caller, so nothing here
 * asks a clock.
 */
#pragma once
#include "data/items/ChestReward.h"
#include "data/shop/GameOfferProperties.h"
#include "engine/base/date.h"

// The part of a saved game that keeps purchases, offers and the piggy bank.
struct PurchaseRecords {
  using Offer = std::shared_ptr<GameOfferProperties>;

  // IsAPayingUser asks only whether there is an entry, so none may be added here without a
  // purchase.
  OrderedMap<std::string, int> purchases;                                 // how often, by package
  std::vector<std::string> grantedTransactions;                           // the last ones whose goods the player has
  OrderedMap<std::string, ChestReward::ChestRewardInfo> orderedContents;  // what was on sale, by the player's order
  DateTime subscriptionExpiredDate;
  // Kept apart from the subscription's date: GetImVIP returns this flag without comparing any
  // dates, while CheckExpirationDateInSubscription looks only at the date.
  bool imVIP = false;
  // No value means that the chest needn't be waited for.
  std::optional<DateTime> dateToOpenFreeVipChest;
  int hardCoinsSavings = 0;
  // AddOfferToConsumedOffer keeps each campaign in here once.
  std::vector<std::string> specialOffersCampaingsIdConsumed;
  Offer specialOfferProperties;
  // Setting the offer doesn't touch this flag, and ThereIsASpecialOffer goes by the pointer alone.
  // The starter pack works the same way.
  bool isSpecialOfferSet = false;
  Offer starterPackProperties;
  bool isStarterPackSet = false;
  bool isStarterPackConsumed = false;
  // Counts uses by offer; above 0 the offer is consumed.
  OrderedMap<std::string, int> consumableOffers;
  bool track4thCampaingCombat = false;
  bool track5thCampaingCombat = false;
  bool trackFistSilverStatueOpened = false;

  void RegisterPurchase(const std::string& package) { ++purchases[package]; }
  bool IsAPayingUser() const { return !purchases.empty(); }
  // At the very moment of expiry the subscription is over.
  bool CheckExpirationDateInSubscription(DateTime now) const { return subscriptionExpiredDate > now; }
  bool GetImVIP() const { return imVIP; }
  bool TimeLeftToFreeVIPChest(DateTime now, float& timeLeft) const;  // true when it can be opened
  void SetTimeLeftToFreeVIPChest(DateTime date) { dateToOpenFreeVipChest = date; }

  void AddHardCoinsToSavings(int quantity) { hardCoinsSavings += quantity; }
  void ConsumeHardCoinsSavings() { hardCoinsSavings = 0; }
  int GetHardCoinsSavings() const { return hardCoinsSavings; }

  void AddOfferToConsumedOffer(const std::string& campaign);
  void SetSpecialOfferInfo(Offer offer) { specialOfferProperties = std::move(offer); }
  const Offer& GetSpecialOfferProperties() const { return specialOfferProperties; }
  bool ThereIsASpecialOffer() const { return specialOfferProperties != nullptr; }
  void SetStarterPackInfo(Offer offer) { starterPackProperties = std::move(offer); }
  const Offer& GetStarterPackProperties() const { return starterPackProperties; }
  bool ThereIsAStaterPack() const { return starterPackProperties != nullptr; }
  bool IsConsumableOfferConsumed(const std::string& offer) const;
  int ConsumeOffer(const std::string& offer);  // how often it had been consumed before

  void Consume4thCombat() { track4thCampaingCombat = true; }
  bool Is4thCombatDisputed() const { return track4thCampaingCombat; }
  void Consume5thCombat() { track5thCampaingCombat = true; }
  bool Is5thCombatDisputed() const { return track5thCampaingCombat; }
  void ConsumeSilverStatue() { trackFistSilverStatueOpened = true; }
  bool IsFirtSilverStatueOpened() const { return trackFistSilverStatueOpened; }
};

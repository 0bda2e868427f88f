/*
 * Answers when the free VIP chest opens and which offers are used up.
 */
#include "data/player/PurchaseRecords.h"

bool PurchaseRecords::TimeLeftToFreeVIPChest(DateTime now, float& timeLeft) const {
  // Without a date the chest can be opened at once; with one 30 seconds ahead, timeLeft is 30 and
  // the answer false.
  timeLeft = dateToOpenFreeVipChest ? float((*dateToOpenFreeVipChest - now).TotalSeconds()) : 0;
  return timeLeft <= 0;
}

void PurchaseRecords::AddOfferToConsumedOffer(const std::string& campaign) {
  auto& consumed = specialOffersCampaingsIdConsumed;
  if (std::find(consumed.begin(), consumed.end(), campaign) == consumed.end()) consumed.push_back(campaign);
}

bool PurchaseRecords::IsConsumableOfferConsumed(const std::string& offer) const {
  auto found = consumableOffers.find(offer);
  return found != consumableOffers.end() && found->second > 0;
}

// The first call returns 0 and stores 1.
int PurchaseRecords::ConsumeOffer(const std::string& offer) { return offer.empty() ? 0 : consumableOffers[offer]++; }

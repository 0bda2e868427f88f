/*
 * Completes the offers of the player's campaign with their contents from the server's collection.
 * FetchContents asks for that collection when an offer names an entry in it; TakeContents writes
 * the completed lines into the campaign's record and initializes ShopOffersManager again.
 */
#include "rules/shop/CustomOfferManager.h"

#include "online/TitleCollections.h"
#include "rules/shop/CampaignsManager.h"

DESCRIBE(CustomOfferManager) { type.Base<Component>(); }

std::vector<ShopOfferRule> CustomOfferManager::GetOffers(std::string& content) {
  CampaignData* data = nullptr;
  std::vector<ShopOfferRule> sent;
  const CampaignsManager* campaigns = CampaignsManager::Instance;
  bool isIn = campaigns && campaigns->GetActiveCampaignContentFromType(CampaignTypes::Offer, sent, data);
  content = isIn ? data->m_groupJsonContent : "";
  // The list may have been read although the campaign isn't active, so it is handed out only with
  // isIn.
  return isIn ? sent : std::vector<ShopOfferRule>();
}

void CustomOfferManager::FetchContents() {
  std::string content;
  std::vector<ShopOfferRule> offers = GetOffers(content);
  bool needsSome = std::any_of(offers.begin(), offers.end(), [](auto& offer) { return !offer.offer.empty(); });
  if (!needsSome || content == fetched_) return;
  // Set before asking, so that further calls don't ask again while the answer is awaited.
  fetched_ = content;
  auto take = [this](bool works, const std::vector<GameOfferContent>& all) {
    works ? TakeContents(all) : fetched_.clear();  // asked for again when offers are looked at next
  };
  TitleCollections::GetCollection<GameOfferContent>(GameOfferContent::COLLECTION_NAME, {this, take});
}

void CustomOfferManager::TakeContents(const std::vector<GameOfferContent>& all) {
  CampaignData* data = nullptr;
  std::vector<ShopOfferRule> offers;
  if (!CampaignsManager::Instance->GetActiveCampaignContentFromType(CampaignTypes::Offer, offers, data)) return;
  for (ShopOfferRule& offer : offers) {
    if (offer.offer.empty()) continue;
    // Searched from the back: of several entries with the same id the last one counts.
    auto found = std::find_if(all.rbegin(), all.rend(), [&](auto& content) { return content.id == offer.offer; });
    offer.contents.clear();  // one that is no longer in the list is not made
    if (found != all.rend()) offer.SetContents(*found);
  }
  // Both get the same text, so the next FetchContents finds nothing new to ask for.
  data->m_groupJsonContent = fetched_ = ToJson(offers);
  ShopOffersManager::Instance->Initialize();
}

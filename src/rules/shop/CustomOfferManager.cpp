#include "rules/shop/CustomOfferManager.h"

#include "rules/shop/CampaignsManager.h"

DESCRIBE(CustomOfferManager) { type.Base<Component>(); }

std::vector<ShopOfferRule> CustomOfferManager::GetOffers(std::string& content) {
  CampaignData* data = nullptr;
  std::vector<ShopOfferRule> sent;
  const CampaignsManager* campaigns = CampaignsManager::Instance;
  bool isIn = campaigns && campaigns->GetActiveCampaignContentFromType(CampaignTypes::Offer, sent, data);
  content = isIn ? data->m_groupJsonContent : "";
  return isIn ? sent : std::vector<ShopOfferRule>();
}

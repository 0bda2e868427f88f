#pragma once
#include "data/shop/Campaign.h"
#include "devtools/staff/ServerList.h"
#include "rules/events/SerializableLiveEvent.h"
#include "rules/shop/ShopOffersManager.h"

// What the server has running for some of its players, or for all: the list of campaigns, each with its groups and
// what they hold. Each change reaches the server at once.
class CampaignsManagementScene : public std::enable_shared_from_this<CampaignsManagementScene> {
 public:
  using Campaigns = ServerList<CampaignCollection>;
  static void Load(std::function<void(std::shared_ptr<CampaignsManagementScene>)> then);
  CampaignsManagementScene();

  std::vector<Panel::Row> Rows();
  const std::vector<Campaign>& All() const { return campaigns_->now->m_campaigns; }
  // That the server knows.
  const std::vector<SerializableLiveEvent>& LiveEvents() const { return liveEvents_; }
  const std::vector<GameOfferContent>& Offers() const { return offers_; }
  void CreateCampaignInServer(const Campaign& campaign);
  void UpdateCampaignInServer(const Campaign& edited);  // unless somebody else has changed it since

 private:
  void Change(const std::string& id, std::function<void(Campaign&)> change);
  void DeleteCampaignInServer(const Campaign& campaign);
  void ForceDeleteCampaignDataForPersistentCampaigns(const Campaign& campaign);
  Panel::Row SetupRow(const Campaign& campaign);
  std::shared_ptr<Campaigns> campaigns_;
  std::vector<SerializableLiveEvent> liveEvents_;
  std::vector<GameOfferContent> offers_;
};

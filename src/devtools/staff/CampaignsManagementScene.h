#pragma once
#include "data/shop/Campaign.h"
#include "devtools/staff/ServerList.h"
#include "rules/shop/ShopOffersManager.h"

// What the server has running for some of its players, or for all: the list of campaigns, each with its groups and
// what they hold. It is a copy, and sent as a whole.
class CampaignsManagementScene : public std::enable_shared_from_this<CampaignsManagementScene> {
 public:
  using Campaigns = ServerList<CampaignCollection>;
  static void Load(std::function<void(std::shared_ptr<CampaignsManagementScene>)> then);
  CampaignsManagementScene();

  std::vector<Panel::Row> Rows();
  Panel::Row SendRow() { return campaigns_->SendRow(); }
  std::string Unsent() const { return campaigns_->Unsent(); }
  const std::vector<Campaign>& All() const { return campaigns_->now->m_campaigns; }
  Campaign* Find(const std::string& id) const;
  // That the server knows.
  const std::vector<std::string>& LiveEvents() const { return liveEvents_; }
  const std::vector<GameOfferContent>& Offers() const { return offers_; }

 private:
  void Check(CampaignCollection& now, const CampaignCollection& before) const;
  Campaign& CreateCampaign(CampaignTypes type, const std::string& name);
  void DeleteCampaign(const std::string& id);
  void ForceDeleteCampaignDataForPersistentCampaigns(const std::string& id);
  Panel::Row SetupRow(const Campaign& campaign);
  std::shared_ptr<Campaigns> campaigns_;
  std::vector<std::string> liveEvents_;
  std::vector<GameOfferContent> offers_;
};

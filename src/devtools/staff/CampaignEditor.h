#pragma once
#include "data/shop/Campaign.h"
#include "devtools/staff/ServerList.h"
#include "rules/shop/ShopOffersManager.h"

// What the server has running for some of its players, or for all: the list of campaigns, each with its groups and
// what they hold.
class CampaignEditor : public std::enable_shared_from_this<CampaignEditor> {
 public:
  using Campaigns = ServerList<CampaignCollection>;
  static void Load(std::function<void(std::shared_ptr<CampaignEditor>)> then);
  CampaignEditor();

  std::vector<Panel::Row> Rows();
  std::vector<Panel::Row> OfferRows();  // of all campaigns that make offers
  Panel::Row SendRow() { return campaigns_->SendRow(); }
  std::string Unsent() const { return campaigns_->Unsent(); }
  std::vector<ShopOfferRule> Offers() const;  // of all campaigns
  const std::vector<Campaign>& All() const { return campaigns_->now->m_campaigns; }
  void Edit(const std::string& id);
  // What speaks against sending it.
  std::vector<std::string> CheckErrors(const Campaign& campaign) const;

 private:
  void Check(CampaignCollection& now, const CampaignCollection& before) const;
  Campaign* Find(const std::string& id) const;
  Campaign& Add(CampaignTypes type, const std::string& name);
  Panel::Row RowOf(const Campaign& campaign);
  std::vector<Panel::Row> CampaignRows(const std::string& id);
  Panel::Row TypeRow(const std::string& id);
  std::vector<Panel::Row> GroupRows(const std::string& id);
  void EditContent(const std::string& id, size_t group);
  std::string FindContentFault(const Campaign& campaign, const CampaignGroup& group) const;
  std::shared_ptr<Campaigns> campaigns_;
  std::vector<std::string> liveEvents_;  // that the server knows
};

#pragma once
#include "devtools/staff/CampaignsManagementScene.h"

// One campaign: when it runs, for whom, and the groups among which its players are drawn. Who goes back without sending
// it changes nothing.
class CampaignsManagementEditCampaign {
 public:
  using Scene = std::shared_ptr<CampaignsManagementScene>;
  static void Open(const Scene& scene, const Campaign& campaign, bool isNew);
  // What speaks against sending it.
  static std::vector<std::string> CheckErrors(const CampaignsManagementScene& scene, const Campaign& campaign);

 private:
  CampaignsManagementEditCampaign(Scene scene, const Campaign& campaign, bool isNew)
      : scene_(std::move(scene)), before_(campaign), isNew_(isNew) {}
  std::vector<Panel::Row> Rows() const;
  std::vector<Panel::Row> SegmentRows() const;
  void AddDates(std::vector<Panel::Row>& rows) const;
  void AddGroups(std::vector<Panel::Row>& rows) const;
  Campaign& TheCampaign() const { return *campaign_; }
  Place PlaceOf() const { return Place::Of(campaign_); }
  void Save() const;
  void ChangeType(CampaignTypes type) const;
  void RemoveGroup(size_t index) const;
  void MakeDefault(size_t index, bool isDefault) const;
  Scene scene_;
  Campaign before_;
  std::shared_ptr<Campaign> campaign_ = std::make_shared<Campaign>(before_);
  bool isNew_;
};

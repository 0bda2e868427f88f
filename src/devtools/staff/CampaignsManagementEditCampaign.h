#pragma once
#include "devtools/staff/CampaignsManagementScene.h"

// One campaign: when it runs, for whom, and the groups among which its players are drawn.
class CampaignsManagementEditCampaign {
 public:
  using Scene = std::shared_ptr<CampaignsManagementScene>;
  static void Open(const Scene& scene, const std::string& id);
  // What speaks against sending it.
  static std::vector<std::string> CheckErrors(const CampaignsManagementScene& scene, const Campaign& campaign);

 private:
  CampaignsManagementEditCampaign(Scene scene, std::string id) : scene_(std::move(scene)), id_(std::move(id)) {}
  std::vector<Panel::Row> Rows() const;
  std::vector<Panel::Row> SegmentRows() const;
  void AddDates(std::vector<Panel::Row>& rows) const;
  void AddGroups(std::vector<Panel::Row>& rows) const;
  Campaign& TheCampaign() const;
  Place PlaceOf() const;
  void ChangeType(CampaignTypes type) const;
  void RemoveGroup(size_t index) const;
  void MakeDefault(size_t index, bool isDefault) const;
  Scene scene_;
  std::string id_;
};

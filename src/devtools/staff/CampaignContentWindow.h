#pragma once
#include "devtools/staff/CampaignsManagementScene.h"

// What the players get who have drawn one group of a campaign.
namespace CampaignContentWindow {
void Open(std::shared_ptr<CampaignsManagementScene> scene, std::shared_ptr<Campaign> campaign, size_t group);
// Why nobody can have it; none: empty.
std::string FindFault(const CampaignsManagementScene& scene, const Campaign& campaign, const CampaignGroup& group);
}  // namespace CampaignContentWindow

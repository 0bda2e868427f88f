/*
 * Records the group a player has drawn and finds entries by walking the list from the front, so
 * the first match wins.
 */
#include "data/shop/UserCampaignsData.h"

DESCRIBE(CampaignData) {
  FIELDS(m_campaignId, m_campaignType, m_campaignName, m_isPersistent, m_priority, m_version, m_lastRefreshDate,
         m_groupIndex, m_groupJsonContent, m_groupName, m_isDefaultGroup, m_isActive);
}

DESCRIBE(UserCampaignsData) { FIELDS(m_campaignsData); }

// Sets the group's fields only; refresh date, version and activity are left to the caller.
void CampaignData::SaveCampaignRaffleGroup(int contentIndex, const std::string& jsonContent,
                                           const std::string& groupName, bool isDefaultGroup) {
  m_groupIndex = contentIndex;
  m_groupJsonContent = jsonContent;
  m_groupName = groupName;
  m_isDefaultGroup = isDefaultGroup;
}

// The pointer leads into the vector and is no longer valid once that grows or is reordered.
CampaignData* UserCampaignsData::HasCampaignData(CampaignTypes type) {
  for (CampaignData& data : m_campaignsData)
    if (data.m_campaignType == type) return &data;
  return nullptr;
}

CampaignData* UserCampaignsData::HasCampaignData(const std::string& campaignId) {
  for (CampaignData& data : m_campaignsData)
    if (data.m_campaignId == campaignId) return &data;
  return nullptr;
}

/*
 * Holds what a player has drawn in campaigns, one entry for each, with the group's content copied
 * in, so that it can be used without the campaign itself.
 */
#pragma once
#include "data/enums/CampaignTypes.h"
#include "engine/base/date.h"

// The player's place in one campaign.
struct CampaignData {
  std::string m_campaignId;
  CampaignTypes m_campaignType = CampaignTypes::None;
  std::string m_campaignName;
  bool m_isPersistent = false;
  int m_priority = 0;
  int m_version = 0;
  DateTime m_lastRefreshDate;
  // 0 is also the value before any draw, so it does not show that one took place.
  int m_groupIndex = 0;  // the group that was raffled
  std::string m_groupJsonContent;
  std::string m_groupName;
  bool m_isDefaultGroup = false;
  bool m_isActive = false;
  void SaveCampaignRaffleGroup(int contentIndex, const std::string& jsonContent, const std::string& groupName,
                               bool isDefaultGroup);
  DESCRIBED(CampaignData)
};

struct UserCampaignsData {
  std::vector<CampaignData> m_campaignsData;
  // The caller may change the entry through the pointer, but must not keep it while entries are
  // added or removed.
  CampaignData* HasCampaignData(CampaignTypes type);  // the first, or none
  CampaignData* HasCampaignData(const std::string& campaignId);
  DESCRIBED(UserCampaignsData)
};

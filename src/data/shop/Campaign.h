#pragma once
#include "data/enums/CampaignTypes.h"
#include "engine/base/date.h"

// One of the contents of a campaign, of which each player draws one.
struct CampaignGroup {
  std::string m_name;
  float m_chance = 0;
  bool m_isDefaultGroup = false;  // as if there was no campaign
  std::string m_contentJson;
  bool m_contentIsValid = false;
  DESCRIBED(CampaignGroup)
};

// What is known of a player when campaigns choose theirs.
struct UserSegmentationData {
  float m_totalSpentMoney = 0;
  int m_quantityOfPayments = 0;
  DateTime m_userCreationDateUtc;
  int m_playDays = 0;
  int m_offlineDays = 0;
  std::string m_userId;
  std::string m_country;
  DateTime m_segmentationCreationDate;
  int m_hqLevel = 0;
  int m_cityLevel = 0;
  int m_daysSinceLastPayment = -1;  // there was none
  int m_userCampaignProgress = 0;
  bool m_isVip = false;
  DESCRIBED(UserSegmentationData)
};

// For whom a campaign is. A bound counts only above 0, a list only when it is not empty.
struct Segment {
  float m_averageMoneyMin = 0, m_averageMoneyMax = 0, m_totalMoneyMin = 0, m_totalMoneyMax = 0;
  int m_paymentsMin = 0, m_paymentsMax = 0, m_playDaysMin = 0, m_playDaysMax = 0, m_offlineDaysMin = 0,
      m_offlineDaysMax = 0, m_hqLevelMin = 0, m_hqLevelMax = 0, m_cityLevelMin = 0, m_cityLevelMax = 0,
      m_campaignProgressMin = 0, m_campaignProgressMax = 0, m_daysSinceLastPaymentMin = 0,
      m_daysSinceLastPaymentMax = 0;
  bool m_newUser = false, m_nonPayer = false, m_useVipForSegmentation = false, m_isVip = false;
  std::vector<std::string> m_ids, m_countryCodes;
  std::string GetPlayerIdsStringSeparatedByCommas() const;
  std::string GetCountriesStringSeparatedByCommas() const;
  bool Fits(const UserSegmentationData& user) const;
  DESCRIBED(Segment)
};

// Something that the server switches on for some of the players, for a time.
struct Campaign {
  bool m_isRunning = false;
  std::string m_descriptiveName;
  std::string m_id;
  CampaignTypes m_type = CampaignTypes::None;
  std::vector<CampaignGroup> m_groups;
  Segment m_segment;
  int m_priority = 0;
  bool m_isPersistent = false;  // who has drawn once keeps it until it ends
  std::string m_startDate, m_endDate;
  bool m_weeklyCampaign = false;
  int m_weekStartDay = 1, m_weekEndDay = 1;  // 0 is Sunday
  std::string m_weekStartHour, m_weekEndHour;
  bool m_forceDeleteUserCampaignLocalData = false;
  int m_version = 0;

  static std::string WriteDate(DateTime utc);  // as every version of the game reads it
  static Campaign Make(DateTime now);          // for a week, with an id of its own
  bool IsStartDateValid() const;
  bool IsEndDateValid() const;
  DateTime GetStartDateTimeUtc() const;  // a date that can't be read is no limit
  DateTime GetEndDateTimeUtc() const;
  bool IsActive(DateTime now) const;
  bool ItWasActive(DateTime now) const { return GetStartDateTimeUtc() < now && GetEndDateTimeUtc() < now; }
  bool ItWillBeActive(DateTime now) const { return GetStartDateTimeUtc() > now && GetEndDateTimeUtc() > now; }
  bool IsYesNoCampaign() const;  // an A/B feature
  // The window of the week that holds that moment, or the next one.
  bool GetWeeklyStartAndEndDate(DateTime utcNow, DateTime& start, DateTime& end) const;
  DESCRIBED(Campaign)
};

struct CampaignCollection {
  std::string m_serverId;
  int m_version = 0;
  std::vector<Campaign> m_campaigns;
  DESCRIBED(CampaignCollection)
};

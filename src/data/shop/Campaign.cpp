/*
 * Judges when a campaign runs and which players it suits. Dates are kept as text and parsed anew
 * at each question, always as UTC. Segment::Fits joins all its conditions with "and", so one miss
 * refuses the player. The weekly window is worked out from the week fields alone, apart from the
 * start and end dates, and a caller who needs both has to ask for both.
 */
#include "data/shop/Campaign.h"

#include "engine/base/guid.h"
#include "engine/base/log.h"

DESCRIBE(CampaignGroup) { FIELDS(m_name, m_chance, m_isDefaultGroup, m_contentJson, m_contentIsValid); }
DESCRIBE(UserSegmentationData) {
  FIELDS(m_totalSpentMoney, m_quantityOfPayments, m_userCreationDateUtc, m_playDays, m_offlineDays, m_userId, m_country,
         m_segmentationCreationDate, m_hqLevel, m_cityLevel, m_daysSinceLastPayment, m_userCampaignProgress, m_isVip);
}
DESCRIBE(Segment) {
  FIELDS(m_averageMoneyMin, m_averageMoneyMax, m_totalMoneyMin, m_totalMoneyMax, m_paymentsMin, m_paymentsMax,
         m_playDaysMin, m_playDaysMax, m_offlineDaysMin, m_offlineDaysMax, m_hqLevelMin, m_hqLevelMax, m_cityLevelMin,
         m_cityLevelMax, m_campaignProgressMin, m_campaignProgressMax, m_daysSinceLastPaymentMin,
         m_daysSinceLastPaymentMax, m_newUser, m_nonPayer, m_useVipForSegmentation, m_isVip, m_ids, m_countryCodes);
}
DESCRIBE(Campaign) {
  FIELDS(m_isRunning, m_descriptiveName, m_id, m_type, m_groups, m_segment, m_priority, m_isPersistent, m_startDate,
         m_endDate, m_weeklyCampaign, m_weekStartDay, m_weekEndDay, m_weekStartHour, m_weekEndHour,
         m_forceDeleteUserCampaignLocalData, m_version);
}
DESCRIBE(CampaignCollection) { FIELDS(m_serverId, m_version, m_campaigns); }

namespace {
constexpr int DAYS = 7;  // of a new one

// Puts semicolons between the texts, once something has been written: "a" and "b" give "a;b",
// while empty texts at the front leave no trace.
std::string Join(const std::vector<std::string>& texts) {
  std::string all;
  for (const std::string& text : texts) all += (all.empty() ? "" : ";") + text;
  return all;
}
// Also as people write it by hand.
std::optional<DateTime> ReadUtc(const std::string& text) {
  // ISO comes first, then the other forms in turn until one fits. They put the month before the
  // day: 3/4/2024 is the 4th of March.
  auto date = DateTime::FromIso(text);
  for (const char* form : {"M/d/yyyy H:m:s", "M/d/yyyy H:m", "M/d/yyyy h:m:s tt", "M/d/yyyy h:m tt", "M/d/yyyy"})
    if (!date) date = DateTime::Parse(text, form);
  // Only the kind is set; the hour is not shifted.
  if (date) date->kind = DateKind::Utc;
  return date;
}
// "20:30" or "20:30:00", from midnight on.
std::optional<double> ReadHour(const std::string& text) {
  int hour = 0, minute = 0, second = 0;
  int read = std::sscanf(text.c_str(), "%d:%d:%d", &hour, &minute, &second);
  // Two numbers are enough, and the seconds then stay 0. "20:30" gives 72000 + 1800 = 73800, while
  // "24:00" is refused.
  if (read < 2 || hour < 0 || hour > 23 || minute < 0 || minute > 59) return std::nullopt;
  return hour * 3600.0 + minute * 60 + second;
}
template <class T>
bool IsWithin(T value, T min, T max) {
  // Both bounds are inclusive: 5 to 10 admits 5 and 10 but not 11. As 0 means no bound, a maximum
  // of 0 can't be asked for, which is why non-payers have a flag.
  return !(min > 0 && value < min) && !(max > 0 && value > max);
}
bool IsListed(const std::vector<std::string>& list, const std::string& value) {
  return list.empty() || std::find(list.begin(), list.end(), value) != list.end();
}
}  // namespace

std::string Segment::GetPlayerIdsStringSeparatedByCommas() const { return Join(m_ids); }
std::string Segment::GetCountriesStringSeparatedByCommas() const { return Join(m_countryCodes); }

bool Segment::Fits(const UserSegmentationData& user) const {
  // Without payments the average is 0, which also avoids dividing by zero.
  float average = user.m_quantityOfPayments ? user.m_totalSpentMoney / float(user.m_quantityOfPayments) : 0;
  // Days since the last payment are negative for someone who never paid. That would slip under any
  // maximum, so a segment with a maximum of 30 refuses such a player separately. New users are
  // those with at most 1 day of play, and m_isVip matters only together with
  // m_useVipForSegmentation.
  return IsWithin(average, m_averageMoneyMin, m_averageMoneyMax) &&
         IsWithin(user.m_totalSpentMoney, m_totalMoneyMin, m_totalMoneyMax) &&
         IsWithin(user.m_quantityOfPayments, m_paymentsMin, m_paymentsMax) &&
         IsWithin(user.m_playDays, m_playDaysMin, m_playDaysMax) &&
         IsWithin(user.m_offlineDays, m_offlineDaysMin, m_offlineDaysMax) &&
         IsWithin(user.m_hqLevel, m_hqLevelMin, m_hqLevelMax) &&
         IsWithin(user.m_cityLevel, m_cityLevelMin, m_cityLevelMax) &&
         IsWithin(user.m_userCampaignProgress, m_campaignProgressMin, m_campaignProgressMax) &&
         IsWithin(user.m_daysSinceLastPayment, m_daysSinceLastPaymentMin, m_daysSinceLastPaymentMax) &&
         !(user.m_daysSinceLastPayment < 0 && m_daysSinceLastPaymentMax > 0) && !(m_newUser && user.m_playDays > 1) &&
         !(m_nonPayer && user.m_quantityOfPayments > 0) && !(m_useVipForSegmentation && user.m_isVip != m_isVip) &&
         IsListed(m_ids, user.m_userId) && IsListed(m_countryCodes, user.m_country);
}

// The text carries no time zone, so the date passed in must already be UTC.
std::string Campaign::WriteDate(DateTime utc) { return utc.Format("MM/dd/yyyy HH:mm:ss"); }

// What isn't set here keeps its default: the campaign is not running, has no groups and is of type
// None.
Campaign Campaign::Make(DateTime now) {
  Campaign made;
  made.m_id = NewGuid();
  made.m_startDate = WriteDate(now);
  made.m_endDate = WriteDate(now.AddDays(DAYS));
  return made;
}

bool Campaign::IsStartDateValid() const { return ReadUtc(m_startDate).has_value(); }
bool Campaign::IsEndDateValid() const { return ReadUtc(m_endDate).has_value(); }
// Text that can't be read logs an error at each call and gives year 1, so the start has always
// passed.
DateTime Campaign::GetStartDateTimeUtc() const {
  auto date = ReadUtc(m_startDate);
  if (!date) Log::Error("[ERROR] Can't parse date m_startDate");
  return date.value_or(DateTime(1, 1, 1));
}
DateTime Campaign::GetEndDateTimeUtc() const {
  auto date = ReadUtc(m_endDate);
  if (!date) Log::Error("[ERROR] Can't parse date m_endDate");
  return date.value_or(DateTime(9999, 12, 31, 23, 59, 59));
}
// Both ends belong to the campaign. Neither m_isRunning nor the weekly window is looked at.
bool Campaign::IsActive(DateTime now) const { return GetStartDateTimeUtc() <= now && GetEndDateTimeUtc() >= now; }
bool Campaign::IsYesNoCampaign() const {
  // Decided by exclusion: a type added to the enum counts as yes/no until it is listed here.
  return m_type != CampaignTypes::None && m_type != CampaignTypes::Offer && m_type != CampaignTypes::LiveEvent;
}

bool Campaign::GetWeeklyStartAndEndDate(DateTime utcNow, DateTime& start, DateTime& end) const {
  auto from = ReadHour(m_weekStartHour), to = ReadHour(m_weekEndHour);
  // On false, start and end stay untouched.
  if (!m_weeklyCampaign || !from || !to) return false;
  constexpr double DAY = 86400, WEEK = 7 * DAY;
  double length = (m_weekEndDay - m_weekStartDay) * DAY + *to - *from;
  // A window may run over the end of the week. Friday 20:00 to Monday 8:00 gives -388800 seconds,
  // and a week more makes 216000, which is 60 hours. Equal start and end make a whole week.
  if (length <= 0) length += WEEK;
  DateTime sunday = utcNow.Date().AddDays(-utcNow.DayOfWeek());
  // Begins a week early to catch a window still open from last week: on Sunday at 10:00, that one
  // from Friday to Monday is found. The loop then passes over windows that ended before now.
  start = sunday.AddSeconds(m_weekStartDay * DAY + *from - WEEK);
  while (start.AddSeconds(length) < utcNow) start = start.AddSeconds(WEEK);
  end = start.AddSeconds(length);
  return true;
}

/*
 * Fetches the campaigns from the backend, picks for each type the one that fits the player, and
 * keeps the group he draws in his saved game. InitializedAndRequestCampaigns comes first, with the
 * segmentation data that Choose needs; the answer to RequestCampaigns fills Collection and, in
 * UserMode, leads on to SegmentPlayer. Choose is the filter behind SegmentPlayer, FindAt and
 * Rests. IsAbFeatureActive and GetContent read the player's records instead of Collection, so they
 * can answer before the server has.
 */
#include "rules/shop/CampaignsManager.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "online/QevOnlineManager.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "services/Backend.h"
#include "services/Services.h"
#include "services/backend/TitleRequests.h"

DESCRIBE(CampaignsManager) { type.Base<Component>(); }

namespace {
// Picks an index by weight; the chances needn't add up to anything in particular. With chances 1
// and 3 the sum is 4: a random value of 0.5 makes 2, less 1 is 1, less 3 is below zero, so index
// 1. Negative chances count as 0.
int Draw(const std::vector<CampaignGroup>& groups) {
  float sum = 0;
  for (const CampaignGroup& group : groups) sum += std::max(0.0f, group.m_chance);
  float drawn = Random::General().Value() * sum;
  for (size_t i = 0; i < groups.size(); ++i)
    if ((drawn -= std::max(0.0f, groups[i].m_chance)) < 0) return int(i);
  // Reached when no chance is above 0, or when rounding leaves a rest: the last group is taken. An
  // empty list would give -1, but Choose lets no campaign without groups through.
  return int(groups.size()) - 1;
}
}  // namespace

void CampaignsManager::OnCreate() { Instance = this; }
void CampaignsManager::OnDestroy() { FighterSurroundings::isFeatureActive = nullptr; }

// Null while no game is loaded, so callers have to check.
UserCampaignsData* CampaignsManager::User() {
  return CurrentGame::gameData ? &CurrentGame::gameData->m_userCampaignsData : nullptr;
}

// Who has never heard of the server has what the game gives everybody.
void CampaignsManager::PlugIn() {
  if (User() && !User()->m_campaignsData.empty()) FighterSurroundings::isFeatureActive = &IsAbFeatureActive;
}

void CampaignsManager::InitializedAndRequestCampaigns(const UserSegmentationData& user, RunningMode mode) {
  // A second call changes nothing, not even the segmentation data or the mode.
  if (IsInitialized)
    return Log::Warning("[WARNING] CampaignsManager is already initialized. This call will be ignored");
  m_userSegmentationData = user;
  IsInitialized = true;
  // Before the request, so that groups drawn in an earlier run count even if no answer comes.
  PlugIn();
  RequestCampaigns(mode);
}

void CampaignsManager::RequestCampaigns(RunningMode mode) {
  // Leaves before IsRequesting is set, so a later call can try again.
  if (!QevOnlineManager::IsOnline())
    return Log::Warning("[WARNING] The database isn't ready to do requests yet in RequestCampaigns");
  if (IsRequesting) return Log::Warning("[WARNING] CampaignsManager is requesting the campaigns already");
  IsRequesting = true;
  mode_ = mode;
  auto take = [this](const BackendResult<GetTitleData::Answer>& result) {
    // Cleared on failure too, or no further request could ever go out.
    IsRequesting = false;
    auto text = result.answer.data.find(KEY);
    CampaignCollection collection;
    // Parsed into a local first: after a failed request, a missing key or unreadable text the
    // earlier Collection stays.
    if (!result.IsSuccess() || text == result.answer.data.end() || !FromJson(text->second, collection)) return;
    Collection = std::move(collection);
    if (mode_ == RunningMode::UserMode) SegmentPlayer();
  };
  Services::Get().backend.Ask(GetTitleData{{KEY}}, {this, take});
}

namespace {
// A weekly one is nothing between its windows: another of its type may run then.
bool IsOn(const Campaign& campaign, DateTime now) {
  DateTime start, end;
  return campaign.IsActive(now) &&
         (!campaign.m_weeklyCampaign || (campaign.GetWeeklyStartAndEndDate(now, start, end) && start <= now));
}
}  // namespace

// Of each type the campaign that matters most and fits.
std::map<CampaignTypes, const Campaign*> CampaignsManager::Choose(DateTime when, bool evenResting) const {
  // The pointers lead into Collection and hold only until the next answer replaces it.
  std::map<CampaignTypes, const Campaign*> chosen;
  UserCampaignsData* user = User();
  if (!user || !m_userSegmentationData || !Collection) return chosen;
  for (const Campaign& campaign : Collection->m_campaigns) {
    if (campaign.m_forceDeleteUserCampaignLocalData) continue;
    if (!campaign.m_isRunning || campaign.m_groups.empty()) continue;
    if (!(evenResting ? campaign.IsActive(when) : IsOn(campaign, when))) continue;
    // Who is already in a persistent campaign stays in it, even when his segment no longer fits.
    bool keeps = campaign.m_isPersistent && user->HasCampaignData(campaign.m_id);
    if (!keeps && !campaign.m_segment.Fits(*m_userSegmentationData)) continue;
    const Campaign*& best = chosen[campaign.m_type];
    // Strictly greater, so among equals the first in the list wins: of priorities 5, 7 and 7 it is
    // the second campaign.
    if (!best || campaign.m_priority > best->m_priority) best = &campaign;
  }
  return chosen;
}

const Campaign* CampaignsManager::FindAt(CampaignTypes type, DateTime when) const {
  auto chosen = Choose(when);
  return chosen.contains(type) ? chosen[type] : nullptr;
}

bool CampaignsManager::Rests(CampaignTypes type) const {
  DateTime now = CurrentGame::ServerTime();
  // True for a weekly campaign between its windows, unless another of the same type runs
  // meanwhile.
  return !Choose(now).contains(type) && Choose(now, true).contains(type);
}

// The earliest start or end later than the given time; the year 9999 stands for none. Segments
// aren't looked at, so a turn needn't change anything for this player.
DateTime CampaignsManager::GetNextTurn(CampaignTypes type, DateTime after) const {
  DateTime next(9999, 12, 31);
  auto consider = [&](DateTime turn) {
    // With 10:00 given, a start at 09:00 is dropped and an end at 12:00 counts.
    if (turn > after) next = std::min(next, turn);
  };
  if (!Collection) return next;
  for (const Campaign& campaign : Collection->m_campaigns) {
    if (campaign.m_type != type || !campaign.m_isRunning) continue;
    consider(campaign.GetStartDateTimeUtc());
    consider(campaign.GetEndDateTimeUtc());
    DateTime start, end;
    if (!campaign.GetWeeklyStartAndEndDate(after.AddSeconds(1), start, end)) continue;
    consider(start);
    consider(end);
  }
  return next;
}

// Who has drawn keeps his group while the campaign is the same.
void CampaignsManager::SegmentPlayer() {
  UserCampaignsData* user = User();
  if (!user || !m_userSegmentationData) return;
  for (const Campaign& campaign : Collection->m_campaigns)
    if (campaign.m_forceDeleteUserCampaignLocalData)  // as if he had never been in it
      std::erase_if(user->m_campaignsData, [&](auto& drawn) { return drawn.m_campaignId == campaign.m_id; });
  DateTime now = CurrentGame::ServerTime();
  auto chosen = Choose(now);
  // A type with nothing chosen now keeps its record and its group, but is switched off.
  for (CampaignData& held : user->m_campaignsData) held.m_isActive = chosen.contains(held.m_campaignType);
  for (auto& [type, campaign] : chosen) {
    CampaignData* held = user->HasCampaignData(type);
    if (!held) held = &user->m_campaignsData.emplace_back();
    // Compared before the fields below are overwritten; afterwards the two would always match.
    bool isSame = held->m_campaignId == campaign->m_id && held->m_version == campaign->m_version;
    held->m_campaignId = campaign->m_id;
    held->m_campaignType = type;
    held->m_campaignName = campaign->m_descriptiveName;
    held->m_isPersistent = campaign->m_isPersistent;
    held->m_priority = campaign->m_priority;
    held->m_version = campaign->m_version;
    held->m_lastRefreshDate = now;
    held->m_isActive = true;
    // Only a new id or version leads to a new draw. Otherwise the saved content stays as well,
    // including what CustomOfferManager has written into it.
    if (isSame) continue;
    int index = Draw(campaign->m_groups);
    const CampaignGroup& group = campaign->m_groups[size_t(index)];
    held->SaveCampaignRaffleGroup(index, group.m_contentJson, group.m_name, group.m_isDefaultGroup);
  }
  // The first record may have come just now, and without one the earlier call set no hook.
  PlugIn();
}

bool CampaignsManager::IsAbFeatureActive(CampaignTypes type) {
  if (!Instance || !Instance->IsInitialized) {
    Log::Warning("[WARNING] The Campaign Manager is not Initialized. CampaignType Request :{0}", EnumName(type));
    return false;
  }
  CampaignData* held = User() ? User()->HasCampaignData(type) : nullptr;
  return held && held->m_isActive && !held->m_isDefaultGroup;
}

const Campaign* CampaignsManager::GetServerCampaign(const std::string& id) const {
  // While a request is under way the answer is null, even if an older Collection is there.
  if (!IsInitialized || IsRequesting || !Collection) {
    Log::Warning("[WARNING] The campaigns are not known yet");
    return nullptr;
  }
  for (const Campaign& campaign : Collection->m_campaigns)
    if (campaign.m_id == id) return &campaign;
  return nullptr;
}

const std::string* CampaignsManager::GetContent(CampaignTypes type, CampaignData*& data) const {
  // Callers must go by the returned pointer: with a record whose content is empty, data is set
  // although null comes back.
  data = User() ? User()->HasCampaignData(type) : nullptr;
  if (!data) return nullptr;
  if (!data->m_groupJsonContent.empty()) return &data->m_groupJsonContent;
  Log::Error("[ERROR][CampaignsManager] The content of the Campaign {0} is Null ", data->m_campaignName);
  return nullptr;
}

/*
 * Finds out from the campaigns which live event is on and fetches it with its parts. The downloads
 * form a chain in which one reply starts the next: the collection of events, then the event's
 * carnival, then its matches, and at last the caller's answer. One shared event object is passed
 * along and filled on the way. The first download also stores the tags of all events received, and
 * the questions about the calendar ahead depend on them, finding nothing before that.
 */
#include "rules/events/LiveEventContentDownloader.h"

#include "data/player/CurrentGame.h"
#include "online/TitleCollections.h"
#include "rules/shop/CampaignsManager.h"

DESCRIBE(CampaignContentLiveEvent) { FIELDS(m_liveEventId, m_previewDurationHours); }
DESCRIBE(LiveEventContentDownloader) { type.Base<Component>(); }

std::optional<LiveEventContentDownloader::LiveEventInfo> LiveEventContentDownloader::GetLiveEventInfo() {
  CampaignsManager* campaigns = CampaignsManager::Instance;
  CampaignContentLiveEvent content;
  CampaignData* mine = nullptr;
  if (!campaigns || !campaigns->GetActiveCampaignContentFromType(CampaignTypes::LiveEvent, content, mine)) return {};
  const Campaign* campaign = campaigns->GetServerCampaign(mine->m_campaignId);
  if (!campaign) return {};
  DateTime start = campaign->GetStartDateTimeUtc(), end = campaign->GetEndDateTimeUtc();
  // A weekly campaign's own dates span all its repetitions, so they are replaced by those of one
  // week's run; without a run, or before it starts, there is no event.
  if (campaign->m_weeklyCampaign) {
    DateTime now = CurrentGame::ServerTime();
    if (!campaign->GetWeeklyStartAndEndDate(now, start, end) || start > now) return {};
  }
  // The campaign begins with the preview, and the event itself follows. With a start on Monday
  // 00:00 and a preview of 24 hours, previewDate is Monday 00:00 and startDate Tuesday 00:00,
  // while the end stays as it is.
  return LiveEventInfo{content.m_liveEventId, start, start + TimeSpan::Hours(content.m_previewDurationHours), end};
}

void LiveEventContentDownloader::GetCampaignLiveEvent(Reply<EventPtr> answer) {
  if (auto info = GetLiveEventInfo()) return DownloadLiveEvent(*info, answer);
  const CampaignsManager* campaigns = CampaignsManager::Instance;
  // An empty event says that nothing is on, and null that it can't be told: no campaigns loaded, a
  // request still running, or a campaign type that rests.
  const bool isKnown =
      campaigns && campaigns->Collection && !campaigns->IsRequesting && !campaigns->Rests(CampaignTypes::LiveEvent);
  answer(isKnown ? std::make_shared<SerializableLiveEvent>() : nullptr);
}

// One after the other: the event says what it needs.
void LiveEventContentDownloader::DownloadLiveEvent(const LiveEventInfo& info, Reply<EventPtr> answer) {
  auto take = [this, info, answer](bool works, const std::vector<SerializableLiveEvent>& all) {
    const SerializableLiveEvent* entry = nullptr;
    for (const SerializableLiveEvent& one : all) {
      // Tags are stored for all events, before it is known whether the wanted one is among them,
      // because GetTagAt asks about other events too.
      tags_[one.id] = one.m_tag;
      if (one.id == info.eventId) entry = &one;
    }
    // A failed download that brings no entries ends here as well, with null for the caller.
    if (!entry) {
      Log::Warning("[ERROR] Error in retrieving the Live Event with the id {0}", info.eventId);
      return answer(nullptr);
    }
    // A copy, since the dates and the later parts are written into it while the received entries
    // are const.
    auto event = std::make_shared<SerializableLiveEvent>(*entry);
    event->SetDates(info.previewDate, info.startDate, info.endDate);
    DownloadCarnival(event, answer);
  };
  TitleCollections::GetCollection<SerializableLiveEvent>(LIVE_EVENT_COLLECTION_NAME, {this, take});
}

std::string LiveEventContentDownloader::GetTagAt(DateTime when) {
  const CampaignsManager* campaigns = CampaignsManager::Instance;
  // The component must exist as well, because the tags are kept in it.
  const Campaign* campaign = campaigns && Instance ? campaigns->FindAt(CampaignTypes::LiveEvent, when) : nullptr;
  if (!campaign) return "";
  // The first group whose content can be read and whose event has a known tag decides; the others
  // are passed over.
  for (const CampaignGroup& group : campaign->m_groups)
    if (CampaignContentLiveEvent content; FromJson(group.m_contentJson, content))
      if (auto known = Instance->tags_.find(content.m_liveEventId); known != Instance->tags_.end())
        return known->second;
  return "";
}

DateTime LiveEventContentDownloader::GetEndOfTag(DateTime when) {
  constexpr double FARTHEST = 30;  // days
  const std::string tag = GetTagAt(when);
  if (tag.empty()) return {};
  DateTime turn = when;
  // Goes from turn to turn and looks one second past each, where the next campaign is already on.
  // If tag A runs to day 7, again to day 14, and B follows, the result is day 14. A stretch
  // without a tag ends it too. After 30 days the search stops, and the turn reached is returned
  // even if the tag is still the same. Instance needs no check here, as a tag was found through
  // it.
  do turn = CampaignsManager::Instance->GetNextTurn(CampaignTypes::LiveEvent, turn);
  while (turn < when.AddDays(FARTHEST) && GetTagAt(turn.AddSeconds(1)) == tag);
  return turn;
}

// A carnival is optional: without an id the step is skipped, and if the entry can't be had, a
// warning is logged and the event goes on without it.
void LiveEventContentDownloader::DownloadCarnival(EventPtr event, Reply<EventPtr> answer) {
  if (event->m_rouletteId.empty()) return DownloadMatches(event, answer);
  auto take = [this, event, answer](bool works, const SerializableCarnival* entry) {
    if (entry) event->m_carnival = std::make_shared<SerializableCarnival>(*entry);
    if (!entry) Log::Warning("[ERROR] Error in retrieving the Carnival with the id {0}", event->m_rouletteId);
    DownloadMatches(event, answer);
  };
  TitleCollections::GetCollectionEntry<SerializableCarnival>(LIVE_EVENT_CARNIVAL_COLLECTION_NAME, event->m_rouletteId,
                                                             {this, take});
}

void LiveEventContentDownloader::DownloadMatches(EventPtr event, Reply<EventPtr> answer) {
  if (event->m_liveMatchesId.empty()) return answer(event);
  // The second argument carries no data; it just tells the lambda which type to load, as the two
  // kinds of matches have different classes and collections.
  auto download = [&]<class Matches>(const char* collection, std::type_identity<Matches>) {
    auto take = [event, answer](bool works, const Matches* entry) {
      if (entry) event->m_liveMatches = std::make_shared<Matches>(*entry);
      if (!entry) Log::Warning("[ERROR] Error in retrieving the Live Matches with the id {0}", event->m_liveMatchesId);
      // The event is handed over even when its matches are missing, so the caller must expect
      // m_liveMatches to be unset.
      answer(event);
    };
    TitleCollections::GetCollectionEntry<Matches>(collection, event->m_liveMatchesId, {this, take});
  };
  // Whatever isn't FIXED is loaded as random matches, so a further type would need its own branch.
  if (event->m_liveMatchesType == LiveMatchesType::FIXED)
    download(LIVE_EVENT_MATCHES_FIXED_COLLECTION_NAME, std::type_identity<SerializableLiveMatchesFixed>());
  else
    download(LIVE_EVENT_MATCHES_RANDOM_COLLECTION_NAME, std::type_identity<SerializableLiveMatchesRandom>());
}

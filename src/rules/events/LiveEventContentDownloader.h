#pragma once
#include "engine/world/component.h"
#include "rules/events/SerializableLiveEvent.h"
#include "services/Reply.h"

// What a campaign of the kind LiveEvent says: the calendar's entry.
struct CampaignContentLiveEvent {
  std::string m_liveEventId;
  float m_previewDurationHours = 0;
  DESCRIBED(CampaignContentLiveEvent)
};

// Brings the live event that the calendar names, with all that belongs to it.
class LiveEventContentDownloader : public Component {
 public:
  static constexpr const char* LIVE_EVENT_COLLECTION_NAME = "liveEvents2";
  static constexpr const char* LIVE_EVENT_CARNIVAL_COLLECTION_NAME = "liveEventsCarnival";
  static constexpr const char* LIVE_EVENT_MATCHES_FIXED_COLLECTION_NAME = "liveEventsMatchesFixed";
  static constexpr const char* LIVE_EVENT_MATCHES_RANDOM_COLLECTION_NAME = "liveEventsMatchesRandom";
  using EventPtr = std::shared_ptr<SerializableLiveEvent>;

  struct LiveEventInfo {
    std::string eventId;
    DateTime previewDate, startDate, endDate;  // UTC
  };
  static inline Ref<LiveEventContentDownloader> Instance;
  DESCRIBED_CLASS(LiveEventContentDownloader)

  // The calendar for this player: what is on now, or announced.
  static std::optional<LiveEventInfo> GetLiveEventInfo();
  // An empty one when nothing is on; none between two weekly ones, when that isn't known, and when it can't be had or
  // is damaged.
  void GetCampaignLiveEvent(Reply<EventPtr> answer);
  void DownloadLiveEvent(const LiveEventInfo& info, Reply<EventPtr> answer);
  // The calendar ahead: which tag the event has that is on then, or announced, and when another tag follows. Empty and
  // unset while that is not known.
  static std::string GetTagAt(DateTime when);
  static DateTime GetEndOfTag(DateTime when);

 protected:
  void OnCreate() override { Instance = this; }

 private:
  std::map<std::string, std::string> tags_;  // of all events that the server knows, by their ids
  void DownloadCarnival(EventPtr event, Reply<EventPtr> answer);
  void DownloadMatches(EventPtr event, Reply<EventPtr> answer);
};

/*
 * Reads the three written dates of an event and compares them with the server's clock.
 * ConfigureDates has to run first, since the questions at the end look at the parsed dates and not
 * at the texts. More than one of them can be true at once, so whoever wants a single state asks
 * for the latest one first.
 */
#include "rules/events/single_player/AnnouncedEvent.h"

#include "data/player/CurrentGame.h"
#include "engine/base/log.h"

int64_t AnnouncedEvent::ToEpoch(DateTime date) {
  // Ticks are divided by the ticks of a millisecond: one second after the start of 1970 gives
  // 1000.
  return (date - DateTime::FromUnix(0)).ticks / (TimeSpan::PER_SECOND / 1000);
}

bool AnnouncedEvent::ConfigureDates() {
  auto read = [](const std::string& text, DateTime& date, const char* name) {
    auto found = DateTime::FromIso(text);
    if (found) date = *found;
    if (!found) Log::Error("[SP_CONFIG_ERROR] {0} can't be configured. Invalid format of date: {1}", name, text);
    return found.has_value();
  };
  // All three are read before the result is formed, so that one pass logs every date that is
  // wrong.
  bool preview = read(previewDateString, PreviewDateTime, "PreviewDate");
  bool start = read(startDateString, StartDateTime, "StartDate");
  bool end = read(endDateString, EndDateTime, "EndDate");
  if (preview) previewDate = ToEpoch(PreviewDateTime);
  if (end) {
    ExpireDateTime = EndDateTime.AddDays(EXPIRES_AFTER);
    expiredDate = ToEpoch(ExpireDateTime);
  }
  return preview && start && end;
}

bool AnnouncedEvent::CanBePreviewed() const { return CurrentGame::ServerTime() >= PreviewDateTime; }
bool AnnouncedEvent::HasStarted() const { return CurrentGame::ServerTime() >= StartDateTime; }
bool AnnouncedEvent::HasFinished() const { return CurrentGame::ServerTime() >= EndDateTime; }
bool AnnouncedEvent::HasExpired() const { return CurrentGame::ServerTime() >= ExpireDateTime; }

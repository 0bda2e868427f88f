/*
 * Hands the whole game to the online layer once the six hours are over, or at once on demand. The
 * time of the next snapshot is kept in the preferences, so it outlasts a restart; Load brings it
 * back for SendSnapshot to compare with the clock. Only a successful answer moves it on.
 */
#include "data/storage/Snapshots.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/KeptDate.h"
#include "data/serialization/CompactSave.h"
#include "data/storage/SaveGameManager.h"
#include "engine/base/log.h"
#include "engine/files/preferences.h"

void Snapshots::Load() {
  std::string stored = Preferences::GetText(NEXT_SNAPSHOT_KEY);
  // Nothing stored yet: the first snapshot is due right away, whereas an unreadable date below
  // waits the full six hours.
  if (stored.empty()) return SetNextSnapshot(false);
  if (auto date = DateTime::Parse(stored, GameData::TIME_FORMAT)) {
    // The ticks are only labelled as UTC, not converted, because the text was written from a UTC
    // time.
    nextSnapshot_ = DateTime(date->ticks, DateKind::Utc);
    return;
  }
  Log::Error("Unable to parse DateTime from: {0}", stored);
  SetNextSnapshot(true);
}

void Snapshots::SetNextSnapshot(bool addDelta) {
  nextSnapshot_ = DeviceClock::UtcNow() + TimeSpan::Hours(addDelta ? HOURS_BETWEEN_SNAPSHOTS : 0);
  Preferences::SetText(NEXT_SNAPSHOT_KEY, nextSnapshot_.Format(GameData::TIME_FORMAT));
  Preferences::Flush();
}

void Snapshots::SendSnapshot(bool sendNow) {
  // The stored date is checked against the clock before it is used, as the device's clock may have
  // changed since.
  KeptDate{nextSnapshot_, TimeSpan::Hours(HOURS_BETWEEN_SNAPSHOTS)}.PutRight(DeviceClock::UtcNow());
  TimeSpan left = nextSnapshot_ - DeviceClock::UtcNow();
  if (!sendNow && left.ticks >= 0) {
    char hours[32];
    std::snprintf(hours, sizeof hours, "%.1f", left.TotalHours());
    return Log::Info("No snapshot made. Next snapshot in: {0} hours", hours);
  }
  if (!CurrentGame::gameData || !CurrentGame::User() || !SaveGameManager::cloud) return;
  // What managers keep outside the record must be brought in before it is turned into text, or the
  // snapshot would lack it.
  SaveGameManager::RefreshGameData();
  SaveGameManager::cloud->SaveSnapshot(CompactSave::Serialize(*CurrentGame::gameData),
                                       {this, [this](bool success) {
                                          // After a failure the date stays as it was, so a
                                          // snapshot that was due is tried again at the next call.
                                          if (!success) return;
                                          SetNextSnapshot(true);
                                          Log::Info(
                                              "<color=green>Save Snapshot: Success! Next snapshot in "
                                              "<b>{0}</b> hours</color>",
                                              HOURS_BETWEEN_SNAPSHOTS);
                                        }});
}

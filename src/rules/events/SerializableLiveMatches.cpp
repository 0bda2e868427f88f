/*
 * Prepares the matches of a live event whose stages are drawn by the day. ConfigureAssets loads
 * what stages are drawn from and has to run before the skins or the combats are used. The day is
 * counted from the event's start by the server's clock, and HasToConfigure compares it with the
 * day stored in the player's progress.
 */
#include "rules/events/SerializableLiveMatches.h"

#include "data/player/CurrentGame.h"
#include "data/player/ProgressRecords.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "rules/events/SerializableLiveEvent.h"
#include "rules/gladiators/models/SkinManager.h"

DESCRIBE(SerializableLiveMatchesFixed) {
  FIELDS(id, m_developerNotes, m_worldMapPrefabPath, m_securityLiveMatchType, m_fighterClassRestrictions,
         m_eventSkinColorOverride, m_specialBonuses, m_chainedMatch);
}
DESCRIBE(SerializableLiveMatchesRandom) {
  FIELDS(id, m_developerNotes, m_worldMapPrefabPath, m_securityLiveMatchType, m_randomCombatCollectionPath,
         m_fighterSkinsPath, m_fighterPresetsPath, m_startTablePath, m_scenario, m_scenarioDecorationPath,
         m_dailyCombats, m_hoursToResetDaylyCombats, m_fighterNames, m_extraFixedRewardsRandomMatches);
}

// Goes on after a failure, so that the log names each asset that is missing; one failure is enough
// for the result to be false.
bool SerializableLiveMatchesRandom::ConfigureAssets() {
  bool works = true;
  auto check = [&](bool isThere, const std::string& path) {
    if (!isThere) Log::Error("[ERROR] Error loading season event assets. Path: {0} Season Event {1}", path, id);
    works &= isThere;
  };
  // The decoration and the skins are optional and are checked only when a path is given. The
  // combats and the start table are required.
  check(m_scenarioDecorationPath.empty() || Assets::Exists(m_scenarioDecorationPath), m_scenarioDecorationPath);
  // Cleared first, so that a second call with no skin path doesn't keep the skins of the first.
  FighterSkinColorsOverride.clear();
  if (!m_fighterSkinsPath.empty()) {
    FighterSkinColorsOverride = Assets::LoadAll<SkinConfigScriptableObject>(m_fighterSkinsPath);
    check(!FighterSkinColorsOverride.empty(), m_fighterSkinsPath);
  }
  SeasonCombats = Assets::Load<SeasonCombatCollection>(m_randomCombatCollectionPath);
  check(SeasonCombats, m_randomCombatCollectionPath);
  check(Assets::Exists(m_startTablePath), m_startTablePath);
  return works;
}

int SerializableLiveMatchesRandom::GetCurrentDayIndex(const SerializableLiveEvent& event) const {
  if (!event.HasStarted() || event.HasFinished()) return -1;
  // Days begin at the event's starting hour, not at midnight. With 24 hours a day, 30 hours after
  // the start give 30 / 24 = 1.25, so day 1. The lower bound of 1 hour prevents a division by
  // zero.
  double hours = (CurrentGame::ServerTime() - event.StartDateTime).TotalHours();
  return int(std::floor(hours / std::max(1, m_hoursToResetDaylyCombats)));
}

bool SerializableLiveMatchesRandom::HasToConfigure(const SerializableLiveEvent& event) const {
  if (!event.m_chainedMatch || event.m_chainedMatch->stages.empty()) return true;
  const auto& mine = CurrentGame::Progress().liveEventData;
  // The day is stored as text, so the index is compared as text. A stored "1" on day 2 asks for
  // new stages, and so does a missing entry.
  auto played = mine ? mine->GetExtraData(LiveEventData::LAST_PLAYED_DAY) : std::nullopt;
  return !played || *played != std::to_string(GetCurrentDayIndex(event));
}

// The smaller of the time to the next day and the time to the event's end. With days of 86400
// seconds and 90000 passed, 3600 of the present day are gone and 82800 remain, or 1000 if the
// event ends in 1000. Before the start no time counts as passed; after the end the result is 0.
double SerializableLiveMatchesRandom::GetCurrentTimeLeftToResetDailyCombats(const SerializableLiveEvent& event) const {
  double day = std::max(1, m_hoursToResetDaylyCombats) * 3600.0;
  double passed = (CurrentGame::ServerTime() - event.StartDateTime).TotalSeconds();
  double left = (event.EndDateTime - CurrentGame::ServerTime()).TotalSeconds();
  return std::max(0.0, std::min(left, day - std::fmod(std::max(0.0, passed), day)));
}

SkinConfigScriptableObject* SerializableLiveMatchesRandom::GetRandomSkinConfig() const {
  return FighterSkinColorsOverride.empty() ? nullptr : Random::General().Pick(FighterSkinColorsOverride);
}
std::string SerializableLiveMatchesRandom::GetRandomFighterName() const {
  return m_fighterNames.empty() ? "" : Random::General().Pick(m_fighterNames);
}

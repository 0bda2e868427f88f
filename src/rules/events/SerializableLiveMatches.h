#pragma once
#include "rules/events/SeasonCombatCollection.h"
#include "rules/matches/definitions/SerializableChainedMatch.h"

class SkinConfigScriptableObject;
struct SerializableLiveEvent;

ENUM(LiveMatchesType, int32_t, FIXED, RANDOM)
ENUM(BonusType, int32_t, None, DoubleXP, DougleReward)

// The matches of a live event, as the server brings them.
struct SerializableLiveMatches {
  virtual ~SerializableLiveMatches() = default;
  std::string id;
  std::string m_developerNotes;
  std::string m_worldMapPrefabPath;  // the event's model on the map; empty: like any other
  LiveMatchesType m_securityLiveMatchType = LiveMatchesType::FIXED;  // what the record says of itself
};

// Stages that are listed one by one.
struct SerializableLiveMatchesFixed : SerializableLiveMatches {
  std::vector<FighterClassRestrictionsSV> m_fighterClassRestrictions;  // of stages without their own
  std::string m_eventSkinColorOverride;
  std::vector<BonusType> m_specialBonuses;
  std::shared_ptr<SerializableChainedMatch> m_chainedMatch;
  bool m_isConfigure = false;
  DESCRIBED(SerializableLiveMatchesFixed)
};

// Stages that are drawn anew every day.
struct SerializableLiveMatchesRandom : SerializableLiveMatches {
  std::string m_randomCombatCollectionPath;
  std::string m_fighterSkinsPath, m_fighterPresetsPath;  // folders, with their last "/"
  std::string m_startTablePath;
  std::string m_scenario;                // the arena of every stage
  std::string m_scenarioDecorationPath;  // that stands in it
  int m_dailyCombats = 1;                // how much there is to do in a day
  int m_hoursToResetDaylyCombats = 24;
  std::vector<std::string> m_fighterNames;
  std::vector<QevResourcesCollection> m_extraFixedRewardsRandomMatches;  // of every stage
  DESCRIBED(SerializableLiveMatchesRandom)

  // Loaded by ConfigureAssets.
  std::vector<SkinConfigScriptableObject*> FighterSkinColorsOverride;
  const SeasonCombatCollection* SeasonCombats = nullptr;
  bool ConfigureAssets();

  int GetCurrentDayIndex(const SerializableLiveEvent& event) const;  // from 0; -1 when the event does not run
  // It has no stages yet, or those of another day.
  bool HasToConfigure(const SerializableLiveEvent& event) const;
  double GetCurrentTimeLeftToResetDailyCombats(const SerializableLiveEvent& event) const;  // in seconds
  // Drawn from the general source; none of an empty list.
  SkinConfigScriptableObject* GetRandomSkinConfig() const;
  std::string GetRandomFighterName() const;
};

#pragma once
#include "engine/base/date.h"
#include "rules/events/SerializableCarnival.h"
#include "rules/events/SerializableLiveMatches.h"
#include "rules/league/EloConfiguration.h"

ENUM(PreRequirementsTypes, int32_t, NONE, HQ_LEVEL, VIP_PLAYER, DIVISION, TUTORIAL_COMPLETED)

// A live event, as the server brings it. The calendar gives its dates, and its carnival and matches come as records of
// their own.
struct SerializableLiveEvent {
  static constexpr const char* PRE_REQUIREMENT_HQ_LEVEL_ERROR = "PRE_REQUIREMENT_HQ_LEVEL_ERROR_KEY";
  struct PreRequiremenets {
    PreRequirementsTypes preRequirementType = PreRequirementsTypes::NONE;
    int preRequirementValue = 0;
    std::string preRequirementText;
    DESCRIBED(PreRequiremenets)
  };
  using Costs = std::vector<QevResourcesCollection>;

  std::string id;
  std::string developerNotes;
  LiveMatchesType m_liveMatchesType = LiveMatchesType::FIXED;  // that m_liveMatchesId names
  std::string m_titleKey, m_descKey, m_infoKey;
  std::string m_tag;  // of the items that loot tables prefer while it runs
  bool m_canBeReplayed = false;
  bool m_usedRandomSeed = false;
  int m_lifeAttempts = 0;  // 0: who loses may try again
  Costs m_costForFirstPlay, m_costForPlay;
  Costs m_constForContinue;  // new lives, by the stage that comes next
  std::string m_imageUrl;
  std::string m_cityPrefabButtonPath;  // a layout over its tile in the city; empty: the tile alone
  bool m_modifiedXp = false;
  float m_xpMultiplier = 1;
  std::string m_rouletteId;     // of its carnival; empty: none
  std::string m_liveMatchesId;  // empty: nothing is fought
  int m_version = 0;
  EloConfiguration m_eloConfiguration;
  Costs m_extraFixedRewardsAllMatches;  // of every match that is won meanwhile
  std::vector<PreRequiremenets> m_publicPreRequeriemtns, m_privatePreRequeriemtns;  // to see it, to take part
  DESCRIBED(SerializableLiveEvent)

  // What belongs to it, once it has come.
  std::shared_ptr<SerializableCarnival> m_carnival;
  std::shared_ptr<SerializableLiveMatches> m_liveMatches;
  std::shared_ptr<SerializableChainedMatch> m_chainedMatch;  // its stages, to be played
  DateTime PreviewDateTime, StartDateTime, EndDateTime;      // never, until the calendar says it

  void SetDates(DateTime preview, DateTime start, DateTime end);
  bool CanBePreviewed() const;
  bool HasStarted() const;
  bool HasFinished() const;
  DateTime GetNextTurn() const { return HasStarted() ? EndDateTime : StartDateTime; }  // to which clocks count down
  // Of the player's record: the same event at another time is another one.
  std::string GetEventDataID() const;
  static DateTime GetEndOf(const std::string& eventDataId);  // unset where it can't be read
  int GetEventSeed() const;

  // Why not is for the player, and may be empty.
  bool MeetPublicPreRequiremenets(std::string& error) const { return MeetConditions(m_publicPreRequeriemtns, error); }
  bool MeetPrivatePreRequiremenets(std::string& error) const { return MeetConditions(m_privatePreRequeriemtns, error); }
  static bool MeetConditions(const std::vector<PreRequiremenets>& conditions, std::string& error);

  bool ThereIsACanival() const { return m_carnival && !m_carnival->id.empty(); }
  bool ThereIsLiveMathes() const { return m_liveMatches && !m_liveMatches->id.empty(); }
  bool ThereIsLiveMathesAndCanBePlayed() const { return ThereIsLiveMathes() && m_chainedMatch; }
  ResourceTypes GetResourceTypeForCarnivalResource(CarnivalResources resource) const;
  const SerializableChainedMatch::Stage* GetStage(int stageIndex) const;
  std::shared_ptr<MatchSnapshot> GenerateStageMatchSnapshot(int stageIndex,
                                                            const GenerationDataForSnapshots* generationData) const;
  void SetChainedMatch(std::shared_ptr<SerializableChainedMatch> match);
  std::optional<QevResourcesCollection> GetCostToContinue(int index) const;

  // For authors: what is wrong with it is logged, and added to the text in short.
  bool IsValid(std::string& error) const;
};

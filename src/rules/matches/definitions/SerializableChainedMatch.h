/*
 * Holds a chained live event as data: an ordered list of stages, each with its combats, which name
 * a preset and overrides for its fighters. CountAndSetConsecutiveStages has to run first, because
 * the playable checks read the numbers it writes. The stages are then walked with
 * ThereIsAnotherStage and GetNextStageIndex, which pass over those that the headquarters level
 * does not open. configuredBaseMatches is filled from outside and shares its indexes with stages.
 */
#pragma once
#include "data/enums/ChainedType.h"
#include "data/items/ChestReward.h"
#include "data/matches/GenerationDataForSnapshots.h"
#include "rules/matches/definitions/BaseMatch.h"

// Matches that a live event offers one after the other, with checkpoints between them, as the event's file brings them.
struct SerializableChainedMatch {
  struct StageFighter {  // each override counts when its switch is on
    bool useThisAndNotFromPreset = false;
    bool overrideName = false;
    std::string nameOverride;
    bool overrideFighterPreset = false;
    std::string fighterPreset;
    bool overrideIsABoss = false;
    bool isBoss = false;
    bool overrideSkinColorConfig = false;
    std::string skinConfigColorOverride;
    bool overrideFighterType = false;
    FighterTypes fighterTypeOverride = FighterTypes::ALL;
    bool overrideActiveSkills = false;
    std::vector<std::string> activeSkillsOverride;
    bool overridePassiveSkills = false;
    std::vector<std::string> passiveSkillsOverride;
    bool overrideScale = false;
    float scaleOverride = 1;
    DESCRIBED(StageFighter)
  };
  struct StageCombat {
    std::string combatPreset;
    std::string combatSkinConfigColorOverride;
    float powerTweakModifier = 1;
    int lootTweakModifier = 0;
    std::vector<StageFighter> stageFighters;
    DESCRIBED(StageCombat)
  };
  struct Stage {
    MatchMode matchMode = MatchMode::DEFAULT;
    MatchDifficulties difficulty = MatchDifficulties::NORMAL;
    bool useDifficultyBalance = false;
    float difficultyBalance = 0;
    std::string scene;
    std::string trapPreset;
    bool isCheckpoint = false;
    std::vector<FighterClassRestrictionsSV> fighterClassRestrictions;
    std::vector<std::string> customLootTables;
    std::string stageSkinConfigColorOverride;
    std::vector<StageCombat> combats;
    float aiSkillsDifficulty = 1;
    bool hasSpecialReward = false;
    ChestReward::ChestRewardInfo specialReward;
    std::vector<QevResourcesCollection> extraFixedRewards;
    std::string roundsDifficultyCurve;
    float powerTweakModifier = 1;
    int extraLootForFixedRewards = 0;
    // Until the count has run, a stage stands as a row of its own, with length 1 and position 0.
    int consecutiveStages = 1;  // counted, with its checkpoint
    // Counted from zero within the row; a checkpoint has 0 wherever it stands.
    int indexInSequence = 0;
    DESCRIBED(Stage)
    int GetRoundsCount(bool relative, int hqLevel) const;  // those that the headquarters allow, or all
    bool StageCanBePlayed(int hqLevel) const;
  };

  ChainedType chainedType = ChainedType::CHAINED;
  int basePower = 0;
  int baseLootMetaLevel = 0;
  float powerTweakModifier = 1;
  int extraLootForFixedRewards = 0;
  bool useEloModifiers = false;
  std::vector<Stage> stages;
  DESCRIBED(SerializableChainedMatch)

  // Made from the stages by whoever plays the event.
  std::vector<std::shared_ptr<BaseMatch>> configuredBaseMatches;
  bool IsConfigured = false;

  void CountAndSetConsecutiveStages();  // before anything else
  // Relies on GetNextStageIndex handing back the index it was given when nothing follows. With -1
  // it tells whether there is a playable stage at all.
  bool ThereIsAnotherStage(int atIndex, int hqLevel) const { return GetNextStageIndex(atIndex, hqLevel) > atIndex; }
  int GetNextStageIndex(int currentStageIndex, int hqLevel) const;
  int GetStagesCount() const { return int(stages.size()); }
  bool HasStagesWithoutRest() const;
  // Points into stages, so it holds only until that vector is changed; null for an index out of
  // range.
  const Stage* GetStage(int atIndex) const;
  // The match stays owned by configuredBaseMatches; null as well while that list is empty.
  const BaseMatch* GetConfiguredMatch(int atIndex) const;
  // Null when the stage or its configured match is missing, so callers must check.
  std::shared_ptr<MatchSnapshot> GenerateMatchSnapshot(
      int atIndex, const GenerationDataForSnapshots* generationData = nullptr) const;
  static std::vector<RewardCollection> ConvertExtraRewards(const QevResourcesCollection::List& extras);
};

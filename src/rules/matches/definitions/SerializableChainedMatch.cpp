/*
 * Finds the next stage of a chained event and turns a stage into a match snapshot.
 * CountAndSetConsecutiveStages writes a row length and a position into each stage;
 * StageCanBePlayed and GetNextStageIndex then weigh these two numbers against the headquarters
 * level. GetStage and GetConfiguredMatch check their index through IsValid, which logs a bad one,
 * and give null instead of reading past the vector. GenerateMatchSnapshot takes the stage and the
 * configured match at the same index, so both lists must be in the same order.
 */
#include "rules/matches/definitions/SerializableChainedMatch.h"

#include "engine/base/log.h"
#include "rules/matches/definitions/ConsecutiveMatchesTables.h"
#include "rules/matches/factory/MatchsFactory.h"
#include "rules/rewards/ResourceReward.h"

DESCRIBE(SerializableChainedMatch::StageFighter) {
  FIELDS(useThisAndNotFromPreset, overrideName, nameOverride, overrideFighterPreset, fighterPreset, overrideIsABoss,
         isBoss, overrideSkinColorConfig, skinConfigColorOverride, overrideFighterType, fighterTypeOverride,
         overrideActiveSkills, activeSkillsOverride, overridePassiveSkills, passiveSkillsOverride, overrideScale,
         scaleOverride);
}
DESCRIBE(SerializableChainedMatch::StageCombat) {
  FIELDS(combatPreset, combatSkinConfigColorOverride, powerTweakModifier, lootTweakModifier, stageFighters);
}
DESCRIBE(SerializableChainedMatch::Stage) {
  FIELDS(matchMode, difficulty, useDifficultyBalance, difficultyBalance, scene, trapPreset, isCheckpoint,
         fighterClassRestrictions, customLootTables, stageSkinConfigColorOverride, combats, aiSkillsDifficulty,
         hasSpecialReward, specialReward, extraFixedRewards, roundsDifficultyCurve, powerTweakModifier,
         extraLootForFixedRewards, consecutiveStages, indexInSequence);
}
// configuredBaseMatches and IsConfigured are left out of the description; they are state of the
// running event.
DESCRIBE(SerializableChainedMatch) {
  FIELDS(chainedType, basePower, baseLootMetaLevel, powerTweakModifier, extraLootForFixedRewards, useEloModifiers,
         stages);
}

// hqLevel matters only when relative is set; otherwise the plain number of combats comes back.
int SerializableChainedMatch::Stage::GetRoundsCount(bool relative, int hqLevel) const {
  int all = int(combats.size());
  return relative ? ConsecutiveMatchesTables::Instance().GetPlayableMatchesCount(all, hqLevel) : all;
}
bool SerializableChainedMatch::Stage::StageCanBePlayed(int hqLevel) const {
  // The position is passed counted from one, so the first stage of a row asks for match 1.
  return ConsecutiveMatchesTables::Instance().IsMatchPlayable(consecutiveStages, hqLevel, indexInSequence + 1);
}

// Stages up to a checkpoint, and the checkpoint itself, are one row.
void SerializableChainedMatch::CountAndSetConsecutiveStages() {
  // Plain, plain, checkpoint, plain gives the indexes 0, 1, 0, 0 and the row lengths 3, 3, 3, 1.
  // The length is known only at the checkpoint, so the inner loop goes back to fill it in; stages
  // after the last checkpoint keep 1. Both numbers are overwritten, so a second call gives the
  // same result.
  size_t first = 0;
  for (size_t i = 0; i < stages.size(); ++i) {
    stages[i].indexInSequence = stages[i].isCheckpoint ? 0 : int(i - first);
    stages[i].consecutiveStages = 1;
    if (!stages[i].isCheckpoint) continue;
    for (size_t j = first; j <= i; ++j) stages[j].consecutiveStages = int(i - first) + 1;
    first = i + 1;
  }
}

int SerializableChainedMatch::GetNextStageIndex(int current, int hqLevel) const {
  // A negative index starts the search at stage 0. When no later stage is playable the given index
  // comes back unchanged.
  for (int next = std::max(-1, current) + 1; next < GetStagesCount(); ++next)
    if (stages[size_t(next)].StageCanBePlayed(hqLevel)) return next;
  return current;
}

namespace {
bool IsValid(int index, size_t count) {
  if (index >= 0 && size_t(index) < count) return true;
  Log::Error("[ERROR] Invalid stage index: {0} Max allowed: {1}", index, int(count) - 1);
  return false;
}
}  // namespace

bool SerializableChainedMatch::HasStagesWithoutRest() const {
  return std::any_of(stages.begin(), stages.end(), [](const Stage& stage) { return !stage.isCheckpoint; });
}

const SerializableChainedMatch::Stage* SerializableChainedMatch::GetStage(int atIndex) const {
  return IsValid(atIndex, stages.size()) ? &stages[size_t(atIndex)] : nullptr;
}
const BaseMatch* SerializableChainedMatch::GetConfiguredMatch(int atIndex) const {
  return IsValid(atIndex, configuredBaseMatches.size()) ? configuredBaseMatches[size_t(atIndex)].get() : nullptr;
}

std::vector<RewardCollection> SerializableChainedMatch::ConvertExtraRewards(
    const QevResourcesCollection::List& extras) {
  // One reward for each entry, in the same order; two entries of one resource stay two rewards.
  std::vector<RewardCollection> rewards;
  for (const QevResourcesCollection& resource : extras) {
    RewardCollection& reward = rewards.emplace_back();
    reward.rewardType = AssetRef<RewardSO>(ResourceReward::KindOf(resource.type));
    reward.quantity = resource.quantity;
  }
  return rewards;
}

std::shared_ptr<MatchSnapshot> SerializableChainedMatch::GenerateMatchSnapshot(
    int atIndex, const GenerationDataForSnapshots* generationData) const {
  const BaseMatch* match = GetConfiguredMatch(atIndex);
  const Stage* stage = GetStage(atIndex);
  if (match && stage) return MatchsFactory::GenerateMatchSnapshot(*match, stage->difficulty, true, generationData);
  Log::Error("[ERROR] Can't find the baseMatch or the Stage requested");
  return nullptr;
}

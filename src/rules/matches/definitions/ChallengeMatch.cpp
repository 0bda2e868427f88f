/*
 * Sizes a match to the user's own fighters, records a won challenge in the player's progress, and
 * finds the collection of matches that serves a level. Power and loot metalevel are linked through
 * tempDifficultyMultiplier, which GetTotalPower hands to EnemyPower and GetLootMetalevel uses
 * afterwards, so ask for the power first. That field is mutable, so even these const calls depend
 * on their order.
 */
#include "rules/matches/definitions/ChallengeMatch.h"

#include "data/matches/MatchResult.h"
#include "data/player/CurrentGame.h"
#include "data/player/ProgressRecords.h"
#include "engine/base/guid.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "rules/matches/factory/EnemyPower.h"

DESCRIBE(ChallengeMatch) {
  type.Base<BaseMatch>();
  FIELDS(isAChallenge);
}
DESCRIBE(RandomMatchesCollection) { FIELDS(levelId, randomMatches); }

// In random mode the middle part comes from the enemies preset, and the match's own name is left
// out. Keep the result if it has to be matched later, since a second call will not equal it.
std::string ChallengeMatch::GetName() const {
  std::string shape = name + "_" + (combatModeSO ? combatModeSO->name : "");
  if (mode == MatchMode::RANDOM) {
    auto* random = GetCombatModeSO<RandomCombatMode>();
    const CombatLevelPreset* enemies = random ? random->enemiesPreset.Get() : nullptr;
    shape = (enemies ? enemies->name : "NoEnemiesPreset") + "_Random";
  }
  return "RandomMatch_" + shape + "_" + NewGuid();
}

int ChallengeMatch::GetTotalPower(MatchDifficulties difficulty) const {
  return EnemyPower::GetCombatPowerBasedOnUserFighters(useDifficultyBalance, difficultyBalance, difficulty,
                                                       tempDifficultyMultiplier);
}

int ChallengeMatch::GetLootMetalevel(const MatchSnapshot&) const {
  return EnemyPower::GetCombatLootMetalevelBasedOnUserFighters(tempDifficultyMultiplier) + 1;
}

void ChallengeMatch::DoSavegameOperationsWhenMatchEnds(MatchResult& result) const {
  if (!isAChallenge || !CurrentGame::gameData || !result.IsWinner(CurrentGame::UserId())) return;
  GameProgress& progress = CurrentGame::Progress().progress;
  progress.SetPendingChallengeIdToRemoveItLater(result.matchSnapshot->id);
  // An epic win still leaves its id pending above, but does not raise the count of challenges won.
  if (result.matchSnapshot->difficulty != MatchDifficulties::EPIC)
    progress.IncreaseChallengesWon(result.matchSnapshot->difficulty);
}

const RandomMatchesCollection* RandomMatchesCollection::SearchRandomMatchesForLevel(
    const std::string& level, const std::vector<RandomMatchesCollection>& all, std::string& OutBattleArenaSceneName) {
  OutBattleArenaSceneName.clear();
  if (all.empty()) {
    Log::Error("[ERROR] Empty collection.");
    return nullptr;
  }
  // List order decides: with ALL placed before an entry for the wanted level, ALL is taken and the
  // exact entry is not reached.
  auto found = std::find_if(all.begin(), all.end(), [&](auto& collection) {
    return collection.levelId == COMPATIBLE_WITH_ALL_LEVELS_KEYWORD || collection.levelId == level;
  });
  if (found == all.end()) {
    Log::Error("[ERROR] Collection of RandomMatches for the given level: {0} not found, picking a random one.", level);
    found = all.begin() + Random::General().Range(0, std::max(1, int(all.size()) - 1));
  }
  // A collection for all levels names no arena, so the wanted level is handed back. After the
  // fallback above, the arena can differ from the level asked for.
  OutBattleArenaSceneName = found->levelId == COMPATIBLE_WITH_ALL_LEVELS_KEYWORD ? level : found->levelId;
  return &*found;
}

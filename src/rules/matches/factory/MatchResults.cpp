/*
 * Turns the state of the arena at the end of a round into fame, experience and health, and applies
 * the sum of all rounds to the saved game. EndRound only computes: it builds one side for the
 * winner and one for the loser and makes a result for each fighter. EndMatch adds up the rounds
 * already stored in the combat manager, lets two hooks change the sum and hands it to
 * ProcessMatch, which changes fame, gladiators and rewards and then asks for a save. The functions
 * for what is at stake forecast fame and experience with the same formulas and change nothing.
 */
#include "rules/matches/factory/MatchResults.h"

#include "core/experience/ExperienceModuleGeneric.h"
#include "core/perks/PerksManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/GladiatorHeatManager.h"
#include "rules/items/consumables/BoosterManager.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/MatchRewards.h"
#include "rules/matches/ShownPower.h"
#include "rules/matches/definitions/BaseMatch.h"
#include "rules/matches/factory/MatchsFactorySettings.h"

Event<const MatchResult&> MatchResults::OnMatchProcessed;

namespace {
using CombatData = BaseMatch::PlayerCombatDataForFameAndXp;

// One side of a round that has just ended.
struct Side {
  // Both references point into other objects, the match snapshot or the static empty list, so a
  // side must not outlive the snapshot it was made from.
  const MatchPlayerInfo& info;
  const std::vector<std::string>& ids;
  CombatData data;
};

// The sum and the mean come from the given fighters, but playerPower is the power of the player's
// best three, whoever fights. An empty team keeps the defaults, which also avoids dividing by
// zero.
CombatData DataOf(const MatchPlayerInfo& info, const std::vector<AbstractFighter*>& team) {
  CombatData data;
  for (const AbstractFighter* fighter : team) data.combatPower += ShownPower::Of(*fighter);
  if (!team.empty()) data.combatPowerMean = data.combatPower / int(team.size());
  data.playerPower = info.bestThreeFightersPowerSum;
  data.playerFame = info.fame;
  return data;
}

// Returns a reference, so the empty list has to be static. A round index past the listed rounds
// gives nobody instead of reading out of range.
const std::vector<std::string>& ListedInRound(const CombatManager& combat, const MatchPlayerInfo& info) {
  static const std::vector<std::string> nobody;
  size_t round = size_t(combat.Arena.RoundIndex);
  return round < info.rounds.size() ? info.rounds[round].fightersIds : nobody;
}

// Whoever is listed and no longer in the arena fell when the round was lost.
bool FellBefore(const CombatManager& combat, const std::string& id) { return !combat.GetFighter(id, false); }

// Looks fighters up with the flag that also finds those who have left the arena, so the fallen
// still count towards the power of their side. Ids that lead to no fighter are skipped.
Side MakeSide(const CombatManager& combat, const MatchPlayerInfo& info) {
  const auto& ids = ListedInRound(combat, info);
  std::vector<AbstractFighter*> team;
  for (const std::string& id : ids)
    if (AbstractFighter* fighter = combat.GetFighter(id, true)) team.push_back(fighter);
  return {info, ids, DataOf(info, team)};
}

void AddFighterResults(const CombatManager& combat, const Side& side, bool hasWon, bool surrender,
                       MatchResult::RoundResult& round) {
  // Health and power come from the fighter in the arena, experience and the health before the
  // fight from his data, so both are needed. If one is missing, only this fighter goes without a
  // result.
  for (const std::string& id : side.ids) {
    AbstractFighter* fighter = combat.GetFighter(id, true);
    auto data = side.info.GetFighter(id);
    if (!fighter || !data) {
      Log::Warning("[WARNING] Fighter result couldn't be generated for the fighter: {0}", data ? data->name : id);
      continue;
    }
    round.AddFighterResults(MatchResults::GenerateFighterMatchResult(
                                side.data.combatPower, ShownPower::Of(*fighter), fighter->MyLifeModule->GetPercentage(),
                                *data, *combat.Arena.MatchSnapshot, combat.Match, hasWon, surrender),
                            hasWon);
  }
}

// Rounds to steps of five before anything is boosted: 83 becomes 16.6 steps, then 17, then 85. A
// booster of 1.5 makes that 127.5, rounded to 128, so boosted values need not be multiples of
// five. The event's multiplier comes last, and its fraction is cut off.
int ToXp(float multiplier, const MatchSnapshot& match) {
  int xp = RoundToEven(multiplier * MatchsFactorySettings::BASE_XP_PER_COMBAT / 5) * 5;
  if (auto boost = BoosterManager::GetValue(BoosterType::XP)) xp = RoundToEven(*boost * float(xp));
  return MatchResults::eventXpMultiplier ? int(MatchResults::eventXpMultiplier(match) * float(xp)) : xp;
}

float GetXpMultiplierAtStake(const CombatManager& combat) {
  int power = ShownPower::OfTeam(combat, true);
  // Adds the fallen of this round to the team's power. Without the check for having fallen, those
  // still standing would be counted twice.
  if (const auto& side = combat.Arena.MatchSnapshot->playerInfo)
    for (const std::string& id : ListedInRound(combat, *side))
      if (AbstractFighter* fallen = combat.GetFighter(id, true); fallen && FellBefore(combat, id))
        power += ShownPower::Of(*fallen);
  return MatchResults::GetXpMultiplierBasedOnDifficulty(combat.GetCombatPower(), power, combat.Match);
}

// Whoever has gathered far more than his level takes learns nothing until he has risen.
bool IsFarOverLevel(FighterData& fighter) {
  // Total divided by progress is the amount at which progress would be exactly 1. With 300
  // gathered and a progress of 1.5 that is 200, so the fighter is 100 over, and this is compared
  // with the margin. Without progress there is nothing to divide by, and he counts as not over.
  float total = float(fighter.GetExp()), progress = FighterLevels::GetExpProgress(fighter, true);
  return progress > 0 && total - float(RoundToEven(total / progress)) > MatchsFactorySettings::GAIN_XP_LEVEL_MARGIN;
}

void ApplyToGladiators(MatchResult& result, GameData& game) {
  // Uses the changes merged over the rounds, and only those of the player's side; results of the
  // enemies are never written to the saved game.
  for (auto& [id, change] : result.GetMergeRoundsFighterResults(result.matchSnapshot->playerInfo->id)) {
    auto fighter = game.GetFighter(id);
    if (!fighter) {
      Log::Warning(
          "[WARNING] Fighter: {0} not found in GameData. Ignore this msg if you are using dinamically generated "
          "fighters in development enviorements",
          id);
      continue;
    }
    FighterManager& gladiators = FighterManager::Instance();
    gladiators.levels.AddExp(*fighter, change.xp, false);
    gladiators.levels.ModifyHealth(*fighter, change.normalizedHealth);
    // The results noted whether training was lost when their round ended, so it can be cleared
    // here without losing that feedback.
    FighterLevels::ResetTrainingLost(*fighter);
    if (GladiatorHeatManager* heat = GladiatorHeatManager::Instance) heat->IncreaseHeatInFighter(id);
  }
}
}  // namespace

// Needs both sides in the snapshot and has to run while the arena can still find the fighters,
// since health and power are read from them. A match without a definition keeps the default fame.
MatchResult::RoundResult MatchResults::EndRound(const CombatManager& combat, bool gameOver, bool surrender) {
  const MatchSnapshot& match = *combat.Arena.MatchSnapshot;
  MatchResult::RoundResult round;
  round.roundIndex = combat.Arena.RoundIndex;
  Side winner = MakeSide(combat, gameOver ? *match.enemyInfo : *match.playerInfo);
  Side loser = MakeSide(combat, gameOver ? *match.playerInfo : *match.enemyInfo);
  round.winner = MatchResult::UserInfo(winner.info);
  round.loser = MatchResult::UserInfo(loser.info);
  if (combat.Match) {
    // GetFame takes the side it is asked about first and its opponent second, hence the swapped
    // order in the next call.
    round.winnerFame = combat.Match->GetFame(match.difficulty, winner.data, loser.data, true);
    round.loserFame = combat.Match->GetFame(match.difficulty, loser.data, winner.data, false);
  }
  // Surrender concerns only the loser, so the winner is passed false whatever the caller said.
  AddFighterResults(combat, winner, true, false, round);
  AddFighterResults(combat, loser, false, surrender, round);
  return round;
}

int MatchResults::GetFameAtStake(const CombatManager& combat, bool hasWon) {
  const MatchSnapshot& match = *combat.Arena.MatchSnapshot;
  if (!combat.Match || !match.playerInfo || !match.enemyInfo) return 0;
  auto dataOf = [&](const MatchPlayerInfo& info, bool isPlayer) {
    CombatData data = DataOf(info, combat.GetFighters(isPlayer, nullptr, true, false));
    // Nobody stands there yet, so the best three stand in. Only the sum is replaced; the mean
    // stays as it was.
    if (data.combatPower == 0) data.combatPower = info.bestThreeFightersPowerSum;
    return data;
  };
  return combat.Match->GetFame(match.difficulty, dataOf(*match.playerInfo, true), dataOf(*match.enemyInfo, false),
                               hasWon);
}

int MatchResults::GetXpAtStake(const CombatManager& combat) {
  auto team = combat.GetFighters(true);
  auto learnsNothing = [](const AbstractFighter* fighter) { return fighter->Data && IsFarOverLevel(*fighter->Data); };
  // One gladiator who can still learn is enough for an amount to be shown. The check for an empty
  // team is needed because all_of is true for an empty range.
  if (!team.empty() && std::ranges::all_of(team, learnsNothing)) return 0;
  return ToXp(GetXpMultiplierAtStake(combat), *combat.Arena.MatchSnapshot);
}

// A fight never leaves more health than there was before, unless the fighter ended it with more.
// From 0.8 down to 0.5, a curve value of 0.9 is cut to 0.8.
float MatchResults::CalculateFighterHealthNoBoost(float currentHealth, float oldHealth) {
  if (currentHealth >= oldHealth) return currentHealth;
  return std::clamp(MatchsFactorySettings::Get().lifeAfterCombatCurve.At(currentHealth), 0.0f, oldHealth);
}

float MatchResults::CalculateFighterHealth(float currentHealth, float oldHealth, bool isForClan) {
  if (currentHealth >= oldHealth) return currentHealth;
  float life = MatchsFactorySettings::Get().lifeAfterCombatCurve.At(currentHealth);
  // Booster and clan perk are added to the curve's value, not multiplied, and before the clamp:
  // 0.6 plus 0.3 would be 0.9, but who came with 0.8 keeps 0.8.
  if (auto boost = BoosterManager::GetValue(BoosterType::HEALING)) life += *boost;
  if (isForClan) life += PerksManager::GetBonus(PerkType::HEALING);
  return std::clamp(life, 0.0f, oldHealth);
}

// Takes the power of the enemies first, while GetPowerDifferenceFactor wants the player's first.
// Without a definition the factor is 0, and anything beyond -2 or 2 counts like the bound.
float MatchResults::GetXpMultiplierBasedOnDifficulty(int combatPower, int playerPower, const BaseMatch* baseMatch) {
  float factor = baseMatch ? baseMatch->GetPowerDifferenceFactor(playerPower, combatPower) : 0;
  return MatchsFactorySettings::Get().xpModiferByCombatDifficulty.At(std::clamp(factor, -2.0f, 2.0f));
}

int MatchResults::CalculateFighterXp(const MatchSnapshot& match, const BaseMatch* baseMatch, bool hasWin,
                                     int totalPlayerPower, bool surrender) {
  if (surrender && !hasWin) return 0;
  float multiplier = GetXpMultiplierBasedOnDifficulty(match.totalPower, totalPlayerPower, baseMatch);
  // Applied before ToXp, so the reduced amount is rounded to steps of five as well.
  if (!hasWin) multiplier *= MatchsFactorySettings::Get().loseExpMultiplier;
  return ToXp(multiplier, match);
}

// Works out what the fight means for one fighter. The saved gladiator gets the new experience and
// health later, in ApplyToGladiators.
FighterResult MatchResults::GenerateFighterMatchResult(int totalPower, int power, float combatHealth,
                                                       FighterData& fighter, const MatchSnapshot& match,
                                                       const BaseMatch* baseMatch, bool hasWin, bool surrender) {
  FighterResult result(fighter.id);
  result.isDead = combatHealth <= 0;
  result.originalNormalizedHealth = combatHealth;
  result.startingNormalizedHealth = fighter.normalizedHealth;
  result.unboostedHealthNormalized = CalculateFighterHealthNoBoost(combatHealth, fighter.normalizedHealth);
  result.normalizedHealth =
      CalculateFighterHealth(combatHealth, fighter.normalizedHealth, baseMatch && baseMatch->IsForClan());
  result.healthProgressDiff = result.normalizedHealth - fighter.normalizedHealth;
  result.xp = CalculateFighterXp(match, baseMatch, hasWin, totalPower, surrender);
  float total = float(fighter.GetExp()), progress = FighterLevels::GetExpProgress(fighter, true);
  // The order decides the reason given: a fight that brings nothing is put down to the difference
  // in power, and only a real gain can be taken away because of the level.
  if (progress > 0 && result.xp < 1) {
    result.xpGainReason = XpGainReason::PowerDifferenceClamped;
  } else if (IsFarOverLevel(fighter)) {
    result.xp = 0;
    result.xpGainReason = XpGainReason::LevelClamped;
  }
  const auto* levels = fighter.type == FighterTypes::HERO ? FighterLevels::ExpModuleHero() : FighterLevels::ExpModule();
  float reached = total + float(result.xp);
  result.level = levels->GetLevel(reached, false);
  // Reaching a level above the present one shows a full bar instead of the progress within the new
  // level.
  result.currentLevelProgress = result.level > fighter.GetMetaLevel(false) ? 1
                                : reached == 0                             ? 0
                                                                           : levels->GetLevelProgress(reached);
  result.power = power;
  result.trainingLossRefreshedFeedback = fighter.HasTrainingLost() && !surrender;
  return result;
}

MatchResults::Result MatchResults::SumUp(const CombatManager& combat, bool gameOver, bool surrender,
                                         std::vector<MatchResult::RoundResult> rounds) {
  const MatchSnapshot& match = *combat.Arena.MatchSnapshot;
  auto result = std::make_shared<MatchResult>();
  result->winner = MatchResult::UserInfo(gameOver ? *match.enemyInfo : *match.playerInfo);
  result->loser = MatchResult::UserInfo(gameOver ? *match.playerInfo : *match.enemyInfo);
  result->matchSnapshot = combat.Arena.MatchSnapshot;
  result->surrender = surrender;
  result->roundResults = std::move(rounds);
  for (const auto& round : result->roundResults) {
    // Fame is kept by winner and loser of the round, who may be the other way round in the match.
    // With 10 for winning and -5 for losing a round, a match won two to one gives its winner 10 +
    // 10 - 5 = 15.
    bool same = round.winner->id == result->winner->id;
    result->totalWinnerFame += same ? round.winnerFame : round.loserFame;
    result->totalLoserFame += same ? round.loserFame : round.winnerFame;
  }
  return result;
}

// The last round must already be in RoundResults, as EndRound is not called here. Both hooks run
// before processing, so what they change in the result still counts.
MatchResults::Result MatchResults::EndMatch(CombatManager& combat, bool gameOver, bool surrender,
                                            const std::function<void(MatchResult&)>& callbackBeforeProcessMatch) {
  auto result = SumUp(combat, gameOver, surrender, combat.RoundResults);
  if (combat.Match && combat.Match->combatModeSO)
    combat.Match->combatModeSO->DoCustomOperationsBeforeProccesingMatch(*result);
  if (callbackBeforeProcessMatch) callbackBeforeProcessMatch(*result);
  ProcessMatch(result);
  return result;
}

// Call it once for each result, because fame and experience are added anew every time. Without a
// running game, a user or a definition, the result is only remembered: nothing is applied,
// announced or saved.
void MatchResults::ProcessMatch(const Result& result) {
  LastMatchResult = result;
  MatchSnapshot& match = *result->matchSnapshot;
  BaseMatch* definition = BaseMatch::Find(match);
  UserInfo* user = CurrentGame::User();
  if (!CurrentGame::gameData || !user || !definition) return;
  GameData& game = *CurrentGame::gameData;
  bool won = result->IsWinner(user->GetUserId());
  result->isFirstWin = won && !definition->IsAlreadyPlayed(match.difficulty);
  if (definition->addFame) user->AddFame(won ? result->totalWinnerFame : result->totalLoserFame);
  ApplyToGladiators(*result, game);
  if (won || definition->PaysWhenLost(match)) {
    result->SetFixedsRewards(match.fixedRewardsRegistry.value_or(SaveableRegistry()));
    bool isNew = !definition->IsAlreadyPlayed(match.difficulty);  // this win is not written down yet
    // Several chests need a first win, even if a hook has already set the flag; a loss or a
    // repeated match clears it.
    result->multiChests = won && isNew && (result->multiChests || (HasMultiChests && HasMultiChests(*definition)));
    // The offer takes the place of the usual rewards. Those are given for a first win with fixed
    // rewards, or for a loss that pays in a match not yet played.
    if (result->multiChests)
      OfferMultiChests(result, *definition);
    else if (isNew && (!won || definition->HasFixedRewards(match.difficulty)))
      MatchRewards::Give(*result, *definition, won);
  }
  // Has to stay below the questions about whether the match was played before, since this is where
  // the win gets written down.
  definition->DoSavegameOperationsWhenMatchEnds(*result);
  OnMatchProcessed.Raise(*result);
  SaveAndUploadSoon();
}

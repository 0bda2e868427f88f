#pragma once
#include "data/matches/MatchResult.h"
#include "data/player/PlayersOwn.h"
#include "engine/base/event.h"

class AbstractFighter;
class BaseMatch;
class CombatManager;

// What a fight means afterwards: who won, fame, experience and health of every gladiator, and their place in the saved
// game.
class MatchResults {
 public:
  using Result = std::shared_ptr<MatchResult>;
  static inline PlayersOwn<Result> LastMatchResult;

  // Whoever runs events: how much more experience the fights of one bring.
  static inline std::function<float(const MatchSnapshot&)> eventXpMultiplier;
  static Event<const MatchResult&> OnMatchProcessed;
  // Whoever offers several chests to choose from: whether a win in this arena brings them, and the offer itself. They
  // take the fixed rewards along.
  static inline std::function<bool(const BaseMatch&)> HasMultiChests;
  static inline std::function<void(const Result&, const BaseMatch&)> OfferMultiChests;

  // Game over: the player's side has lost.
  static MatchResult::RoundResult EndRound(const CombatManager& combat, bool gameOver, bool surrender);
  // Who has won which rounds of the match, and with what fame. Nothing of it counts before it is processed.
  static Result SumUp(const CombatManager& combat, bool gameOver, bool surrender,
                      std::vector<MatchResult::RoundResult> rounds);
  static Result EndMatch(CombatManager& combat, bool gameOver, bool surrender,
                         const std::function<void(MatchResult&)>& callbackBeforeProcessMatch = nullptr);
  static void ProcessMatch(const Result& result);

  static FighterResult GenerateFighterMatchResult(int totalPower, int power, float combatHealth, FighterData& fighter,
                                                  const MatchSnapshot& match, const BaseMatch* baseMatch, bool hasWin,
                                                  bool surrender);
  // The health that is kept, from what is left after the fight and what there was before.
  static float CalculateFighterHealth(float currentHealth, float oldHealth, bool isForClan);
  static float CalculateFighterHealthNoBoost(float currentHealth, float oldHealth);
  static int CalculateFighterXp(const MatchSnapshot& match, const BaseMatch* baseMatch, bool hasWin,
                                int totalPlayerPower, bool surrender);
  // What the team in the arena wins or loses against these enemies; the best three count until somebody stands there.
  static int GetFameAtStake(const CombatManager& combat, bool hasWon);
  // What each of it learns from winning the round that comes. Who fell when it was lost counts as part of the team.
  static int GetXpAtStake(const CombatManager& combat);
  static float GetXpMultiplierBasedOnDifficulty(int combatPower, int playerPower, const BaseMatch* baseMatch);
};

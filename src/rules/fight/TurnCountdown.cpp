#include "rules/fight/TurnCountdown.h"

#include "rules/fight/AbstractFighter.h"
#include "rules/fight/Arena.h"
#include "rules/fight/TurnsManager.h"

void TurnCountdown::Set(const Arena& arena, int totalTurns) {
  turnsCounter_ = totalTurns;
  originalFightersCount_ = arena.StepsInTurn();
  stepsCounter_ = totalTurns * originalFightersCount_;
}

void TurnCountdown::Shorten(int turns) { turnsCounter_ = std::max(0, turnsCounter_ - turns); }

bool TurnCountdown::StepStarts(const Arena& arena) {
  if (arena.TurnsManager->StepCount == 0) Set(arena, turnsCounter_);  // in a new round others take steps
  --stepsCounter_;
  bool isTurnOver = std::ceil(double(stepsCounter_) / originalFightersCount_) < turnsCounter_;
  if (isTurnOver) --turnsCounter_;
  return isTurnOver;
}

// Every turn that is left has one step fewer, but for the one in which he has had his.
void TurnCountdown::FighterKilled(const Arena& arena, const AbstractFighter& who) {
  if (who.m_isBanner) return;  // takes no steps
  int passed = turnsCounter_ * originalFightersCount_ - stepsCounter_;
  stepsCounter_ -= turnsCounter_ - arena.TurnsManager->HasPlayedWithin(passed, &who);
  originalFightersCount_ = std::max(1, originalFightersCount_ - 1);
}

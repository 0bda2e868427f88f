#pragma once

class AbstractFighter;
class Arena;

// How long a boost or a condition still lasts. A turn has one step of each who lives.
class TurnCountdown {
 public:
  void Set(const Arena& arena, int totalTurns);
  void Shorten(int turns);                              // the next turns end when they would have
  void LoseSteps() { stepsCounter_ -= turnsCounter_; }  // one of each turn that is left
  bool StepStarts(const Arena& arena);                  // true when a turn is over with it
  void FighterKilled(const Arena& arena, const AbstractFighter& who);
  int Turns() const { return turnsCounter_; }
  int Steps() const { return stepsCounter_; }

 private:
  int turnsCounter_ = 0, stepsCounter_ = 0, originalFightersCount_ = 1;
};

#pragma once
#include "data/matches/MatchResult.h"
#include "engine/world/component.h"

class CombatManager;
class ReplayManager;

// Keeps the books of one match beside its director: the enemies of every new round, the results of rounds and match,
// and the record for replays.
class MatchBook : public Component {
 public:
  bool recordsAlways = false;  // whatever the match's definition says
  // Where results with their records are written as well; empty: nowhere. Such a file is played again by ArenaFight.
  static inline std::string recordFile;
  Ref<ReplayManager> Replay;
  DESCRIBED_CLASS(MatchBook)
  // Ends the round of a replay that went another way as it is written down.
  void ForceReplayOutcome();

 protected:
  void OnCreate() override;

 private:
  void WriteRecord() const;
  void OnPreparingCombat(CombatManager& combat);
  void OnRoundEnded(bool gameOver, bool surrender);
  void OnNewRound(int index);
  void OnMatchEnded(bool gameOver, bool surrender);
  CombatManager& Combat() const;
};

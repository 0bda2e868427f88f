/*
 * Follows a match through the events of the CombatManager on the same object. Before the fight it
 * may start a recording, with each new round it draws up the enemies, and at the end of rounds and
 * match it stores the results in the CombatManager. During a replay nothing is computed or
 * recorded: the result that came with the replay is handed on, and ForceReplayOutcome can bring
 * the fighters into line with it.
 */
#include "rules/matches/MatchBook.h"

#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/files/files.h"
#include "engine/files/json.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/ReplayManager.h"
#include "rules/matches/definitions/BaseMatch.h"
#include "rules/matches/factory/EnemyLineUp.h"
#include "rules/matches/factory/MatchResults.h"

DESCRIBE(MatchBook) {
  type.Base<Component>();
  FIELDS(recordsAlways);
}

CombatManager& MatchBook::Combat() const { return *Get<CombatManager>(); }

void MatchBook::OnCreate() {
  Replay = object->GetOrAdd<ReplayManager>();
  CombatManager& combat = Combat();
  combat.OnPreparingCombat.Add(this, &MatchBook::OnPreparingCombat);
  combat.OnRoundEnded.Add(this, &MatchBook::OnRoundEnded);
  combat.OnNewRound.Add(this, &MatchBook::OnNewRound);
  combat.OnMatchEnded.Add(this, &MatchBook::OnMatchEnded);
}

void MatchBook::OnPreparingCombat(CombatManager& combat) {
  // One of three wishes is enough: the component's own switch, a file to write to, or the match's
  // definition.
  bool wanted = recordsAlways || !recordFile.empty() || (combat.Match && combat.Match->recordReplay);
  // A record holds one round: the clock would start again with the next.
  if (wanted && !combat.IsReplayAvailable() && combat.Arena.MatchSnapshot->mode != MatchMode::ROUNDS)
    Replay->StartRecording(combat);
}

void MatchBook::OnRoundEnded(bool gameOver, bool surrender) {
  CombatManager& combat = Combat();
  // A replay brings its round results along, so none are added.
  if (!combat.IsReplayAvailable()) combat.RoundResults.push_back(MatchResults::EndRound(combat, gameOver, surrender));
}

void MatchBook::OnNewRound(int index) {
  CombatManager& combat = Combat();
  if (combat.IsReplayAvailable() || !combat.Match || combat.Match->mode != MatchMode::ROUNDS) return;
  UnseededAfterwards chance;
  EnemyLineUp::Positions occupied;
  // Survivors keep their places between rounds, so the places of the living are handed to the
  // generator along with the round's index.
  for (AbstractFighter* fighter : combat.GetFighters())
    if (!fighter->IsDead()) occupied.push_back(fighter->object->Position());
  // A match whose mode has no rounds definition keeps the snapshot as it is.
  if (auto* mode = combat.Match->GetCombatModeSO<RoundsCombatMode>())
    EnemyLineUp::GenerateNewRoundSnapshot(*combat.Arena.MatchSnapshot, *mode, index, &occupied);
}

void MatchBook::OnMatchEnded(bool gameOver, bool surrender) {
  CombatManager& combat = Combat();
  if (combat.IsReplayAvailable()) {
    Replay->StopReplay();
    combat.MatchResults = combat.ReplayMatchResult;
    return;
  }
  // The recording is closed inside the callback, so that it goes into the result while EndMatch is
  // still at work on it.
  combat.MatchResults = MatchResults::EndMatch(combat, gameOver, surrender, [this](MatchResult& result) {
    if (Replay->IsRecording()) Replay->StopRecording(result);
  });
  // Comes after the assignment above, because WriteRecord reads the result from the CombatManager.
  if (!recordFile.empty()) WriteRecord();
}

void MatchBook::ForceReplayOutcome() {
  CombatManager& combat = Combat();
  if (!combat.IsReplayAvailable())
    return Log::Error("[ERROR] This handler shouldn't be triggered if no replay is available");
  auto settle = [&](const std::string& id, float life) {
    if (AbstractFighter* fighter = combat.GetFighter(id, true))
      fighter->MyLifeModule->SetLifeProgress(life);
    else
      Log::Error("[ERROR] No fighter found with the id: {0} in the current combat. Something very weird happened!", id);
  };
  // A record holds a single round, so index 0 is the whole fight.
  const MatchResult::RoundResult& round = combat.ReplayMatchResult->GetRoundResult(0);
  for (auto& [id, result] : round.winnerFightersResults) settle(id, result.normalizedHealth);
  for (auto& [id, result] : round.loserFighterResults) settle(id, 0);
}

void MatchBook::WriteRecord() const {
  // Without a recording in the result there is nothing to play again, and no file is written.
  if (!Combat().MatchResults->replayInfo) return Log::Error("[ERROR] A match in rounds can't be recorded");
  std::string error;
  if (!Files::Write(recordFile, ToJson(*Combat().MatchResults, {.typeTags = true}), &error))
    Log::Error("[ERROR] The record was not written: {0}", error);
}

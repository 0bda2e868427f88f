#pragma once
#include "data/enums/MatchTypes.h"
#include "data/player/MultiplayerRecords.h"
#include "data/resources/QevResourcesCollection.h"
#include "engine/world/component.h"

class BaseMatch;
class CombatManager;

// Nobody escapes a lost fight by closing the game: while a match runs, the device remembers who fights, from its
// beginning on and as they are whenever the game goes to the background or ends. The city finds it at the next start
// (OnGoingMatchPenalty).
class OnGoingMatchController : public Component {
 public:
  static constexpr int FAME_PENALTY = -45;  // of matches against other players
  std::vector<MatchTypes> matchTypeExceptions;
  std::vector<AssetRef<BaseMatch>> concreteMatchsExceptions;
  DESCRIBED_CLASS(OnGoingMatchController)

  void InitializeOnGoingMatch(CombatManager& combat);  // its fight begins
  void EndOnGoingMatch();                              // its result is written down
  void OnQuit() override;

 protected:
  void OnCreate() override;
  void OnPause(bool) override { OnQuit(); }

 private:
  void OnLastDeath(bool gameOver, bool surrender, bool more);
  void NoteMatch();
  Ref<CombatManager> combatManager;
  MultiplayerRecords::LifeByFighter lives_;  // of all who have fought in any round
  std::string decided_;                      // as DecidedMatches know it
};

// What leaving a match costs.
namespace OnGoingMatchPenalty {
bool IsDue();       // one was left by closing the game, or the last one against a player ran out of time
bool IsSettled();   // the saved game has it already, and only the device had no time to forget it
bool IsForgiven();  // whoever is still being taught does not know yet how to heal
QevResourcesCollection::List GetPrice();  // that was paid for the match
void Forgive();                           // whoever is not to blame gets the price back
// Whether one of an event's lives has gone with it.
bool Apply(const MultiplayerRecords::LifeByFighter& fighterIds, int famePenalty);
void ResetData();  // in the same step as what it has cost
}  // namespace OnGoingMatchPenalty

#pragma once
#include "core/FSM.h"
#include "data/gladiators/FighterData.h"
#include "rules/fight/hex/HexCoord.h"

class AbstractFighter;
class CombatManager;

// The states of a match, from the fighters' arrival to the chests.
namespace CombatStates {

class CommonCombatState : public FSM::FSMState {
 public:
  void Init() override;

 protected:
  CombatManager* myOwner = nullptr;
};

// How the fight ended, handed from state to state once it has.
struct FightEnd {
  bool gameOver = false;  // the player's side has lost
  bool surrender = false;
};

class IntroState : public CommonCombatState {
 public:
  void Enter(const FSMParameters& parameters) override;
  void Exit(FSMState* nextState) override;
  // Whoever shows the intro says how long it takes.
  static inline std::function<float()> StartIntro;
};

// The pause before a fight, in which the player places gladiators.
class IdleState : public CommonCombatState {};

// One gladiator follows the next tap on a cell.
class PlaceFighterState : public CommonCombatState {
 public:
  struct Entry {
    std::shared_ptr<FighterData> fighterData;
  };
  Event<const FighterData&, bool> OnFighterPlaced;
  std::shared_ptr<FighterData> FighterBeingPlaced;
  bool isPlayer = true;  // or whoever is placed fights against the player
  void Enter(const FSMParameters& parameters) override;
  void Exit(FSMState* nextState) override;
  // The text key of what speaks against the cell; empty when the gladiator may stand there.
  std::string WhyNotHere(HexCoord point) const;
  void OnCellClicked(HexCoord point);

 private:
  std::shared_ptr<FighterData> fighterData_;
};

class CombatState : public CommonCombatState {
 public:
  static constexpr float INITIAL_DELAY = 1.4f;
  int TotalPlayerKilledFighters = 0;  // over the whole match
  int TotalEnemyKilledFighters = 0;
  int RemainingPlayerFighters = 0;
  int RemainingEnemyFighters = 0;
  void Enter(const FSMParameters& parameters) override;
  void Exit(FSMState* nextState) override;

 private:
  void FighterKilled(Object* who);
};

// A breath after the last death of a round.
class LastDeathState : public CommonCombatState {
 public:
  using Entry = FightEnd;
  void Enter(const FSMParameters& parameters) override;

 private:
  Routine GoOn(FightEnd end);
};

// The match is over, or the next round is prepared.
class NextRoundState : public CommonCombatState {
 public:
  using Entry = FightEnd;
  bool GameOver = false;
  bool Surrender = false;
  void Enter(const FSMParameters& parameters) override;
  bool AreAllPlayerFightersDead() const;
  // Whoever shows the arena looks at all of it again, and says how long that takes.
  static inline std::function<float()> ResetView;

 private:
  bool IsWonAfterAll() const;
  void PrepareNextRound();
  Routine BringFighters();
};

class SelectPowerUpState : public CommonCombatState {
 public:
  void Enter(const FSMParameters& parameters) override;
};

class ShowingResultsState : public CommonCombatState {
 public:
  using Entry = FightEnd;
  bool GameOver = false;
  void Enter(const FSMParameters& parameters) override;
  bool HasWon() const { return !GameOver; }
};

class ShowingChestState : public CommonCombatState {
 public:
  void Enter(const FSMParameters& parameters) override;
};

}  // namespace CombatStates

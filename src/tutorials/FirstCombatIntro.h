#pragma once
#include "rules/matches/CombatManager.h"
#include "windows/fight/stage/intros/MatchIntro.h"

class CombatDebugCamera;

// The fight in which a new player learns to lead: a gladiator of somebody else's wins it for certain, against the
// three of "FirstCombatMission…". Its kinds write down what happens, move by move; then comes the city.
class FirstCombatIntro : public MatchIntro {
 public:
  static inline Ref<FirstCombatIntro> Instance;
  static constexpr const char *SPEAR = "Intro Spear", *GUARDIAN = "Intro Guardian", *BRUTE = "Intro Brute";

  std::string skill = "AddHealthSkill";  // the gladiator's only ones
  std::string secondSkill;
  int power = 200;           // of the gladiator
  float firstWound = 0.55f;  // the share of his life that the first blow takes
  DESCRIBED_CLASS(FirstCombatIntro)

  void InitializeIntro() override;
  void IntroEnds() override;

  int Orders() const { return orders_; }  // that the player has given
  int Enemies() const;                    // that still stand
  bool IsCalm() const;                    // nobody moves, or falls
  // The fight waits until that lesson is over.
  bool IsTeaching(std::string_view lesson) const { return lesson_ == lesson; }

 protected:
  virtual Routine Script() = 0;
  void OnCreate() override;
  void OnFrame() override;

  // What scripts are made of. Each takes as long as it takes to be seen.
  AbstractFighter* Player() const;
  AbstractFighter* FindEnemy(const std::string& fighterName) const;
  static void FixSuccesses(AbstractFighter* fighter, int successes);  // of all its blows from now on
  Routine TakeStep(AbstractFighter* fighter, StatType without);       // of which it gets no points
  Routine MoveEnemyTowardsPlayer(std::string fighterName, HexCoord location);
  Routine FirstBlow();
  Routine KillSpear();
  Routine Teach(std::string lesson);
  void TakeOrders();  // from now on the player leads; after each enemy that falls, the fight waits for him

 private:
  Routine Play();
  Routine End(bool hasWon);
  void BringGladiator();
  void WatchCamera();
  void HandleOnOrder(AbstractFighter& fighter);
  void EnemyDies();
  void FightOn(AbstractFighter* first);
  void GoHome();

  struct Place {
    vec3 position{0};
    quat rotation{1, 0, 0, 0};
    float field = 0;
  };
  Place before_;
  Ref<CombatManager> combat_;
  Ref<CombatDebugCamera> camera_;
  std::string lesson_;
  int orders_ = 0;
  int standing_ = 0;
  float seconds_ = 0;  // in which nobody waits for the player
  bool takesOrders_ = false;
  bool isLeaving_ = false;
};

// With orders: heal, then say whom to attack, twice.
class FirstCombatIntroWithOrderSystem : public FirstCombatIntro {
 public:
  DESCRIBED_CLASS(FirstCombatIntroWithOrderSystem)

 protected:
  Routine Script() override;

 private:
  Routine PlayerTapTutorial();
};

// For whom nobody takes orders: two skills decide it.
class FirstCombatIntroNoOrders : public FirstCombatIntro {
 public:
  DESCRIBED_CLASS(FirstCombatIntroNoOrders)

 protected:
  Routine Script() override;

 private:
  Routine SpearAttackAfterAddHealthTutorial();
};

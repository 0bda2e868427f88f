#pragma once
#include "engine/world/routine.h"
#include "rules/matches/CombatManager.h"

// The fight in which a new player learns to lead: a gladiator of somebody else's wins it for certain. Nobody moves
// before an order is given, nobody hits him, and the city lies behind it.
class FirstCombatIntro : public Component {
 public:
  static inline Ref<FirstCombatIntro> Instance;
  static void BeginIfNeeded();  // in the scene that has just opened
  DESCRIBED_CLASS(FirstCombatIntro)

  int Orders() const { return orders_; }  // that the player has given
  int Enemies() const;                    // that still stand

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  Routine Play();
  Routine End();
  void BringGladiator();
  void HandleOnOrder(AbstractFighter& fighter);
  void GoHome();
  Ref<CombatManager> combat_;
  int orders_ = 0;
  int standing_ = 0;
  float seconds_ = 0;
  bool isLeaving_ = false;
};

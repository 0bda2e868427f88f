#pragma once
#include "engine/world/component.h"

class AbstractFighter;
class Arena;

// What one side may spend on active skills: it grows with its fighters, with every death and with every lively turn.
class SkillPointsManager : public Component {
 public:
  using Fighters = std::vector<AbstractFighter*>;
  int maxSkillPoints = 999;
  int initialSkillPointsForeachFighter = 2;
  int pointsToAddWhenPlayerFighterIsKilled = 3;  // one of its own
  int pointsToAddWhenEnemyFighterIsKilled = 5;
  int minSkillPointsAtStart = 6;
  bool cheat = false;
  std::vector<int> skillPointsToAddInRounds;  // from the second round on
  DESCRIBED_CLASS(SkillPointsManager)

  Ref<Arena> MyArena;
  int SkillPoints = 0;
  int playerFighters = 0;                  // of its own that live
  Event<int, int, bool> OnPointsModified;  // now, before, silently

  void Initialize(const Fighters& own, const Fighters& others, bool addPointsBasedOnFighters, int roundIndex);
  void AddSkillPoints(int points, bool silently) { ModifySkillPoints(std::abs(points), silently); }
  void SubstractSkillPoints(int points);
  void ResetSkillPoints() { ModifySkillPoints(-SkillPoints, false); }
  void IncreasePointsForNewRound(int roundIndex);
  void ModifySkillPoints(int delta, bool silently);
  float GetProgress() const { return float(SkillPoints) / float(maxSkillPoints); }

 protected:
  void OnDisable() override;

 private:
  void OwnFighterKilled(Object* who);
  void EnemyFighterKilled(Object* who);
  void TurnEnds();
};

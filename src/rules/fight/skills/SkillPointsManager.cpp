/*
 * Keeps one side's points between 0 and maxSkillPoints; gains and spending meet in
 * ModifySkillPoints, which clamps them and raises OnPointsModified. Initialize fills the pool and
 * subscribes to deaths and to the end of turns, and from then on those handlers add points by
 * themselves. MyArena must be set before a turn ends.
 */
#include "rules/fight/skills/SkillPointsManager.h"

#include "rules/fight/AbstractFighter.h"
#include "rules/fight/Arena.h"
#include "rules/fight/TurnsManager.h"

DESCRIBE(SkillPointsManager) {
  type.Base<Component>();
  FIELDS(maxSkillPoints, initialSkillPointsForeachFighter, pointsToAddWhenPlayerFighterIsKilled,
         pointsToAddWhenEnemyFighterIsKilled, minSkillPointsAtStart, cheat, skillPointsToAddInRounds);
}

void SkillPointsManager::ModifySkillPoints(int delta, bool silently) {
  int before = SkillPoints;
  SkillPoints = std::clamp(before + delta, 0, maxSkillPoints);
  OnPointsModified.Raise(SkillPoints, before, silently);
}

void SkillPointsManager::SubstractSkillPoints(int points) {
  if (!cheat) ModifySkillPoints(-std::abs(points), false);
}

void SkillPointsManager::IncreasePointsForNewRound(int roundIndex) {
  if (skillPointsToAddInRounds.empty()) return;
  // Round 1 takes the first entry, and rounds past the table's end keep its last one.
  AddSkillPoints(skillPointsToAddInRounds[std::clamp(roundIndex - 1, 0, int(skillPointsToAddInRounds.size()) - 1)],
                 false);
}

void SkillPointsManager::Initialize(const Fighters& own, const Fighters& others, bool addPointsBasedOnFighters,
                                    int roundIndex) {
  // Points left from before are set aside so that the starting minimum looks just at the new ones,
  // and are added back afterwards.
  int carried = std::exchange(SkillPoints, 0);
  playerFighters = int(own.size());
  if (addPointsBasedOnFighters) {
    AddSkillPoints(playerFighters * initialSkillPointsForeachFighter, true);
    // With the defaults one fighter brings 2 points, so 4 more lift the start to 6.
    if (roundIndex == 0 && SkillPoints < minSkillPointsAtStart)
      AddSkillPoints(minSkillPointsAtStart - SkillPoints, true);
  }
  AddSkillPoints(carried, true);
  for (AbstractFighter* f : own) f->MyLifeModule->OnKill.Add(this, &SkillPointsManager::OwnFighterKilled);
  for (AbstractFighter* f : others) f->MyLifeModule->OnKill.Add(this, &SkillPointsManager::EnemyFighterKilled);
  if (cheat) AddSkillPoints(maxSkillPoints, true);
  TurnsManager::OnTurnEnd.Add(this, &SkillPointsManager::TurnEnds);
}

void SkillPointsManager::OwnFighterKilled(Object* who) {
  who->Get<LifeModule>()->OnKill.Remove(this, &SkillPointsManager::OwnFighterKilled);
  --playerFighters;
  AddSkillPoints(pointsToAddWhenPlayerFighterIsKilled, false);
}

void SkillPointsManager::EnemyFighterKilled(Object* who) {
  who->Get<LifeModule>()->OnKill.Remove(this, &SkillPointsManager::EnemyFighterKilled);
  AddSkillPoints(pointsToAddWhenEnemyFighterIsKilled, false);
}

// One fighter in the arena's list that did something is enough; with three of its own alive the
// side gains 3.
void SkillPointsManager::TurnEnds() {
  auto& fighters = MyArena->GetFighters();
  if (std::any_of(fighters.begin(), fighters.end(), [](auto* f) { return f->DidSomethingOnLastTurnStep; }))
    AddSkillPoints(playerFighters, false);
}

// OnTurnEnd is a static of TurnsManager, not tied to this component, and would otherwise keep its
// handler.
void SkillPointsManager::OnDisable() { TurnsManager::OnTurnEnd.Remove(this, &SkillPointsManager::TurnEnds); }

/*
 * Makes the enemies' AI prefer the user of the skill while a stats boost runs. Starting the action
 * sets the priority, the start of combat sets it again, and RemoveAction clears it unless another
 * taunt still runs on the same fighter. The two derived actions each add one effect after the
 * common start. The weight for the AI compares the user's life with that of its allies.
 */
#include "rules/fight/skills/TauntAction.h"

#include "engine/base/log.h"
#include "rules/fight/Arena.h"
#include "rules/fight/skills/NewFighterAI.h"
#include "rules/fight/skills/SkillsManager.h"

DESCRIBE(TauntAction) {
  type.Base<StatsBoostAction>();
  FIELDS(healthToDiscardThisSkillForAI, nornalizedHealthDiffToIgnoreThisSkillForAI);
}
DESCRIBE(TauntAcumulatedDamageAction) {
  type.Base<TauntAction>();
  FIELDS(accumulateDamageSkill);
}
DESCRIBE(TauntBackDefenseAction) { type.Base<TauntAction>(); }

void TauntAction::StartExecutingAction(Callback callback) {
  StatsBoostAction::StartExecutingAction(std::move(callback));
  SetPriority(*MyArena);
  MyArena->OnCombatStarted.Add(this, &TauntAction::SetPriority);
  MyArena->OnShowingResults.Add(this, [this] { End(); });
}

void TauntAction::SetPriority(Arena& arena) {
  if (!Executer || hasFinished_) return;
  for (AbstractFighter* enemy : arena.GetFighters(!Executer->IsPlayer()))
    if (enemy->MyAI) enemy->MyAI->SetPriorityEnemy(*Executer, true);
}

void TauntAction::RemoveAction(bool manual, bool destroyAuto) {
  if (!IsAlive()) return;
  StatsBoostAction::RemoveAction(manual, destroyAuto);
  if (!Executer || !MyArena) return;
  auto running = MyArena->SkillsManager->GetAllDebuffableActionSkills(*Executer);
  // The priority is shared by all taunts on this fighter: when one of two ends, it stays until the
  // other ends too.
  bool goesOn = std::ranges::any_of(running, [this](auto* a) { return a != this && dynamic_cast<TauntAction*>(a); });
  if (goesOn) return;
  for (AbstractFighter* enemy : MyArena->GetFighters(!Executer->IsPlayer(), nullptr, true, false))
    if (enemy->MyAI) enemy->MyAI->RemoveEnemyPriority(*Executer, true);
}

int TauntAction::EvaluateWeightForAI(const ConsideredUse& use) const {
  Arena& arena = *use.executer.MyArena;
  LifeModule& life = *use.executer.MyLifeModule;
  auto allies = arena.GetFighters(use.executer.IsPlayer()), enemies = arena.GetFighters(!use.executer.IsPlayer());
  if (life.GetPercentage() <= healthToDiscardThisSkillForAI) return AI_NEVER;
  if (allies.size() == 1 || use.executer.MyAI->GetPriorityEnemyIfSet()) return AI_NEVER;
  // A taunt sets its priority on the whole side, so the first enemy speaks for the rest.
  AbstractFighter* taunts = enemies.empty() ? nullptr : enemies[0]->MyAI->GetPriorityEnemyIfSet();
  if (taunts) {
    float difference = life.GetPercentage() - taunts->MyLifeModule->GetPercentage();
    Log::Info("Priority enemy selected: {0} LIFE DIFF: {1}", taunts->object->name, difference);
    // With the default 0.4, a user at 0.9 doesn't take over from a taunter at 0.6, but goes on to
    // the score against one at 0.3.
    if (difference < nornalizedHealthDiffToIgnoreThisSkillForAI) return AI_NEVER;
  }
  int score = 0;
  for (AbstractFighter* ally : allies) {
    if (ally == &use.executer) continue;
    // An ally with 100 life adds 2 when the user has more than 150, otherwise 1 if the user's
    // share of life is higher. A sum below 2 gives 0, 2 or 3 give 1, and from 4 on it is the top
    // weight.
    if (life.GetCurrentLife() > 1.5f * ally->MyLifeModule->GetCurrentLife())
      score += 2;
    else if (life.GetPercentage() > ally->MyLifeModule->GetPercentage())
      ++score;
  }
  return score > 3 ? AI_EVALUATION_MAX_WEIGHT : score >= 2;
}

void TauntAcumulatedDamageAction::StartExecutingAction(Callback callback) {
  TauntAction::StartExecutingAction(std::move(callback));
  if (accumulateDamageSkill)
    MyArena->SkillsManager->ApplyPassiveSkill(*accumulateDamageSkill, *Executer, nullptr, true, false);
}

// Nothing in this class takes the modifier back when the taunt is removed.
void TauntBackDefenseAction::StartExecutingAction(Callback callback) {
  TauntAction::StartExecutingAction(std::move(callback));
  if (auto* stat = Executer->MyStats->GetStat(StatType::BACK_DEFENSE_MULTIPLIER)) stat->MultiplicativeModifier(1);
}

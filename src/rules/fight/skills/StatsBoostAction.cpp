/*
 * Runs effects that last a number of turns. The base counts down as turn steps start, calls
 * TurnAction when a turn has passed, and ends the effect once no turns are left or its target is
 * killed. The kinds start the base first and then add their own part; in EndAction they undo that
 * part before calling the base, while hasFinished_ still tells whether there is anything to undo.
 */
#include "rules/fight/skills/StatsBoostAction.h"

#include "core/texts/VeltrinLocalization.h"
#include "engine/base/log.h"
#include "rules/fight/Arena.h"
#include "rules/fight/TrapController.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/hex/HexKit.h"
#include "rules/fight/skills/SkillFeedback.h"
#include "rules/fight/skills/SkillsManager.h"
#include "rules/fight/skills/StackingPassives.h"

DESCRIBE(StatsBoostAction) {
  type.Base<ActionController>();
  FIELDS(fixedTurns, useFixedTurns);
}
DESCRIBE(HealOverTimeAction) {
  type.Base<StatsBoostAction>();
  FIELDS(specialParticleSystem, m_healPercentAtStart, m_healPercentLowPriorityAI, m_healPercentMediumPriorityAI,
         m_healPercentHightPriorityAI);
}
DESCRIBE(DodgeTrapAction) {
  type.Base<StatsBoostAction>();
  FIELDS(m_aiRadiusCheck);
}
DESCRIBE(CantBePushedAction) {
  type.Base<StatsBoostAction>();
  FIELDS(surroundedAddonHelper, conditionsResistanceAction);
}

void StatsBoostAction::StartExecutingAction(Callback callback) {
  ActionController::StartExecutingAction(std::move(callback));
  TryPlayAnimHelper(*this, false);
  // The level's value is a number of turns and loses its fraction, so 2.9 lasts 2 turns, unless
  // fixedTurns takes its place.
  SetCounters(GetDuration(Action->value));
  TurnsManager::OnTurnStepStarts.Add(this, &StatsBoostAction::StepStarts);
  AbstractFighter::OnKilled.Add(this, &StatsBoostAction::FighterKilled);
}

void StatsBoostAction::SetCounters(int totalTurns) { countdown_.Set(*MyArena, totalTurns); }

std::string StatsBoostAction::GetReadableEffect(bool) const { return std::to_string(countdown_.Turns()); }

void StatsBoostAction::StepStarts(ITurnTarget*) {
  if (hasFinished_) return;
  if (countdown_.StepStarts(*MyArena)) {
    Refresh(false);
    TurnAction();
  }
  // TurnAction can take life and so kill the target, which ends the effect from within;
  // hasFinished_ is therefore looked at again in here.
  EndActionIfNeed();
}

void StatsBoostAction::EndActionIfNeed() {
  if (countdown_.Turns() > 0 || hasFinished_) return;
  Refresh(false);
  End();
}

// The target's death ends the effect at once; another fighter's, banners apart, only takes steps
// out of the countdown.
void StatsBoostAction::FighterKilled(AbstractFighter& who) {
  if (&who == Target) return End();
  if (!who.m_isBanner) countdown_.LoseSteps();
}

void StatsBoostAction::MergeWith(ActionController& other) {
  ActionController::MergeWith(other);
  TryPlayAnimHelper(*this, false);
  // The larger value counts from its start and the two are not added: a 3 with one turn left,
  // merged with a 2, lasts 3 turns again.
  SetCounters(GetDuration(std::max(Action->value, other.Action->value)));
  Refresh(true);
}

void StatsBoostAction::ReductionCounter(int quantity) {
  countdown_.Shorten(quantity);
  Refresh(false);
  EndActionIfNeed();
}

// Rules the skill out while it still has steps left on the target; 0 leaves the kinds free to
// weigh further.
int StatsBoostAction::EvaluateWeightForAI(const ConsideredUse& use) const {
  auto* running = dynamic_cast<StatsBoostAction*>(
      use.executer.MyArena->SkillsManager->GetActiveSkillIfExist(use.executer, use.target, use.skill));
  return running && running->countdown_.Steps() > 0 ? AI_NEVER : 0;
}

std::string HealOverTimeAction::DoErrorsCheckBeforeApply() {
  return Target->MyLifeModule->LifeIsMax() ? "MAX_HEALTH_ERROR" : "";
}
void HealOverTimeAction::StartExecutingAction(Callback callback) {
  StatsBoostAction::StartExecutingAction(std::move(callback));
  AddLife(m_healPercentAtStart);
}
void HealOverTimeAction::TurnAction() { AddLife(Action->value); }
void HealOverTimeAction::AddLife(float share) {
  if (share > 0) EmitAt(specialParticleSystem, *Target);
  ChangeLife(*this, *Target, share);
}
int HealOverTimeAction::EvaluateWeightForAI(const ConsideredUse& use) const {
  float life = use.executer.MyLifeModule->GetPercentage();
  // Tested from the worst state up, so the first match wins: with the defaults a life of 0.1 gives
  // the highest weight, 0.2 gives 1, 0.4 gives 0, and 0.6 rules it out.
  if (life < m_healPercentHightPriorityAI) return AI_EVALUATION_MAX_WEIGHT;
  if (life < m_healPercentMediumPriorityAI) return 1;
  return life < m_healPercentLowPriorityAI ? 0 : AI_NEVER;
}

void DodgeTrapAction::StartExecutingAction(Callback callback) {
  StatsBoostAction::StartExecutingAction(std::move(callback));
  Executer->SetDodgeTrap(true);
  Executer->TrapDodged.Add(this, &DodgeTrapAction::TrapDodged);
}
void DodgeTrapAction::TrapDodged() { ShowSkillIcon(*this, *Target, VeltrinLocalization::Get(DODGE_KEY)); }
void DodgeTrapAction::EndAction() {
  if (!hasFinished_ && Executer) {
    Executer->SetDodgeTrap(false);
    Executer->TrapDodged.Remove(this, &DodgeTrapAction::TrapDodged);
  }
  StatsBoostAction::EndAction();
}
int DodgeTrapAction::EvaluateWeightForAI(const ConsideredUse& use) const {
  if (StatsBoostAction::EvaluateWeightForAI(use) < 0) return AI_NEVER;
  auto isDanger = [](const QevGridCell& cell) {
    if (cell.IsATrap() || cell.celltype == CellTypes::WALL) return true;
    auto* laid = dynamic_cast<SkillTrapController*>(cell.AssignedTrap.Get());
    return cell.IsAHidingTrap() && laid && laid->TrapHasBeenDetected();
  };
  int dangers = 0;
  for (int radius = 1; radius <= m_aiRadiusCheck; ++radius)
    for (HexCoord c : HexKit::Ring(use.executer.GetPoint(), radius, 0))
      if (QevGridCell* cell = use.executer.MyGrid->GetCell(c)) dangers += isDanger(*cell);
  // One or two dangers give 1, three or more the highest weight. The rings start at 1, so the
  // user's own cell is not counted.
  return dangers == 0 ? AI_NEVER : dangers >= 3 ? AI_EVALUATION_MAX_WEIGHT : 1;
}

void CantBePushedAction::StartExecutingAction(Callback callback) {
  StatsBoostAction::StartExecutingAction(std::move(callback));
  // A copy, because the passive needs another controller while Action, which this effect goes on
  // using, must keep its own.
  auto entry = std::make_shared<SerializableAction>(*Action);
  entry->actionController = conditionsResistanceAction;
  entry->actionControllerResourcesPath.clear();
  if (conditionsResistanceAction.empty()) return;
  resistance_ = CreateNewActionController<DamageConditionResistancePassiveAction>(entry, Level, *Executer, Target,
                                                                                  TargetPosition, context);
  if (resistance_) resistance_->StartExecutingAction(nullptr);
}
void CantBePushedAction::EndAction() {
  if (!hasFinished_ && resistance_) resistance_->End();
  StatsBoostAction::EndAction();
}
int CantBePushedAction::EvaluateWeightForAI(const ConsideredUse& use) const {
  int weight = StatsBoostAction::EvaluateWeightForAI(use);
  if (weight < 0) return weight;
  if (surroundedAddonHelper && surroundedAddonHelper->EvaluateAddon(use.executer, *use.target, use.position) == 0)
    return AI_NEVER;
  int danger = 0;
  for (HexCoord c : HexKit::WithinRange(use.executer.GetPoint(), RADIUS, false)) {
    // One cell off the grid within RADIUS settles the weight at 0, whatever was counted before it.
    if (!use.executer.MyGrid->IsInsideGrid(c)) return 0;
    QevGridCell* cell = use.executer.MyGrid->GetCell(c);
    int distance = HexCoord::Distance(c, use.executer.GetPoint());
    // Nearer cells weigh more, by whole division: 2 beside the user, 1 at two cells. Two beside
    // make 4 and the highest weight; one of each makes 3 and gives 1. The user's own cell would
    // divide by zero.
    if (distance > 0 && (cell->IsATrap() || !cell->CanStay)) danger += RADIUS / distance;
  }
  return danger == 0 ? AI_NEVER : danger > 3 ? AI_EVALUATION_MAX_WEIGHT : 1;
}

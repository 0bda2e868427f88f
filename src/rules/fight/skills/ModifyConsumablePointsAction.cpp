/*
 * Grants movement or attack points to a fighter, and lets another action trade what is left of a
 * step for skill points of the team. A boost starts by paying points at once or by registering a
 * stat modifier, then listens for the end of its user's step and finishes there once the points
 * were put to use. Derived boosts add their own work around the same start, reduction and end, so
 * their overrides have to call the base. Resting follows a separate path: it runs now or at the
 * user's next step, pays the points, and closes the step after a pause.
 */
#include "rules/fight/skills/ModifyConsumablePointsAction.h"

#include "core/texts/VeltrinLocalization.h"
#include "engine/base/log.h"
#include "rules/fight/Arena.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/skills/SkillFeedback.h"
#include "rules/fight/skills/SkillsManager.h"

DESCRIBE(ModifyConsumablePointsAction) {
  type.Base<ActionController>();
  FIELDS(statModifier);
}
DESCRIBE(MovementIncreaseAction) {
  type.Base<ModifyConsumablePointsAction>();
  FIELDS(damageConditionToRemove);
}
DESCRIBE(ExtraAttackActiveController) { type.Base<ModifyConsumablePointsAction>(); }
DESCRIBE(RestAction) {
  type.Base<ActionController>();
  FIELDS(restSeconds);
}

// The exchange makes repeated calls harmless: the modifier goes in or out only when the flag
// really changes, so it is neither registered twice nor taken out without having been in.
void ModifyConsumablePointsAction::Register(bool on) {
  if (std::exchange(statRegistered_, on) == on) return;
  if (on)
    Executer->MyStats->RegisterStatModifier(statModifier, 0);
  else
    Executer->MyStats->UnregisterStatModifier(statModifier, 0);
}

void ModifyConsumablePointsAction::StartExecutingAction(Callback callback) {
  ActionController::StartExecutingAction(std::move(callback));
  AbstractFighter& me = *Executer;
  // Set before the branch below, since Register hands over this very modifier.
  statModifier.baseValue = Action->value;
  StatType stat = statModifier.GetStatType();
  // A user with at least one point left gets the boost now, cut to whole points (1.9 gives 1), and
  // statRegistered_ stays false. With none left the modifier is registered instead.
  // ReductionCounter later reads that flag to know which way was taken.
  if (me.GetConsumableStatPoints(stat) < 1) {
    Register(true);
  } else {
    me.ModifyConsumableStatPoints(stat, int(Action->value));
    if (!MyArena->TurnsManager->Interrupted) {
      me.InterruptStep(&me, "Consumable Points Modified by " + object->name);
      StartRoutine(SelectTargetAgain());
    }
  }
  TryPlayAnimHelper(*this, false);
  me.OnMovementEnded.Add(this, &ModifyConsumablePointsAction::MovementEnded);
  TurnsManager::OnTurnStepEnds.Add(this, &ModifyConsumablePointsAction::StepEnds);
}

// Waits for the end of the frame after the interruption. The user may have died or lost the turn
// by then, so both are checked again before he selects a target.
Routine ModifyConsumablePointsAction::SelectTargetAgain() {
  co_await EndOfFrame();
  if (Executer && Executer->IsMyTurn() && !Executer->IsDead()) Executer->ChangeStateSelectingTarget();
}

// This flag only ever switches on: a later movement that doesn't count can't clear it.
void ModifyConsumablePointsAction::MovementEnded(bool, AbstractFighter& who) { movementDone_ |= who.IsMyTurn(); }

// A boost that was not used survives the step. With movement points and no movement so far, the
// action stays and is tested again when the user's next step ends. For attack points it is
// attackDone that decides, which the derived class sets.
void ModifyConsumablePointsAction::StepEnds(ITurnTarget* who) {
  if (hasFinished_ || who != Executer.Get()) return;
  StatType stat = statModifier.GetStatType();
  if (stat != StatType::MOVEMENT_POINTS && stat != StatType::ATTACK_POINTS)
    return Log::Error("[ERROR] Unssoported Stat Type: {0} for this action", EnumName(stat));
  if (stat == StatType::MOVEMENT_POINTS ? !movementDone_ : !attackDone) return;
  Register(false);
  EndAction();
}

void ModifyConsumablePointsAction::EndAction() {
  // Guards the clean-up against a second call, while the base is called either way.
  if (!hasFinished_) {
    Refresh(false);
    StopRoutines();
    TurnsManager::OnTurnStepEnds.Remove(this, &ModifyConsumablePointsAction::StepEnds);
  }
  ActionController::EndAction();
}

// Points already paid are taken straight from the user. A registered boost is lowered instead, and
// not below zero: 3 reduced by 5 leaves 0, not -2.
void ModifyConsumablePointsAction::ReductionCounter(int quantity) {
  if (!statRegistered_) {
    Executer->ModifyConsumableStatPoints(statModifier.GetStatType(), -quantity);
    return;
  }
  // The value changes only while the modifier is out, so it is never altered under a registration
  // that is in force.
  Register(false);
  statModifier.baseValue = std::max(0.0f, statModifier.baseValue - float(quantity));
  Register(true);
}

// Zero is the neutral answer, which MovementIncreaseAction raises. A skill that already runs on
// the target is not used again.
int ModifyConsumablePointsAction::EvaluateWeightForAI(const ConsideredUse& use) const {
  return use.executer.MyArena->SkillsManager->GetAllActiveSkills(*use.target, use.skill).empty() ? 0 : AI_NEVER;
}

void MovementIncreaseAction::StartExecutingAction(Callback callback) {
  // Shortening a condition can remove it from the fighter, so the matching ones are gathered first
  // and each reference is tested again before use.
  std::vector<Ref<ConditionController>> all;
  for (auto* c : Target->Conditions.GetAllDamageConditionControllers())
    if (c->GetDamageType() == damageConditionToRemove) all.push_back(c);
  for (auto& c : all) {
    if (!c) continue;
    // Takes off all whole turns that are left, so a condition with 3 turns loses 3.
    c->DecreaseTurns(int(c->GetTurns()));
    ShowSkillIcon(*this, *Target);
  }
  ModifyConsumablePointsAction::StartExecutingAction(std::move(callback));
}
int MovementIncreaseAction::EvaluateWeightForAI(const ConsideredUse& use) const {
  int weight = ModifyConsumablePointsAction::EvaluateWeightForAI(use);
  int movement = use.executer.GetConsumableStatPoints(StatType::MOVEMENT_POINTS);
  int cost = int(use.executer.GetStatValue(StatType::NEAR_ENEMY_MOVEMENT_COST));
  // A refusal by the base is final and saves the path searches.
  if (weight < 0) return weight;
  for (AbstractFighter* enemy : use.executer.MyArena->GetFighters(!use.executer.IsPlayer())) {
    auto path = use.executer.MyGrid->GetAStarPath(use.executer, enemy->GetPoint(), cost);
    if (!path || path->empty()) continue;
    int length = int(path->size());
    // The boost is worth most when some enemy is out of reach. With 4 points, a path of 6 gives
    // the maximum, one of 4 gives 1, and one of 3 leaves the weight as it was. Enemies without a
    // path don't count.
    weight = std::max(weight, movement < length ? AI_EVALUATION_MAX_WEIGHT : int(movement == length));
  }
  return weight;
}

void ExtraAttackActiveController::StartExecutingAction(Callback callback) {
  Executer->OnSuccesesCalculated.Add(this, &ExtraAttackActiveController::SuccesesCalculated);
  ModifyConsumablePointsAction::StartExecutingAction(std::move(callback));
}
// With a value of 2, the calls at counters 0 and 1 return exactly one success, whatever was
// rolled. At counter 2 the roll is passed through and attackDone is set, which lets StepEnds
// finish the action.
int ExtraAttackActiveController::SuccesesCalculated(int rolled, AbstractFighter&) {
  if (hasFinished_) return rolled;
  bool sure = Action->value > float(attacksCounter_);
  if (!sure) attackDone = true;
  if (attacksCounter_ > 0) Refresh(false);
  ++attacksCounter_;
  return sure ? 1 : rolled;
}
void ExtraAttackActiveController::EndAction() {
  if (!hasFinished_ && Executer)
    Executer->OnSuccesesCalculated.Remove(this, &ExtraAttackActiveController::SuccesesCalculated);
  ModifyConsumablePointsAction::EndAction();
}
// The positive form shows the full grant, the other what remains: a value of 3 after one attack
// reads 2. The clamp keeps it at 0 when the counter has run past the value.
std::string ExtraAttackActiveController::GetReadableEffect(bool positive) const {
  if (positive) return Log::ToText(Action->value);
  return std::to_string(std::clamp(int(Action->value) - attacksCounter_, 0, int(Action->value)));
}
void ExtraAttackActiveController::ReductionCounter(int quantity) {
  ModifyConsumablePointsAction::ReductionCounter(quantity);
  // Attacks taken away count as used, so a value of 2 reduced by 2 has no sure success left and
  // the action may end with the step.
  attacksCounter_ += quantity;
  if (Action->value <= float(attacksCounter_)) attackDone = true;
  Refresh(false);
}

std::string RestAction::DoErrorsCheckBeforeApply() {
  // Whoever gives up his next turn is paid for it once.
  bool isWaiting = !MyArena->SkillsManager->GetAllActiveSkills(*Target, *GetSkill()).empty();
  // lastStep is static and so shared by all rests: a single one started in this step blocks the
  // others, even if it is already over.
  return isWaiting || lastStep == MyArena->TurnsManager->StepCount ? SkillsManager::SKILL_IN_USE_ERROR : "";
}
// Resting at once needs all attack points and at least half of the movement points. With a maximum
// of 5 the bound is 2.5, so 3 points are enough and 2 are not.
bool RestAction::ShouldInterrupt() const {
  AbstractFighter& me = *Executer;
  return me.IsMyTurn() &&
         float(me.GetConsumableStatPoints(StatType::MOVEMENT_POINTS)) >=
             0.5f * float(int(me.GetStatValue(StatType::MOVEMENT_POINTS))) &&
         me.GetConsumableStatPoints(StatType::ATTACK_POINTS) == int(me.GetStatValue(StatType::ATTACK_POINTS));
}
void RestAction::StartExecutingAction(Callback callback) {
  ActionController::StartExecutingAction(std::move(callback));
  // Marks the step in which the skill was used, even when the rest itself has to wait for a later
  // one.
  lastStep = MyArena->TurnsManager->StepCount;
  if (ShouldInterrupt())
    Rest();
  else
    TurnsManager::OnTurnStepStarts.Add(this, &RestAction::StepStarts);
}
void RestAction::StepStarts(ITurnTarget* who) {
  if (who != Executer.Get() || hasFinished_) return;
  // Removed before the check for death, so both ways out leave the event and Rest can't be started
  // twice from here.
  TurnsManager::OnTurnStepStarts.Remove(this, &RestAction::StepStarts);
  if (Executer->IsDead()) return EndAction();  // of a wound, in this moment
  Rest();
}
// The team is paid right away, and only the end of the step waits for restSeconds.
void RestAction::Rest() {
  PlayActionAnim(false);
  int points = int(Action->value);
  MyArena->SkillsManager->GetPoints(Executer->IsPlayer()).AddSkillPoints(points, false);
  ShowSkillIcon(*this, *Executer, VeltrinLocalization::Get("SKILL_POINTS_SKILL_LABEL", {"+" + std::to_string(points)}));
  After(restSeconds, [this] {
    // If the action was ended during the pause, the points are not reset and the step is left
    // alone.
    if (hasFinished_) return;
    Refresh(false);
    EndAction();
    // His step waits while a friend or an enemy uses a skill, and has nothing left when it goes on.
    if (!Executer) return;
    AbstractFighter& me = *Executer;
    for (StatType points : {StatType::MOVEMENT_POINTS, StatType::ATTACK_POINTS}) me.ResetConsumableStatPoints(points);
    if (!me.IsMyTurn()) return;
    // A blow, a push or a skill that has begun meanwhile is played to its end first.
    if (me.IsIn(me.idleState) || me.IsIn(me.selectingTarget) || me.IsIn(me.movingState)) me.EndStep();
  });
}
int RestAction::EvaluateWeightForAI(const ConsideredUse& use) const {
  SkillsManager& skills = *use.executer.MyArena->SkillsManager;
  bool free = !use.executer.IsIn(use.executer.fightingState) && use.executer.IsMyTurn();
  if (!free || !skills.GetAllActiveSkills(*use.target, use.skill).empty()) return AI_NEVER;
  int points = skills.GetPoints(use.executer.IsPlayer()).SkillPoints, weight = AI_NEVER;
  float gain = use.skill.GetAcion(SkillsManager::GetLevel(*use.target, use.skill))->value;
  for (AbstractFighter* ally : use.executer.MyArena->GetFighters(use.executer.IsPlayer()))
    for (auto& other : ally->activeSkills) {
      if (!other || other.Get() == &use.skill) continue;
      int missing = skills.GetSkillFinalCost(*ally, *other) - points;
      if (missing <= 0) continue;
      // Compares half the gain with what an ally's skill still lacks. With 3 points and a cost of
      // 5, 2 are missing: a gain of 2 gives the maximum weight, a gain of 4 gives 1. If every
      // other skill can be paid for, the result stays AI_NEVER.
      weight = std::max(weight, 0.5f * gain < float(missing) ? AI_EVALUATION_MAX_WEIGHT : 1);
    }
  return weight;
}

/*
 * Applies one-off changes to a target: its life, the length of its conditions, or the strength of
 * its running boosts. The common start plays animation and particles, then calls Act, which each
 * derived action fills with its effect. The action stays alive until the skills manager reports it
 * as applied, and ends on that signal. Checks before use and weights for the AI are answered
 * separately and change nothing.
 */
#include "rules/fight/skills/ModifyLifeAction.h"

#include "rules/fight/Arena.h"
#include "rules/fight/skills/IDebuffable.h"
#include "rules/fight/skills/ModifyConsumablePointsAction.h"
#include "rules/fight/skills/SkillFeedback.h"
#include "rules/fight/skills/SkillsManager.h"

DESCRIBE(InstantAction) {
  type.Base<ActionController>();
  FIELDS(specialParticleSystem);
}
DESCRIBE(ModifyLifeAction) {
  type.Base<InstantAction>();
  FIELDS(discardLifeForAI);
}
DESCRIBE(ModifyConditionActionController) {
  type.Base<InstantAction>();
  FIELDS(m_reduceConditionParticles);
}
DESCRIBE(RemoveConditionsAction) { type.Base<InstantAction>(); }
DESCRIBE(DebuffAction) {
  type.Base<InstantAction>();
  FIELDS(m_aiSkillsPriority);
}

namespace {
constexpr const char* NO_CONDITION_ERROR = "NO_CONDITION_ERROR";

// A condition that runs out leaves the fighter at once, so the walk is over a copy.
template <class Test>
void ShortenConditions(const ActionController& action, Test test, const std::string& particles = "") {
  std::vector<Ref<ConditionController>> all;
  for (ConditionController* c : action.Target->Conditions.GetAllDamageConditionControllers()) all.push_back(c);
  for (auto& c : all) {
    if (!c || !test(c->GetDamageType())) continue;
    // Only whole turns are taken off: a value of 2.7 shortens by 2.
    c->DecreaseTurns(int(std::floor(action.Action->value)));
    EmitAt(particles, *action.Target);
    ShowSkillIcon(action, *action.Target);
  }
}
}  // namespace

void InstantAction::StartExecutingAction(Callback callback) {
  ActionController::StartExecutingAction(std::move(callback));
  TryPlayAnimHelper(*this, false);
  EmitAt(specialParticleSystem, *Executer);
  // When the user is the target, the particles were already emitted on him above.
  if (!ApplyToMyself()) EmitAt(specialParticleSystem, *Target);
  Act();
  MyArena->SkillsManager->OnSkillApplied.Add(this, &InstantAction::SkillApplied);
}
void InstantAction::SkillApplied(SkillScriptableObject&, ActionController& action, bool, bool, bool) {
  // The event reports other skills as well, so the action compares addresses to find its own
  // report.
  if (&action == this && !hasFinished_) EndAction();
}

std::string ModifyLifeAction::DoErrorsCheckBeforeApply() {
  return Target->MyLifeModule->LifeIsMax() ? "MAX_HEALTH_ERROR" : "";
}
void ModifyLifeAction::Act() { ChangeLife(*this, *Target, Action->value); }
// Healing is pointless near full life: with a limit of 0.9, a target at 0.95 is refused and one at
// 0.5 gets the neutral 0.
int ModifyLifeAction::EvaluateWeightForAI(const ConsideredUse& use) const {
  return use.target->MyLifeModule->GetPercentage() >= discardLifeForAI ? AI_NEVER : 0;
}

std::string ModifyConditionActionController::DoErrorsCheckBeforeApply() {
  return Target->Conditions.IsSomeConditionActive() ? "" : NO_CONDITION_ERROR;
}
void ModifyConditionActionController::Act() {
  ShortenConditions(
      *this, [](DamageTypes) { return true; }, m_reduceConditionParticles);
}
int ModifyConditionActionController::EvaluateWeightForAI(const ConsideredUse& use) const {
  int level = SkillsManager::GetLevel(use.executer, use.skill), counted = 0;
  bool clears = false;
  for (AbstractFighter* ally : use.executer.MyArena->GetFighters(use.executer.IsPlayer())) {
    // The area is measured from the user and cut to whole cells, so 2.5 reaches allies up to 2
    // cells away.
    if (HexCoord::Distance(ally->GetPoint(), use.executer.GetPoint()) > int(use.skill.GetArea(level))) continue;
    for (ConditionController* c : ally->Conditions.GetAllDamageConditionControllers()) {
      if (int(c->GetTurns()) <= 0) continue;
      ++counted;
      // True as soon as one condition would be used up entirely by the skill's value at this
      // level.
      clears |= use.skill.GetAcion(level)->value >= c->GetTurns();
    }
  }
  if (counted == 0) return AI_NEVER;
  // One condition of 3 turns against a value of 2 gives 1. A second condition, or a value of 3,
  // raises it to the maximum.
  return clears || counted >= 2 ? AI_EVALUATION_MAX_WEIGHT : 1;
}

std::string RemoveConditionsAction::DoErrorsCheckBeforeApply() {
  return Target->Conditions.IsSomeConditionActive() ? "" : NO_CONDITION_ERROR;
}
void RemoveConditionsAction::Act() { ShortenConditions(*this, CheckDamageTypes); }
int RemoveConditionsAction::EvaluateWeightForAI(const ConsideredUse& use) const {
  if (!use.target->Conditions.IsSomeConditionActive()) return AI_NEVER;
  if (use.target->IsConditionActive(DamageTypes::STUN)) return AI_EVALUATION_MAX_WEIGHT;
  auto all = use.target->Conditions.GetAllDamageConditionControllers();
  // The result turns into 1 if at least two different types are present, else 0. The first element
  // is read only inside the test, so an empty list does no harm.
  return std::any_of(all.begin(), all.end(), [&](auto* c) { return c->GetDamageType() != all[0]->GetDamageType(); });
}

std::string DebuffAction::DoErrorsCheckBeforeApply() {
  auto running = MyArena->SkillsManager->GetAllDebuffableActionSkills(*Target);
  // Movement boosts don't count, because their ReductionCounter does nothing. For an empty list
  // all_of is true, so a target without boosts gets the error too.
  bool nothing =
      std::all_of(running.begin(), running.end(), [](auto* a) { return dynamic_cast<MovementIncreaseAction*>(a); });
  return nothing ? NO_CONDITION_ERROR : "";
}
void DebuffAction::Act() {
  for (ActionController* running : MyArena->SkillsManager->GetAllDebuffableActionSkills(*Target)) {
    // The cast to a reference throws if an action is not an IDebuffable, so the manager's list
    // must hold nothing else.
    dynamic_cast<IDebuffable&>(*running).ReductionCounter(int(std::floor(Action->value)));
    ShowSkillIcon(*this, *Target);
  }
}
int DebuffAction::EvaluateWeightForAI(const ConsideredUse& use) const {
  auto running = use.executer.MyArena->SkillsManager->GetAllDebuffableActionSkills(*use.target);
  for (ActionController* action : running)
    for (size_t i = 0; i < m_aiSkillsPriority.size() && i < 2; ++i)
      if (m_aiSkillsPriority[i].Get() == action->GetSkill()) return AI_EVALUATION_MAX_WEIGHT - int(i);
  return running.empty() ? AI_NEVER : 0;
}

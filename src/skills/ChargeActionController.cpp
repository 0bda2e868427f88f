/*
 * Carries out a skill that strikes its target and pushes it, and weighs for the AI whether to use
 * it. StartExecutingAction plays the animation, whose hit notification calls Hit; the action ends
 * when the push is over, or at once if there is none. For the AI, a push into a special cell
 * counts as much as a badly wounded target.
 */
#include "skills/ChargeActionController.h"

#include "skills/SkillStrike.h"

DESCRIBE(ChargeActionController) {
  type.Base<ActionController>();
  FIELDS(damageMultiplier, lifeUmbral1ForSkillAI, lifeUmbral2ForSkillAI);
}

void ChargeActionController::StartExecutingAction(Callback callback) {
  ActionController::StartExecutingAction(std::move(callback));
  AbstractFighter& me = *Executer;
  PlayActionAnim(false);
  me.OnAttackReceived.Add(this, &ChargeActionController::ExecuterStruck);
  me.ToggleSnapToDesiredPosition(true, QevGrid::GetPosition(me.GetPoint()));
  me.AnimationNotifier->RegistreSkillHitCallback(*this, [this] { Hit(); });
}

void ChargeActionController::Hit() {
  // The notification may come when the action is over or the target has died meanwhile; then no
  // damage is dealt.
  if (hasFinished_ || !Target || Target->IsDead()) return End();
  auto hit = MakeSkillHit(*Executer, *Target, int(Action->value));
  LandSkillHit(*hit, damageMultiplier, Executer->GetHitAnimation(*hit));
  // Exactly one side ends the action: the callback after a push, or this line when no push was
  // begun.
  if (!PushWithSkill(*this, hit, [this] { End(); })) End();
}

void ChargeActionController::EndAction() {
  if (!hasFinished_ && Executer) Executer->OnAttackReceived.Remove(this, &ChargeActionController::ExecuterStruck);
  ActionController::EndAction();
}

// Looks at the cells ahead one after the other, so 2 means those at distance 1 and 2. Places
// without a cell are passed over, and skill traps count as normal ground.
bool EndsBadly(const AbstractFighter& pushed, float yaw, int cells) {
  for (int way = 1; way <= cells; ++way) {
    QevGridCell* cell = pushed.MyGrid->GetCell(QevGrid::GetHexForwardPoint(yaw, pushed.GetPoint(), 0, float(way)));
    if (cell && cell->celltype != CellTypes::NORMAL && cell->celltype != CellTypes::TRAP_SKILL) return true;
  }
  return false;
}

int ChargeActionController::EvaluateWeightForAI(AbstractFighter& executer, AbstractFighter* target, AbstractFighter*,
                                                vec3, const ActiveSkillSO&, SkillAIEvaluationTrigger) const {
  if (!target) return AI_NEVER;
  float life = target->MyLifeModule->GetPercentage();
  if (life < 0.1f) return std::numeric_limits<int>::max();
  if (target->GetStatValue(StatType::PUSH_MULTIPLIER) <= 0.01f || !executer.CanAttackTo(*target)) return AI_NEVER;
  if (executer.IsBack(*target)) return AI_EVALUATION_MAX_WEIGHT;
  // The target is taken to fly along the line from the executer through it.
  float yaw = ToEuler(LookAlong(target->object->Position() - executer.object->Position())).y;
  if (EndsBadly(*target, yaw, 2) || life < lifeUmbral2ForSkillAI) return AI_EVALUATION_MAX_WEIGHT;
  // The comparison becomes the weight: 1 below the first threshold, otherwise 0.
  return life < lifeUmbral1ForSkillAI;
}

/*
 * Lands a blow from a standstill and shoves the target away. The user is held at the middle of its
 * cell while the clip plays, and the clip's hit calls Hit. The action then stays open until
 * PushAway reports that the shove is over, or closes at once if none began. A blow received
 * meanwhile also ends it, so several routes lead to End, and hasFinished_ keeps the later ones
 * from ending it again.
 */
#include "rules/fight/skills/ChargeActionController.h"

#include "rules/fight/TrapController.h"
#include "rules/fight/skills/SkillStrike.h"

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
  if (hasFinished_ || !Target || Target->IsDead()) return End();
  auto hit = MakeSkillHit(*Executer, *Target, int(Action->value));
  LandSkillHit(*hit, DamageShare(Action->value), Executer->GetHitAnimation(*hit));
  if (!PushAway(*this, hit, [this] { End(); })) End();
}

void ChargeActionController::EndAction() {
  if (!hasFinished_ && Executer) Executer->OnAttackReceived.Remove(this, &ChargeActionController::ExecuterStruck);
  ActionController::EndAction();
}

bool EndsBadly(const AbstractFighter& pusher, const AbstractFighter& pushed, float yaw, int cells) {
  for (int way = 1; way <= cells; ++way) {
    QevGridCell* cell = pushed.MyGrid->GetCell(QevGrid::GetHexForwardPoint(yaw, pushed.GetPoint(), 0, float(way)));
    // Another fighter's skill trap doesn't end the search: with two cells to check, such a trap in
    // the first still leaves the second to decide.
    if (!cell || cell->celltype == CellTypes::NORMAL) continue;
    auto* laid = dynamic_cast<SkillTrapController*>(cell->AssignedTrap.Get());
    if (!laid || laid->ExecuterId() == pusher.GetFighterId()) return true;
  }
  return false;
}

int ChargeActionController::EvaluateWeightForAI(const ConsideredUse& use) const {
  if (!use.target) return AI_NEVER;
  float life = use.target->MyLifeModule->GetPercentage();
  if (life < 0.1f) return std::numeric_limits<int>::max();
  if (use.target->GetStatValue(StatType::PUSH_MULTIPLIER) <= 0.01f || !use.executer.CanAttackTo(*use.target))
    return AI_NEVER;
  if (use.executer.IsBack(*use.target)) return AI_EVALUATION_MAX_WEIGHT;
  float yaw = ToEuler(LookAlong(use.target->object->Position() - use.executer.object->Position())).y;
  if (EndsBadly(use.executer, *use.target, yaw, 2) || life < lifeUmbral2ForSkillAI) return AI_EVALUATION_MAX_WEIGHT;
  // The comparison itself is the weight, 1 or 0. With the default thresholds a life of 0.15 has
  // already returned the maximum above, 0.4 gives 1 and 0.6 gives 0.
  return life < lifeUmbral1ForSkillAI;
}

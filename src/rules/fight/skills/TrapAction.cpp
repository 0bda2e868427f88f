/*
 * Carries out the skill that lays a trap, from the check of the cell to the last moment of the
 * clip. DoErrorsCheckBeforeApply stores the cell that StartExecutingAction faces and LaunchTrap
 * uses, so it has to run first. From then on the clip drives the work: each OnSkillHit calls
 * PutTrap, whose counter picks the next step. A blow to the executer ends the action early through
 * the same EndAction. Two more methods let the AI weigh the skill and predict where its target
 * will walk.
 */
#include "rules/fight/skills/TrapAction.h"

#include "engine/base/log.h"
#include "rules/fight/Arena.h"
#include "rules/fight/TrapController.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/skills/NewFighterAI.h"
#include "rules/fight/skills/SkillsManager.h"

DESCRIBE(TrapAction) {
  type.Base<ActionController>();
  FIELDS(m_trapPrefab, m_throwParticles, m_trapFallParticles, m_trapSound);
}

std::optional<HexCoord> TrapAction::GetValidPosition(const AbstractFighter& executer, vec3 position) {
  HexCoord point = HexCoord::AtPosition(position);
  QevGridCell* cell = executer.MyGrid->GetCell(point);
  // The cell is tested for null first, because the members after it can't be read without one.
  bool free = cell && cell->CanStay && !cell->OccupiedBy(!executer.IsPlayer(), nullptr) && !cell->IsAHidingTrap() &&
              !cell->IsATrap();
  return free ? std::optional(point) : std::nullopt;
}

std::string TrapAction::DoErrorsCheckBeforeApply() {
  auto point = GetValidPosition(*Executer, TargetPosition);
  // A failed check leaves the cell stored earlier as it was.
  if (point) targetPositionHexCoord_ = *point;
  return point ? "" : "SKILL_POSITION_ERROR";
}

void TrapAction::StartExecutingAction(Callback callback) {
  ActionController::StartExecutingAction(std::move(callback));
  AbstractFighter& me = *Executer;
  PlayActionAnim(false);
  me.AnimationNotifier->OnSkillHit.Add(this, &TrapAction::PutTrap);
  me.OnAttackReceived.Add(this, &TrapAction::ExecuterStruck);
  // Kept before the turn below, since PutTrap and EndAction need it to turn him back.
  originalForward_ = me.object->Forward();
  // At once: a slow turn lets his feet step, and the clip in which he lays the trap would never begin.
  me.FighterMovementRotation->LookAtPoint(QevGrid::GetPosition(targetPositionHexCoord_), true);
}

void TrapAction::PutTrap() {
  if (hasFinished_) return;
  AbstractFighter& me = *Executer;
  switch (animationEventCounter_++) {
    case 0:
      return weapon_.Hide(me, true);
    case 1:
      return LaunchTrap();
    case 2:
      me.FighterMovementRotation->LookAtPoint(me.object->Position() + originalForward_, false);
      return weapon_.Show();
    case 3:
      return EndAction();
  }
}

void TrapAction::LaunchTrap() {
  AbstractFighter& me = *Executer;
  auto* original = Assets::Template<SkillTrapController>(m_trapPrefab);
  // Without a template no trap is laid, but the later events still bring the weapon back and end
  // the action.
  if (!original) return Log::Error("[ERROR] No trap found in: {0}", m_trapPrefab);
  auto* skill = GetSkill();
  const DamageConditionEntry* condition = nullptr;
  // Only the first modifier for the executer's skill level goes to the trap; condition stays null
  // without a skill or with an empty list.
  if (skill)
    if (auto& modifiers = skill->GetDamageModifiers(SkillsManager::GetLevel(me, *skill)); !modifiers.empty())
      condition = &modifiers[0];
  SkillTrapController::InstanceTrap(*original, me, Action->value, condition, targetPositionHexCoord_, quat(1, 0, 0, 0));
  if (!m_throwParticles.empty()) CombatFeedback::Effect.Raise(m_throwParticles, RaisedHand(me, true));
  if (!me.IsPlayer()) return;  // the enemy's traps are hidden
  vec3 place = QevGrid::GetPosition(targetPositionHexCoord_);
  if (!m_trapFallParticles.empty()) CombatFeedback::Effect.Raise(m_trapFallParticles, place);
  if (!m_trapSound.empty()) CombatFeedback::SoundAt.Raise(m_trapSound, place);
}

void TrapAction::EndAction() {
  if (!hasFinished_ && Executer) {
    AbstractFighter& me = *Executer;
    me.AnimationNotifier->OnSkillHit.Remove(this, &TrapAction::PutTrap);
    me.OnAttackReceived.Remove(this, &TrapAction::ExecuterStruck);
    // Needed when a blow ends the action between the first and third events, while the weapon is
    // still hidden.
    weapon_.Show();
    me.FighterMovementRotation->LookAtPoint(me.object->Position() + originalForward_, true);
  }
  ActionController::EndAction();
}

int TrapAction::EvaluateWeightForAI(const ConsideredUse& use) const {
  return use.executer.MyArena->TurnsManager->IAmTheNext(use.target) ? AI_EVALUATION_MAX_WEIGHT : 1;
}

vec3 TrapAction::GetAISkillPositionForFloorSkills(const ConsideredUse& use, std::string& error) const {
  // The target's own AI is asked where it would go with its movement points and costs, and that
  // cell must then pass the same test as a thrown trap. On failure error is filled, and the zero
  // vector is no chosen place.
  auto choice =
      use.target->MyAI->GetTargetCell(use.target->GetConsumableStatPoints(StatType::MOVEMENT_POINTS),
                                      int(use.target->GetStatValue(StatType::NEAR_ENEMY_MOVEMENT_COST)),
                                      use.target->GetConsumableStatPoints(StatType::ATTACK_POINTS) == 0, false);
  auto point = GetValidPosition(use.executer, QevGrid::GetPosition(choice ? choice->selectedPoint : HexCoord()));
  if (point) return QevGrid::GetPosition(*point);
  error = "No valid position";
  return vec3(0);
}

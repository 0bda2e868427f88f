/*
 * Carries a fighter through the air to a cell and lets the variant strike there.
 * GetValidAttackPosition picks the landing cell both for the check beforehand and for the start.
 * The clip's movement start event sets goToCord, StepAction then moves the fighter by the clip's
 * curve until Land, and the clip's hit event calls HitAction if endsWithAttack is set. EndAction
 * takes back the subscriptions, the cell's reservation and AvoidTraps. The variants differ in whom
 * they hit, whether they wait for the struck to finish reacting, and how the AI weighs them.
 */
#include "rules/fight/skills/JumpBaseAction.h"

#include "engine/base/log.h"
#include "rules/fight/Arena.h"
#include "rules/fight/ReplayClock.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/skills/ChargeActionController.h"
#include "rules/fight/skills/NewFighterAI.h"
#include "rules/fight/skills/SkillsManager.h"

using HitClip = AbstractFighter::HIT_ANIMATIONS;

DESCRIBE(JumpBaseAction) {
  type.Base<ActionController>();
  FIELDS(minDistanceForDisplacement, endsWithAttack, m_avoidRotation);
}
DESCRIBE(AttackWithJumpNormal) { type.Base<JumpBaseAction>(); }
DESCRIBE(AreaAttackAction) {
  type.Base<JumpBaseAction>();
  FIELDS(damageMultiplier, actionValueIsPushCells, groundTargets);
}
DESCRIBE(JumpWithPushAction) {
  type.Base<JumpBaseAction>();
  FIELDS(damageMultiplier, m_thresold_01, m_thresold_02);
}
DESCRIBE(TeleportAction) { type.Base<JumpBaseAction>(); }

std::optional<HexCoord> JumpBaseAction::GetValidAttackPosition(const AbstractFighter& executer, const AbstractFighter*,
                                                               vec3 targetPosition) const {
  QevGrid& grid = *executer.MyGrid;
  HexCoord from = executer.GetPoint(), aimed = HexCoord::AtPosition(targetPosition);
  int distance = HexCoord::Distance(from, aimed);
  // Too near for a leap, so the fighter stays on its own cell. With a minDistanceForDisplacement
  // of 2, an aim at distance 1 gives back the starting cell.
  if (distance < 1 || distance < minDistanceForDisplacement) return from;
  auto usable = [&](HexCoord c, const AbstractFighter* ignored) {
    QevGridCell* cell = grid.GetCell(c);
    return cell && cell->IsAccessible(ignored) && cell->CanStay && !cell->IsATrap();
  };
  if (usable(aimed, nullptr)) return aimed;
  Arena::Fighters enemies;
  if (PrefersEnemies()) enemies = executer.MyArena->GetFightersThatCanBeAttacked(executer);
  if (enemies.size() == 1) enemies.clear();  // then the nearest cell is the best
  std::optional<HexCoord> best;
  std::pair<long, int> bestScore;
  for (HexCoord c : aimed.Neighbors(0)) {
    // The executer is ignored here, so its own cell can be chosen when it borders the aimed one.
    if (!usable(c, &executer)) continue;
    auto touched = std::count_if(enemies.begin(), enemies.end(),
                                 [&](auto* e) { return HexCoord::Distance(c, e->GetPoint()) == 1; });
    // Pairs compare by enemies touched first and by nearness second: (2, -3) beats (1, -1), and
    // (2, -1) beats both. On a tie the cell found first stays.
    std::pair<long, int> score(touched, -HexCoord::Distance(from, c));
    if (best && score <= bestScore) continue;
    best = c;
    bestScore = score;
  }
  return best;
}

std::string JumpBaseAction::DoErrorsCheckBeforeApply() {
  return GetValidAttackPosition(*Executer, Target, TargetPosition) ? "" : NO_SPACE_ERROR;
}

void JumpBaseAction::StartExecutingAction(Callback callback) {
  ActionController::StartExecutingAction(std::move(callback));
  AbstractFighter& me = *Executer;
  // Taken before the landing can fail, because EndAction hands this position to RestAfterSkill.
  originalPosition = me.object->Position();
  auto landing = GetValidAttackPosition(me, Target, TargetPosition);
  if (!landing) {  // the board has changed since the check
    Log::Warning("{0} finds no place to land any more", object->name);
    return EndAction();
  }
  validTargetPoint = *landing;
  TargetPosition = QevGrid::GetPosition(validTargetPoint);
  validTargetCell_ = me.MyGrid->GetCell(validTargetPoint);
  // A landing cell that isn't accessible is left unreserved; JumpWithPushAction, for one, aims at
  // the cell its target stands on.
  if (validTargetCell_->IsAccessible(&me)) validTargetCell_->Reserve(me);
  ticks_.Start(me, TargetPosition);
  if (endsWithAttack)
    me.AnimationNotifier->RegistreSkillHitCallback(*this, [this] {
      // The clip's event can arrive after the action was cut short, and then no blow may follow.
      if (hasFinished_) return;
      striking_ = true;
      HitAction();
    });
  if (validTargetPoint != me.GetPoint()) me.ToggleSnapToDesiredPosition(false);
  me.OnAttackReceived.Add(this, &JumpBaseAction::ExecuterStruck);
  me.MyLifeModule->OnKill.Add(this, &JumpBaseAction::ExecuterKilled);
  me.AnimationNotifier->OnSkillTickIncrease.Add(this, &JumpBaseAction::SkillTick);
  // A skill aimed at oneself has no enemy to face; StepAction then turns the fighter towards the
  // landing cell.
  if (Target != Executer) enemyToLookAt_ = Target;
  me.AvoidTraps = true;
  StartJumpAttack();
}

void JumpBaseAction::StartJumpAttack() {
  PlayActionAnim(false);
  Executer->AnimationNotifier->RegisterMovementStartCallback(*this, [this] {
    if (hasFinished_) return;
    // The flight is to last as long as the clip's stretch between its two movement events. It is
    // measured in the callback because the measurement reads the animator's current state.
    movementTime_ = Executer->AnimationNotifier->MeasureTimeBetweenTwoEventsInCurrentState("MovementStartEvent",
                                                                                           "MovementEndEvent");
    // Below the minimum distance this stays false, so StepAction does nothing and the clip plays
    // on the spot.
    goToCord = HexCoord::Distance(Executer->GetPoint(), validTargetPoint) >= minDistanceForDisplacement;
  });
}

void JumpBaseAction::SkillTick() { ReplayClock::IncrementTickCount("SkillTick"); }

void JumpBaseAction::StepAction() {
  if (!goToCord) return;
  AbstractFighter& me = *Executer;
  vec3 landing = QevGrid::GetPosition(validTargetPoint);
  vec3 look = (enemyToLookAt_ ? enemyToLookAt_->object->Position() : landing) - me.object->Position();
  look.y = 0;
  if (!m_avoidRotation && look != vec3(0))
    me.object->SetRotation(
        glm::slerp(me.object->Rotation(), LookAlong(look), std::min(1.0f, Step() * IN_AIR_ROTATION_SPEED)));
  float speed = me.MyAnimator->CurveAt("movementCurveControlled");
  // The curve may still be at 0 when the flight starts, so a value of 0 counts as its end once the
  // curve has been above 0.
  speedModifierPositive_ |= speed > 0;
  float done = std::clamp(timeCounter_, 0.0f, 1.0f);
  // Progress runs from 0 to 1. With a curve value of 1, a step of 0.1 and a movementTime_ of 0.5,
  // each step adds 0.2. The floor of 0.05 keeps a measured time of 0 from dividing by zero.
  if (timeCounter_ < 1) timeCounter_ += speed * Step() / std::max(0.05f, movementTime_);
  if (glm::distance(me.object->Position(), landing) < 0.25f || (speed <= 0 && speedModifierPositive_)) return Land();
  me.object->SetPosition(originalPosition + (landing - originalPosition) * done);
  ticks_.Count(me);
}

void JumpBaseAction::Land() {
  AbstractFighter& me = *Executer;
  // The flight may stop up to 0.25 short of the cell, or further off when the curve runs out, so
  // the fighter is put exactly on its place.
  me.object->SetPosition(QevGrid::GetPosition(validTargetPoint));
  goToCord = false;
  if (!m_avoidRotation && enemyToLookAt_)
    me.FighterMovementRotation->FixRotation(enemyToLookAt_->object->Position() - me.object->Position());
  // With a strike to come the action stays open, and the clip's hit event carries it on into
  // HitAction.
  if (!endsWithAttack) End();
}

void JumpBaseAction::ExecuterStruck(AbstractFighter*, AttackTypes, float) {
  if (CanBeInterrupted()) End();
}

void JumpBaseAction::EndAction() {
  if (!hasFinished_ && Executer) {
    AbstractFighter& me = *Executer;
    me.OnAttackReceived.Remove(this, &JumpBaseAction::ExecuterStruck);
    me.MyLifeModule->OnKill.Remove(this, &JumpBaseAction::ExecuterKilled);
    me.AnimationNotifier->OnSkillTickIncrease.Remove(this, &JumpBaseAction::SkillTick);
    if (validTargetCell_) validTargetCell_->CancelReserve(me);
    RestAfterSkill(me, HexCoord::AtPosition(originalPosition));
  }
  if (Executer) Executer->AvoidTraps = false;
  ActionController::EndAction();
}

void AttackWithJumpNormal::HitAction() {
  // The action is ended before the blow is dealt, so nothing waits for the target's reaction. A
  // target more than one cell away by now is missed.
  End();
  if (Target && !Target->IsDead() && HexCoord::Distance(Executer->GetPoint(), Target->GetPoint()) <= 1)
    LandSkillHit(*MakeSkillHit(*Executer, *Target), Action->value, HitClip::Front);
}

void AreaAttackAction::HitAction() {
  AbstractFighter& me = *Executer;
  // Collected before the first blow, because a strike can push enemies to other cells while the
  // neighbours are still being walked through. Each one is tested again before its blow, as an
  // earlier strike may have had consequences for it.
  std::vector<Ref<AbstractFighter>> around;
  for (HexCoord c : me.GetNeighbours())
    if (QevGridCell* cell = me.MyGrid->GetCell(c))
      if (AbstractFighter* enemy = cell->GetFighterIfAny(!me.IsPlayer(), nullptr, true)) around.push_back(enemy);
  for (auto& enemy : around)
    if (enemy && !enemy->IsDead()) Strike(*enemy);
  // Nobody has a reaction to wait for, so the action ends here; otherwise the last ReactionEnded
  // ends it.
  if (expectedReactions_ == 0) End();
}

void AreaAttackAction::Strike(AbstractFighter& enemy) {
  AbstractFighter& me = *Executer;
  int push = actionValueIsPushCells ? int(Action->value) : 0;
  auto hit = MakeSkillHit(me, enemy, push);
  if (enemy.FighterMovementRotation) enemy.FighterMovementRotation->LookAtPoint(TargetPosition, true);
  LandSkillHit(*hit, DamageShare(Action->value), me.GetHitAnimation(enemy, AttackTypes::SKILL, push));
  // Banners and the dead take the damage but are neither pushed nor grounded, so they add nothing
  // to expectedReactions_.
  if (enemy.m_isBanner || enemy.IsDead()) return;
  if (actionValueIsPushCells) {
    // Counted before PushAway, so that a callback raised during the call finds its reaction in the
    // count. If the push is refused, the count is taken back.
    ++expectedReactions_;
    if (!PushAway(*this, hit, [this] { ReactionEnded(); })) --expectedReactions_;
  } else if (groundTargets) {
    if (MyArena->TurnsManager->Interrupted) BreakNextStep(enemy);
    // One who already lies on the ground isn't grounded again, and no callback is awaited for him.
    if (enemy.IsGrounded()) return;
    enemy.ChangeStatusToGround();
    ++expectedReactions_;
    enemy.AnimationNotifier->RegistreHitGroundCallback(*this, [this] { ReactionEnded(); });
  }
}

void AreaAttackAction::ReactionEnded() {
  if (--expectedReactions_ == 0) End();
}

int AreaAttackAction::EvaluateWeightForAI(const ConsideredUse& use) const {
  auto landing = GetValidAttackPosition(use.executer, use.target, use.position);
  if (!landing) return AI_NEVER;
  int count = 0;
  for (HexCoord c : landing->Neighbors(0)) {
    QevGridCell* cell = use.executer.MyGrid->GetCell(c);
    AbstractFighter* enemy = cell ? cell->GetFighterIfAny(!use.executer.IsPlayer(), nullptr, false) : nullptr;
    // When the value means push cells, an enemy with a push multiplier of 0 counts only if its
    // life is below a tenth.
    if (enemy && (!actionValueIsPushCells || enemy->GetStatValue(StatType::PUSH_MULTIPLIER) != 0 ||
                  enemy->MyLifeModule->GetPercentage() < 0.1f))
      ++count;
  }
  if (count != 2) return count > 2 ? AI_EVALUATION_MAX_WEIGHT : 0;  // one enemy is worth a blow, not a leap
  // Three enemies around the landing cell earn the maximum at once. Two earn it if the other
  // side's list holds just two fighters, and 1 otherwise.
  bool all = use.executer.MyArena->GetFighters(!use.executer.IsPlayer(), nullptr, false, true).size() == 2;
  return all ? AI_EVALUATION_MAX_WEIGHT : 1;
}

std::optional<HexCoord> JumpWithPushAction::GetValidAttackPosition(const AbstractFighter&,
                                                                   const AbstractFighter* target,
                                                                   vec3 targetPosition) const {
  // The landing cell is the target's own, without a test for access, since HitAction is to push
  // the target off it.
  return target ? target->GetPoint() : HexCoord::AtPosition(targetPosition);
}
// Whoever can't be moved leaves no room to land. One who lies on the ground only takes the blow.
bool JumpWithPushAction::CanBeMoved(const AbstractFighter& target, float cells) {
  // A multiplier of 0.5 with 2 cells gives 1 and passes; with 1 cell it gives 0.5 and fails.
  return target.GetStatValue(StatType::PUSH_MULTIPLIER) * cells >= 1;
}
std::string JumpWithPushAction::DoErrorsCheckBeforeApply() {
  return CanBeMoved(*Target, Action->value) ? "" : NO_SPACE_ERROR;
}
void JumpWithPushAction::StartExecutingAction(Callback callback) {
  // Switched on before the base start, which can end the action at once when there is no landing;
  // EndAction then has the last word and switches it off.
  Executer->SkillToggleRootMotionRotation(true);
  JumpBaseAction::StartExecutingAction(std::move(callback));
}
void JumpWithPushAction::EndAction() {
  JumpBaseAction::EndAction();
  if (Executer) Executer->SkillToggleRootMotionRotation(false);
}
void JumpWithPushAction::HitAction() {
  AbstractFighter &me = *Executer, &target = *Target;
  if (target.IsDead() || HexCoord::Distance(me.GetPoint(), target.GetPoint()) > 1) return End();
  auto hit = MakeSkillHit(me, target, int(Action->value));
  LandSkillHit(*hit, DamageShare(Action->value), me.GetHitAnimation(*hit));
  // His clip has turned him around in the air, towards where the other one flies.
  me.SkillToggleRootMotionRotation(false);
  me.FighterMovementRotation->LookAtPoint(originalPosition, true);
  if (target.IsDead()) return End();
  if (hit->pushedCells < 1) {
    me.object->SetPosition(originalPosition);  // two can't stand on one cell
    me.FighterMovementRotation->LookAtPoint(target.object->Position(), true);
    return End();
  }
  HexCoord end = me.MyGrid->GetValidTargetPointInStraightOrPerpendicularLine(
      HexCoord::AtPosition(originalPosition), target, hit->targetHexPoint, hit->pushedCells, 0);
  target.FighterMovementRotation->LookAtPoint(originalPosition, true);
  // GetBack is read after the turn towards the jumper's start, so this second turn leaves the
  // target facing away from it.
  target.FighterMovementRotation->LookAtPoint(QevGrid::GetPosition(target.GetBack()), true);
  // Registered before the push begins, so that its end can't be missed. The action lasts until the
  // target leaves pushedState.
  target.Fsm->OnceOutOf({&target.pushedState}, *this, [this] { End(); });
  target.ChangeStateToPush(hit, end, 0, true);
}
int JumpWithPushAction::EvaluateWeightForAI(const ConsideredUse& use) const {
  float push = use.skill.GetAcion(SkillsManager::GetLevel(use.executer, use.skill))->value;
  float life = use.executer.MyLifeModule->GetPercentage();
  // Each life threshold that is undercut adds 1, and IsBack being false costs 1. With a life of
  // 0.2 and thresholds of 0.5 and 0.3, that makes -1 + 1 + 1 = 1 before EndsBadly is added.
  int weight = (use.executer.IsBack(*use.target) ? 0 : -1) + (life < m_thresold_01) + (life < m_thresold_02);
  float yaw = ToEuler(LookAlong(use.executer.object->Position() - use.target->object->Position())).y;
  weight += EndsBadly(use.executer, *use.target, yaw, int(push));
  return std::min<int>(weight, AI_EVALUATION_MAX_WEIGHT);
}

std::string TeleportAction::DoErrorsCheckBeforeApply() {
  auto landing = GetValidAttackPosition(*Executer, Target, TargetPosition);
  // The search may answer with the executer's own cell, which serves a blow on the spot but is no
  // destination for a teleport.
  return landing && *landing != Executer->GetPoint() ? "" : NO_SPACE_ERROR;
}
void TeleportAction::EndAction() {
  // Done before the base class ends the action, while hasFinished_ still tells the first call from
  // a repeated one.
  if (!hasFinished_ && Executer)
    if (AbstractFighter* nearest = Executer->MyGrid->GetNearestEnemy(*Executer))
      Executer->FighterMovementRotation->LookAtPoint(QevGrid::GetPosition(nearest->GetPoint()), true);
  JumpBaseAction::EndAction();
}
int TeleportAction::EvaluateWeightForAI(const ConsideredUse& use) const {
  return HexCoord::AtPosition(use.position) == use.executer.GetPoint() ? AI_NEVER : 0;
}

// The answer has three values: true to get away, false to approach, and none to leave the skill
// unused, with the reason in error.
std::optional<bool> TeleportAction::WantsToFlee(AbstractFighter& executer, std::string& error) {
  TurnsManager& turns = *executer.MyArena->TurnsManager;
  if (executer.IsMyTurn()) {
    bool isSpent = executer.GetConsumableStatPoints(StatType::ATTACK_POINTS) == 0;
    if (!executer.IsIn(executer.fleeState)) return isSpent;
    const AIWeightsTableSO* weights = executer.MyAI->fleeWeightsTable;
    if (weights && weights->distanceToEnemy <= 0) return true;
    if (!isSpent) return false;
    error = "Whoever keeps near the enemy, and can't strike any more, stays where he is";
    return std::nullopt;
  }
  // Outside the executer's own turn, the skill is considered just while a fighter of the other
  // side is the StepTarget.
  if (!turns.StepTarget || turns.StepTarget->IsPlayer() == executer.IsPlayer()) {
    error = "We don't want to use Teleport skill in an ally turn";
    return std::nullopt;
  }
  if (AbstractFighter* enemy = executer.MyGrid->GetNearestEnemy(executer); enemy && enemy->MyAI) {
    // The nearest enemy's own AI is asked which cell it would choose with its movement points. If
    // that cell is at distance 2 from the executer and the enemy's range is 2, it is time to flee;
    // at distance 3 it isn't.
    auto choice =
        enemy->MyAI->GetTargetCell(int(enemy->GetStatValue(StatType::MOVEMENT_POINTS)),
                                   int(enemy->GetStatValue(StatType::NEAR_ENEMY_MOVEMENT_COST)), false, false);
    int range = int(enemy->GetStatValue(StatType::ATTACK_RANGE));
    if (choice && HexCoord::Distance(choice->selectedPoint, executer.GetPoint()) <= range) return true;
  }
  error = "No enemy can reach this _executer, no need to use tis skill to flee.";
  return std::nullopt;
}

vec3 TeleportAction::GetAISkillPositionForFloorSkills(const ConsideredUse& use, std::string& error) const {
  auto flees = WantsToFlee(use.executer, error);
  if (!flees) return vec3(0);
  // An area of 5 gives a reach of 4 cells.
  int reach = int(use.skill.GetArea(SkillsManager::GetLevel(use.executer, use.skill))) - 1;
  std::optional<HexCoord> aim;
  // To approach, the cell behind an enemy is preferred. The first enemy in the list with a free,
  // normal cell within reach is taken, not the nearest one.
  if (!*flees)
    for (AbstractFighter* enemy : use.executer.MyArena->GetFighters(!use.executer.IsPlayer())) {
      QevGridCell* behind = use.executer.MyGrid->GetCell(enemy->GetBack());
      if (!behind || !behind->IsAccessible(nullptr) || behind->celltype != CellTypes::NORMAL) continue;
      if (HexCoord::Distance(behind->hexCoord, use.executer.GetPoint()) > reach) continue;
      aim = behind->hexCoord;
      break;
    }
  // Reached when fleeing, or when no enemy's back could be used; the AI's own choice of cell then
  // decides.
  if (!aim)
    if (auto choice = use.executer.MyAI->GetTargetCell(
            reach, *flees ? 1 : int(use.executer.GetConsumableStatPoints(StatType::MOVEMENT_POINTS)), *flees, *flees)) {
      aim = choice->selectedPoint;
      int range = int(use.executer.GetStatValue(StatType::ATTACK_RANGE));
      if (!*flees &&
          !use.executer.MyGrid->InAttackRange(*aim, range, use.executer.IsPlayer(), true, &use.executer).empty())
        error = "No need to use this skills because i can reach an enemy by walk";
    }
  if (!aim)
    error = "No cell found to jump to";
  else if (HexCoord::Distance(*aim, use.executer.GetPoint()) <= 1)
    error = "Discarting this use.skill because the position is very near";
  // The caller must pass error in empty: a text left in it turns the result into vec3(0), even
  // when a cell was found.
  return error.empty() ? QevGrid::GetPosition(*aim) : vec3(0);
}

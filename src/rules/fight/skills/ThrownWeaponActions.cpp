/*
 * Runs weapons that fly from the hand and come back: a shared base, a hammer and a chakram.
 * ThrowWithClip registers a callback that hides the held weapon, makes a flying copy and passes it
 * to the derived Throw; the copy's own callbacks then report hits and the return. The catch leads
 * through EndAfterCatch to EndAction, which restores the clip's speed and the held weapon. The
 * flight time sets the speed of the clip, so it has to be known before MatchClipTo. The hammer
 * turns into a plain melee hit when its target is adjacent.
 */
#include "rules/fight/skills/ThrownWeaponActions.h"

#include "engine/base/log.h"
#include "engine/render/model_view.h"
#include "engine/render/particle_view.h"
#include "engine/world/world.h"
#include "rules/fight/Arena.h"
#include "rules/fight/ThrowableChakram.h"
#include "rules/fight/ThrowableHammer.h"
#include "rules/fight/hex/HexKit.h"
#include "rules/fight/skills/HitActionController.h"
#include "rules/fight/skills/SkillFeedback.h"
#include "rules/fight/skills/SkillStrike.h"
#include "rules/fight/skills/SkillsManager.h"

DESCRIBE(ReturningWeaponAction) {
  type.Base<ActionController>();
  FIELDS(thrownTemplate, m_referenceTimeFlying, m_throwSound, m_hitSound, m_grabSound);
}
DESCRIBE(HammerThrowActionController) {
  type.Base<ReturningWeaponAction>();
  FIELDS(m_minTimeFlying, m_maxTimeFlying, m_healthUmbralForAIWhenOneEnemy, m_lightningParticles);
}
DESCRIBE(ChakramActionController) {
  type.Base<ReturningWeaponAction>();
  FIELDS(m_maxTargetsLimit, m_damageReductionAfterFirstHit, m_minFlyingTime, m_maxFlyingTime,
         m_referenceDistanceInMeters, m_enemyHealthUmbralForAI, m_chakramReturnGrabParticles);
}

void ReturningWeaponAction::StartExecutingAction(Callback callback) {
  ActionController::StartExecutingAction(std::move(callback));
  Executer->MyLifeModule->OnKill.Add(this, &ReturningWeaponAction::ExecuterKilled);
}

void ReturningWeaponAction::ThrowWithClip() {
  Executer->AnimationNotifier->RegistreSkillHitCallback(*this, [this] {
    if (hasFinished_) return;
    Object* original = Assets::Template(thrownTemplate);
    if (!original) {
      Log::Error("[ERROR] No throwable object found in: {0}", thrownTemplate);
      return EndAction();
    }
    held_.Hide(*Executer, IsInLeftHand());
    copy_ = World::Get().Instantiate(*original, Hand(), Executer->object->Rotation());
    held_.GiveLooksTo(*copy_);
    Throw(*copy_);
    PlayAtHand(m_throwSound);
  });
}

void ReturningWeaponAction::PlayAtHand(const std::string& sound) const {
  if (!sound.empty()) CombatFeedback::SoundAt.Raise(sound, Hand());
}

void ReturningWeaponAction::MatchClipTo(float flyingTime) {
  // A reference of 1 second and a flight of 0.5 give 2, so the clip runs at double speed.
  // flyingTime must not be 0.
  Executer->MyAnimator->SetFloat("skillSpeedMod", m_referenceTimeFlying / flyingTime);
}

void ReturningWeaponAction::Strike(AbstractFighter& enemy, float share) {
  StrikeFromAfar(*Executer, enemy, share);
  PlayAtHand(m_hitSound);
}

// The trail that it has drawn fades behind it.
void ReturningWeaponAction::PutCopyAway() {
  if (!copy_) return;
  auto* trail = copy_->GetInChildren<ParticleView>();
  if (trail) trail->Stop();
  // Only the models vanish at once; the object stays for as long as its particles can live.
  // Clearing copy_ makes a second call do nothing, as when TakeBack runs at the chakram's catch
  // and again in EndAction.
  for (ModelView* model : copy_->GetAllInChildren<ModelView>()) model->SetEnabled(false);
  copy_->Destroy(trail ? trail->LongestLife() : 0);
  copy_ = nullptr;
}

void ReturningWeaponAction::TakeBack() {
  held_.Show();
  PutCopyAway();
}

void ReturningWeaponAction::EndAfterCatch(float seconds) {
  PlayAtHand(m_grabSound);
  After(seconds, [this] { End(); });
}

void ReturningWeaponAction::EndAction() {
  // Done on the first call only, and before the base call marks the action as finished.
  if (!hasFinished_ && Executer) {
    Executer->MyLifeModule->OnKill.Remove(this, &ReturningWeaponAction::ExecuterKilled);
    Executer->MyAnimator->SetFloat("skillSpeedMod", 1);
    TakeBack();
  }
  ActionController::EndAction();
}

void HammerThrowActionController::StartExecutingAction(Callback callback) {
  ReturningWeaponAction::StartExecutingAction(std::move(callback));
  MyArena->OnLastDeathState.Add(this, &HammerThrowActionController::LastDeath);
  float distance = glm::distance(Executer->object->Position(), Target->object->Position());
  // Has to be set before PlayActionAnim, which reads it. With the defaults a distance of 8 gives 8
  // / 16 = 0.5 and so 0.75 seconds; beyond 16 it stays at 1.
  flyingTime_ = glm::mix(m_minTimeFlying, m_maxTimeFlying, std::min(1.0f, distance / REFERENCE_DISTANCE));
  PlayActionAnim(false);
}

void HammerThrowActionController::PlayActionAnim(bool playDefault) {
  if (HexCoord::Distance(Executer->GetPoint(), Target->GetPoint()) > 1) {
    MatchClipTo(flyingTime_);
    // Registered before the clip starts, so that its hit moment finds the callback.
    ThrowWithClip();
    return ReturningWeaponAction::PlayActionAnim(playDefault);
  }
  meleeAttackAction_ = CreateNewActionController<HitActionController>(Executer->fightingState.defaultHitAction, 0,
                                                                      *Executer, Target, vec3(0));
  if (!meleeAttackAction_) return End();
  meleeAttackAction_->StartExecutingAction([this, self = Ref(this)] {
    // self tells whether the action still exists when the melee hit reports back.
    if (!self || hasFinished_) return;
    if (Target) EnemyHitCallback(*Target);
    if (!hasFinished_) After(0.35f, [this] { End(); });  // nothing flew that could be caught
  });
}

void HammerThrowActionController::Throw(Object& copy) {
  float height = flyingTime_ == m_minTimeFlying ? 0 : RETURN_HEIGHT;
  auto& hammer = *copy.Get<ThrowableHammer>();
  auto back = [this, self = Ref(this), &hammer](vec3, bool finalPosition) {
    // Tested before hammer is touched, since ending the action gives the copy up for destruction.
    // The held weapon is shown again only in EndAction, 0.35 seconds after the catch.
    if (!self || hasFinished_ || !finalPosition) return;
    hammer.RotateToIdentity();
    EndAfterCatch(0.35f);
  };
  auto hit = [this, self = Ref(this)](AbstractFighter& enemy) {
    if (self && !hasFinished_) EnemyHitCallback(enemy);
  };
  hammer.Throw(*Executer, Target->object->Position() + vec3(0, 2, 0), Hand(), flyingTime_, height, back, hit);
}

void HammerThrowActionController::EnemyHitCallback(AbstractFighter& enemy) {
  // An enemy in the air isn't noted, so a later contact on the ground can still strike it. Others
  // are noted before the strike, so a repeated report passes them by.
  if (enemy.object->Position().y > 0.5f || std::ranges::count(attackedEnemies_, &enemy)) return;
  attackedEnemies_.push_back(&enemy);
  EmitAt(m_lightningParticles, enemy);
  Strike(enemy, Action->value);
}

void HammerThrowActionController::EndAction() {
  if (hasFinished_) return;
  if (MyArena) MyArena->OnLastDeathState.Remove(this, &HammerThrowActionController::LastDeath);
  if (meleeAttackAction_ && !meleeAttackAction_->HasFinished()) {
    // The callback goes first, so that cancelling the melee hit can't lead to EnemyHitCallback.
    meleeAttackAction_->ClearCallback();
    meleeAttackAction_->CancelAction();
  }
  ReturningWeaponAction::EndAction();
}

int HammerThrowActionController::EvaluateWeightForAI(const ConsideredUse& use) const {
  // Another enemy on the line to the target gives the top weight; otherwise it is 1 for a target
  // below the health threshold, and 0 for the rest.
  for (HexCoord c : HexKit::Line(use.executer.GetPoint(), use.target->GetPoint(), true))
    if (QevGridCell* cell = use.executer.MyGrid->GetCell(c))
      if (cell->GetFighterIfAny(!use.executer.IsPlayer(), use.target, false)) return AI_EVALUATION_MAX_WEIGHT;
  return use.target->MyLifeModule->GetPercentage() < m_healthUmbralForAIWhenOneEnemy;
}

void ChakramActionController::StartExecutingAction(Callback callback) {
  ReturningWeaponAction::StartExecutingAction(std::move(callback));
  // The stops are fixed now, but who stands there is looked up again on arrival.
  enemiesPositions_ = GetChakramTargetPositionsOrderedByDistance();
  canBeInterrupted_ = true;
  ThrowWithClip();
  PlayActionAnim(false);
}

std::vector<vec3> ChakramActionController::GetChakramTargetPositionsOrderedByDistance() const {
  auto* skill = GetSkill();
  int area = skill ? int(skill->GetArea(SkillsManager::GetLevel(*Executer, *skill))) : 0;
  auto others = EnemiesWithin(*Executer, area);
  std::erase(others, Target.Get());
  vec3 from = Target->object->Position();
  std::ranges::stable_sort(others, {},
                           [from](AbstractFighter* f) { return glm::distance(f->object->Position(), from); });
  // The target isn't part of the limit and goes in front afterwards: a limit of 10 allows 11
  // stops.
  if (int(others.size()) > m_maxTargetsLimit) others.resize(size_t(std::max(0, m_maxTargetsLimit)));
  others.insert(others.begin(), Target);
  std::vector<vec3> positions;
  for (AbstractFighter* f : others) positions.push_back(QevGrid::GetPosition(f->GetPoint()) + vec3(0, 1.5f, 0));
  return positions;
}

void ChakramActionController::Throw(Object& copy) {
  auto& chakram = *copy.Get<ThrowableChakram>();
  float length = 0;
  chakram.CalculateFlyingSectionDistances(enemiesPositions_, Hand(), length);
  // With the defaults a path of 6 takes 0.6 seconds, one of 2 is raised from 0.2 to 0.4, and one
  // of 25 is cut to 1.
  float time =
      std::clamp(length * m_referenceTimeFlying / m_referenceDistanceInMeters, m_minFlyingTime, m_maxFlyingTime);
  MatchClipTo(time);
  canBeInterrupted_ = false;
  chakram.Throw(enemiesPositions_, Hand(), time, [this, self = Ref(this)](vec3 position, int index, bool isBack) {
    if (self && !hasFinished_) ChakramPositionReachedCallback(position, index, isBack);
  });
}

void ChakramActionController::ChakramPositionReachedCallback(vec3 position, int positionIndex, bool finalPosition) {
  if (finalPosition) {
    // Unlike the hammer, the chakram is back in the hand at once, before the short wait.
    TakeBack();
    if (!m_chakramReturnGrabParticles.empty()) CombatFeedback::Effect.Raise(m_chakramReturnGrabParticles, position);
    return EndAfterCatch(0.2f);
  }
  QevGridCell* cell = Executer->MyGrid->GetCell(position);
  AbstractFighter* enemy = cell ? cell->GetFighterIfAny(!Executer->IsPlayer(), nullptr, false) : nullptr;
  // The reduction doesn't build up: every stop from index 2 on gets the same factor, so with the
  // default 0.75 a value of 2 gives 1.5 there.
  if (enemy) Strike(*enemy, Action->value * (positionIndex >= 2 ? m_damageReductionAfterFirstHit : 1));
}

int ChakramActionController::EvaluateWeightForAI(const ConsideredUse& use) const {
  auto near =
      EnemiesWithin(use.executer, int(use.skill.GetArea(SkillsManager::GetLevel(use.executer, use.skill))), true);
  if (near.empty()) return AI_NEVER;
  // At the default threshold of 0 nobody counts as weak, so the top weight then needs three
  // enemies.
  bool weak =
      std::ranges::any_of(near, [&](auto* f) { return f->MyLifeModule->GetPercentage() < m_enemyHealthUmbralForAI; });
  return near.size() >= 3 || weak ? AI_EVALUATION_MAX_WEIGHT : 1;
}

/*
 * Runs traps that lie on a grid cell and harm fighters, either always on or switched on and off by
 * a count of calls to Cycle. OnFrame notices bodies coming within the radius and hands each to
 * BodyEntered, while GladiatorEnteredTrap deals the damage. The skill trap overrides both: it can
 * spare its own side, and it springs once and then removes itself. The cell's type and assigned
 * trap have to follow the trap's state, which is what ConfigureMyHex is for.
 */
#include "rules/fight/TrapController.h"

#include "engine/world/world.h"
#include "rules/fight/AbstractFighter.h"
#include "rules/fight/Arena.h"
#include "rules/fight/TurnsManager.h"

DESCRIBE(TrapController) {
  type.Base<Component>();
  FIELDS(particleOnEnable, trapEnabledSound, trapDisableSound, alwaysEnabled, trapType, timeOn, timeOff, startDelay,
         damageCondition, damageModifier, useEndInBorderForPositioning, radius);
  type.Operation("GladiatorEnteredTrap", &TrapController::SpringOnWhoStandsThere);
}
DESCRIBE(SkillTrapController) {
  type.Base<TrapController>();
  FIELDS(m_hideForEnemies, m_fireFriend, m_interruptEnemyStep, m_instanciateParticles,
         m_particlesWhenShowTrapToEnemies);
}

void TrapController::OnEnable() {
  TurnsManager::OnTurnStepPreStarts.Add(this, &TrapController::StepPreStarts);
  AbstractFighter::OnKilled.Add(this, &TrapController::FighterKilled);
}
void TrapController::OnDisable() {
  TurnsManager::OnTurnStepPreStarts.Remove(this, &TrapController::StepPreStarts);
  AbstractFighter::OnKilled.Remove(this, &TrapController::FighterKilled);
}

void TrapController::OnStart() {
  auto* grid = World::Get().Find<QevGrid>();
  MyArena = grid->MyArena;
  cell_ = grid->GetCell(object->Position());
  // Called directly because Toggle does nothing for a trap that is always on.
  ConfigureMyHex(alwaysEnabled);
  trapEnabled_ = alwaysEnabled;
  Cycle();
}

// Switching on claims the cell even from another trap; switching off resets it only if this trap
// or none is assigned there.
void TrapController::ConfigureMyHex(bool enabled) {
  if (!cell_ || (!enabled && cell_->AssignedTrap && cell_->AssignedTrap != this)) return;  // another lies there by now
  cell_->ConfigureCellAsType(enabled ? trapType : CellTypes::NORMAL, enabled ? this : nullptr);
}

void TrapController::Cycle() {
  if (stopped_ || !cell_) return;
  // Counts before the early returns, so waiting calls add up too.
  int counted = turnCounter_++;
  if (firstTime_ && counted < startDelay) return;
  // A trap doesn't come on under somebody. The count goes on meanwhile, so once the time is up it
  // comes on at the first call that finds the cell free.
  if (wantsOn_ && (cell_->OccupiedBy(true, nullptr) || cell_->OccupiedBy(false, nullptr))) return;
  if (firstTime_) {
    Toggle(true);
    firstTime_ = wantsOn_ = false;
    turnCounter_ = 0;
  } else if (wantsOn_) {
    if (turnCounter_ > timeOff) {
      Toggle(true);
      turnCounter_ = 0;
      wantsOn_ = false;
    }
    return;
  }
  // With timeOn 2 the count reads 1, 2, 3 and the trap goes off at the third call after coming on.
  // A timeOff of 0 leaves it on for good.
  if (turnCounter_ > timeOn && timeOff > 0) {
    turnCounter_ = 0;
    Toggle(false);
    wantsOn_ = true;
  }
}

void TrapController::Toggle(bool on) {
  // Refuses while anybody is within the radius, so the trap doesn't change state under a body.
  if (alwaysEnabled || !inside_.empty()) return;
  if (on) CombatFeedback::Effect.Raise(particleOnEnable, object->Position());
  CombatFeedback::SoundAt.Raise(on ? trapEnabledSound : trapDisableSound, object->Position());
  if (Animator* animator = Get<Animator>()) animator->SetBool("Enabled", on);
  trapEnabled_ = on;
  ConfigureMyHex(on);
}

// Whoever comes close enough touches the trap, walking, pushed or flying.
void TrapController::OnFrame() {
  // A stopped trap that is still on keeps noticing bodies.
  if (stopped_ && !trapEnabled_) return;
  // Forgetting those who left makes their return a new touch, while somebody who stays inside
  // touches the trap only once.
  std::erase_if(inside_, [&](auto& f) {
    return !f || !f->object->IsActive() || glm::distance(f->object->Position(), object->Position()) > radius;
  });
  for (AbstractFighter* f : MyArena->GetFighters()) {
    if (f->IsDead() || glm::distance(f->object->Position(), object->Position()) > radius) continue;
    if (std::find(inside_.begin(), inside_.end(), f) != inside_.end()) continue;
    inside_.push_back(*f);
    BodyEntered(*f);
  }
}

void TrapController::BodyEntered(AbstractFighter& who) {
  if (alwaysEnabled) {
    // Passes nobody, so the victim is whoever occupies the cell, not necessarily the body that
    // came within the radius. A switched trap only plays its animation here.
    GladiatorEnteredTrap(nullptr);
  } else if (trapEnabled_) {
    if (Animator* animator = Get<Animator>()) animator->SetTrigger("Hit");
  }
}

AbstractFighter* TrapController::GladiatorEnteredTrap(AbstractFighter* who) {
  if (!cell_) return nullptr;
  // With no fighter given, the player's side is looked up before the enemies.
  if (!who) who = cell_->GetFighterIfAny(true, nullptr, false);
  if (!who) who = cell_->GetFighterIfAny(false, nullptr, false);
  // One who avoids traps is returned unhurt, so a result doesn't prove that damage was dealt.
  if (!who || who->AvoidTraps) return who;
  if (Animator* animator = Get<Animator>()) animator->SetTrigger("Toggle");
  CombatFeedback::Effect.Raise(particleOnEnable, object->Position());
  CombatFeedback::SoundAt.Raise(trapEnabledSound, object->Position());
  who->ApplyTrapDamage(GetDamage(), damageCondition ? &*damageCondition : nullptr, false, AttackTypes::TRAP,
                       cell_->celltype);
  return who;
}

// A reference health of 200 and a modifier of 0.25 give 50 damage.
float TrapController::GetDamage() const { return MyArena->ReferenceHealth * damageModifier; }

void TrapController::FighterKilled(AbstractFighter& who) {
  // A death on this cell freezes the trap in its present state; it isn't switched off.
  if (cell_ && who.GetPoint() == cell_->hexCoord) StopAndHideTrap(false);
}

void TrapController::StopAndHideTrap(bool hide) {
  stopped_ = true;
  if (!hide) return;
  // Has to come before Toggle, which refuses while the list holds anybody.
  inside_.clear();
  Toggle(false);
  trapEnabled_ = false;  // also one that is always on
}

SkillTrapController* SkillTrapController::InstanceTrap(const SkillTrapController& original,
                                                       const AbstractFighter& executer, float damageModifier,
                                                       const DamageConditionEntry* condition, HexCoord point,
                                                       quat rotation) {
  Object& made = World::Get().Instantiate(*original.object, QevGrid::GetPosition(point), rotation);
  auto* trap = made.Get<SkillTrapController>();
  trap->isPlayer_ = executer.IsPlayer();
  trap->executerId_ = executer.GetFighterId();
  trap->damageModifier = damageModifier;
  if (condition) trap->damageCondition = *condition;
  // The player sees his own traps at once; an enemy's stays unseen if it is of the hidden kind.
  // Effect and sound below are for the player's traps alone, even when an enemy's is visible.
  trap->ShowMesh(trap->isPlayer_ || !trap->m_hideForEnemies);
  if (trap->isPlayer_) {
    CombatFeedback::Effect.Raise(trap->m_instanciateParticles, made.Position());
    CombatFeedback::SoundAt.Raise(trap->trapEnabledSound, made.Position());
  }
  return trap;
}

void SkillTrapController::ShowMesh(bool on) {
  if (Object* mesh = object->Find("Mesh")) mesh->SetActive(on);
}

void SkillTrapController::BodyEntered(AbstractFighter& who) {
  // With friendly fire, or when the trap is switched, the common handling applies. Otherwise only
  // a fighter of the other side springs it, and he himself is passed on as the victim.
  if (m_fireFriend || !alwaysEnabled) return TrapController::BodyEntered(who);
  if (who.IsPlayer() != isPlayer_) GladiatorEnteredTrap(&who);
}

AbstractFighter* SkillTrapController::GladiatorEnteredTrap(AbstractFighter* who) {
  // Marked before anything else, so later touches during the delay before destruction do nothing.
  if (std::exchange(sprung_, true)) return nullptr;  // what is left of it lies there for a moment
  if (m_hideForEnemies && !detected_) {
    CombatFeedback::Effect.Raise(m_particlesWhenShowTrapToEnemies, object->Position());
    detected_ = true;
    ShowMesh(true);
  }
  AbstractFighter* hit = nullptr;
  // Outside combat the trap is still revealed and used up, but hurts nobody.
  if (MyArena->IsInCombat()) {
    hit = TrapController::GladiatorEnteredTrap(who);
    // AvoidTraps is tested again because the base method also returns a fighter it spared; his
    // step must not be cut short.
    if (hit && !hit->IsDead() && m_interruptEnemyStep && !hit->DodgeTrap() && !hit->AvoidTraps) {
      hit->EndStep();
      CombatFeedback::ShowInterrumptedLabel.Raise(*hit->object);
    }
  }
  // Counts as a use even if nobody was hit.
  if (damageCondition) damageCondition->IncreasesUses();
  DestroyTrap();
  return hit;
}

void SkillTrapController::DestroyTrap() {
  // Frees the cell at once, without Toggle, which would ignore a trap that is always on. Stopping
  // it next keeps Cycle from claiming the cell again while the object waits to be destroyed.
  ConfigureMyHex(false);
  StopAndHideTrap(false);
  object->Destroy(TIME_TO_DESTROY_TRAP);
}

/*
 * Keeps a fighter's life between 0 and its capped maximum and announces changes and death. Damage
 * and healing end in SetLife, which clamps first and raises the events afterwards.
 */
#include "rules/fight/LifeModule.h"

#include "engine/base/log.h"

DESCRIBE(LifeModule) {
  type.Base<Component>();
  FIELDS(maxLife, invulnerable);
}

void LifeModule::SetMaxLife(float life) {
  maxLife = life;
  SetLife(life);
}

void LifeModule::ChangeMaxLife(float life) {
  // With 50 of 100, a new maximum of 200 gives 100. Written directly, so no event is raised.
  currentLife_ *= life / maxLife;
  maxLife = life;
}

void LifeModule::DoDamage(float quantity) {
  // A negative quantity hurts as well; it never heals.
  if (!invulnerable) SetLife(currentLife_ - std::abs(quantity));
}

void LifeModule::DoDamage(float quantity, Object* bullet, Object* collision) {
  if (invulnerable || !OnPreDoDamage.Raise(true, bullet, collision)) return;
  DoDamage(quantity);
}

void LifeModule::SetLife(float quantity) {
  float previous = currentLife_;
  currentLife_ = std::clamp(quantity, 0.0f, GetMaxLifeClamped());
  if (currentLife_ != previous) OnLifeChange.Raise(*this, currentLife_, previous, GetPercentage());
  // Raised whenever life ends at 0, even if it was 0 before.
  if (currentLife_ == 0) OnKill.Raise(object);
}

void LifeModule::ClampMaxLife(float progress) {
  if (progress < 0 || progress > 1) {
    Log::Error("[ERROR] Clamp life must be normalized");
    return;
  }
  maxLifeClamp_ = progress;
  // With 80 of 100 a cap of 0.5 cuts life to 50; raising the cap restores nothing.
  if (progress < GetPercentage()) SetLife(currentLife_);
}

#pragma once
#include "engine/world/component.h"

// The life of a combat fighter: from 0 to its maximum, or to the cap below it.
class LifeModule : public Component {
 public:
  float maxLife = 1;
  bool invulnerable = false;
  Event<Object*> OnKill;
  ValueEvent<bool, Object*, Object*> OnPreDoDamage;      // bullet, what it met; false stops it
  Event<LifeModule&, float, float, float> OnLifeChange;  // life, life before, share of the maximum
  DESCRIBED_CLASS(LifeModule)

  void SetMaxLife(float life);
  void ChangeMaxLife(float life);  // amid a fight: the share that is left stays
  void DoDamage(float quantity);
  void DoDamage(float quantity, Object* bullet, Object* collision);
  void SetLife(float quantity);
  void AddLife(float quantity) { SetLife(currentLife_ + quantity); }
  void AddLifePercentage(float share) { SetLife(currentLife_ + maxLife * share); }
  void SetLifeProgress(float progress) { SetLife(std::clamp(progress, 0.0f, 1.0f) * maxLife); }
  void ClampMaxLife(float progress);
  void Reset() { SetLife(maxLife); }

  float GetMaxLife() const { return maxLife; }
  float GetMaxLifeClamped() const { return maxLife * maxLifeClamp_; }
  float GetMaxLifeClamp() const { return maxLifeClamp_; }
  float GetCurrentLife() const { return currentLife_; }
  float GetPercentage() const { return currentLife_ / maxLife; }
  bool IsDead() const { return currentLife_ <= 0; }
  bool LifeIsMax() const { return currentLife_ >= GetMaxLifeClamped(); }

 protected:
  void OnCreate() override { SetLife(maxLife); }

 private:
  float currentLife_ = 0;
  float maxLifeClamp_ = 1;
};

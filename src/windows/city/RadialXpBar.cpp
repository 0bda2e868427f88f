/*
 * Turns an amount of experience into a ring's fill and a level number. Initialize sets the first
 * state without motion; ManualUpdate stores a new amount and lets SetXp jump or animate. A gain
 * across levels runs in laps, DoXpAnim and TweenComplete calling each other until currentLvl
 * reaches nextLvl.
 */
#include "windows/city/RadialXpBar.h"

#include "core/sound/SoundManager.h"
#include "engine/base/random.h"

DESCRIBE(RadialXpBar) {
  type.Base<QevResourcesBar>();
  FIELDS(levelUp, offsetStart, offsetEnd);
}

void RadialXpBar::Initialize(const ExperienceModuleGeneric& module, int xp) {
  expModule = module;
  quantity_ = xp;
  lastAnimTime = 0;
  SetXp(GetProgress(), module.GetLevel(float(xp), false), 0);
}

float RadialXpBar::GetProgress() const { return expModule ? expModule->GetLevelProgress(float(quantity_)) : 0; }

void RadialXpBar::SetXp(float progress, int level, float timeAnimated) {
  // Maps the share onto the used part of the ring: with offsets 0.1 and 0.9, a share of 0.25 gives
  // 0.3.
  targetProgress = offsetStart + (offsetEnd - offsetStart) * progress;
  nextLvl = level + 1;
  if (timeAnimated > 0) {
    lastAnimTime = timeAnimated;
    return DoXpAnim(targetProgress, timeAnimated);
  }
  // A tween still running would write over the value set below.
  ringTween_.Kill();
  currentLvl = nextLvl;
  Ring().value = targetProgress;
  ShowLevel();
}

void RadialXpBar::ManualUpdate(int quantity, bool instantaneous) {
  constexpr float SECONDS = 0.5f;
  if (!expModule) return;
  // Stored first, as GetProgress reads it.
  quantity_ = quantity;
  SoundManager::PlayUI(increaseStep, Random::Looks().Range(0.9f, 1.1f));
  SetXp(GetProgress(), expModule->GetLevel(float(quantity), false), instantaneous ? 0 : SECONDS);
}

void RadialXpBar::DoXpAnim(float progress, float timeAnimated) {
  // From shown level 3 to 5 the ring fills to its end twice, and the third run stops at the
  // target.
  float aim = currentLvl != nextLvl ? offsetEnd : progress;
  ringTween_.Kill();
  ringTween_ = Tweens::To(
      *this, [this] { return Ring().value; }, [this](float value) { Ring().value = value; }, aim, timeAnimated);
  ringTween_.Easing(Ease::OutCubic).OnComplete([this] { TweenComplete(); });
}

void RadialXpBar::TweenComplete() {
  constexpr float NEAR = 0.01f;
  if (!object->IsActive() || std::abs(Ring().value - offsetEnd) > NEAR || currentLvl >= nextLvl) return;
  SoundManager::PlayUI(levelUp);
  ++currentLvl;
  ShowLevel();
  Ring().value = offsetStart;
  DoXpAnim(targetProgress, lastAnimTime);
}

void RadialXpBar::ShowLevel() { Ring().level = std::to_string(currentLvl); }

#pragma once
#include "core/experience/ExperienceModuleGeneric.h"
#include "engine/ui/display.h"
#include "windows/common/prices/QevResourcesBar.h"

// The city's experience as a ring of pearls around its level, beside a PearlRing. A gain that crosses levels fills the
// ring for each of them. Levels are shown from 1.
class RadialXpBar : public QevResourcesBar {
 public:
  AssetRef<SoundClip> levelUp;
  float offsetStart = 0, offsetEnd = 1;  // how full the ring is at the ends of a level
  DESCRIBED_CLASS(RadialXpBar)

  void Initialize(const ExperienceModuleGeneric& expModule, int xp);
  void SetXp(float progress, int level, float timeAnimated);  // the share of that level that is earned
  void ManualUpdate(int quantity, bool instantaneous) override;
  float GetProgress() const override;
  int ShownLevel() const { return currentLvl; }

 private:
  void DoXpAnim(float progress, float timeAnimated);
  void TweenComplete();
  void ShowLevel();
  PearlRing& Ring() const { return *Get<PearlRing>(); }

  Ref<const ExperienceModuleGeneric> expModule;
  Tween ringTween_;
  int quantity_ = 0;
  float targetProgress = 0, lastAnimTime = 0;
  int currentLvl = 1, nextLvl = 1;
};

#pragma once
#include "windows/fight/playing/FighterFloatingWidget.h"

class LifeLine;

// A fighter's life over its head. What a blow took stays to be seen for a moment.
class LifeBar : public Component {
 public:
  vec3 anchorOffset{0};  // from the head
  DESCRIBED_CLASS(LifeBar)

  void Initialize(AbstractFighter& fighter);
  void SetOpacity(float opacity) { opacity_ = opacity; }
  void UpdateLife(float share);
  Ref<AbstractFighter> Fighter;

 protected:
  void OnFrame() override;

 private:
  void SetupMaxLife();
  void LifeChanged(LifeModule& life, float now, float before, float share);
  void ShowingResults();
  LifeLine& Line() const;
  float opacity_ = 1, waits_ = 0;
};

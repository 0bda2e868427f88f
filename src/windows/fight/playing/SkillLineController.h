#pragma once
#include "engine/world/tween.h"
#include "windows/fight/playing/FighterWorldMarker.h"

// A row of pearls over the sand, from a fighter's marker to another one or to a finger.
class SkillLineController : public View {
 public:
  float pearl = 0.2f, lastPearl = 0.32f;  // they grow towards the target
  float gap = 1.1f;
  DESCRIBED_CLASS(SkillLineController)

  // Grows within that time; 0 shows it whole.
  void Enable(FighterWorldMarker& from, Object& to, float animationTime);
  void Enable(FighterWorldMarker& from, FighterWorldMarker& to, float animationTime);
  void Disable() { object->SetActive(false); }
  void SetCustomColor(Colour color);  // instead of the markers'
  void ChangeAlpha(float alpha) { opacity = alpha; }
  void AutoDestroy(float time);
  void CancelAutoDestroy() { destroying_.Stop(); }

  // Where it begins and ends: on the edges of both rings.
  struct Ends {
    vec3 from{0}, to{0};
  };
  std::optional<Ends> GetEnds() const;

 protected:
  void Draw(DrawList& list) override;

 private:
  void Show(FighterWorldMarker& from, float animationTime);
  Routine DestroyAfter(float time);
  Ref<FighterWorldMarker> fromMarker_, toMarker_;
  Ref<Object> toTransform_;
  std::optional<Colour> customColor_;
  float distanceAnimatedValue_ = 1;
  float animationTime_ = 0;
  RoutineHandle destroying_;
};

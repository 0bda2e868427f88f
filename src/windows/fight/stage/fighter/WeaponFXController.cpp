/*
 * Runs a short flare of light sprites along a weapon in either hand and emits particles at its
 * end. DoColorAnim sets passed_ to 0, OnFrame takes it to 1 over colorAnimationTime, and Draw
 * shows nothing once it is there. All points are measured from the hand of the FigureView on the
 * same object, which has to exist.
 */
#include "windows/fight/stage/fighter/WeaponFXController.h"

#include "core/effects/ParticleSystemManager.h"
#include "engine/render/draw_list.h"
#include "engine/render/figure_view.h"
#include "engine/render/palette.h"

DESCRIBE(WeaponFXController) {
  type.Base<View>();
  FIELDS(inLeftHand, length, targetColor, particleOnHit, colorAnimationTime);
}

vec3 WeaponFXController::Along(float share) const {
  return Get<FigureView>()->PlaceOf(inLeftHand ? "L_Hand" : "R_Hand", {0, length * share, 0});
}
vec3 WeaponFXController::GetHitPoint() const { return Along(1); }

void WeaponFXController::DoColorAnim() {
  passed_ = 0;
  EmitParticleOnHit();
}
void WeaponFXController::EmitParticleOnHit() const {
  ParticleSystemManager::Instance()->Play(particleOnHit, GetHitPoint(), std::nullopt);
}

void WeaponFXController::OnFrame() {
  if (passed_ < 1) passed_ = std::min(1.0f, passed_ + Step() / colorAnimationTime);
}

// It flares up from the fist to the end, and dies away as a whole.
void WeaponFXController::Draw(DrawList& list) {
  constexpr int POINTS = 9;
  constexpr float FLARE = 0.3f, RADIUS = 0.3f;
  if (passed_ >= 1) return;
  vec3 colour = Palette::Get().Find(targetColor).colour;
  // At 0.15 the light has reached half of the weapon at full strength; at 0.65 it covers the whole
  // and has faded to half.
  float reached = std::min(1.0f, passed_ / FLARE), fade = passed_ < FLARE ? 1 : (1 - passed_) / (1 - FLARE);
  vec3 fist = Along(0.2f), end = Along(1);
  for (int i = 0; i < POINTS; ++i) {
    float share = (float(i) + 0.5f) / POINTS;
    if (share > reached) break;
    // The front is the last sprite within reach, as the next one, a ninth further on, is still
    // beyond it.
    bool isFront = reached < 1 && share + 1.0f / POINTS > reached;
    list.lights.Sprite(list.eye, glm::mix(fist, end, share), RADIUS * (isFront ? 1.6f : 1), vec4(colour, 0.5f * fade));
  }
}

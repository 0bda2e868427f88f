/*
 * Keeps the latest footprints of a scene and draws them fading on the floor. SetStep stores a
 * print with its time of birth and sets off dust and sound at once; Draw works out each print's
 * age from the clock, so nothing has to be updated between frames.
 */
#include "windows/fight/stage/fighter/FighterFloorMarksController.h"

#include "core/effects/ParticleSystemManager.h"
#include "core/sound/SoundManager.h"
#include "engine/base/random.h"
#include "engine/render/draw_list.h"
#include "engine/world/scenes.h"

DESCRIBE(FighterFloorMarksController) {
  type.Base<View>();
  type.MakesObject();
  FIELDS(footStepClips, footSmoke, footPrintColor, pushMarksColor, footPrintSeconds, useSound);
}

namespace {
constexpr size_t MOST_PRINTS = 120;
constexpr float LENGTH = 0.26f, WIDTH = 0.6f;  // half a foot; share of it
constexpr float ABOVE_SAND = 0.035f;
}  // namespace

void FighterFloorMarksController::OnCreate() {
  if (Scenes::Active() == "City") useSound = false;
}

void FighterFloorMarksController::SetStep(vec3 position, vec3 forward, float size) {
  // The list grows to MOST_PRINTS and is then used as a ring: step 121 overwrites entry 0, the
  // oldest.
  if (prints_.size() < MOST_PRINTS) prints_.emplace_back();
  prints_[next_] = {{position.x, ABOVE_SAND, position.z}, forward * (LENGTH * size), GetClock().time};
  next_ = (next_ + 1) % MOST_PRINTS;
  if (!footSmoke.empty()) ParticleSystemManager::Instance()->Emit(footSmoke, position, 1);
  if (!useSound || footStepClips.empty()) return;
  Random& random = Random::Looks();
  SoundManager::Instance()->Play3DSound(random.Pick(footStepClips), position, SoundMangerAudiomixers::FOOTSTEPS,
                                        random.Range(0.8f, 1.1f));
}

void FighterFloorMarksController::Draw(DrawList& list) {
  for (const Print& print : prints_) {
    float left = 1 - float(GetClock().time - print.born) / footPrintSeconds;
    if (left <= 0) continue;
    // Full for the first half of its time, then fading: with 25 s, a print aged 20 s has 0.2 left
    // and is drawn at 0.4.
    vec4 colour = footPrintColor.Faded(std::min(1.0f, left * 2)).Vec();
    // The direction turned by a right angle on the floor; at size 1 and a forward of length 1, the
    // half width is 0.26 * 0.6 = 0.156.
    vec3 aside = vec3(print.along.z, 0, -print.along.x) * WIDTH;
    list.marks.Quad({print.at - print.along - aside, colour, {-1, -1}},
                    {print.at + print.along - aside, colour, {-1, 1}}, {print.at + print.along + aside, colour, {1, 1}},
                    {print.at - print.along + aside, colour, {1, -1}});
  }
}

#pragma once
#include "engine/render/draw_list.h"
#include "engine/render/effect.h"

// One particle: where it is and how it looks follow from its age alone.
struct Particle {
  uint32_t seed = 0;
  vec3 from{0};  // the place of the effect when it began
  quat turn{1, 0, 0, 0};
  float scale = 1;
  float opacity = 1;
};
void DrawParticle(DrawList& list, const Effect::Spray& spray, const Particle& particle, float age);

// An effect that has always been going on at that place, by what it gives each second.
void DrawEndless(DrawList& list, const std::string& effect, const mat4& place, float opacity);

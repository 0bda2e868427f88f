#pragma once
#include "engine/base/type.h"

// Groups of sounds as a tree, each with a volume that a named parameter may set. The tree is in assets/sounds/mixer.
namespace Mixer {
// Volumes are in decibels, a pitch is a factor. False where no such parameter exists.
bool Set(std::string_view parameter, float value);
float Get(std::string_view parameter);

bool HasGroup(std::string_view group);
float Volume(std::string_view group);  // as a factor, with all groups above it
float Pitch();
void Reset();  // as the file says
}  // namespace Mixer

constexpr float SILENCE = -80;  // decibels from which on nothing is heard
float DecibelsToFactor(float decibels);

#pragma once
#include "engine/standard.h"

class Object;

// Sets one asset of the scene on a stage of its own, with a camera and light: "models/parts/door" turning slowly,
// "clips/walk" as a strip of moments beside a figure that plays it, "scenery/city", "effects/sparks" again and again.
// None where the asset is missing or faulty.
Object* ShowAlone(const std::string& path);

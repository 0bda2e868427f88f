#pragma once
#include "engine/standard.h"

struct Pose;

// The joints of a gladiator. Bodies are modelled standing, arms hanging, facing +z, the right hand at +x.
namespace Skeleton {
constexpr int BONES = 15;
struct Bone {
  const char* name;
  vec3 joint;  // of the standing body
};
const std::array<Bone, BONES>& Bones();
int Find(std::string_view name);  // -1: none

// What moves each part of the standing body into the pose: elbows and knees are found from where hands and feet are.
using Matrices = std::array<mat4, BONES>;
Matrices Solve(const Pose& pose);
}  // namespace Skeleton

/*
 * Turns a pose into one matrix for each bone, which carries points of the resting figure to where
 * the pose puts them. Solve chains hip, spine and head, then places the hands in the chest's space
 * and the feet apart from the torso, and lets Bend find elbows and knees between them. The right
 * arm is solved before the left, because a left hand that holds on follows the right one. Only at
 * the end are the matrices shifted from joint frames to the resting figure, since the steps before
 * need the frames.
 */
#include "engine/render/skeleton.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/anim/pose.h"
#include "engine/world/object.h"

namespace {
// The values index both JOINTS and the solved matrices, so their order must match the table below.
enum Joint {
  HIP,
  SPINE,
  HEAD,
  R_ARM,
  R_FOREARM,
  R_HAND,
  L_ARM,
  L_FOREARM,
  L_HAND,
  R_THIGH,
  R_SHIN,
  R_FOOT,
  L_THIGH,
  L_SHIN,
  L_FOOT
};
constexpr std::array<Skeleton::Bone, Skeleton::BONES> JOINTS = {{
    {"Hip", {0, 1.50f, 0}},
    {"Spine", {0, 1.66f, 0}},
    {"Head", {0, 2.66f, 0.02f}},
    {"R_Arm", {0.56f, 2.44f, 0}},
    {"R_Forearm", {0.56f, 1.90f, 0}},
    {"R_Hand", {0.56f, 1.38f, 0}},
    {"L_Arm", {-0.56f, 2.44f, 0}},
    {"L_Forearm", {-0.56f, 1.90f, 0}},
    {"L_Hand", {-0.56f, 1.38f, 0}},
    {"R_Thigh", {0.25f, 1.46f, 0}},
    {"R_Shin", {0.25f, 0.82f, 0}},
    {"R_Foot", {0.25f, 0.18f, 0}},
    {"L_Thigh", {-0.25f, 1.46f, 0}},
    {"L_Shin", {-0.25f, 0.82f, 0}},
    {"L_Foot", {-0.25f, 0.18f, 0}},
}};

mat4 Turned(vec3 degrees) { return glm::mat4_cast(FromEuler(degrees)); }
mat4 Shifted(vec3 place) { return glm::translate(mat4(1), place); }
// A vector with almost no length becomes straight up, so callers get a unit vector without
// dividing by zero.
vec3 Normal(vec3 v) {
  float length = glm::length(v);
  return length > 1e-6f ? v / length : vec3(0, 1, 0);
}

// A frame at a place whose y runs along the bone and whose z leans towards the front.
mat4 Frame(vec3 at, vec3 along, vec3 front) {
  // The cross product vanishes when the front runs along the bone. Another axis is then taken: x,
  // or z if the bone itself lies close to x.
  vec3 y = Normal(along), x = glm::cross(y, front);
  x = glm::dot(x, x) > 1e-10f ? glm::normalize(x)
                              : Normal(glm::cross(y, std::abs(y.x) < 0.9f ? vec3(1, 0, 0) : vec3(0, 0, 1)));
  return mat4(vec4(x, 0), vec4(y, 0), vec4(glm::cross(x, y), 0), vec4(at, 1));
}

// Finds the elbow or knee of a limb from a joint to its end, bending towards the pole; an end out of reach is drawn in.
vec3 Bend(vec3 from, vec3& end, float upper, float lower, vec3 pole) {
  // The end is changed for the caller as well. The limb never gets quite straight, nor folds to
  // less than the difference of its bones, so the triangle below always exists.
  float length = glm::distance(from, end), longest = (upper + lower) * 0.999f;
  vec3 along = length > 1e-4f ? (end - from) / length : vec3(0, -1, 0);
  float reach = std::clamp(length, std::abs(upper - lower) + 1e-3f, longest);
  end = from + along * reach;
  // The law of cosines gives the angle at the first joint. Bones of 3 and 4 with a reach of 5 give
  // 0.6, so the bend lies 1.8 along the line and 2.4 aside.
  float cosine = std::clamp((upper * upper + reach * reach - lower * lower) / (2 * upper * reach), -1.0f, 1.0f);
  vec3 aside = Normal(pole - along * glm::dot(pole, along));
  return from + along * (upper * cosine) + aside * (upper * std::sqrt(1 - cosine * cosine));
}

struct Limb {
  int upper, lower, end;
  float UpperLength() const { return glm::distance(JOINTS[upper].joint, JOINTS[lower].joint); }
  float LowerLength() const { return glm::distance(JOINTS[lower].joint, JOINTS[end].joint); }
};

// Hands hang in the space of the chest, so the torso carries them.
Pose::Hand InWorld(const Pose::Hand& hand, const mat4& chest) {
  glm::mat3 turn(chest);
  vec3 aim = Normal(hand.aim);
  // A blade that points where its broad side should look shows its edge above instead.
  float same = std::abs(glm::dot(aim, Normal(hand.face)));
  // The given face holds while it is more than about 28 degrees from the line of the aim, and is
  // fully replaced within about 14. Blending between them keeps the blade from jumping.
  vec3 face = glm::mix(hand.face, vec3(0, -1, 0.2f), glm::smoothstep(0.88f, 0.97f, same));
  return {vec3(chest * vec4(hand.at, 1)), turn * aim, turn * face};
}

void SolveArm(const Limb& arm, float side, Pose::Hand& hand, const mat4& chest, Skeleton::Matrices& bones) {
  glm::mat3 turn(chest);
  // The side is 1 for the right and -1 for the left, which mirrors the front and the pole; elbows
  // thus point outwards, down and back.
  vec3 shoulder = vec3(chest * vec4(JOINTS[arm.upper].joint, 1)), front = turn * vec3(side * 0.3f, -0.3f, 1);
  vec3 elbow = Bend(shoulder, hand.at, arm.UpperLength(), arm.LowerLength(), turn * vec3(side * 0.7f, -0.8f, -0.6f));
  // The y axis runs from the elbow up to the shoulder, because the arms of the resting figure hang
  // straight down.
  bones[arm.upper] = Frame(shoulder, shoulder - elbow, front);
  bones[arm.lower] = Frame(elbow, elbow - hand.at, front);
  bones[arm.end] = Frame(hand.at, hand.aim, hand.face);
}

void SolveLeg(const Limb& leg, const Pose::Foot& foot, const mat4& hip, Skeleton::Matrices& bones) {
  vec3 joint = vec3(hip * vec4(JOINTS[leg.upper].joint - JOINTS[HIP].joint, 1));
  mat4 turn = Turned({foot.pitch, foot.yaw, 0});
  // The foot's place is given at its sole, so the ankle lies 0.18 higher. It isn't carried by the
  // hip, so the foot stays put while the body moves, as long as the leg can reach.
  vec3 ankle = foot.at + vec3(0, JOINTS[leg.end].joint.y, 0);
  // The knee points halfway between the foot's front and the hip's: a foot turned 40 degrees under
  // a straight hip gives 20.
  vec3 front = Normal(glm::mat3(turn) * vec3(0, 0, 1) + glm::mat3(hip) * vec3(0, 0, 1));
  vec3 knee = Bend(joint, ankle, leg.UpperLength(), leg.LowerLength(), front);
  bones[leg.upper] = Frame(joint, joint - knee, front);
  bones[leg.lower] = Frame(knee, knee - ankle, front);
  bones[leg.end] = Shifted(ankle) * turn;
}
}  // namespace

const std::array<Skeleton::Bone, Skeleton::BONES>& Skeleton::Bones() { return JOINTS; }

int Skeleton::Find(std::string_view name) {
  for (int i = 0; i < Skeleton::BONES; ++i)
    if (JOINTS[i].name == name) return i;
  return -1;
}

Skeleton::Matrices Skeleton::Solve(const Pose& pose) {
  Matrices bones;
  auto joint = [](int i) { return JOINTS[i].joint; };
  bones[HIP] = Shifted(joint(HIP) + pose.hip) * Turned(pose.hipTurn);
  bones[SPINE] = bones[HIP] * Shifted(joint(SPINE) - joint(HIP)) * Turned(pose.spine);
  bones[HEAD] = bones[SPINE] * Shifted(joint(HEAD) - joint(SPINE)) * Turned(pose.head);
  // Takes points given as in the resting figure, such as the shoulders in JOINTS, to the posed
  // chest.
  mat4 chest = bones[SPINE] * Shifted(-joint(SPINE));

  Pose::Hand right = InWorld(pose.rightHand, chest), left = InWorld(pose.leftHand, chest);
  SolveArm({R_ARM, R_FOREARM, R_HAND}, 1, right, chest, bones);
  if (pose.hold > 0) {
    // Uses the right hand's place after SolveArm has drawn it into reach, so the left hand meets
    // the weapon where it really is. A hold of 0.5 leaves it halfway.
    left.at = glm::mix(left.at, right.at + Normal(right.aim) * pose.grip, pose.hold);
    left.aim = glm::mix(left.aim, right.aim, pose.hold);
    left.face = glm::mix(left.face, right.face, pose.hold);
  }
  SolveArm({L_ARM, L_FOREARM, L_HAND}, -1, left, chest, bones);
  SolveLeg({R_THIGH, R_SHIN, R_FOOT}, pose.rightFoot, bones[HIP], bones);
  SolveLeg({L_THIGH, L_SHIN, L_FOOT}, pose.leftFoot, bones[HIP], bones);
  // Moves each resting joint to the origin first, so that a point at the right elbow, 0.56 1.90 0,
  // lands exactly on the solved elbow.
  for (int i = 0; i < Skeleton::BONES; ++i) bones[i] = bones[i] * Shifted(-joint(i));
  return bones;
}

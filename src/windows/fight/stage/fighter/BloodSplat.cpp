/*
 * Makes blood on the arena floor in two parts. A BloodSplat picks templates at random when it
 * starts and sets them down around itself, turned and scaled by chance. A FloorStain fixes its
 * ragged outline when it is created and then draws itself growing from the middle.
 */
#include "windows/fight/stage/fighter/BloodSplat.h"

#include "engine/base/random.h"
#include "engine/render/draw_list.h"
#include "engine/world/world.h"

DESCRIBE(BloodSplat) {
  type.Base<Component>();
  type.MakesObject();
  FIELDS(bloodSplat, sizeVariation, bloodSplatQuantity);
}
DESCRIBE(FloorStain) {
  type.Base<View>();
  type.MakesObject();
  FIELDS(radius, frayed, spreads, colour);
}

namespace {
constexpr float STAIN_ABOVE = 0.05f;
constexpr int STAIN_SIDES = 14;
constexpr float AROUND = 6.2831853f;

vec2 InsideUnitSphere(Random& random) {
  vec3 at;
  // Draws again until the point lies in the unit ball, then drops its height, so stains gather
  // more towards the middle than on an evenly filled disc.
  do at = {random.Range(-1.0f, 1.0f), random.Range(-1.0f, 1.0f), random.Range(-1.0f, 1.0f)};
  while (glm::dot(at, at) > 1);
  return {at.x, at.z};
}
}  // namespace

void BloodSplat::OnStart() {
  Random& random = Random::Looks();
  for (int i = 0; i < bloodSplatQuantity && !bloodSplat.empty(); ++i) {
    Object* original = Assets::Template(random.Pick(bloodSplat));
    // A template that is not found costs its turn, so fewer stains than bloodSplatQuantity may
    // appear.
    if (!original) continue;
    vec2 aside = InsideUnitSphere(random);
    vec3 at = object->Position();
    Object& stain = World::Get().Instantiate(*original, vec3(at.x + aside.x, STAIN_ABOVE, at.z + aside.y),
                                             FromEuler({0, float(random.Range(0, 360)), 0}));
    stain.SetLocalScale(stain.LocalScale() * sizeVariation.SetWithRandomValue());
  }
}

void FloorStain::OnCreate() {
  since_ = GetClock().time;
  // Odd corners may be cut twice as deep as even ones: with frayed at 0.3 they lie between 0.7 and
  // 1, the even ones between 0.85 and 1.
  for (int i = 0; i < STAIN_SIDES; ++i) edge_.push_back(1 - frayed * Random::Looks().Value() * float(1 + i % 2) / 2);
}

void FloorStain::Draw(DrawList& list) {
  float share = std::clamp(float(GetClock().time - since_) / std::max(spreads, 1e-3f), 0.0f, 1.0f);
  // Spreads fast at first and then slows: after half the time the stain has 0.75 of its radius.
  float reach = radius * (1 - (1 - share) * (1 - share));
  vec4 full = colour.Faded(opacity).Vec(), none = colour.Faded(0).Vec();
  auto place = [&](int side, float out) {
    // The remainder lets side 14 share corner 0, which closes the ring.
    float angle = AROUND * float(side) / STAIN_SIDES, far = edge_[size_t(side % STAIN_SIDES)] * reach * out;
    return object->PointToWorld({std::cos(angle) * far, 0, std::sin(angle) * far});
  };
  for (int side = 0; side < STAIN_SIDES; ++side) {
    list.marks.Strip(place(side, 0), place(side + 1, 0), full, place(side, 0.9f), place(side + 1, 0.9f), full);
    list.marks.Strip(place(side, 0.9f), place(side + 1, 0.9f), full, place(side, 1), place(side + 1, 1), none);
  }
}

/*
 * Works out a particle anew for each picture from its seed and age, with nothing stored in
 * between. DrawParticle finds place, size and colour for the age and adds a sprite or a quad to
 * the lights or the smoke. DrawEndless numbers the births of an effect by time and passes those
 * that may still be alive to DrawParticle.
 */
#include "engine/render/particles.h"

#include "engine/base/random.h"
#include "engine/render/noise.h"

namespace {
template <class T>
T Along(const std::vector<T>& list, float share) {
  // The list must not be empty. Its values are spread evenly over the life: with three of them,
  // share 0.75 is place 1.5, halfway from the second to the third.
  float place = share * float(list.size() - 1);
  size_t i = std::min(size_t(place), list.size() - 1), next = std::min(i + 1, list.size() - 1);
  return list[i] + (list[next] - list[i]) * (place - float(i));
}

vec3 Inside(Random& random, vec3 half) {
  return {random.Range(-half.x, half.x), random.Range(-half.y, half.y), random.Range(-half.z, half.z)};
}

vec3 WithinCone(Random& random, vec3 direction, float degrees) {
  // The root spreads directions evenly over the cone; without it they would crowd around its
  // middle.
  float angle = glm::radians(degrees) * std::sqrt(random.Value()), around = random.Range(0.0f, 6.2831853f);
  // Close to the vertical, the cross product with the y axis would vanish, so the x axis serves
  // there.
  vec3 side = glm::normalize(glm::cross(direction, std::abs(direction.y) < 0.9f ? vec3(0, 1, 0) : vec3(1, 0, 0)));
  vec3 other = glm::cross(direction, side);
  return direction * std::cos(angle) + (side * std::cos(around) + other * std::sin(around)) * std::sin(angle);
}
}  // namespace

void DrawParticle(DrawList& list, const Effect::Spray& spray, const Particle& p, float age) {
  // The same seed gives the same values in each picture, as long as they are drawn in the same
  // order; another draw in between changes how effects look.
  Random random(p.seed);
  float life = random.Range(spray.life.x, spray.life.y), speed = random.Range(spray.speed.x, spray.speed.y);
  float size = random.Range(spray.size.x, spray.size.y);
  if (age > life) return;
  vec3 start = spray.at + Inside(random, spray.area),
       velocity = WithinCone(random, spray.direction, spray.cone) * speed;
  // The speed that drag leaves, summed over the age: with drag 2 a particle never gets farther
  // than 0.5 s at full speed would take it.
  float flown = spray.drag > 0 ? (1 - std::exp(-spray.drag * age)) / spray.drag : age;
  vec3 at = p.from + p.turn * ((start + velocity * flown) * p.scale);
  // Added after the turn, so that it acts along the world's y axis however the effect is tilted.
  at.y += 0.5f * spray.gravity * age * age * p.scale;

  float share = age / life, radius = size * glm::mix(1.0f, spray.grow, share) * p.scale;
  vec4 colour(Along(spray.colours, share), Along(spray.fade, share) * p.opacity);
  Flats& flats = spray.glows ? list.lights : list.smoke;
  if (spray.shape == Effect::Shape::Puff) return flats.Sprite(list.eye, at, radius, colour);
  if (spray.shape == Effect::Shape::Tongue) {
    vec3 up = list.eye.up * radius, right = list.eye.right * (radius * 0.62f), low = at - up * 0.25f;
    return flats.Quad({at - up, colour}, {low - right, colour}, {at + up * 1.7f, colour}, {low + right, colour});
  }
  vec3 along, aside;
  if (spray.shape == Effect::Shape::Spark) {  // a streak, thin at its end
    // How the place above changes at this age. The scale is left out, as only the direction
    // counts.
    vec3 flight = p.turn * (velocity * std::exp(-spray.drag * age)) + vec3(0, spray.gravity * age, 0);
    along = glm::length(flight) > 1e-3f ? glm::normalize(flight) * radius * 3.0f : list.eye.up * radius;
    aside = glm::cross(list.eye.forward, along);
    aside = glm::length(aside) > 1e-6f ? glm::normalize(aside) * radius * 0.35f : list.eye.right * radius;
  } else {
    float turn = random.Range(0.0f, 6.28f) + age * random.Range(-6.0f, 6.0f), tilt = std::cos(age * 5 + turn);
    along = (list.eye.right * std::cos(turn) + list.eye.up * std::sin(turn)) * radius;
    aside = (list.eye.up * std::cos(turn) - list.eye.right * std::sin(turn)) * radius * tilt;
  }
  flats.Quad({at - along, vec4(vec3(colour), spray.shape == Effect::Shape::Spark ? 0 : colour.a)}, {at - aside, colour},
             {at + along, colour}, {at + aside, colour});
}

void DrawEndless(DrawList& list, const std::string& name, const mat4& place, float opacity) {
  auto effect = Effect::Load(name);
  if (!effect) return;
  float scale = glm::length(vec3(place[0]));
  Particle particle{0, vec3(place[3]), glm::quat_cast(glm::mat3(place) / scale), scale, opacity};
  uint32_t own = Scramble(uint32_t(int(particle.from.x * 10)) * 31u + uint32_t(int(particle.from.z * 10)));
  for (const Effect::Spray& spray : effect->sprays) {
    if (spray.rate <= 0) continue;
    double now = list.time * double(spray.rate), alive = double(spray.life.y * spray.rate);
    // Number k is born at k / rate and has its seed from k, so it looks the same in the next
    // picture. At 10 s with rate 4 and life 1.5 s, 40 down to 35 are drawn, the oldest at age
    // 1.25.
    for (double k = std::floor(now); k > now - alive; --k) {
      particle.seed = own ^ Scramble(uint32_t(int64_t(k)));
      DrawParticle(list, spray, particle, float((now - k) / double(spray.rate)));
    }
  }
}

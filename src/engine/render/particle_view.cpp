#include "engine/render/particle_view.h"

#include "engine/base/random.h"
#include "engine/render/draw_list.h"
#include "engine/world/clock.h"

DESCRIBE(ParticleView) {
  type.Base<View>();
  type.MakesObject();
  FIELDS(effect, playsOnEnable);
  type.Operation("Play", &ParticleView::Play);
  type.Operation("Stop", &ParticleView::Stop);
}

namespace {
constexpr size_t MOST_ALIVE = 1000;

template <class T>
T Along(const std::vector<T>& list, float share) {
  float place = share * float(list.size() - 1);
  size_t i = std::min(size_t(place), list.size() - 1), next = std::min(i + 1, list.size() - 1);
  return list[i] + (list[next] - list[i]) * (place - float(i));
}

vec3 Inside(Random& random, vec3 half) {
  return {random.Range(-half.x, half.x), random.Range(-half.y, half.y), random.Range(-half.z, half.z)};
}

vec3 WithinCone(Random& random, vec3 direction, float degrees) {
  float angle = glm::radians(degrees) * std::sqrt(random.Value()), around = random.Range(0.0f, 6.2831853f);
  vec3 side = glm::normalize(glm::cross(direction, std::abs(direction.y) < 0.9f ? vec3(0, 1, 0) : vec3(1, 0, 0)));
  vec3 other = glm::cross(direction, side);
  return direction * std::cos(angle) + (side * std::cos(around) + other * std::sin(around)) * std::sin(angle);
}
}  // namespace

double ParticleView::Now() const { return GetClock().time; }

float ParticleView::LongestLife() const {
  auto file = Effect::Load(effect);
  return file ? file->LongestLife() : 0;
}

void ParticleView::OnEnable() {
  if (playsOnEnable) Play();
}

void ParticleView::Play() {
  auto file = Effect::Load(effect);
  if (!file) return;
  isPlaying_ = true;
  started_ = Now();
  next_.clear();
  for (size_t i = 0; i < file->sprays.size(); ++i) {
    const Effect::Spray& s = file->sprays[i];
    for (int k = 0; k < s.count; ++k) Begin(int(i), started_ + s.delay);
    next_.push_back(started_ + s.delay - (file->loops ? s.life.y : 0));
  }
  OnFrame();
}

void ParticleView::Stop() { isPlaying_ = false; }

void ParticleView::Clear() {
  isPlaying_ = false;
  particles_.clear();
}

void ParticleView::Emit(int count) {
  auto file = Effect::Load(effect);
  for (size_t i = 0; file && i < file->sprays.size(); ++i)
    for (int k = 0; k < count; ++k) Begin(int(i), Now());
}

void ParticleView::Begin(int spray, double born) {
  if (particles_.size() == MOST_ALIVE) particles_.erase(particles_.begin());
  float scale = object->Scale().x;
  particles_.push_back({spray, born, ++count_ * 7919, object->Position(), object->Rotation(), scale});
}

void ParticleView::OnFrame() {
  auto file = Effect::Load(effect);
  if (!file) return Clear();
  double now = Now(), end = file->loops ? now + 1 : started_ + file->length;
  for (size_t i = 0; isPlaying_ && i < file->sprays.size(); ++i)
    if (float rate = file->sprays[i].rate; rate > 0)
      for (; next_[i] <= std::min(now, end); next_[i] += 1 / rate) Begin(int(i), next_[i]);
  if (now > end) isPlaying_ = false;
  std::erase_if(particles_, [&](const Particle& p) {
    return p.spray >= int(file->sprays.size()) || now - p.born > file->sprays[size_t(p.spray)].life.y;
  });
}

void ParticleView::Draw(DrawList& list) {
  auto file = Effect::Load(effect);
  for (const Particle& p : particles_) {
    if (!file || p.spray >= int(file->sprays.size())) continue;
    float age = float(Now() - p.born);
    if (age >= 0) DrawOne(list, p, file->sprays[size_t(p.spray)], age);
  }
}

// Where a particle is follows from its age alone.
void ParticleView::DrawOne(DrawList& list, const Particle& p, const Effect::Spray& spray, float age) const {
  Random random(p.seed);
  float life = random.Range(spray.life.x, spray.life.y), speed = random.Range(spray.speed.x, spray.speed.y);
  float size = random.Range(spray.size.x, spray.size.y);
  if (age > life) return;
  vec3 start = Inside(random, spray.area), velocity = WithinCone(random, spray.direction, spray.cone) * speed;
  float flown = spray.drag > 0 ? (1 - std::exp(-spray.drag * age)) / spray.drag : age;
  vec3 at = p.from + p.turn * ((start + velocity * flown) * p.scale);
  at.y += 0.5f * spray.gravity * age * age * p.scale;

  float share = age / life, radius = size * glm::mix(1.0f, spray.grow, share) * p.scale;
  vec4 colour(Along(spray.colours, share), Along(spray.fade, share) * opacity);
  Flats& flats = spray.glows ? list.lights : list.smoke;
  if (spray.shape == Effect::Shape::Puff) return flats.Sprite(list.eye, at, radius, colour);
  vec3 along, aside;
  if (spray.shape == Effect::Shape::Spark) {  // a streak, thin at its end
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

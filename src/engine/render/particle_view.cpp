/*
 * Keeps the births of an effect's particles and draws each from its age. PlayFrom sets the start
 * and the time of each spray's next birth, OnFrame adds those that are due and drops the dead, and
 * Draw leaves path and looks to DrawParticle. Ages come from Now, so a pause freezes births and
 * particles alike.
 */
#include "engine/render/particle_view.h"

#include "engine/render/particles.h"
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
constexpr float MOVED_AWAY = 1.5f;  // within a step: nothing runs so fast
}  // namespace

double ParticleView::Now() const { return pausedAt_ ? *pausedAt_ : GetClock().time; }

float ParticleView::LongestLife() const {
  auto file = Effect::Load(effect);
  return file ? file->LongestLife() : 0;
}

void ParticleView::OnEnable() {
  if (playsOnEnable) Play();
}

void ParticleView::Play() { PlayFrom(0); }

void ParticleView::PlayFrom(float seconds) {
  // Must come first, since Now would otherwise still give the time of the pause.
  pausedAt_.reset();
  waits_ = effect.empty();
  auto file = Effect::Load(effect);
  if (!file) return;
  isPlaying_ = true;
  last_ = object->Position();
  started_ = Now() - double(seconds);
  next_.clear();
  for (size_t i = 0; i < file->sprays.size(); ++i) {
    const Effect::Spray& s = file->sprays[i];
    for (int k = 0; k < s.count; ++k) Begin(int(i), started_ + s.delay);
    // A loop starts its births one longest life ago, and OnFrame below catches up: with 5 a second
    // and a life of 2 s, about ten are in the air at once.
    next_.push_back(started_ + s.delay - (file->loops ? s.life.y : 0));
  }
  OnFrame();
}

void ParticleView::Pause() { pausedAt_ = Now(); }

void ParticleView::Stop() { isPlaying_ = waits_ = false; }

void ParticleView::Clear() {
  Stop();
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
  // count_ goes on over replays, so they don't repeat the seeds. Place and turn are copied, which
  // leaves the particle behind when the object moves.
  particles_.push_back({spray, born, ++count_ * 7919, object->Position(), object->Rotation(), scale});
}

void ParticleView::OnFrame() {
  if (waits_ && playsOnEnable) {
    if (!effect.empty()) Play();
    return;
  }
  auto file = Effect::Load(effect);
  if (!file) return Clear();
  // Put elsewhere, an effect that goes on has always been there.
  vec3 place = object->Position();
  // Play sets last_ to the new place, so the OnFrame that it calls doesn't end up here again.
  if (file->loops && isPlaying_ && glm::distance(std::exchange(last_, place), place) > MOVED_AWAY) {
    particles_.clear();
    return Play();
  }
  // A loop's end stays a second ahead of now and is never reached.
  double now = Now(), end = file->loops ? now + 1 : started_ + file->length;
  for (size_t i = 0; isPlaying_ && i < file->sprays.size(); ++i)
    if (float rate = file->sprays[i].rate; rate > 0)
      for (; next_[i] <= std::min(now, end); next_[i] += 1 / rate) Begin(int(i), next_[i]);
  if (now > end) isPlaying_ = false;
  // life.y is the longest life; DrawParticle itself leaves out those that drew a shorter one.
  std::erase_if(particles_, [&](const Born& p) {
    return p.spray >= int(file->sprays.size()) || now - p.born > file->sprays[size_t(p.spray)].life.y;
  });
}

void ParticleView::Draw(DrawList& list) {
  auto file = Effect::Load(effect);
  for (const Born& p : particles_) {
    if (!file || p.spray >= int(file->sprays.size())) continue;
    float age = float(Now() - p.born);
    // The age is below 0 while the delay of a burst isn't over.
    if (age >= 0) DrawParticle(list, file->sprays[size_t(p.spray)], {p.seed, p.from, p.turn, p.scale, opacity}, age);
  }
}

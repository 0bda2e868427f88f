/*
 * Keeps the state of each play against the screen's clock and works out what the listener hears of
 * it. Play draws a variant and a detuning and starts at 0; the position is then brought up to date
 * when it is asked for, which is also where a sound that is over ends. Hear joins the source's own
 * values with the mixer's and, for a source with a place, with its distance and direction from the
 * listener.
 */
#include "engine/sound/source.h"

#include "engine/base/random.h"
#include "engine/sound/mixer.h"
#include "engine/world/world.h"

namespace {
constexpr float SPEED_OF_SOUND = 340;

std::vector<Ref<AudioSource>>& Sounding() {
  static std::vector<Ref<AudioSource>> all;
  return all;
}
std::vector<AudioListener*>& Listening() {
  static std::vector<AudioListener*> all;  // that are on, the oldest first
  return all;
}
mat4 lastPlace(1);
}  // namespace

DESCRIBE(AudioSource) {
  type.Base<Component>();
  FIELDS(clip, group, volume, pitch, loop, playsWhenCreated, spatialBlend, minDistance, maxDistance, rollOff, doppler,
         pan, fade);
}
DESCRIBE(AudioListener) { type.Base<Component>(); }

const std::vector<Ref<AudioSource>>& AudioSource::All() {
  // Stop leaves a source in the list; it is taken out here, at the next look.
  std::erase_if(Sounding(), [](const Ref<AudioSource>& s) { return !s || !s->IsPlaying(); });
  return Sounding();
}

void AudioSource::OnEnable() {
  if (playsWhenCreated && !std::exchange(wasCreated_, true)) Play();
}
void AudioSource::OnDisable() { Stop(); }

void AudioSource::Play() {
  static int lastNumber = 0;
  // Comes before the check, so that a Play that cannot start still ends what sounded before.
  playing_ = false;
  if (!clip || !IsActiveAndEnabled()) return;
  playing_ = true;
  position_ = 0;
  asked_ = World::Get().screen.time;
  // Numbers begin at 1, as 0 means that nothing plays. By the new number the output takes a replay
  // for another sound: it fades the old voice and starts a new one.
  number_ = ++lastNumber;
  variant_ = Random::Looks().Range(0, std::max(clip->variants, 1));
  detune_ = 1 + Random::Looks().Range(-clip->vary, clip->vary);
  speed_ = 0;
  lastDistance_ = -1;
  auto& all = Sounding();
  if (std::find(all.begin(), all.end(), this) == all.end()) all.push_back(this);
}

void AudioSource::Stop() { playing_ = false; }

// Follows the clock whenever somebody asks, so that it needs no frame of its own.
void AudioSource::Advance() const {
  if (!playing_) return;
  double now = World::Get().screen.time;
  // The present pitch counts for the whole time since the last look.
  position_ += (now - asked_) * std::max(pitch * Mixer::Pitch() * detune_, 0.0f);
  asked_ = now;
  float length = clip ? clip->Length() : 0;
  if (position_ < length) return;
  if (loop && length > 0)
    position_ = std::fmod(position_, length);
  else
    playing_ = false;
}

bool AudioSource::IsPlaying() const {
  Advance();
  return playing_;
}

float AudioSource::Time() const {
  Advance();
  return float(position_);
}

AudioSource::Heard AudioSource::Hear() const {
  Heard heard{volume * Mixer::Volume(group), pan, pitch * Mixer::Pitch() * detune_};
  if (spatialBlend <= 0) return heard;
  vec3 from = vec3(glm::inverse(AudioListener::Place()) * vec4(object->Position(), 1));
  float distance = glm::length(from), nearest = std::max(minDistance, 0.01f);
  float far = std::clamp(distance, nearest, std::max(maxDistance, nearest));
  // With minDistance 1 and maxDistance 500, a distance of 4 leaves 1/4 of the level, or with
  // Linear 1 - 3/499, about 0.99.
  float share =
      rollOff == RollOff::Linear ? 1 - (far - nearest) / std::max(maxDistance - nearest, 0.01f) : nearest / far;
  heard.volume *= glm::mix(1.0f, share, spatialBlend);
  // Right beside the ear a sound has no direction.
  float aside = distance > 0 ? from.x / distance * std::min(distance / nearest, 1.0f) : 0;
  heard.pan = glm::mix(pan, aside, spatialBlend);
  // Coming nearer at 34 a second, with doppler and spatialBlend at 1, raises the pitch by a tenth.
  heard.pitch *= 1 + doppler * spatialBlend * std::clamp(speed_ / SPEED_OF_SOUND, -0.5f, 0.5f);
  return heard;
}

void AudioSource::OnLateFrame() {
  if (!playing_ || doppler <= 0 || Step() <= 0) return;
  float distance = glm::distance(object->Position(), vec3(AudioListener::Place()[3]));
  // Above 0 while the distance shrinks. The first frame of a play has no earlier distance and
  // counts as standing still.
  speed_ = lastDistance_ < 0 ? 0 : (lastDistance_ - distance) / Step();
  lastDistance_ = distance;
}

void AudioListener::OnEnable() { Listening().push_back(this); }
void AudioListener::OnDisable() { std::erase(Listening(), this); }

mat4 AudioListener::Place() {
  if (!Listening().empty()) lastPlace = Listening().front()->object->ToWorld();
  return lastPlace;
}

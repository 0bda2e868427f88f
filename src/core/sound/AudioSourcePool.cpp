/*
 * Hands out sound sources from a fixed set, whose order in the vector is its only record of use:
 * the front was taken longest ago, the back last. A request first refills slots whose source is
 * gone, then picks one, moves it to the back and switches its object on. Releasing resources stops
 * the sources and drops their clips but keeps the sources for later requests.
 */
#include "core/sound/AudioSourcePool.h"

#include "engine/world/world.h"

AudioSourcePool::AudioSourcePool(int numberOfSources, Object& parent, std::string name, const AudioSource* reference)
    : parent_(parent), name_(std::move(name)), reference_(reference) {
  for (int i = 0; i < numberOfSources; ++i) audioSources_.push_back(CreateAudioSource(i));
}

AudioSource& AudioSourcePool::CreateAudioSource(int number) {
  Object& home = World::Get().Create(name_ + std::to_string(number), parent_);
  home.SetActive(false);
  AudioSource& source = home.Add<AudioSource>();
  if (!reference_) return source;
  source.volume = reference_->volume;
  source.pitch = reference_->pitch;
  source.pan = reference_->pan;
  source.doppler = reference_->doppler;
  source.rollOff = reference_->rollOff;
  source.minDistance = reference_->minDistance;
  source.maxDistance = reference_->maxDistance;
  return source;
}

void AudioSourcePool::RenewLostAudioSources() {
  for (size_t i = 0; i < audioSources_.size(); ++i)
    if (!audioSources_[i]) audioSources_[i] = CreateAudioSource(int(i));
}

AudioSource& AudioSourcePool::GetAudioSource() {
  // Must come before the searches, since their tests dereference each entry.
  RenewLostAudioSources();
  auto first = [this](auto test) { return std::find_if(audioSources_.begin(), audioSources_.end(), test); };
  auto chosen = first([](const Ref<AudioSource>& s) { return !s->IsPlaying(); });
  if (chosen == audioSources_.end()) chosen = first([](const Ref<AudioSource>& s) { return !s->loop; });
  if (chosen == audioSources_.end()) chosen = audioSources_.begin();
  // Taking C from A B C D leaves A B D C, so the others keep their order of age.
  std::rotate(chosen, chosen + 1, audioSources_.end());
  AudioSource& source = *audioSources_.back();
  source.object->SetActive(true);
  return source;
}

void AudioSourcePool::FreeResources() {
  for (const Ref<AudioSource>& source : audioSources_) {
    if (!source) continue;
    source->Stop();
    source->clip = {};
  }
}

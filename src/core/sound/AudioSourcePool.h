#pragma once
#include "engine/sound/source.h"

// A fixed number of sources that are used in turn, so that playing a sound makes nothing new.
class AudioSourcePool {
 public:
  // The reference lends its settings; it may be absent.
  AudioSourcePool(int numberOfSources, Object& parent, std::string name, const AudioSource* reference);

  // An idle one, else the one taken longest ago that does not loop, else simply that one.
  AudioSource& GetAudioSource();
  void FreeResources();
  // The one taken longest ago first.
  const std::vector<Ref<AudioSource>>& GetPool() const { return audioSources_; }

 private:
  AudioSource& CreateAudioSource(int number);
  // Whoever destroys a source's object does not make the pool smaller.
  void RenewLostAudioSources();

  Ref<Object> parent_;
  std::string name_;
  Ref<const AudioSource> reference_;
  std::vector<Ref<AudioSource>> audioSources_;
};

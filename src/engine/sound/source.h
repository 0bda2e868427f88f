#pragma once
#include "engine/sound/clip.h"
#include "engine/world/component.h"

ENUM(RollOff, uint8_t, Logarithmic, Linear)

// Something that can be heard: one sound at a time, from its object's place or from everywhere. Time runs on the
// screen's clock, so that a paused game still answers a press, and without a loudspeaker all the same.
class AudioSource : public Component {
 public:
  AssetRef<SoundClip> clip;
  std::string group = "NORMAL";  // of the mixer
  float volume = 1;
  float pitch = 1;
  bool loop = false;
  bool playsWhenCreated = false;
  float spatialBlend = 0;   // 0: everywhere alike; 1: from its place
  float minDistance = 1;    // up to which it is heard in full
  float maxDistance = 500;  // beyond which it gets no quieter, or with Linear is silent
  RollOff rollOff = RollOff::Logarithmic;
  float doppler = 0;   // share of the change of pitch by its movement
  float pan = 0;       // -1 left to 1 right, where it has no place
  float fade = 0.02f;  // seconds in which the ear loses it after Stop

  void Play();  // from the beginning; with no clip nothing is heard
  void Stop();
  bool IsPlaying() const;
  float Time() const;  // seconds into the clip

  // What reaches the listener.
  struct Heard {
    float volume;
    float pan;
    float pitch;
  };
  Heard Hear() const;
  // Which play this is, of which of the clip's variants; a new number for each.
  int Playing() const { return playing_ ? number_ : 0; }
  int Variant() const { return variant_; }
  static const std::vector<Ref<AudioSource>>& All();  // that play

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnLateFrame() override;

 private:
  void Advance() const;

  mutable bool playing_ = false;
  mutable double position_ = 0;
  mutable double asked_ = 0;
  int number_ = 0;
  int variant_ = 0;
  float detune_ = 1;
  bool wasCreated_ = false;
  float speed_ = 0;  // towards the listener
  float lastDistance_ = -1;
  DESCRIBED_CLASS(AudioSource)
};

// The ear. Without one that is active, sounds are heard from where the last one was.
class AudioListener : public Component {
 public:
  static mat4 Place();

 protected:
  void OnEnable() override;
  void OnDisable() override;
  DESCRIBED_CLASS(AudioListener)
};

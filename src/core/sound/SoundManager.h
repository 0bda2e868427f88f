#pragma once
#include "core/sound/AudioSourcePool.h"

// What a sound is for; the mixer has a group of that name.
ENUM(SoundMangerAudiomixers, int32_t, NORMAL, LOW, FOOTSTEPS, AMBIENCE, JINGLE, UI, MUSIC, CONSTRUCTION)

// Plays every sound of the game and its music, and keeps the player's volumes. Volumes are 0 to 1; up to 0.1 nothing is
// heard.
class SoundManager : public Component {
 public:
  using SoundMangerAudiomixers = ::SoundMangerAudiomixers;
  static SoundManager* Instance();  // made when first asked for; lives for the whole run

  // From everywhere alike. Persistent ones go on when a scene ends. None without a clip.
  AudioSource* Play2DSound(const AssetRef<SoundClip>& clip, SoundMangerAudiomixers mixer, float pitch = 1);
  AudioSource* Play2DSound(const AssetRef<SoundClip>& clip, bool loop, float volume, float pitch,
                           SoundMangerAudiomixers mixer, bool persistent);
  AudioSource* Play3DSound(const AssetRef<SoundClip>& clip, vec3 position, SoundMangerAudiomixers mixer,
                           float pitch = 1, bool loop = false, float volume = 1);
  AudioSource* MainPlaySound(const AssetRef<SoundClip>& clip, vec3 location, bool loop, float pitch, float volume,
                             float spatialBlend, SoundMangerAudiomixers audioMixer, bool persistent);
  // The answer to what the player does: a clip, or its name in assets/sounds.
  static void PlayUI(const AssetRef<SoundClip>& clip, float pitch = 1);
  static void PlayUI(const std::string& name);
  void Stop(AudioSource& audioSource) { audioSource.Stop(); }
  void Stop(const AssetRef<SoundClip>& clip, bool stopAll);  // the first source that plays it, or all
  // The piece that plays already goes on.
  AudioSource* PlayMusic(const AssetRef<SoundClip>& clip);

  void SetVolume(float volume);
  void SaveMasterVolume();
  void SetFXVolume(float volume);     // with the ambience; kept for the next run
  void SetMusicVolume(float volume);  // likewise
  void SetAmbienceVolume(float volume);
  void SetPitch(float pitch);
  float GetMusicVolume() const;
  void SetVolumeInAudioMixer(float volume, std::string_view parameter);

  // Before a scene goes and after the next one has come.
  void ClearGeneralAudioSources();
  void PrepareAudioSources();
  std::vector<AudioSource*> GetSceneAudioSources(bool includePersistent) const;

  float masterVolume = 1;
  float pitch = 1;
  float defaultMasterVolume = 1, defaultFXVolume = 1, defaultMusicVolume = 1;
  std::vector<std::string> deviceNamesToStopSound;  // users whose machines stay silent
  DESCRIBED_CLASS(SoundManager)

 protected:
  void OnCreate() override;
  void OnStart() override;
  void OnFrame() override;

 private:
  std::optional<AudioSourcePool> generalPool_, persistentPool_;
  std::vector<Ref<AudioSource>> sceneAudioSources_, cachedPersistentAudioSources_;
  Ref<AudioSource> referenceAudioSource_;  // beside this component; lends the others its settings
  Ref<AudioSource> musicAudioSource_;
  float previousVolume_ = 0, previousPitch_ = 0;
};

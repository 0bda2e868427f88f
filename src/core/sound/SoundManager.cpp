/*
 * Plays sounds through two pools of sources and music through a source of its own, and turns
 * volumes into mixer levels. The Play methods end in MainPlaySound, which takes a source from a
 * pool, sets it up afresh and starts it. Volumes go to the mixer by way of SetVolumeInAudioMixer;
 * those for effects and music are stored at once, the master volume only by SaveMasterVolume.
 * OnCreate has to build the pools before anything is played, as they are empty optionals until
 * then.
 */
#include "core/sound/SoundManager.h"

#include "core/Singleton.h"
#include "engine/files/preferences.h"
#include "engine/sound/mixer.h"
#include "engine/world/scenes.h"
#include "services/Device.h"
#include "services/Services.h"

DESCRIBE(SoundManager) {
  type.Base<Component>();
  FIELDS(masterVolume, pitch, defaultMasterVolume, defaultFXVolume, defaultMusicVolume, deviceNamesToStopSound);
}

namespace {
constexpr int GENERAL_SOURCES = 20;
constexpr int PERSISTENT_SOURCES = 2;
constexpr const char* MASTER_KEY = "SoundManagerVolume";
constexpr const char* FX_KEY = "SoundFXVolume";
constexpr const char* MUSIC_KEY = "SoundMusicVolume";
constexpr const char* MUSIC_OBJECT = "MusicManager";
Ref<SoundManager> sounds;

// Gives SILENCE for volumes up to 0.1 and 0 from 1 upwards, on a logarithmic curve between. For
// 0.5, log10 + 1 is about 0.7, which leaves 0.3 of SILENCE. Zero and negative volumes never reach
// the logarithm.
float ToDecibels(float volume) {
  return SILENCE - SILENCE * (volume > 0 ? std::clamp(std::log10(volume) + 1, 0.0f, 1.0f) : 0);
}
}  // namespace

SoundManager* SoundManager::Instance() { return FindOrMake(sounds, "SoundManager"); }

void SoundManager::OnCreate() {
  sounds = this;
  // Comes before the pools, which copy its settings into each source they make. Without one, the
  // sources keep their defaults.
  referenceAudioSource_ = Get<AudioSource>();
  generalPool_.emplace(GENERAL_SOURCES, *object, "AudioSource", referenceAudioSource_);
  persistentPool_.emplace(PERSISTENT_SOURCES, *object, "AudioSource Persistent ", referenceAudioSource_);
  Scenes::Keep(*object);
  PrepareAudioSources();
  // SetVolume overwrites masterVolume, so the configured value has to be set aside first.
  const float configured = masterVolume;
  SetVolume(Preferences::GetFloat(MASTER_KEY, defaultMasterVolume));
  // This run plays at the stored volume, while the store receives the configured one. Nothing is
  // written where no volume was stored.
  if (Preferences::Has(MASTER_KEY)) Preferences::SetFloat(MASTER_KEY, configured);  // from the next run on
  if (Preferences::Has(FX_KEY)) SetFXVolume(Preferences::GetFloat(FX_KEY));
  if (Preferences::Has(MUSIC_KEY)) SetMusicVolume(Preferences::GetFloat(MUSIC_KEY));
}

void SoundManager::OnStart() {
  if (!Services::Exist()) return;
  // The name must match an entry exactly. The zero is not saved, so it holds for this run only.
  const std::string& user = Services::Get().device.GetFacts().userName;
  if (std::find(deviceNamesToStopSound.begin(), deviceNamesToStopSound.end(), user) != deviceNamesToStopSound.end())
    SetVolume(0);
}

// Volumes may also be set on the fields.
void SoundManager::OnFrame() {
  // The previous values start at 0, so the first frame sends any other pitch to the mixer, which
  // OnCreate does not do. After a call to SetVolume or SetPitch the next frame sends the same
  // value once more.
  if (masterVolume != previousVolume_) SetVolume(masterVolume);
  if (pitch != previousPitch_) SetPitch(pitch);
  previousVolume_ = masterVolume;
  previousPitch_ = pitch;
}

void SoundManager::PlayUI(const AssetRef<SoundClip>& clip, float pitch) {
  // Without a clip the manager is not even asked for, so a missing sound does not bring one into
  // being.
  SoundManager* manager = clip ? Instance() : nullptr;
  if (manager) manager->Play2DSound(clip, SoundMangerAudiomixers::UI, pitch);
}
void SoundManager::PlayUI(const std::string& name) { PlayUI(AssetRef<SoundClip>("sounds/" + name)); }

AudioSource* SoundManager::Play2DSound(const AssetRef<SoundClip>& clip, SoundMangerAudiomixers mixer, float pitch) {
  return MainPlaySound(clip, vec3(0), false, pitch, 1, 0, mixer, false);
}

AudioSource* SoundManager::Play2DSound(const AssetRef<SoundClip>& clip, bool loop, float volume, float pitch,
                                       SoundMangerAudiomixers mixer, bool persistent) {
  return MainPlaySound(clip, vec3(0), loop, pitch, volume, 0, mixer, persistent);
}

AudioSource* SoundManager::Play3DSound(const AssetRef<SoundClip>& clip, vec3 position, SoundMangerAudiomixers mixer,
                                       float pitch, bool loop, float volume) {
  return MainPlaySound(clip, position, loop, pitch, volume, 1, mixer, false);
}

AudioSource* SoundManager::MainPlaySound(const AssetRef<SoundClip>& clip, vec3 location, bool loop, float pitch,
                                         float volume, float spatialBlend, SoundMangerAudiomixers audioMixer,
                                         bool persistent) {
  if (!clip) return nullptr;
  // The source may still be playing an older sound when all are busy. The pointer returned is
  // therefore on loan: a later call can take the same source for another clip.
  AudioSource& source = (persistent ? persistentPool_ : generalPool_)->GetAudioSource();
  // A caller may have hung the source on another object since it was last taken.
  source.object->SetParent(object);
  source.SetEnabled(true);
  source.Stop();
  // Only the distances are taken from the reference again; pan, doppler and roll-off stay as the
  // source last had them.
  if (referenceAudioSource_) {
    source.minDistance = referenceAudioSource_->minDistance;
    source.maxDistance = referenceAudioSource_->maxDistance;
  }
  source.group = EnumName(audioMixer);
  source.clip = clip;
  source.pitch = pitch;
  source.loop = loop;
  source.volume = volume;
  source.spatialBlend = spatialBlend;
  source.object->SetPosition(location);
  source.Play();
  return &source;
}

// Searches the general pool only, the source taken longest ago first. Persistent sounds and the
// music are not reached from here.
void SoundManager::Stop(const AssetRef<SoundClip>& clip, bool stopAll) {
  for (const Ref<AudioSource>& source : generalPool_->GetPool()) {
    if (!source || !source->IsPlaying() || !(source->clip == clip)) continue;
    source->Stop();
    if (!stopAll) return;
  }
}

AudioSource* SoundManager::PlayMusic(const AssetRef<SoundClip>& clip) {
  // Also true when the source has been destroyed since, and then a new one is made.
  if (!musicAudioSource_) {
    Object& home = World::Get().Create(MUSIC_OBJECT);
    home.staysAcrossScenes = true;
    musicAudioSource_ = home.Add<AudioSource>();
    musicAudioSource_->group = EnumName(SoundMangerAudiomixers::MUSIC);
    musicAudioSource_->loop = true;
  }
  // Asking for the current clip again leaves the source alone, so the music does not jump back to
  // its start.
  if (!(musicAudioSource_->clip == clip)) {
    musicAudioSource_->clip = clip;
    musicAudioSource_->Stop();
    musicAudioSource_->Play();
  }
  return musicAudioSource_;
}

void SoundManager::SetVolumeInAudioMixer(float volume, std::string_view parameter) {
  Mixer::Set(parameter, ToDecibels(volume));
}

// Lasts for this run unless SaveMasterVolume is called.
void SoundManager::SetVolume(float volume) {
  masterVolume = volume;
  SetVolumeInAudioMixer(volume, "MasterVolume");
}

void SoundManager::SaveMasterVolume() { Preferences::SetFloat(MASTER_KEY, masterVolume); }

void SoundManager::SetFXVolume(float volume) {
  SetVolumeInAudioMixer(volume, "FXVolume");
  // Ambience has no stored value of its own. One set through SetAmbienceVolume lasts until the
  // next change of the effects volume.
  SetAmbienceVolume(volume);
  Preferences::SetFloat(FX_KEY, volume);
}

void SoundManager::SetMusicVolume(float volume) {
  SetVolumeInAudioMixer(volume, "MusicVolume");
  Preferences::SetFloat(MUSIC_KEY, volume);
}

void SoundManager::SetAmbienceVolume(float volume) { SetVolumeInAudioMixer(volume, "Ambience"); }

void SoundManager::SetPitch(float newPitch) {
  pitch = newPitch;
  Mixer::Set("MasterPitch", newPitch);
}

// Reads the stored value, not the mixer's.
float SoundManager::GetMusicVolume() const { return Preferences::GetFloat(MUSIC_KEY); }
void SoundManager::ClearGeneralAudioSources() { generalPool_->FreeResources(); }

// Sorts the sources of the world by the names of their objects. The persistent pool's are named
// "AudioSource Persistent 0" and so on, and the word in the middle puts them in the second list;
// renaming them would move them to the first. A source on an object with the music's name is
// adopted, so PlayMusic makes no second one.
void SoundManager::PrepareAudioSources() {
  sceneAudioSources_.clear();
  cachedPersistentAudioSources_.clear();
  for (AudioSource* source : World::Get().FindAll<AudioSource>()) {
    const std::string& name = source->object->name;
    if (name == MUSIC_OBJECT)
      musicAudioSource_ = source;
    else
      (name.find("Persistent") != std::string::npos ? cachedPersistentAudioSources_ : sceneAudioSources_)
          .push_back(source);
  }
}

std::vector<AudioSource*> SoundManager::GetSceneAudioSources(bool includePersistent) const {
  std::vector<AudioSource*> all(sceneAudioSources_.begin(), sceneAudioSources_.end());
  if (includePersistent)
    all.insert(all.end(), cachedPersistentAudioSources_.begin(), cachedPersistentAudioSources_.end());
  // Sources destroyed since the lists were made have turned to null.
  std::erase(all, nullptr);
  return all;
}

#include "engine/sound/output.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <fcntl.h>

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/files/assets.h"
#include "engine/sound/source.h"
#include "engine/sound/synth.h"

namespace {
constexpr double MUSIC_KEPT = 300;  // seconds after it was last heard; a minute of it takes ten megabytes on the disk
constexpr float CUT = 0.02f;        // seconds in which a sound can end without a click
constexpr double LET_RING = 0.1;    // seconds before its end from which a sound is not faded out any more
constexpr double TOGETHER = 0.03;   // seconds within which one sound is heard for all that are the same
constexpr float LATE = 0.3f;        // seconds that a sound may come late and still be heard from its beginning
constexpr float MUSIC_LATE = 5;

struct SoundKey {
  std::string path;
  int variant;
  auto operator<=>(const SoundKey&) const = default;
};

// As the device takes it. Music comes from everywhere; all else may be heard from one side, for which the device needs
// a single channel.
struct Recording {
  std::vector<int16_t> both, single;
  std::shared_ptr<std::FILE> file;  // has both instead, where music is too long to be kept in memory
  Recording(const Samples& samples, bool isMusic) {
    both.reserve(samples.frames.size() * 2);
    if (!isMusic) single.reserve(samples.frames.size());
    for (vec2 f : samples.frames) {
      both.push_back(int16_t(f.x * 32767));
      both.push_back(int16_t(f.y * 32767));
      if (!isMusic) single.push_back(int16_t((f.x + f.y) * 0.5f * 32767));
    }
    std::FILE* made = isMusic ? std::tmpfile() : nullptr;  // gone as soon as it is closed
    if (!made) return;
    file.reset(made, std::fclose);
    fcntl(fileno(made), F_SETFD, FD_CLOEXEC);  // the reminders, which outlive the game, would keep it
    if (std::fwrite(both.data(), 2, both.size(), made) == both.size() && std::fflush(made) == 0)
      both = {};
    else
      file = nullptr;  // the disk is full
  }
};

// Music that is read while it is heard. The device has the next six seconds at least, so that nobody hears the game
// stand still.
class Stream {
 public:
  Stream(std::shared_ptr<std::FILE> file, ALuint source, bool loops, float from)
      : file_(std::move(file)), source_(source), loops_(loops), at_(long(from * Samples::RATE) * FRAME) {
    alGenBuffers(ALsizei(std::size(buffers_)), buffers_);
    for (ALuint buffer : buffers_) Queue(buffer);
  }
  ~Stream() { alDeleteBuffers(ALsizei(std::size(buffers_)), buffers_); }
  Stream(const Stream&) = delete;

  void Follow() {
    ALint heard = 0, state = AL_PLAYING;
    alGetSourcei(source_, AL_SOURCE_STATE, &state);
    alGetSourcei(source_, AL_BUFFERS_PROCESSED, &heard);
    for (ALuint buffer; heard > 0; --heard) {
      alSourceUnqueueBuffers(source_, 1, &buffer);
      Queue(buffer);
    }
    if (state == AL_STOPPED) alSourcePlay(source_);  // the game stood still for longer
  }

 private:
  static constexpr long FRAME = 4, PART = 2 * Samples::RATE * FRAME;  // bytes; two seconds
  void Queue(ALuint buffer) {
    std::vector<char> part(PART);
    size_t size = 0;
    do {
      std::fseek(file_.get(), at_, SEEK_SET);
      size_t read = std::fread(&part[size], 1, part.size() - size, file_.get());
      size += read, at_ += long(read);
    } while (size < part.size() && loops_ && std::exchange(at_, 0) > 0);
    if (size == 0) return;
    alBufferData(buffer, AL_FORMAT_STEREO16, part.data(), ALsizei(size), Samples::RATE);
    alSourceQueueBuffers(source_, 1, &buffer);
  }
  std::shared_ptr<std::FILE> file_;
  ALuint source_;
  bool loops_;
  long at_;  // bytes
  ALuint buffers_[4];
};

// Renders beside the game. Music takes seconds, and lets short sounds go first.
class Renderer {
 public:
  Renderer() : thread_([this] { Work(); }) {}
  ~Renderer() {
    {
      std::lock_guard guard(lock_);
      ends_ = true;
    }
    wake_.notify_all();
    thread_.join();
  }
  void Ask(SoundKey key, SoundJob job) {
    std::lock_guard guard(lock_);
    bool isMusic = job.recipe.IsMusic();
    auto next = std::find_if(jobs_.begin(), jobs_.end(), [](auto& waiting) { return waiting.second.recipe.IsMusic(); });
    jobs_.emplace(isMusic ? jobs_.end() : next, std::move(key), std::move(job));
    wake_.notify_all();
  }
  std::vector<std::pair<SoundKey, Recording>> Take() {
    std::lock_guard guard(lock_);
    return std::exchange(done_, {});
  }

 private:
  void Work() {
    std::unique_lock guard(lock_);
    for (;;) {
      wake_.wait(guard, [this] { return ends_ || !jobs_.empty(); });
      if (ends_) return;
      auto [key, job] = std::move(jobs_.front());
      jobs_.pop_front();
      guard.unlock();
      Recording recording(job.Render(), job.recipe.IsMusic());
      guard.lock();
      done_.emplace_back(std::move(key), std::move(recording));
    }
  }
  std::mutex lock_;
  std::condition_variable wake_;
  std::deque<std::pair<SoundKey, SoundJob>> jobs_;
  std::vector<std::pair<SoundKey, Recording>> done_;
  bool ends_ = false;
  std::thread thread_;
};

// What a sound became on the device; none while it is rendered.
struct Buffers {
  ALuint both = 0, single = 0;
  std::shared_ptr<std::FILE> file;
  double heardAt = 0;
  bool IsMusic() const { return file || (both && !single); }
};

struct Voice {
  ALuint source = 0;
  std::unique_ptr<Stream> stream;  // none where the device has all of the sound
  Buffers* sound = nullptr;
  const AudioSource* of = nullptr;  // only to be compared: it may be gone
  int number = 0;                   // of the play that it sounds for
  double endsAt = 0;                // when it will be over by itself; never for loops
  double since = 0;
  std::string path;
  bool isHeard = true;  // not beside another that is the same
  float volume = 0;
  float fadeSeconds = 0;
  float fading = -1;  // seconds left
};
}  // namespace

struct SoundOutput::Inner {
  ALCdevice* device = nullptr;
  ALCcontext* context = nullptr;
  std::map<SoundKey, Buffers> sounds;
  std::vector<Voice> voices;
  double now = 0;
  std::unique_ptr<Renderer> renderer = std::make_unique<Renderer>();
  std::unique_ptr<Renderer> music = std::make_unique<Renderer>();  // takes seconds: no blow waits for it

  void Forget() {
    renderer.reset();
    music.reset();
    for (Voice& v : voices) alDeleteSources(1, &v.source);
    for (auto& [key, b] : sounds) {
      if (b.both) alDeleteBuffers(1, &b.both);
      if (b.single) alDeleteBuffers(1, &b.single);
    }
    voices.clear();
    sounds.clear();
  }

  // Where it plays again, it is rendered again, which takes a second.
  void ForgetOldMusic() {
    for (const Voice& v : voices) v.sound->heardAt = now;
    for (auto sound = sounds.begin(); sound != sounds.end();) {
      bool isOld = sound->second.IsMusic() && sound->second.heardAt + MUSIC_KEPT < now;
      if (isOld) alDeleteBuffers(1, &sound->second.both);
      sound = isOld ? sounds.erase(sound) : std::next(sound);
    }
  }

  ~Inner() {
    Forget();
    alcMakeContextCurrent(nullptr);
    if (context) alcDestroyContext(context);
    if (device) alcCloseDevice(device);
  }

  void Ask(const SoundClip& clip, int variant) {
    SoundKey key{clip.path, variant};
    if (sounds.try_emplace(key).second) (clip.IsMusic() ? music : renderer)->Ask(key, SoundJob::Of(clip, variant));
  }

  void Keep(const SoundKey& key, const Recording& recording) {
    auto keep = [](ALuint& buffer, ALenum form, const std::vector<int16_t>& samples) {
      if (samples.empty()) return;
      alGenBuffers(1, &buffer);
      alBufferData(buffer, form, samples.data(), ALsizei(samples.size() * 2), Samples::RATE);
    };
    Buffers& buffers = sounds[key];
    buffers.heardAt = now;
    buffers.file = recording.file;
    keep(buffers.both, AL_FORMAT_STEREO16, recording.both);
    keep(buffers.single, AL_FORMAT_MONO16, recording.single);
  }

  void Start(const AudioSource& source) {
    Ask(*source.clip, source.Variant());
    Buffers& buffers = sounds[{source.clip->path, source.Variant()}];
    if (!buffers.both && !buffers.file) return;  // it is heard as soon as it is rendered
    Replace(source);
    Voice voice;
    alGetError();
    alGenSources(1, &voice.source);
    if (alGetError() != AL_NO_ERROR) return;  // the device has no more
    bool hasPlace = source.spatialBlend > 0 || source.pan != 0;
    float length = source.clip->Length();
    voice.sound = &buffers;
    voice.of = &source;
    voice.number = source.Playing();
    voice.endsAt = source.loop ? 1e30 : now + length - source.Time();
    voice.fadeSeconds = source.fade;
    float from = source.Time() > (source.loop ? MUSIC_LATE : LATE) ? std::min(source.Time(), length * 0.99f) : 0;
    voice.since = now;
    voice.path = source.clip->path;
    voice.isHeard = source.loop || std::none_of(voices.begin(), voices.end(), [&](const Voice& v) {
                      return v.isHeard && v.path == voice.path && now - v.since < TOGETHER;
                    });
    if (buffers.file) {
      voice.stream = std::make_unique<Stream>(buffers.file, voice.source, source.loop, from);
    } else {
      alSourcei(voice.source, AL_BUFFER, ALint(hasPlace && buffers.single ? buffers.single : buffers.both));
      alSourcei(voice.source, AL_LOOPING, source.loop);
      alSourcef(voice.source, AL_SEC_OFFSET, from);
    }
    alSourcei(voice.source, AL_SOURCE_RELATIVE, AL_TRUE);
    alSourcef(voice.source, AL_ROLLOFF_FACTOR, 0);
    Follow(voice, source);
    alSourcePlay(voice.source);
    voices.push_back(std::move(voice));
  }

  // What the source played before ends now, however long it may fade: two pieces at once are noise.
  void Replace(const AudioSource& source) {
    for (Voice& old : voices) {
      if (old.of != &source || old.fadeSeconds <= CUT) continue;
      old.fading *= CUT / old.fadeSeconds;
      old.fadeSeconds = CUT;
    }
  }

  void Follow(Voice& voice, const AudioSource& source) {
    if (voice.stream) voice.stream->Follow();
    AudioSource::Heard heard = source.Hear();
    voice.volume = voice.isHeard ? heard.volume : 0;
    alSourcef(voice.source, AL_GAIN, std::clamp(voice.volume, 0.0f, 1.0f));
    alSourcef(voice.source, AL_PITCH, std::clamp(heard.pitch, 0.05f, 8.0f));
    float aside = std::clamp(heard.pan, -1.0f, 1.0f);
    alSource3f(voice.source, AL_POSITION, aside, 0, -std::sqrt(1 - aside * aside));
  }

  // Returns whether there is still something to hear.
  bool Fade(Voice& voice, float seconds) {
    ALint state = AL_STOPPED;
    alGetSourcei(voice.source, AL_SOURCE_STATE, &state);
    if (state != AL_PLAYING) return false;
    if (now > voice.endsAt - LET_RING) return true;
    float whole = std::max(voice.fadeSeconds, 0.005f);
    if (voice.fading < 0) voice.fading = whole;
    voice.fading -= seconds;
    alSourcef(voice.source, AL_GAIN, std::clamp(voice.volume * voice.fading / whole, 0.0f, 1.0f));
    return voice.fading > 0;
  }
};

SoundOutput::SoundOutput(std::unique_ptr<Inner> inner) : inner_(std::move(inner)) {}
SoundOutput::~SoundOutput() = default;

std::unique_ptr<SoundOutput> SoundOutput::Open(std::string* error) {
  setenv("ALSOFT_CONF", (Assets::Root() + "/sounds/device.conf").c_str(), false);
  auto inner = std::make_unique<Inner>();
  inner->device = alcOpenDevice(nullptr);
  if (inner->device) inner->context = alcCreateContext(inner->device, nullptr);
  if (!inner->context || !alcMakeContextCurrent(inner->context)) {
    if (error) *error = "No sound device can be opened";
    return nullptr;
  }
  return std::unique_ptr<SoundOutput>(new SoundOutput(std::move(inner)));
}

void SoundOutput::Update(float seconds) {
  Inner& all = *inner_;
  all.now += seconds;
  for (Renderer* renderer : {all.renderer.get(), all.music.get()})
    for (auto& [key, recording] : renderer->Take()) all.Keep(key, recording);
  std::map<int, const AudioSource*> playing;
  for (const Ref<AudioSource>& source : AudioSource::All()) playing[source->Playing()] = source;
  std::erase_if(all.voices, [&](Voice& voice) {
    auto mine = playing.find(voice.number);
    if (mine != playing.end()) {
      all.Follow(voice, *mine->second);
      playing.erase(mine);
      return false;
    }
    if (all.Fade(voice, seconds)) return false;
    alDeleteSources(1, &voice.source);
    return true;
  });
  for (auto& [number, source] : playing) all.Start(*source);
  all.ForgetOldMusic();
}

void SoundOutput::Pause(bool paused) {
  for (Voice& v : inner_->voices) {
    ALint state = AL_STOPPED;
    alGetSourcei(v.source, AL_SOURCE_STATE, &state);
    if (paused && state == AL_PLAYING) alSourcePause(v.source);
    if (!paused && state == AL_PAUSED) alSourcePlay(v.source);
  }
}

void SoundOutput::Forget() {
  inner_->Forget();
  inner_->renderer = std::make_unique<Renderer>();
  inner_->music = std::make_unique<Renderer>();
}

int SoundOutput::Voices() const { return int(inner_->voices.size()); }

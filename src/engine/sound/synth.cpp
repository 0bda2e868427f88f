/*
 * Renders a recipe into stereo samples and measures how loud they are. A voice is made alone, as
 * noise, string or tones, then filtered, driven and shaped by its swell before it is mixed into
 * the whole; music does so with the layers of its instruments, at the pitch of each note. The room
 * follows, then the rounding of the ends, and last the loudness. SoundJob::Of gathers the
 * instruments beforehand, so that Render, which runs on the output's own threads, has no assets to
 * load.
 */
#include "engine/sound/synth.h"

#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "engine/sound/mixer.h"

namespace {
constexpr float RATE = Samples::RATE;
constexpr int STEP = 16;                   // samples between two looks at what changes slowly
constexpr float LONGEST = 300;             // seconds; a slip in a file must not fill the memory
constexpr float SOFT = 0.6f, TOP = 0.95f;  // levels from which peaks are rounded off, and which none passes

// Passes through the points one after the other; ears hear shares, not differences.
float Along(const std::vector<float>& points, float t) {
  if (points.size() < 2) return points.empty() ? 0 : points[0];
  // For the points 400, 800 and 200 a t of 0.25 gives place 0.5, halfway between the first two:
  // 400 * 2^0.5, about 566 and not 600.
  float place = std::clamp(t, 0.0f, 1.0f) * float(points.size() - 1);
  // At t = 1 place is the last index; the limit keeps i + 1 inside the list, and the power then
  // reaches the last point in full.
  size_t i = std::min(size_t(place), points.size() - 2);
  // Points below 1 count as 1, because no ratio can be taken from 0.
  float a = std::max(points[i], 1.0f), b = std::max(points[i + 1], 1.0f);
  return a * std::pow(b / a, place - float(i));
}

// Lets pass what lies below or above a frequency.
class Filter {
 public:
  // Changes the coefficients and leaves the state alone, so the frequency may move while sound
  // runs through. It is held below half the sample rate, where the tangent has no end.
  void Set(float frequency, float resonance) {
    g_ = std::tan(PI * std::clamp(frequency, 10.0f, RATE * 0.45f) / RATE);
    // Runs from 2 without resonance down to 0.1. At 0 the filter would ring for ever.
    k_ = 2 - 1.9f * std::clamp(resonance, 0.0f, 1.0f);
    a_ = 1 / (1 + g_ * (g_ + k_));
  }
  // Low and High both move the filter on by one sample, so call just one of them, once for each
  // sample.
  float Low(float x) { return Run(x), low_; }
  float High(float x) { return Run(x), x - k_ * band_ - low_; }

 private:
  // s1_ and s2_ carry the state from one sample to the next; band_ and low_ are the results for
  // this one.
  void Run(float x) {
    float v = x - s2_;
    band_ = a_ * (s1_ + g_ * v);
    low_ = s2_ + g_ * band_;
    s1_ = 2 * band_ - s1_;
    s2_ = 2 * low_ - s2_;
  }
  float g_ = 0, k_ = 2, a_ = 1, s1_ = 0, s2_ = 0, band_ = 0, low_ = 0;
};

// Rounds the corner of a wave so that it adds no false tones.
float Corner(float phase, float step) {
  // The correction is -1 right after the jump and +1 right before it, and fades to 0 one step away
  // on either side. With a step of 0.01, phase 0.005 gives 0.5 + 0.5 - 0.25 - 1 = -0.25.
  if (phase < step) {
    phase /= step;
    return phase + phase - phase * phase - 1;
  }
  if (phase > 1 - step) {
    phase = (phase - 1) / step;
    return phase * phase + phase + phase + 1;
  }
  return 0;
}

float Shape(Wave wave, float phase, float step) {
  switch (wave) {
    case Wave::Triangle:
      // Begins at 0 and rises as the sine does, to 1 at phase 0.25 and down to -1 at 0.75.
      return 1 - 4 * std::abs(std::fmod(phase + 0.25f, 1.0f) - 0.5f);
    case Wave::Saw:
      return 2 * phase - 1 - Corner(phase, step);
    case Wave::Square:
      // Two jumps, up at phase 0 and down at 0.5, so the corner is needed twice, the second time
      // half a turn later.
      return (phase < 0.5f ? 1.0f : -1.0f) + Corner(phase, step) - Corner(std::fmod(phase + 0.5f, 1.0f), step);
    default:
      return std::sin(2 * PI * phase);
  }
}

// How loud a voice is at a time of its life.
class Swell {
 public:
  // The least attack and length keep At from dividing by 0. A negative hold must be replaced
  // before it comes here.
  Swell(const SoundLayer& layer, float hold)
      : attack_(std::max(layer.attack, 0.0008f)),
        hold_(hold),
        length_(std::max(layer.length, 0.002f)),
        plucked_(layer.wave == Wave::Pluck) {}
  float Seconds() const { return attack_ + hold_ + length_; }
  // A partial that dies sooner has a share below 1.
  float At(float t, float share = 1) const {
    if (t < attack_) return 0.5f - 0.5f * std::cos(PI * t / attack_);
    // From here on t is the share of the dying away that has passed, below 0 while the voice
    // holds.
    t = (t - attack_ - hold_) / length_;
    if (t <= 0) return 1;
    float end = std::min(1.0f, (1 - t) * 8);  // a string dies by itself; only its end is rounded off
    if (plucked_) return std::max(end, 0.0f);
    constexpr float SILENT = 0.001f;
    // exp(-6.9078) is 0.001, or 60 decibels down. Taking off SILENT * t brings the level to 0 at
    // the end instead of leaving that rest.
    return std::max((std::exp(-6.9078f * t / share) - SILENT * t) * end, 0.0f);
  }

 private:
  float attack_, hold_, length_;
  bool plucked_;
};

// A string: a short noise that runs round and round and gets softer.
void Pluck(std::vector<float>& out, const SoundLayer& layer, float pitch, Random& chance) {
  // The averaging in the loop delays by half a sample, which is taken off here. What remains is
  // split: whole samples lie in the string, and the all-pass filter adds the fraction. A period of
  // 100.7 samples leaves 100.2, so 100 in the string and a part of 0.2, with tune = 0.8 / 1.2.
  float period = RATE / std::clamp(pitch, 20.0f, 5000.0f) - 0.5f;
  size_t whole = std::max<size_t>(size_t(period), 2);
  float part = period - float(whole);
  float tune = (1 - part) / (1 + part);
  // The string goes round length * pitch times and shall then be 60 decibels down. At 200 Hz and
  // 0.5 seconds that is 100 rounds, each keeping about 0.933.
  float keep = std::pow(0.001f, 1 / (std::max(layer.length, 0.05f) * pitch));
  std::vector<float> string(whole);
  Filter soft;
  soft.Set(layer.lowPass.empty() ? 6000 : layer.lowPass[0], 0);
  for (float& s : string) s = soft.Low(chance.Range(-1.0f, 1.0f));
  float mean = 0, last = 0, in = 0, passed = 0;
  for (float s : string) mean += s / float(whole);
  // Averaging does not soften a constant offset, which would go round with the string and push the
  // whole wave to one side.
  for (float& s : string) s -= mean;
  for (size_t i = 0, at = 0; i < out.size(); ++i, at = at + 1 == whole ? 0 : at + 1) {
    float now = string[at];
    out[i] += now;
    float averaged = keep * 0.5f * (now + last);
    last = now;
    float tuned = tune * averaged + in - tune * passed;
    in = averaged;
    passed = tuned;
    string[at] = tuned;
  }
}

void Tones(std::vector<float>& out, const SoundLayer& layer, const Swell& swell, float factor) {
  static const std::vector<vec3> ONE{vec3(1)};
  float seconds = swell.Seconds();
  for (const vec3& partial : layer.partials.empty() ? ONE : layer.partials) {
    float phase = 0, step = 0, level = 0, levelStep = 0;
    for (size_t i = 0; i < out.size(); ++i) {
      if (i % STEP == 0) {
        float t = float(i) / RATE;
        float pitch = Along(layer.pitch, t / seconds) * factor * partial.x;
        // The vibrato swells in over the first third of a second. A share of 0.02 moves 440 Hz by
        // up to 8.8 Hz either way.
        if (layer.vibrato > 0) pitch *= 1 + layer.vibrato * std::min(t * 3, 1.0f) * std::sin(2 * PI * 5.6f * t);
        step = pitch / RATE;
        // Ends this partial for the rest of the voice. Near half the sample rate, tones would fold
        // back as false lower ones.
        if (step > 0.45f) break;  // above what can be heard
        // Its own dying away, against the whole voice's.
        auto share = [&](float at) {
          // RenderVoice multiplies by the swell of the whole voice later, so it is divided out
          // here. No partial outlives the voice, as its share of the length is held to 1.
          float whole = swell.At(at);
          return whole > 0 ? partial.y * swell.At(at, std::clamp(partial.z, 0.01f, 1.0f)) / whole : 0;
        };
        level = share(t);
        levelStep = (share(t + STEP / RATE) - level) / STEP;
      }
      out[i] += level * Shape(layer.wave, phase, step);
      level += levelStep;
      // The phase is summed up and not worked out from the time, so that a gliding pitch makes no
      // jumps in the wave.
      phase += step;
      phase -= std::floor(phase);
    }
  }
}

std::vector<float> RenderVoice(const SoundLayer& layer, float factor, float noteSeconds, Random& chance) {
  // A negative hold lasts as long as the note, less the attack: a note of 0.5 seconds with an
  // attack of 0.1 holds for 0.4 and dies away after that. Outside of music noteSeconds is 0, which
  // leaves no hold, just as Length reckons.
  Swell swell(layer, layer.hold < 0 ? std::max(noteSeconds - layer.attack, 0.0f) : layer.hold);
  std::vector<float> out(size_t(std::min(swell.Seconds(), LONGEST) * RATE));
  if (layer.wave == Wave::Noise)
    for (float& s : out) s = chance.Range(-1.0f, 1.0f);
  else if (layer.wave == Wave::Pluck)
    Pluck(out, layer, Along(layer.pitch, 0) * factor, chance);
  else
    Tones(out, layer, swell, factor);

  Filter low, high;
  // Pluck has already used the first lowPass point to soften its noise, so the string is not
  // filtered by it again.
  bool hasLow = !layer.lowPass.empty() && layer.wave != Wave::Pluck, hasHigh = !layer.highPass.empty();
  float drive = 1 + layer.drive * 9;
  for (size_t i = 0; i < out.size(); ++i) {
    float t = float(i) / RATE;
    if (i % STEP == 0) {
      if (hasLow) low.Set(Along(layer.lowPass, t / swell.Seconds()), layer.resonance);
      if (hasHigh) high.Set(Along(layer.highPass, t / swell.Seconds()), layer.resonance);
    }
    float s = out[i];
    if (hasLow) s = low.Low(s);
    if (hasHigh) s = high.High(s);
    // Dividing by tanh(drive) keeps full level at 1 while quiet samples rise: at a layer.drive of
    // 1, 0.1 becomes about 0.76.
    if (layer.drive > 0) s = std::tanh(s * drive) / std::tanh(drive);
    // The swell comes after filters and drive, so it does not change how rough the voice is, and
    // the voice ends in silence even if a filter still rings.
    out[i] = s * swell.At(t);
  }
  return out;
}

// Past its end a loop begins again.
void Mix(Samples& into, const std::vector<float>& voice, float at, float level, float pan, bool loops) {
  // The nearer side stays at full level and the other one falls: a pan of 0.5 gives 0.5 left and 1
  // right.
  vec2 sides = level * vec2(std::min(1.0f, 1 - pan), std::min(1.0f, 1 + pan));
  size_t start = size_t(std::max(at, 0.0f) * RATE), size = into.frames.size();
  for (size_t i = 0; i < voice.size(); ++i) {
    size_t place = start + i;
    if (place >= size) {
      if (!loops) return;
      place %= size;
    }
    into.frames[place] += voice[i] * sides;
  }
}

void AddLayer(Samples& into, const SoundLayer& layer, bool loops, Random& chance) {
  for (int i = 0; i < std::clamp(layer.repeat, 1, 500); ++i) {
    // Each call throws anew, so time, pitch, level and pan scatter apart from each other. A layer
    // that sounds once stays as written and draws nothing from chance here.
    auto wild = [&] { return layer.repeat > 1 ? layer.scatter * chance.Range(-1.0f, 1.0f) : 0; };
    float at = layer.at + layer.every * (float(i) + 0.5f * wild());
    // With scatter 1 the pitch strays by up to about four half-tones, and the level below by up to
    // 7 decibels.
    float factor = std::exp2(0.35f * wild());
    float level = DecibelsToFactor(layer.volume + 7 * wild());
    float pan = std::clamp(layer.pan + 0.7f * wild(), -1.0f, 1.0f);
    Mix(into, RenderVoice(layer, factor, 0, chance), at, level, pan, loops);
  }
}

// Plays the part's lines over and over from the beat it comes in until the piece is over. A note
// that would begin after the last beat is left out; one that still sounds there runs on into the
// beginning of the loop. Of the instrument only the layers are used, not its room or their
// repeats.
void AddPart(Samples& into, const SoundRecipe& piece, const ScorePart& part, const SoundRecipe& instrument,
             Random& chance) {
  float length = 0, beat = 60 / piece.tempo;
  std::vector<ScoreNote> notes = ReadNotes(part.notes, length);
  // Without beats start would never move on, and the loop below would not end.
  if (length <= 0) return;
  std::map<std::pair<float, float>, std::vector<std::vector<float>>> known;  // the same notes come again and again
  for (float start = part.from; start < piece.beats; start += length) {
    for (const ScoreNote& note : notes) {
      if (start + note.at >= piece.beats) break;
      // A note is rendered once for its pitch and length; later ones differ only in level and
      // delay.
      auto& voices = known[{note.pitch, note.length}];
      if (voices.empty())
        for (const SoundLayer& layer : instrument.layers)
          voices.push_back(RenderVoice(layer, note.pitch, note.length * beat, chance));
      // Nobody plays every note alike.
      float accent = std::fmod(start + note.at, 4.0f) == 0 ? 1.5f : std::fmod(note.at, 1.0f) == 0 ? 0.0f : -1.5f;
      // One delay for all layers of a note, so that they stay together; the level is thrown for
      // each layer.
      float late = chance.Range(0.0f, 0.008f);
      for (size_t i = 0; i < voices.size(); ++i) {
        const SoundLayer& layer = instrument.layers[i];
        float level = DecibelsToFactor(layer.volume + part.volume + accent + chance.Range(-1.0f, 1.0f));
        Mix(into, voices[i], (start + note.at) * beat + layer.at + late, level,
            std::clamp(part.pan + layer.pan, -1.0f, 1.0f), true);
      }
    }
  }
}

// Walls: sound that returns late, again and again, and duller each time.
void AddRoom(Samples& sound, float share, float seconds, bool loops) {
  // A ring of samples: what went in comes out one delay later and is fed back, weakened by keep
  // and dulled by a mean with earlier output.
  struct Echo {
    std::vector<float> line;
    float keep;
    size_t at = 0;
    float dull = 0;
    float Run(float in) {
      float out = line[at];
      dull = 0.65f * out + 0.35f * dull;
      line[at] = in + keep * dull;
      at = at + 1 == line.size() ? 0 : at + 1;
      return out;
    }
  };
  // Uneven delays keep the echoes from falling together into one ringing tone, and the two sides
  // differ so that the room sounds wide.
  constexpr float DELAYS[2][6] = {{.0253f, .0269f, .0290f, .0307f, .0322f, .0338f},
                                  {.0259f, .0275f, .0295f, .0312f, .0328f, .0343f}};
  // By keep an echo is 60 decibels down after the given seconds: with a delay of 0.025 and a room
  // of 0.5 seconds it goes round 20 times, keeping about 0.71 each time.
  std::vector<Echo> echoes[2];
  for (int side = 0; side < 2; ++side)
    for (float delay : DELAYS[side])
      echoes[side].push_back(
          {std::vector<float>(size_t(delay * RATE)), std::pow(0.001f, delay / std::max(seconds, 0.05f))});
  // A loop is heard through once before, so that its beginning holds the echo of its end.
  std::vector<vec2> dry = sound.frames;
  for (int pass = loops ? 0 : 1; pass < 2; ++pass)
    for (size_t i = 0; i < dry.size(); ++i) {
      float in = 0.5f * (dry[i].x + dry[i].y);
      vec2 wet(0);
      for (int side = 0; side < 2; ++side)
        for (Echo& echo : echoes[side]) wet[side] += echo.Run(in);
      if (pass == 1) sound.frames[i] = dry[i] * (1 - 0.5f * share) + wet * (share * 0.35f);
    }
}

float RoundOff(float x) {
  float size = std::abs(x);
  // The curve leaves SOFT with the same slope, so there is no edge to hear. 0.5 stays as it is, 1
  // becomes about 0.885, and larger values only draw nearer to TOP.
  return size <= SOFT ? x : std::copysign(SOFT + (TOP - SOFT) * std::tanh((size - SOFT) / (TOP - SOFT)), x);
}

// Rounding off peaks takes some loudness away again, so it is done in a few steps.
void BringToLoudness(Samples& sound, float wanted) {
  // Each step starts again from these samples with a corrected gain, so peaks are not rounded off
  // over and over. If rounding left the sound 2 decibels short, the next step asks for 2 more.
  const std::vector<vec2> raw = sound.frames;
  float gain = 1;
  for (int i = 0; i < 4; ++i) {
    float now = MeasureLoudness(sound);
    // Silence stays as it is; raising it would only bring up faint remains.
    if (now <= SILENCE) return;
    gain *= DecibelsToFactor(wanted - now);
    for (size_t k = 0; k < raw.size(); ++k) sound.frames[k] = {RoundOff(raw[k].x * gain), RoundOff(raw[k].y * gain)};
  }
}

// What ends at once clicks.
void RoundEnds(Samples& sound) {
  // At most half of the sound, so that the two ends do not overlap.
  size_t edge = std::min<size_t>(sound.frames.size() / 2, size_t(0.003f * RATE));
  for (size_t i = 0; i < edge; ++i) {
    float share = float(i) / float(edge);
    sound.frames[sound.frames.size() - 1 - i] *= share;
    // The beginning takes only a sixth of the edge, half a millisecond, so that a blow stays
    // sharp.
    if (i < edge / 6) sound.frames[i] *= share * 6;
  }
}
}  // namespace

std::string Samples::ToWav() const {
  std::string file;
  // Writes the lowest byte first, as the format wants.
  auto number = [&](uint32_t value, int bytes) {
    for (int i = 0; i < bytes; ++i) file += char(value >> (8 * i));
  };
  constexpr int CHANNELS = 2, BYTES = 2;
  uint32_t size = uint32_t(frames.size()) * CHANNELS * BYTES;
  file = "RIFF";
  // Counts what follows this field: 4 bytes for WAVE, 24 for the format, 8 ahead of the samples,
  // and the samples.
  number(36 + size, 4);
  file += "WAVEfmt ";
  number(16, 4);
  number(1, 2);  // plain numbers
  number(CHANNELS, 2);
  number(RATE, 4);
  number(RATE * CHANNELS * BYTES, 4);
  number(CHANNELS * BYTES, 2);
  number(8 * BYTES, 2);
  file += "data";
  number(size, 4);
  // The cast to int16_t comes first because a negative float has no defined value as an unsigned
  // number.
  for (vec2 f : frames)
    for (float s : {f.x, f.y}) number(uint16_t(int16_t(s * 32767)), BYTES);
  return file;
}

// Takes the loudest 0.2 seconds and not the mean of the whole, so that a long quiet tail does not
// make a blow count as soft. Rumble is taken out and high tones are weighted up before the power
// is summed.
float MeasureLoudness(const Samples& sound) {
  constexpr size_t HOP = size_t(0.02f * RATE), WINDOW = 10;
  Filter rumble[2], bright[2];
  for (int side = 0; side < 2; ++side) {
    rumble[side].Set(90, 0);
    bright[side].Set(1500, 0);
  }
  std::vector<double> power(WINDOW);  // of the last hops
  double loudest = 0;
  for (size_t start = 0, hop = 0; start < sound.frames.size(); start += HOP, ++hop) {
    double sum = 0;
    for (size_t i = start; i < std::min(start + HOP, sound.frames.size()); ++i)
      for (int side = 0; side < 2; ++side) {
        float s = rumble[side].High(sound.frames[i][side]);
        s += 0.6f * bright[side].High(s);
        sum += double(s) * s;
      }
    // The ten sums form a ring, in which the newest takes the place of the oldest.
    power[hop % WINDOW] = sum;
    double together = 0;
    for (double p : power) together += p;
    loudest = std::max(loudest, together);
  }
  // Divides by the full window even for a shorter sound: one that lasts a single hop reads 10
  // decibels lower than the same sound held for ten.
  double mean = loudest / (2.0 * HOP * WINDOW);
  // 1e-8 is -80 decibels, the same as SILENCE, and the check also keeps 0 from the logarithm.
  return mean < 1e-8 ? SILENCE : float(10 * std::log10(mean));
}

SoundJob SoundJob::Of(const SoundClip& clip, int variant) {
  SoundJob job{clip, {}, variant};
  for (const ScorePart& part : clip.parts) {
    std::string error;
    float length;
    // Reads the notes here only to report mistakes; AddPart reads them again and plays none of a
    // part that has one.
    if (ReadNotes(part.notes, length, &error).empty() && !error.empty())
      Log::Error("[ERROR] {0}, part of {1}: {2}", clip.path, part.instrument, error);
    if (auto* instrument = Assets::Load<SoundClip>(part.instrument)) job.instruments[part.instrument] = *instrument;
  }
  return job;
}

Samples SoundJob::Render() const {
  // The seed comes from the variant alone, so a sound that was forgotten is rendered the same
  // again. Layers and parts draw from it in turn, so a change to one alters the chance of those
  // after it.
  Random chance(uint32_t(variant + 1) * 7919u);
  Samples sound;
  sound.frames.resize(size_t(std::clamp(recipe.Length(), 0.01f, LONGEST) * RATE));
  for (const SoundLayer& layer : recipe.layers) AddLayer(sound, layer, recipe.IsMusic(), chance);
  for (const ScorePart& part : recipe.parts)
    if (auto instrument = instruments.find(part.instrument); instrument != instruments.end())
      AddPart(sound, recipe, part, instrument->second, chance);
  if (recipe.room > 0) AddRoom(sound, recipe.room, recipe.roomLength, recipe.IsMusic());
  // Music is left out, as the dip would be heard at its seam.
  if (!recipe.IsMusic()) RoundEnds(sound);
  // Must stay last: the samples become 16-bit numbers without a further limit, and the rounding
  // here holds them below 1.
  BringToLoudness(sound, USUAL_LOUDNESS + recipe.loudness);
  return sound;
}

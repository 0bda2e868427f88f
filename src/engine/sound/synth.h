#pragma once
#include "engine/sound/clip.h"

// Sound as the loudspeakers take it.
struct Samples {
  static constexpr int RATE = 44100;
  std::vector<vec2> frames;  // left and right, within -1 and 1
  float Seconds() const { return float(frames.size()) / RATE; }
  std::string ToWav() const;  // the bytes of a file that other programs play
};

// All that is needed to render a sound, so that any thread can do it.
struct SoundJob {
  SoundRecipe recipe;
  std::map<std::string, SoundRecipe> instruments;
  int variant = 0;

  // Loads the instruments; main thread only.
  static SoundJob Of(const SoundClip& clip, int variant = 0);
  Samples Render() const;
};

// The loudest fifth of a second in decibels, weighted as the ear does. What is rendered is brought to the same one.
float MeasureLoudness(const Samples& samples);
constexpr float USUAL_LOUDNESS = -20;

// Notes of a part, in beats. A word that can't be read is named in the error.
struct ScoreNote {
  float at, length;
  float pitch;  // against A4
};
std::vector<ScoreNote> ReadNotes(const std::vector<std::string>& lines, float& length, std::string* error = nullptr);

/*
 * Renders sounds with SoundJob and measures the samples instead of listening to them. Strength and
 * Brightness turn a sound into one number, so that tests can compare pitches and timbres. The
 * game's own clips are checked for length, loudness, clipping and clean ends, and hand-made layers
 * for their tuning. ReadNotes is tested by itself, on good scores and on faulty words.
 */
#include "engine/sound/synth.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"

namespace {
// How much of a tone is in a sound.
float Strength(const Samples& sound, float pitch) {
  // Compares the left channel with a cosine and a sine of that pitch. Taking both together makes
  // the result independent of where in its swing the tone begins.
  double re = 0, im = 0;
  for (size_t i = 0; i < sound.frames.size(); ++i) {
    double turn = 2 * 3.14159265358979 * pitch * double(i) / Samples::RATE;
    re += sound.frames[i].x * std::cos(turn);
    im += sound.frames[i].x * std::sin(turn);
  }
  return float(std::hypot(re, im));
}

// The pitch around which half of the sound's changes lie; bright sounds have a high one.
float Brightness(const Samples& sound) {
  // A sine of pitch f changes from frame to frame by about 2 * pi * f / RATE of its level. Solving
  // that for f gives the pitch. Silence has no level to divide by, so the sound must not be empty.
  double change = 0, level = 0;
  for (size_t i = 1; i < sound.frames.size(); ++i) {
    change += std::pow(sound.frames[i].x - sound.frames[i - 1].x, 2);
    level += std::pow(sound.frames[i].x, 2);
  }
  return float(std::sqrt(change / level) * Samples::RATE / (2 * 3.14159265358979));
}

Samples Render(const std::string& path) {
  auto* clip = Assets::Load<SoundClip>("sounds/" + path);
  return clip ? SoundJob::Of(*clip).Render() : Samples{};
}

TEST(SynthTest, EverySoundOfTheGameIsCleanAndAsLoudAsItsFileSays) {
  Log::Capture log;
  std::vector<SoundClip*> all = Assets::LoadAll<SoundClip>("sounds");
  // Without this an empty folder would pass.
  ASSERT_GT(all.size(), 25u);
  for (SoundClip* clip : all) {
    SCOPED_TRACE(clip->path);
    Samples sound = SoundJob::Of(*clip).Render();
    EXPECT_NEAR(sound.Seconds(), clip->Length(), 0.001f);
    EXPECT_NEAR(MeasureLoudness(sound), USUAL_LOUDNESS + clip->loudness, 1.0f);
    float peak = 0;
    for (vec2 f : sound.frames) peak = std::max({peak, std::abs(f.x), std::abs(f.y)});
    EXPECT_LT(peak, 0.96f) << "clipped";
    // A loop jumps from its last frame to its first, so those two must agree; any other sound has
    // to start and end near zero.
    float first = sound.frames.front().x, last = sound.frames.back().x;
    if (clip->IsMusic())
      EXPECT_LT(std::abs(first - last), 0.02f) << "the loop has a seam";
    else
      EXPECT_LT(std::abs(first) + std::abs(last), 0.002f) << "begins or ends with a click";
  }
  EXPECT_EQ(log.Count(LogLevel::Error), 0);
}

TEST(SynthTest, ABlockRingsWhereAHitThuds) {
  float block = Brightness(Render("block"));
  for (const char* hit : {"blade-on-flesh", "heavy-blow", "fall"})
    EXPECT_LT(Brightness(Render(hit)) * 2.5f, block) << hit;
}

TEST(SynthTest, StringsAndPipesAreInTune) {
  for (Wave wave : {Wave::Pluck, Wave::Saw, Wave::Triangle, Wave::Square}) {
    SoundClip clip;
    SoundLayer layer;
    layer.wave = wave;
    layer.pitch = {587.33f};
    layer.length = 2;
    clip.layers = {layer};
    Samples sound = SoundJob::Of(clip).Render();
    // Over two seconds a tone 4.2 Hz away drifts by more than eight turns and mostly cancels out,
    // so a mistuned wave would lose to its neighbour.
    float right = Strength(sound, 587.33f);
    // An eighth of a half-tone beside it.
    EXPECT_GT(right, 1.5f * Strength(sound, 587.33f * 1.0072f)) << EnumName(wave);
    EXPECT_GT(right, 1.5f * Strength(sound, 587.33f / 1.0072f)) << EnumName(wave);
  }
}

TEST(SynthTest, NotesAreReadWithTheirLengthsAndWhatIsNoneIsNamed) {
  float length;
  // A4 takes beat 0 and the dot rests for beat 1. The chord starts at 2 and lasts 2, the bar line
  // takes no time, and x adds a half: 4.5 in all, with four notes.
  std::vector<ScoreNote> notes = ReadNotes({"A4 . C#5+E5:2 |", "x:.5"}, length);
  ASSERT_EQ(notes.size(), 4u);
  EXPECT_FLOAT_EQ(length, 4.5f);
  EXPECT_FLOAT_EQ(notes[1].at, 2);
  EXPECT_FLOAT_EQ(notes[1].length, 2);
  // Pitches are relative to A4, so C#5 is about 1.26.
  EXPECT_NEAR(notes[1].pitch, 554.37 / 440, 1e-4);
  for (const char* wrong : {"H4", "A", "A4:", "A4:0", "A4:-1", "A4:1e9", "A4:nan", "A99", "C4++E4"}) {
    std::string error;
    // A good note goes first, so the message has to pick out the faulty word.
    ReadNotes({"A4 " + std::string(wrong)}, length, &error);
    EXPECT_NE(error.find(wrong), std::string::npos) << wrong;
  }
}
}  // namespace

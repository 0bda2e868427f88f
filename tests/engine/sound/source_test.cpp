/*
 * Steps a World by hand and asks an AudioSource what it would sound like, without any output
 * device. The fixture supplies a clip of one second, a source that plays it and a Mixer in its
 * first state. Tests then change distance, group or mixer parameters and compare what Hear
 * returns. The Mixer is shared by the whole process, so it is reset before and after each test.
 */
#include "engine/sound/source.h"

#include <gtest/gtest.h>

#include "engine/sound/mixer.h"
#include "engine/world/world.h"

namespace {
class SourceTest : public testing::Test {
 protected:
  SourceTest() {
    Mixer::Reset();  // another test's player may have turned the music down
    clip.layers.resize(1);
    // Attack and length add up to a clip of one second.
    clip.layers[0].attack = 0.5f;
    clip.layers[0].length = 0.5f;
    source.clip = &clip;
  }
  ~SourceTest() override { Mixer::Reset(); }
  void Pass(double seconds) {
    // The small allowance absorbs rounding in the sum, so that 0.9 s is 18 steps and not 19.
    for (double t = 0; t < seconds - 0.001; t += 0.05) world.Frame(0.05);
  }
  World world;
  SoundClip clip;
  // Its initializer uses the world, which therefore has to be declared first.
  AudioSource& source = world.Create("source").Add<AudioSource>();
};

TEST_F(SourceTest, ASoundPlaysAsLongAsItsClipAlsoWhileTheGameIsPaused) {
  world.stageSpeed = 0;
  source.Play();
  Pass(0.9);
  EXPECT_TRUE(source.IsPlaying());
  Pass(0.2);
  EXPECT_FALSE(source.IsPlaying());
  source.pitch = 2;
  source.Play();
  // At pitch 2 the second is over after 0.5 s.
  Pass(0.6);
  EXPECT_FALSE(source.IsPlaying()) << "twice as fast";
  source.loop = true;
  source.Play();
  Pass(3);
  EXPECT_TRUE(source.IsPlaying());
  EXPECT_EQ(AudioSource::All().size(), 1u);
  source.object->SetActive(false);
  EXPECT_FALSE(source.IsPlaying());
  EXPECT_TRUE(AudioSource::All().empty());
}

TEST_F(SourceTest, WhatIsFarAwayIsSofterAndComesFromItsSide) {
  auto& ear = world.Create("ear").Add<AudioListener>();
  ear.object->SetPosition({10, 0, 0});
  source.spatialBlend = 1;
  source.minDistance = 2;
  source.maxDistance = 20;
  source.object->SetPosition({18, 0, 0});
  // The distance is 8 and full volume reaches to 2, so 2 / 8 = 0.25 is left.
  EXPECT_NEAR(source.Hear().volume, 0.25f, 1e-4);
  EXPECT_NEAR(source.Hear().pan, 1, 1e-4);
  ear.object->SetEuler({0, 180, 0});
  EXPECT_NEAR(source.Hear().pan, -1, 1e-4);
  source.rollOff = RollOff::Linear;
  // Linear falls evenly from 2 to 20; at 8 it has lost 6 of 18 parts.
  EXPECT_NEAR(source.Hear().volume, 1 - 6.0f / 18, 1e-4);
  source.object->SetPosition({500, 0, 0});
  EXPECT_EQ(source.Hear().volume, 0);
  source.spatialBlend = 0;
  EXPECT_EQ(source.Hear().volume, 1);
}

TEST_F(SourceTest, GroupsFollowTheParametersAboveThem) {
  source.group = "FOOTSTEPS";
  float full = source.Hear().volume;
  EXPECT_GT(full, 0);
  EXPECT_TRUE(Mixer::Set("FXVolume", -20));
  // -20 decibels are a tenth of the amplitude. The group may have a level of its own, so the
  // comparison is with what was heard before.
  EXPECT_NEAR(source.Hear().volume, full / 10, 1e-4);
  source.group = "MUSIC";
  EXPECT_EQ(source.Hear().volume, 1);
  Mixer::Set("MasterVolume", SILENCE);
  EXPECT_EQ(source.Hear().volume, 0);
  Mixer::Set("MasterPitch", 0.5f);
  EXPECT_EQ(source.Hear().pitch, 0.5f);
  EXPECT_FALSE(Mixer::Set("NoSuchVolume", 0));
  for (const char* role : {"NORMAL", "LOW", "FOOTSTEPS", "AMBIENCE", "JINGLE", "UI", "MUSIC", "CONSTRUCTION"})
    EXPECT_TRUE(Mixer::HasGroup(role)) << role;
}
}  // namespace

/*
 * Plays sources of a World through a real SoundOutput and counts its voices. A clip is not heard
 * at once, so the tests step the output in small waits until the count is right or patience ends.
 * They cover looping, fading out, a restart, and music that must be rendered anew after a long
 * silence. Without a device they are skipped.
 */
#include "engine/sound/output.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/sound/source.h"
#include "engine/world/world.h"

namespace {
// Runs with the sound library's silent device; see `check`.
TEST(SoundOutputTest, WhatPlaysIsRenderedHeardAndDiesAwayWhenItIsStopped) {
  std::string error;
  auto output = SoundOutput::Open(&error);
  if (!output) GTEST_SKIP() << error;
  World world;
  auto& music = world.Create("music").Add<AudioSource>();
  music.clip = Assets::Load<SoundClip>("sounds/crowd-murmur");
  music.loop = true;
  music.fade = 0.1f;
  music.Play();
  // Waits at most 1000 * 10 ms, about ten seconds, and moves world and output on by the same time.
  // The condition is asked once more at the end, so a timeout gives false.
  auto pass = [&](std::function<bool()> enough) {
    for (int i = 0; i < 1000 && !enough(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
      world.Frame(0.01);
      output->Update(0.01f);
    }
    return enough();
  };
  EXPECT_TRUE(pass([&] { return output->Voices() == 1; })) << "it is never heard";
  auto& steps = world.Create("steps").Add<AudioSource>();
  steps.clip = Assets::Load<SoundClip>("sounds/footstep");
  steps.spatialBlend = 1;
  steps.Play();
  EXPECT_TRUE(pass([&] { return output->Voices() == 2; }));
  EXPECT_TRUE(pass([&] { return output->Voices() == 1; })) << "a step goes on for ever";
  music.Play();
  // Four steps are 0.04 s, still within the fade of 0.1 s, and even then the restart must not add
  // a voice.
  for (int i = 0; i < 4; ++i) output->Update(0.01f);
  EXPECT_EQ(output->Voices(), 1) << "two pieces at once are noise";
  music.Stop();
  output->Update(0.01f);
  EXPECT_EQ(output->Voices(), 1) << "it fades instead of breaking off";
  EXPECT_TRUE(pass([&] { return output->Voices() == 0; }));
}

TEST(SoundOutputTest, MusicThatWasNotHeardForLongIsRenderedAgain) {
  std::string error;
  auto output = SoundOutput::Open(&error);
  if (!output) GTEST_SKIP() << error;
  World world;
  auto& music = world.Create("music").Add<AudioSource>();
  music.clip = Assets::Load<SoundClip>("sounds/music/victory");
  music.loop = true;
  music.fade = 0.1f;
  auto listen = [&] {
    for (int i = 0; i < 3000 && output->Voices() == 0; ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
      output->Update(0.01f);
    }
    return output->Voices();
  };
  music.Play();
  EXPECT_EQ(listen(), 1);
  output->Update(1000);
  EXPECT_EQ(output->Voices(), 1) << "it plays on, however long";
  music.Stop();
  // The first step is far longer than the fade; together they make 2000 seconds of silence.
  for (int i = 0; i < 2; ++i) output->Update(1000);
  music.Play();
  // A clip still in memory would be heard after this one step. That it takes waiting again shows
  // that it had been dropped.
  output->Update(0.01f);
  EXPECT_EQ(output->Voices(), 0) << "it was kept";
  EXPECT_EQ(listen(), 1);
}
}  // namespace

/*
 * Checks how the sound manager shares out its audio sources, keeps music going and remembers
 * volumes. A sound takes a free source or, when 20 are playing, one that is in use. Music has a
 * source that outlives scenes, and volumes go to the mixer and to the preferences, from which the
 * next manager reads them.
 */
#include <set>

#include "core/sound/SoundManager.h"
#include "engine/files/preferences.h"
#include "engine/sound/mixer.h"
#include "engine/world/world.h"

namespace {
using Group = SoundMangerAudiomixers;

class SoundManagerTest : public testing::Test {
 protected:
  SoundManagerTest() {
    for (const char* key : {"SoundManagerVolume", "SoundFXVolume", "SoundMusicVolume"}) Preferences::Delete(key);
    Mixer::Reset();
    World::Get().Create("ear").Add<AudioListener>();
  }
  ~SoundManagerTest() override { Mixer::Reset(); }
  static void Pass(double seconds) {
    for (double t = 0; t < seconds; t += 1.0 / 60) World::Get().Frame(1.0 / 60);
  }
  World world;
  AssetRef<SoundClip> coins{std::string("sounds/coins")}, horn{std::string("sounds/horn")};
  SoundManager& sounds = *SoundManager::Instance();
};

TEST_F(SoundManagerTest, WhenAllSourcesPlayTheOldestThatDoesNotLoopGivesWay) {
  std::vector<AudioSource*> playing;
  playing.push_back(sounds.Play2DSound(coins, true, 1, 1, Group::UI, false));
  for (int i = 1; i < 20; ++i) playing.push_back(sounds.Play2DSound(coins, Group::UI));
  EXPECT_EQ(std::set<AudioSource*>(playing.begin(), playing.end()).size(), 20u);
  // playing[0] is older but loops, so the horn takes playing[1].
  EXPECT_EQ(sounds.Play2DSound(horn, Group::UI), playing[1]);
  sounds.Stop(coins, false);
  EXPECT_FALSE(playing[0]->IsPlaying());
  EXPECT_TRUE(playing[2]->IsPlaying());
  EXPECT_EQ(sounds.Play2DSound(horn, Group::UI), playing[0]);
  // playing[0] looped before; the horn in it has to end, so the loop must not be carried over.
  Pass(horn->Length() * 1.3 + 0.1);
  EXPECT_FALSE(playing[0]->IsPlaying());
}

TEST_F(SoundManagerTest, ADestroyedSourceIsReplacedWhereItWas) {
  auto* lost = sounds.Play2DSound(coins, false, 1, 1, Group::UI, true);
  lost->object->DestroyNow();
  Pass(0.1);
  auto* one = sounds.Play2DSound(coins, false, 1, 1, Group::UI, true);
  auto* other = sounds.Play2DSound(coins, false, 1, 1, Group::UI, true);
  EXPECT_NE(one, other);
  EXPECT_TRUE(one->IsPlaying() && other->IsPlaying());
}

TEST_F(SoundManagerTest, MusicGoesOnAcrossScenesUntilAnotherPieceIsAskedFor) {
  AssetRef<SoundClip> city{std::string("sounds/music/city")}, fight{std::string("sounds/music/fight")};
  AudioSource* music = sounds.PlayMusic(city);
  Pass(1);
  world.Clear();
  Pass(0.5);
  EXPECT_EQ(sounds.PlayMusic(city), music);
  // 1 and 0.5 seconds have passed: above 1.4 means that the second request did not start the piece
  // again.
  EXPECT_GT(music->Time(), 1.4);
  sounds.PlayMusic(fight);
  EXPECT_LT(music->Time(), 0.1);
}

TEST_F(SoundManagerTest, VolumesAreHeardAndOutliveTheRun) {
  sounds.SetMusicVolume(0);
  EXPECT_EQ(Mixer::Volume("MUSIC"), 0);
  sounds.SetFXVolume(0.5f);
  // 80 times the decimal logarithm of 0.5 is -24.08, and Ambience follows the effects.
  EXPECT_NEAR(Mixer::Get("FXVolume"), -24.08, 0.01);
  EXPECT_NEAR(Mixer::Get("Ambience"), -24.08, 0.01);
  sounds.SetVolume(0.3f);
  sounds.SaveMasterVolume();
  // Stands for a restart: the manager and the mixer's values are gone, so the volumes found
  // afterwards have to come from the preferences.
  sounds.object->DestroyNow();
  Mixer::Reset();
  SoundManager& next = *SoundManager::Instance();
  ASSERT_NE(&next, nullptr);
  EXPECT_EQ(Mixer::Volume("MUSIC"), 0);
  EXPECT_NEAR(Mixer::Get("FXVolume"), -24.08, 0.01);
  // The saved 0.3 serves this one start, after which the preference is back at 1.
  EXPECT_FLOAT_EQ(next.masterVolume, 0.3f);
  EXPECT_FLOAT_EQ(Preferences::GetFloat("SoundManagerVolume"), 1) << "the configured one holds from the next run on";
}
}  // namespace

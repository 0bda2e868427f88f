/*
 * Plays small effects through the manager and looks at the views that appear in the world. Play
 * begins at the end of the frame, while Emit takes effect at once, and both keep an instance for
 * later use. The fixture writes a single effect into a folder of its own and makes that the root
 * of the assets; the old root is put back, as it is shared with other tests.
 */
#include "core/effects/ParticleSystemManager.h"
#include "engine/files/assets.h"
#include "engine/files/files.h"
#include "engine/world/world.h"

namespace {
class EffectsTest : public testing::Test {
 protected:
  EffectsTest() {
    Files::MakeFolder(folder + "/effects");
    Files::Write(folder + "/effects/test-dust.xml", "<effect length=\".5\"><spray n=\"4\" life=\"1\"/></effect>");
    Assets::SetRoot(folder);
  }
  ~EffectsTest() override { Assets::SetRoot(before); }
  std::vector<ParticleView*> Views() { return world.FindAll<ParticleView>(); }

  // Read here, before the constructor's body changes the root.
  std::string before = Assets::Root(), folder = Files::DataFolder() + "/effects-test";
  World world;
  ParticleSystemManager& effects = *ParticleSystemManager::Instance();
};

TEST_F(EffectsTest, OneInstanceServesEveryPlay) {
  effects.Play("test-dust", {1, 0, 0});
  // The same instance is moved: the later position and direction are the ones that count.
  effects.Play("test-dust", {5, 0, 0}, vec3(1, 0, 0));
  ASSERT_EQ(Views().size(), 1u);
  EXPECT_FALSE(Views()[0]->IsAlive()) << "it begins at the end of the frame";
  world.Frame(1.0 / 60);
  EXPECT_TRUE(Views()[0]->IsPlaying());
  EXPECT_EQ(Views()[0]->object->Position(), vec3(5, 0, 0));
  EXPECT_NEAR(Views()[0]->object->Forward().x, 1, 1e-5);
}

TEST_F(EffectsTest, BurstsComeAtOnce) {
  Object original("burst");
  original.Add<ParticleView>().effect = "test-dust";
  original.Add<ParticleBurstQuantity>().burstQuantity = 3;
  effects.Emit(original, {0, 1, 0});
  ASSERT_EQ(Views().size(), 1u);
  EXPECT_TRUE(Views()[0]->IsAlive());
  // A burst sets particles free without starting the effect, so the view is alive but not playing.
  EXPECT_FALSE(Views()[0]->IsPlaying());
  EXPECT_FALSE(effects.CacheParticleSystem(original)) << "there is one already";
}

TEST_F(EffectsTest, ADesignerSeesOneEffectInPlaceOfAll) {
  effects.debugParticle = "test-dust";
  effects.Play("too faint to be found", {1, 0, 0});
  Object original("likewise");
  effects.Emit(original, {2, 0, 0}, 4);
  // Both show the same effect, yet each thing asked for has its own instance.
  ASSERT_EQ(Views().size(), 2u);
  for (ParticleView* view : Views()) EXPECT_EQ(view->effect, "test-dust");
  EXPECT_TRUE(Views()[1]->IsAlive());
}
}  // namespace

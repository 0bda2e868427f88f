/*
 * Lets a loader ask for packs while the store waits for wifi, and checks that the splash scene
 * comes only after mobile data is allowed.
 */
#include "engine/files/assets.h"
#include "engine/files/files.h"
#include "engine/world/scenes.h"
#include "engine/world/world.h"
#include "flow/LoadManager.h"
#include "services/AssetPacks.h"

namespace {
TEST(LoadManagerTest, WhatTheStoreCanNotSendKeepsNobodyFromPlaying) {
  World world;
  AssetPacks& store = AssetPacks::Get();
  // The count may not start at zero, so the test compares with it.
  int askedBefore = store.TimesAsked();
  store.waitsForWifi = true;
  store.mayUseMobileData = false;
  auto& loader = world.Create("Loader").Add<LoadManager>();
  loader.bundles = {"a pack that nobody has", "assets-for-developers"};
  for (int i = 0; i < 20; ++i) world.Frame(0.02);
  // Twenty frames, one request: asking anew in every frame would fail here.
  EXPECT_EQ(store.TimesAsked(), askedBefore + 1);
  EXPECT_NE(Scenes::Active(), "Splash") << "the player has not let it use another connection";
  store.mayUseMobileData = true;
  store.AskForMobileData();
  for (int i = 0; i < 20 && Scenes::Active() != "Splash"; ++i) world.Frame(0.02);
  EXPECT_EQ(Scenes::Active(), "Splash");
}
}  // namespace

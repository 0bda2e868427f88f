/*
 * Switches seasonal skins on and off through the live data and checks that at most one light rig
 * is in the world at a time.
 */
#include "data/player/CurrentGame.h"
#include "data/player/LiveData.h"
#include "engine/render/light.h"
#include "rules/city/CityManager.h"
#include "support/in_city.h"

namespace {
using SkinsTest = InCity;

TEST_F(SkinsTest, ACityWearsOneSkinAndTakesItOffAgain) {
  CurrentGame::liveData = std::make_shared<LiveData>();
  LiveData& live = *CurrentGame::liveData;
  CitySkins skins;
  // Gives the rig's name if there is exactly one, else their number as text, so two skins at once
  // would give "2" and fail.
  auto worn = [&] {
    skins.SetTerrainDependsOnLiveData();
    Pass(0);
    auto rigs = world.FindAll<LightRig>();
    return rigs.size() == 1 ? rigs[0]->object->name : std::to_string(rigs.size());
  };
  EXPECT_EQ(worn(), "0");
  live.halloweenSkinEnabled = live.christmasSkinEnabled = true;
  EXPECT_NE(worn().find("CitySkinSnow"), std::string::npos);
  // The other two flags are still set, so this also shows that summer goes first.
  live.summerSkinEnabled = true;
  EXPECT_NE(worn().find("CitySkinSand"), std::string::npos);
  live = {};
  EXPECT_EQ(worn(), "0");
}
}  // namespace

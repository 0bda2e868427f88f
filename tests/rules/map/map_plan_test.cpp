/*
 * Writes progress into a bare saved game and checks which missions and paths the map then offers.
 * Win and Caravan change the game, and Visit goes through the steps of opening the map: unlock
 * paths, repair gaps in the progress, and build a MapPlan from the result. A plan shows the state
 * at its visit, so tests call Visit again after each change. The paths opened by the latest visit
 * are kept in opened.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "data/city/BuildingData.h"
#include "data/player/GameData.h"
#include "engine/files/files.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/map/MapPlan.h"
#include "rules/matches/definitions/CampaignMatch.h"

namespace {
// A saved game of which only the way over the map counts.
class MapPlanTest : public testing::Test {
 protected:
  // Gives stars to the first missions of a path and takes none from later ones. Even with 0
  // missions it creates the path's record, which is what marks a path as seen in the test of the
  // old list.
  void Win(int path, int missions, int stars = 1) {
    auto& record = Campaign().pathProgress[MissionPath::IdOf(path)];
    for (int i = 0; i < missions; ++i) record.missionsData[MissionPath::All()[path]->Missions()[i]->name].stars = stars;
  }
  void Caravan(int level) {
    auto building = std::make_shared<BuildingData>();
    building->originalPrefab = "Caravan";
    building->level = level;
    game.buildings["caravan"] = building;
  }
  GameProgress::CampaignProgress& Campaign() { return game.progress.campaignProgress[MapPlan::DEFAULT_CAMPAIGN_ID]; }
  // The order matters, as the plan is read from the progress that the two steps before it may have
  // changed. The list of opened paths is replaced each time, so a second visit without news leaves
  // it empty.
  MapPlan Visit() {
    opened = MapProgressRules::UnlockNewPath(game);
    MapProgressRules::RepairGaps(game.progress);
    return MapPlan::Of(game.progress);
  }
  std::string Next(const MapPlan& plan) { return plan.Next() ? plan.Next()->match->name : "none"; }
  GameData game;
  std::vector<const MissionPath*> opened;
};

TEST_F(MapPlanTest, TheRoadGoesFromMissionToMissionAndWaitsForTheCaravan) {
  MapPlan plan = Visit();
  EXPECT_EQ(plan.open.size(), 1u);
  EXPECT_TRUE(opened.empty()) << "the first path is no news";
  EXPECT_EQ(Next(plan), "Campaign_DEFAULT-0_0");
  EXPECT_FALSE(plan.missions[1].isAvailable);
  Win(0, 3);
  EXPECT_EQ(Next(Visit()), "Campaign_DEFAULT-0_3");
  EXPECT_EQ(Visit().Boss()->match->name, "Campaign_DEFAULT-0_7");
  // All eight missions are won but there is no caravan, so the road has no next mission and the
  // plan names the path that is waiting.
  Win(0, 8);
  plan = Visit();
  EXPECT_EQ(Next(plan), "none");
  ASSERT_TRUE(plan.locked);
  EXPECT_EQ(plan.locked->Id(), "Path 1");
  EXPECT_FALSE(plan.Boss());

  // A caravan of level 2 opens two paths at once, Path 1 and Path 2. The road still goes on at the
  // first mission not yet won, 1_0.
  Caravan(2);
  plan = Visit();
  ASSERT_EQ(opened.size(), 2u);
  EXPECT_EQ(opened.back()->Id(), "Path 2");
  EXPECT_EQ(Next(plan), "Campaign_DEFAULT-1_0");
  Visit();
  EXPECT_TRUE(opened.empty()) << "they were opened before";
}

TEST_F(MapPlanTest, WhoHasTwoFirstStatuesMayMeetAnotherMissionInItsPlace) {
  namespace fs = std::filesystem;
  std::string before = Assets::Root(), root = Files::DataFolder() + "/other-missions";
  fs::create_directories(root);
  // Works on a copy of the map and match files, so that the real ones stay as they are while Path
  // 0 is rewritten.
  for (const char* part : {"/Map", "/Matches"}) fs::copy(before + part, root + part, fs::copy_options::recursive);
  std::string path = *Assets::ReadText("Map/Path 0.json"), other = "Campaign_DEFAULT-0_7";
  // The entry goes right behind the opening brace, so its closing comma joins it to what was there
  // before.
  path.insert(path.find('{') + 1,
              "\"missionTestB\": {\"Campaign_DEFAULT-0_1\": \"Matches/CampaignMatches/" + other + "/" + other + "\"},");
  std::ofstream(root + "/Map/Path 0.json") << path;
  Assets::SetRoot(root);
  EXPECT_EQ(Visit().missions[1].match->name, "Campaign_DEFAULT-0_1");
  // Mission 0_7 now serves as a replacement and no longer stands at the end of the road, so eight
  // missions become seven, with the trial on or off.
  EXPECT_EQ(Visit().missions.size(), 7u);
  FighterSurroundings::isFeatureActive = [](CampaignTypes trial) { return trial == CampaignTypes::FtueTwoStatues; };
  EXPECT_EQ(Visit().missions[1].match->name, other);
  EXPECT_EQ(Visit().missions.size(), 7u);
  FighterSurroundings::isFeatureActive = nullptr;
  Assets::SetRoot(before);
  fs::remove_all(root);
}

TEST_F(MapPlanTest, AMissionThatWasPassedOverWaitsUntilTheOpenRoadIsWon) {
  // With five won and mission 2 erased, the road goes on at 5 and mission 2 stays closed. With
  // eight won nothing is next, and mission 2 opens for whoever wants to catch up.
  for (auto [won, next] : {std::pair(5, "Campaign_DEFAULT-0_5"), std::pair(8, "none")}) {
    Win(0, won);
    Campaign().pathProgress["Path 0"].missionsData.erase("Campaign_DEFAULT-0_2");
    MapPlan plan = Visit();
    EXPECT_EQ(Next(plan), next);
    EXPECT_EQ(plan.missions[2].isAvailable, won == 8);
    EXPECT_EQ(plan.missions[2].stars, 0);
  }
}

// Missions once stood in a list, which opened every path and led from one to the next without a caravan.
TEST_F(MapPlanTest, WhoeverPlayedFromTheListKeepsStarsAndOpenPaths) {
  struct Case {
    const char* name;
    std::vector<int> won;  // missions, by path
    const char* next;
  };
  for (const Case& c : {Case{"just looked", {0, 0, 0}, "Campaign_DEFAULT-0_0"},
                        Case{"on the first path", {4, 0, 0}, "Campaign_DEFAULT-0_4"},
                        Case{"before the second", {8, 0, 0}, "Campaign_DEFAULT-1_0"},
                        Case{"on the third", {8, 8, 2}, "Campaign_DEFAULT-2_2"}}) {
    SCOPED_TRACE(c.name);
    game = GameData();
    for (int path = 0; path < 3; ++path) Win(path, c.won[path], 2);
    MapPlan plan = Visit();
    EXPECT_EQ(plan.open.size(), 3u);
    EXPECT_EQ(Next(plan), c.next);
    // Stars of all three paths have to survive the repair: in the last case 8 + 8 + 2 = 18
    // missions still have two.
    EXPECT_EQ(std::count_if(plan.missions.begin(), plan.missions.end(), [](auto& m) { return m.stars == 2; }),
              c.won[0] + c.won[1] + c.won[2]);
  }
}

TEST_F(MapPlanTest, ADeveloperGoesWhereHeLikes) {
  // Without a caravan the call is refused. With one, Path 2 counts as won up to mission 3, so 2_4
  // is next, and the three stars earned before are not lowered.
  EXPECT_FALSE(MapProgressRules::UnlockPaths(game, 2, 3));
  Caravan(1);
  Win(0, 1, 3);
  EXPECT_TRUE(MapProgressRules::UnlockPaths(game, 2, 3));
  MapPlan plan = Visit();
  EXPECT_EQ(Next(plan), "Campaign_DEFAULT-2_4");
  EXPECT_EQ(plan.missions[0].stars, 3);
}
}  // namespace

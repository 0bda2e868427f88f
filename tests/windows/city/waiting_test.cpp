/*
 * Checks the words that tell a player what he is waiting for. One test asks for training,
 * levelling up and the infirmary with the needed house missing and then unfinished; the other
 * follows the way to a locked road step by step, changing the city after each hint so that the
 * next obstacle becomes the one named.
 */
#include "core/texts/VeltrinLocalization.h"
#include "rules/city/buildings/TrainingBuilding.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/map/MapPlan.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "support/in_city.h"
#include "windows/gladiators/GladiatorCity.h"
#include "windows/map/WayOn.h"

namespace {
class WaitingTest : public InCity {
 protected:
  std::shared_ptr<FighterData> Own(FighterTypes type) {
    auto fighter = FighterManager::Instance().bots.GenerateAIFighterData(type, 0, {.value = 0, .isMetaLevel = true},
                                                                         nullptr, false);
    city->gladiators.AddGladiator(fighter, true);
    return fighter;
  }
  // The second line of the city's way to the map.
  static std::string NextStep() {
    std::string way = WayOnAtHome::Find().Get();
    // Without a line break find gives npos, and npos + 1 is 0, so the whole text is returned.
    return way.substr(way.find('\n') + 1);
  }
};

TEST_F(WaitingTest, AHouseRefusesInTheWordsOfWhatIsMissing) {
  Rich();
  RaiseHeadquarters(9);
  auto& home = GladiatorCity::Get();
  auto pupil = Own(FighterTypes::DUAL_WEAPON);
  const struct {
    const char* kind;
    std::function<std::string()> answer;
    const char *missing, *unfinished;
  } CASES[] = {
      {"TrainingDual", [&] { return home.OpenTraining(pupil); }, "NEED_COMPATIBLE_TRAINING_BUILDING_ERROR",
       "UPGRADE_TRAINING_TO_TRAIN"},
      {"TrainingDual", [&] { return home.GetLevelingUp(*pupil).refusal.Text(); },
       "NEED_COMPATIBLE_TRAINING_BUILDING_ERROR", "UPGRADE_TRAINING_TO_TRAIN"},
      {"Infirmary", [&] { return home.OpenInfirmary(pupil); }, "NEED_INFIRMARY_ERROR", "_BUILD_INFIRMARY"},
  };
  for (auto& c : CASES) {
    const std::string house = CityConstruction::FindTemplate(c.kind)->GetLocalizedName();
    EXPECT_EQ(c.answer(), VeltrinLocalization::Get(c.missing, {VeltrinLocalization::Get("DUAL_WEAPON")}));
    Building* building = Place(c.kind);
    ASSERT_TRUE(building) << c.kind;
    EXPECT_EQ(c.answer(), VeltrinLocalization::Get(c.unfinished, {house}));
    // TrainingDual comes twice in the table, so its unfinished house must be gone before the next
    // case expects it to be missing.
    city->construction.DeleteBuilding(*building, true);
    world.Frame(STAGE_STEP);
  }
}

TEST_F(WaitingTest, TheWayToALockedRoadNamesWhatCanBeDoneFirst) {
  auto& progress = game->progress;
  for (CampaignMatch* mission : CampaignMatch::All()) {
    const auto& roads = MissionPath::All();
    // Each mission of the first two roads gets one star, so that what holds the player back is the
    // city.
    if (mission->pathId != roads[0]->Id() && mission->pathId != roads[1]->Id()) continue;
    progress.campaignProgress[mission->campaignId].UnlockPathIfNeeded(mission->pathId);
    progress.SetCampaignResultStars(mission->campaignId, mission->pathId, mission->name, 1);
  }
  auto grow = [](Building& building) { ASSERT_TRUE(building.UpgradeBuilding(building.GetLevel(), false)); };
  Rich();
  RaiseHeadquarters(3);
  Building *caravan = Build("Caravan"), *headquarters = city->entities.FindBuilding("Headquarters");
  ASSERT_TRUE(caravan);
  EXPECT_EQ(NextStep(), "City level 5");
  city->totals.AddXp(5000, nullptr);
  EXPECT_EQ(NextStep(), "Headquarters level 5");
  grow(*headquarters);
  EXPECT_EQ(NextStep(), "Headquarters (2h45m)");
  // 2h45m is 2 * 3600 + 45 * 60 = 9900 seconds. The work is then done, but stays the next step
  // until it is fetched.
  Pass(9900);
  EXPECT_EQ(NextStep(), "Headquarters: done! Tap it.");
  Finish(*headquarters);

  // With 2,000 of each in stock the headquarters can't be paid for, and the wood store can't hold
  // its 4,200 either, so a store is named before the headquarters.
  for (R type : {R::GOLD, R::WOOD, R::STONE}) Give(type, 2000);
  EXPECT_EQ(NextStep(), "Wood Store") << "4,200 for the headquarters";
  Building* store = Place("WoodWarehouse", {-9, 0, 9});
  ASSERT_TRUE(store);
  EXPECT_EQ(NextStep(), "Wood Store (1m31s)");
  Pass(91);
  Finish(*store);
  EXPECT_EQ(NextStep(), "Marble Store");

  Rich();
  RaiseHeadquarters(5);
  EXPECT_EQ(NextStep(), "At caravan level 2");
  grow(*caravan);
  EXPECT_EQ(NextStep(), "Caravan (3h0m)");
}
}  // namespace

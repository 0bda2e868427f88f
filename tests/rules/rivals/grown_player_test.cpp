/*
 * Grows whole players from a level or a profile and a seed, and holds them against the tables that
 * they should follow. RivalGrowth tells the strength of the team and the level of the
 * headquarters, BuildingSheet what the buildings are worth. The last test makes such a player the
 * current one and restarts the city around him.
 */
#include "core/experience/ExperienceModuleGeneric.h"
#include "data/serialization/QevSerializator.h"
#include "engine/base/random.h"
#include "rules/city/levels/BuildingSheet.h"
#include "rules/rivals/GrownPlayer.h"
#include "services/backend/RivalGrowth.h"
#include "services/backend/StatisticRequests.h"
#include "support/in_city.h"

namespace {
using GrownPlayerTest = InCity;

// Both halves as text, so that two players can be compared in all that is serialized.
std::string Text(const GrownPlayer& player) { return ToJson(*player.game) + ToJson(*player.user); }

TEST_F(GrownPlayerTest, EveryLevelHasItsCitySchoolAndMissions) {
  size_t buildings = 0, gladiators = 0;
  int power = 0;
  for (int level : {0, 5, 12, 25, 44}) {
    SCOPED_TRACE(level);
    GrownPlayer player = GrownPlayer::Make(level, 7);
    EXPECT_EQ(player.user->lvl, level);
    // Each level has to surpass the one before it in power, buildings and gladiators; the first is
    // held against 0.
    EXPECT_GT(player.user->playerPower, power);
    EXPECT_GT(player.game->buildings.size(), buildings);
    EXPECT_GT(player.game->fighters.size(), gladiators);
    double wanted = RivalGrowth::OfCityLevel(level).Team;
    // Level 0 has to have some power but is not held to the table.
    if (level > 0) EXPECT_NEAR(player.user->playerPower, wanted, wanted * 0.1);
    buildings = player.game->buildings.size();
    gladiators = player.game->fighters.size();
    power = player.user->playerPower;
  }
}

TEST_F(GrownPlayerTest, HisBestThreeAreAsStrongAsClansSay) {
  for (int power : {1600, 3200, 4200, 4600, 20'000}) {
    PlayerProfile profile;
    profile.power = power;
    profile.seed = power + 1;
    double told = RivalGrowth::OfPower(power).Team;
    EXPECT_NEAR(GrownPlayer::Make(profile).user->playerPower, told, told * 0.05) << power;
  }
}

TEST_F(GrownPlayerTest, NoneIsBuiltBeyondTheHighestLevel) {
  PlayerProfile profile;
  // Far beyond the tables, so that each value has to be cut to the highest there is.
  profile.cityLevel = profile.hqLevel = profile.power = std::numeric_limits<int>::max();
  GrownPlayer player = GrownPlayer::Make(profile);
  EXPECT_EQ(player.user->lvl, 44);
  EXPECT_EQ(player.game->GetHqLevel(), 15);
}

TEST_F(GrownPlayerTest, ItsBuildingsAreWorthTheLevelThatTheCityHas) {
  for (int level = 1; level <= 44; ++level) {
    SCOPED_TRACE(level);
    GrownPlayer player = GrownPlayer::Make(level, uint32_t(level));
    // Adds up the XP of each step that a building has been raised, without the decorations. A
    // building of level 3 counts the first three entries of its column, or fewer if the column is
    // shorter.
    int worth = 0, hqLevel = 0;
    for (auto& [id, building] : player.game->buildings) {
      if (building->originalPrefab.starts_with("Decoration")) continue;
      const auto& kind = BuildingSheet::Of(building->originalPrefab);
      auto gains = kind.Column("XP_GAIN"), needed = kind.Column("LVL_NEEDED");
      for (size_t step = 0; step < std::min(gains.size(), size_t(building->level)); ++step) worth += gains[step];
      if (building->originalPrefab != "Headquarters") continue;
      hqLevel = building->level;
      // The column starts at index 0 and the building's levels at 1. The headquarters may ask for
      // one level more than the city has: at level 10 its entry may be 11.
      EXPECT_LE(needed.at(size_t(hqLevel) - 1), level + 1);
    }
    EXPECT_EQ(hqLevel, std::max(1, int(RivalGrowth::OfCityLevel(level).HqLevel)));
    // The level that follows from the worth may be off by one below level 4 and has to be exact
    // from there on.
    EXPECT_NEAR(ExperienceModuleGeneric::City()->GetLevel(float(worth), false), level, level < 4 ? 1 : 0);
    EXPECT_NEAR(player.user->xp, worth, 25);
  }
}

TEST_F(GrownPlayerTest, TheSameSeedGivesTheSamePlayerWhoeverPlaysAndLeavesTheDrawsAlone) {
  auto before = Random::General().GetState();
  std::string first = Text(GrownPlayer::Make(20, 3));
  EXPECT_EQ(Random::General().GetState(), before);
  // Changes the player who is playing; the one grown from seed 3 must not notice.
  game->AddFighter(GrownPlayer::Make(40, 1).game->fighters[0]);
  // Compared inside EXPECT_TRUE, so that a failure does not print two whole players.
  EXPECT_TRUE(Text(GrownPlayer::Make(20, 3)) == first);
  EXPECT_FALSE(Text(GrownPlayer::Make(20, 4)) == first);
}

TEST_F(GrownPlayerTest, ItsCityStandsAsItWasLaidOut) {
  GrownPlayer player = GrownPlayer::Make(44, 5);
  // The places are copied before the restart, so a building that the city shifts is still held
  // against its plan.
  std::map<std::string, vec3> planned;
  for (auto& [id, building] : player.game->buildings) planned[id] = building->GetPosition();
  CurrentGame::gameData = game = player.game;
  Restart();
  EXPECT_EQ(city->entities.GetBuildings().size(), planned.size());
  for (Building* building : city->entities.GetBuildings()) {
    vec3 off = building->object->Position() - planned[building->GetId()];
    // Height is left out, since just the place on the ground was planned here.
    EXPECT_LT(std::max(std::abs(off.x), std::abs(off.z)), 0.1f) << building->GetId();
  }
}
}  // namespace

/*
 * Loads the "world" scenery and checks its named places in two rounds. The first asks by name for
 * what each of eight paths needs, and the second measures each place against the water, the
 * camera's reach and the other places. Names are the path's ID, a slash and the kind of place, and
 * those ending in "/middle" are not measured, as nothing stands there.
 */
#include <gtest/gtest.h>

#include "engine/render/scenery.h"
#include "rules/map/MapPlan.h"
#include "rules/matches/definitions/CampaignMatch.h"

namespace {
// Every path needs these, and nothing on the map may stand in the water, in another's way or where nobody can look.
TEST(MapLandTest, EveryPlaceOfAPathIsThereOnDryLandAndApartFromTheOthers) {
  auto land = Scenery::Load("world");
  ASSERT_TRUE(land);
  constexpr float HALF_WIDTH = 40, HALF_DEPTH = 64;  // that the camera can pass over
  std::vector<std::string> wanted{"middle", "caravan", "event 0"};
  for (int i = 0; i < 8; ++i) wanted.push_back("mission " + std::to_string(i));
  for (int i = 0; i < 4; ++i) wanted.push_back("challenge " + std::to_string(i));
  for (int i = 0; i < 3; ++i) wanted.push_back("chest " + std::to_string(i));
  for (int path = 0; path < 8; ++path) {
    std::string prefix = MissionPath::IdOf(path) + "/";
    for (auto& name : wanted) EXPECT_TRUE(land->Place(prefix + name)) << prefix + name;
    // The land is laid out for eight paths even if fewer have missions. Those without need just
    // the common names above.
    if (path >= int(MissionPath::All().size())) continue;
    auto& missions = MissionPath::All()[path]->Missions();
    for (size_t i = 0; i < missions.size(); ++i)
      EXPECT_TRUE(land->Place(prefix + "mission " + std::to_string(i))) << missions[i]->name << " has no place";
    for (auto& chest : MissionPath::All()[path]->missionChests)
      EXPECT_TRUE(land->Place(prefix + MissionPath::ChestPlace(chest.mission))) << chest.mission;
    vec3 boss = *land->Place(prefix + "mission 7");
    // Whatever has a greater z than the boss must stand more than 4 units to his side, or he would
    // cover it.
    for (auto& [name, at] : land->places)
      if (name.starts_with(prefix) && !name.ends_with("/middle") && at.z > boss.z)
        EXPECT_GT(std::abs(at.x - boss.x), 4) << name << " hides behind the boss";
  }
  for (auto& [name, at] : land->places) {
    if (name.ends_with("/middle")) continue;
    EXPECT_GT(at.y, *land->ground->Water() + 0.25f) << name << " stands in the water";
    EXPECT_LT(std::abs(at.x), HALF_WIDTH) << name;
    EXPECT_LT(std::abs(at.z), HALF_DEPTH) << name;
    for (auto& [other, place] : land->places) {
      // Names are compared so that a place is never measured against itself and each pair is
      // measured once.
      if (other >= name || other.ends_with("/middle")) continue;
      bool isBoss = name.ends_with("mission 7") || other.ends_with("mission 7");
      // Height is left out: two places one above the other would still be in each other's way. A
      // boss needs more room, 4.6 instead of 2.7.
      EXPECT_GT(glm::distance(vec2(at.x, at.z), vec2(place.x, place.z)), isBoss ? 4.6f : 2.7f) << name << ", " << other;
    }
  }
}
}  // namespace

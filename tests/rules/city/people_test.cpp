/*
 * Checks how people get about in the city: a route has to bend round a building, and people called
 * to a building site have to arrive, spread out and be let go once the work is done. The second
 * test runs the world frame by frame while people walk, then skips the building time in one jump.
 */
#include "rules/city/people/CityNPCsManager.h"
#include "rules/city/people/CityPaths.h"
#include "support/in_city.h"

namespace {
// Measures from the edge of the footprint along the axis that is further out; inside it is
// negative. Half of xSize squares is xSize units, so with xSize 3 a point 9 units off along x is 6
// away.
float DistanceTo(const Building& building, vec3 place) {
  vec3 way = glm::abs(place - building.object->Position());
  return std::max(way.x - float(building.xSize), way.z - float(building.ySize));  // a square is 2 wide
}

TEST_F(InCity, PeopleWalkAroundBuildings) {
  Building* hq = city->entities.FindBuilding("Headquarters");
  vec3 middle = hq->object->Position(), from = middle + vec3(-9, 0, 0.5f), to = middle + vec3(9, 0, 0.5f);
  std::vector<vec3> way = CityPaths::Find(from, to);
  ASSERT_GT(way.size(), 1u);
  EXPECT_EQ(way.back(), to);
  for (vec3 at = from; vec3 corner : way) {
    for (float share = 0; share <= 1; share += 0.1f) EXPECT_GE(DistanceTo(*hq, glm::mix(at, corner, share)), -0.01f);
    at = corner;
  }
}

TEST_F(InCity, PeopleComeToBuildAndLeaveWhenItIsDone) {
  Rich();
  Building* mill = Build("Sawmill");
  RaiseHeadquarters(3);
  auto& people = world.Create("People").Add<CityNPCsManager>();
  people.npcPrefabs = "templates/city/Man";
  people.colours = "cloth:teal|violet";
  people.Initialize();
  world.Frame(STAGE_STEP);
  // Headquarters and sawmill make two, and one more makes three.
  ASSERT_EQ(people.NpcInstances().size(), 3u) << "one for each building, and one in any case";
  ASSERT_TRUE(mill->UpgradeBuilding(1, false));
  Pass(0);
  CityNPC& worker = *people.NpcInstances().front();
  EXPECT_EQ(worker.BuildingToBuild(), mill);
  auto allBuild = [&] {
    return std::ranges::all_of(people.NpcInstances(), [](CityNPC* npc) { return npc->IsBuilding(); });
  };
  // Ends as soon as everybody builds; the limit of 3600 frames keeps a stuck walker from hanging
  // the test.
  for (int i = 0; i < 60 * 60 && !allBuild(); ++i) world.Frame(STAGE_STEP);
  ASSERT_TRUE(allBuild());
  EXPECT_LT(DistanceTo(*mill, worker.object->Position()), 1.5f);
  for (CityNPC* one : people.NpcInstances())
    for (CityNPC* other : people.NpcInstances())
      if (one != other) EXPECT_GT(glm::distance(one->object->Position(), other->object->Position()), 1) << "inside";
  Pass(mill->GetTimeCostInSeconds(1) + 1);
  Finish(*mill);
  Pass(0);
  EXPECT_FALSE(worker.BuildingToBuild());
}
}  // namespace

/*
 * Checks that roads connect buildings with the square in the middle of the city, also after a new
 * building has blocked the old way. The fixture sets up scenery and roads, and a flood fill over
 * the grid then answers whether a building can be left on foot.
 */
#include "engine/render/scenery_view.h"
#include "rules/city/view/CityRoads.h"
#include "support/in_city.h"

namespace {
class RoadsTest : public InCity {
 protected:
  RoadsTest() {
    world.Create("Land").Add<SceneryView>().scenery = "town";
    roads = world.Create("Roads").Add<CityRoads>();
    Rich();
    Pass(0);
  }
  // On foot, over roads alone, from next to the building to the square.
  bool LeadsHome(Building& building) {
    std::set<std::pair<int, int>> seen;
    std::vector<glm::ivec2> open;
    GridManager& grid = *GridManager::Instance;
    // Squares are 2 wide, so one unit along x and z leads from the corner to the middle.
    auto middle = [&](glm::ivec2 s) { return grid.FromGridCoordinatesToWorld(s.x, s.y) + vec3(1, 0, 1); };
    auto step = [&](glm::ivec2 to) {
      vec3 at = middle(to);
      // The insertion comes last, so only free road squares are remembered, and none is pushed
      // twice, which is what ends the search.
      if (roads->IsRoad({at.x, at.z}) && !grid.GetOccupant(to.x, to.y) && seen.insert({to.x, to.y}).second)
        open.push_back(to);
    };
    auto around = [&](glm::ivec2 s) {
      for (glm::ivec2 by : {glm::ivec2(1, 0), {-1, 0}, {0, 1}, {0, -1}}) step(s + by);
    };
    // The search starts from the neighbours of each square that the building occupies, whatever
    // its size.
    for (int x = 0; x < grid.GetGridSize().x; ++x)
      for (int y = 0; y < grid.GetGridSize().y; ++y)
        if (grid.GetOccupant(x, y) == building.object) around({x, y});
    while (!open.empty()) {
      glm::ivec2 at = open.back();
      open.pop_back();
      vec3 place = middle(at);
      // The square counts as reached within 6 units of the world's origin on both axes.
      if (std::max(std::abs(place.x), std::abs(place.z)) < 6) return true;
      around(at);
    }
    return false;
  }
  Ref<CityRoads> roads;
};

TEST_F(RoadsTest, EveryHouseHasAWayToTheSquareAlsoWhenSomebodyBuildsOnIt) {
  Building* sawmill = Build("Sawmill", {20, 0, 12});
  ASSERT_TRUE(sawmill && LeadsHome(*sawmill));
  EXPECT_FALSE(roads->IsRoad({-20, 20}));
  // Across the street.
  Building* market = Build("Marketplace", {12, 0, 12});
  ASSERT_TRUE(market);
  EXPECT_TRUE(LeadsHome(*sawmill));
  EXPECT_TRUE(LeadsHome(*market));
}
}  // namespace

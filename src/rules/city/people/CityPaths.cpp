/*
 * Finds walking routes over the city grid with an A* search and tells whether a place is free or
 * green. Find turns both places into squares, lets the search run, follows the stored predecessors
 * back from the goal and keeps the corners. Occupants and the colour of the ground set the price
 * of a square and are looked up during the search, so a new route goes by the city as it is then.
 * Without a grid the route is a straight line and everywhere counts as free.
 */
#include "rules/city/people/CityPaths.h"

#include <queue>

#include "engine/render/scenery_view.h"
#include "engine/world/world.h"
#include "rules/city/grid/GridManager.h"
#include "rules/city/view/CityRoads.h"

namespace {
// Built squares are dear rather than closed. One costs 39 more than a road square, so a detour of
// up to 38 extra road squares still wins over walking through a house.
constexpr float ROAD = 1, GREEN = 2.2f, BUILT = 40;  // who was built over still finds out

// Squares that the finger of the search has come to, with the cheapest way there.
class Search {
 public:
  // The whole search runs in here and stops once the goal is settled. The goal must lie inside the
  // grid, since Way uses it as an index without a check; SquareOf sees to that.
  Search(const GridManager& grid, glm::ivec2 from, glm::ivec2 to)
      : grid_(grid), count_(grid.GetGridSize()), to_(to), nodes_(size_t(count_.x * count_.y)) {
    Reach(from, -1, 0);
    while (!open_.empty()) {
      int at = open_.top().second;
      open_.pop();
      // A square is pushed again whenever a cheaper way to it turns up, and its older entries stay
      // in the queue. The cheapest comes out first, the rest are dropped here.
      if (nodes_[size_t(at)].isDone) continue;
      nodes_[size_t(at)].isDone = true;
      glm::ivec2 square(at % count_.x, at / count_.x);
      if (square == to) break;
      for (glm::ivec2 step : {glm::ivec2(1, 0), {-1, 0}, {0, 1}, {0, -1}})
        Reach(square + step, at, nodes_[size_t(at)].cost);
    }
  }
  std::vector<glm::ivec2> Way() const {
    std::vector<glm::ivec2> way;
    for (int at = to_.y * count_.x + to_.x; at >= 0; at = nodes_[size_t(at)].before)
      way.push_back({at % count_.x, at / count_.x});
    std::reverse(way.begin(), way.end());
    return way;
  }

 private:
  struct Node {
    float cost = std::numeric_limits<float>::max();
    int before = -1;
    bool isDone = false;
  };
  void Reach(glm::ivec2 square, int before, float cost) {
    if (square.x < 0 || square.y < 0 || square.x >= count_.x || square.y >= count_.y) return;
    Node& node = nodes_[size_t(square.y * count_.x + square.x)];
    // A step pays for the square it enters. The start has no predecessor and costs nothing, even
    // when something stands on it.
    if (before >= 0) cost += Cost(square);
    if (node.isDone || cost >= node.cost) return;
    node.cost = cost;
    node.before = before;
    glm::ivec2 left = glm::abs(to_ - square);
    // The rest of the way is guessed as if it were all road, the lowest price there is. The guess
    // must not exceed the true cost, or the first way to reach the goal might not be the cheapest;
    // keep ROAD the smallest of the three.
    open_.push({cost + float(left.x + left.y) * ROAD, square.y * count_.x + square.x});
  }
  float Cost(glm::ivec2 square) const {
    if (grid_.GetOccupant(square.x, square.y)) return BUILT;
    vec3 middle = grid_.FromGridCoordinatesToWorld(square.x, square.y) + vec3(grid_.squareSize / 2);
    return CityPaths::IsGreen({middle.x, middle.z}) ? GREEN : ROAD;
  }

  const GridManager& grid_;
  glm::ivec2 count_, to_;
  std::vector<Node> nodes_;
  using Entry = std::pair<float, int>;
  std::priority_queue<Entry, std::vector<Entry>, std::greater<>> open_;
};

glm::ivec2 SquareOf(const GridManager& grid, vec3 place) {
  return glm::clamp(grid.FromWorldCoordinatesToGrid(place), glm::ivec2(0), grid.GetGridSize() - 1);
}
}  // namespace

bool CityPaths::IsGreen(vec2 place) {
  static Ref<SceneryView> ground;
  if (!ground) ground = World::Get().Find<SceneryView>();
  const Scenery* land = ground ? ground->GetScenery() : nullptr;
  if (!land || !land->ground) return false;
  // Roads are ruled out before the colour is looked at, so a greenish road still counts as road.
  if (CityRoads::Instance && CityRoads::Instance->IsRoad(place)) return false;
  vec3 colour = land->ground->ColourAt(place);
  // Green has to exceed red by more than 12%: with red at 0.5 it takes more than 0.56.
  return colour.g > colour.r * 1.12f;
}

bool CityPaths::IsFree(vec3 place) {
  GridManager* grid = GridManager::Instance;
  if (!grid) return true;
  glm::ivec2 square = grid->FromWorldCoordinatesToGrid(place), count = grid->GetGridSize();
  bool isInside = square.x >= 0 && square.y >= 0 && square.x < count.x && square.y < count.y;
  return isInside && !grid->GetOccupant(square.x, square.y);
}

// Squares (0,0), (1,0), (2,0), (2,1), (2,2) give the middle of (2,0) and then the place itself.
// With both ends in one square only the place is returned.
std::vector<vec3> CityPaths::Find(vec3 from, vec3 to) {
  GridManager* grid = GridManager::Instance;
  if (!grid) return {to};
  std::vector<glm::ivec2> squares = Search(*grid, SquareOf(*grid, from), SquareOf(*grid, to)).Way();
  std::vector<vec3> way;
  // Only where it turns, and neither the square where they stand nor the last one, in which the place itself lies.
  for (size_t i = 1; i + 1 < squares.size(); ++i)
    if (squares[i] - squares[i - 1] != squares[i + 1] - squares[i])
      way.push_back(grid->FromGridCoordinatesToWorld(squares[i].x, squares[i].y) +
                    vec3(grid->squareSize / 2, 0, grid->squareSize / 2));
  way.push_back(to);
  return way;
}

/*
 * Lays the city's streets: from each gate and building it seeks a cheap way over free squares to
 * the roads that exist already. Lay starts with the free squares of the central square, adds the
 * ways one by one and gives the land the paths to paint. A grid change only marks the streets as
 * outdated; the next layout lays them anew. IsRoad answers from the squares collected there.
 */
#include "rules/city/view/CityRoads.h"

#include <queue>

#include "engine/render/scenery_view.h"
#include "engine/world/world.h"
#include "rules/city/Building.h"
#include "rules/city/CityManager.h"
#include "rules/city/buildings/DecorationBuilding.h"
#include "rules/city/grid/GridManager.h"

Event<> CityRoads::OnLaid;

DESCRIBE(CityRoads) {
  type.Base<Component>();
  FIELDS(gates, squareRadius);
}

namespace {
using Squares = std::set<std::pair<int, int>>;
constexpr glm::ivec2 STEPS[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};
constexpr float NEW = 1, TURN = 0.35f;  // what a step costs, and one round a corner

// The cheapest way from any of the starts to a road; none where everything is built over.
std::vector<glm::ivec2> WayToRoad(const GridManager& grid, const std::vector<glm::ivec2>& starts,
                                  const Squares& roads) {
  glm::ivec2 count = grid.GetGridSize();
  struct Node {
    float cost = std::numeric_limits<float>::max();
    int before = -1;
    glm::ivec2 step{0};
  };
  std::vector<Node> nodes(size_t(count.x * count.y));
  using Entry = std::pair<float, int>;
  std::priority_queue<Entry, std::vector<Entry>, std::greater<>> open;
  auto reach = [&](glm::ivec2 at, int before, glm::ivec2 step, float cost) {
    // Starts pass through here too, so those off the grid or built over fall away.
    if (at.x < 0 || at.y < 0 || at.x >= count.x || at.y >= count.y || grid.GetOccupant(at.x, at.y)) return;
    Node& node = nodes[size_t(at.y * count.x + at.x)];
    // An equal cost is refused as well, which drops starts that are listed twice.
    if (cost >= node.cost) return;
    node = {cost, before, step};
    open.push({cost, at.y * count.x + at.x});
  };
  for (glm::ivec2 start : starts) reach(start, -1, {0, 0}, NEW);
  while (!open.empty()) {
    auto [cost, index] = open.top();
    open.pop();
    const Node node = nodes[size_t(index)];
    // A square may wait in the queue several times; only its cheapest entry still counts.
    if (cost > node.cost) continue;
    glm::ivec2 at(index % count.x, index / count.x);
    if (roads.contains({at.x, at.y})) {
      std::vector<glm::ivec2> way;
      // Followed back from the road, so the way begins on the road and ends at the door.
      for (int i = index; i >= 0; i = nodes[size_t(i)].before) way.push_back({i % count.x, i / count.x});
      return way;
    }
    for (glm::ivec2 step : STEPS)
      reach(at + step, index, step, cost + NEW + (step == node.step || node.before < 0 ? 0 : TURN));
  }
  return {};
}
}  // namespace

void CityRoads::OnStart() {
  // Only marks; several changes before the next layout lead to a single laying.
  if (GridManager* grid = GridManager::Instance) grid->OnChanged.Add(this, [this] { isLaid_ = false; });
  // Many changes of one picture are one. The first has the whole city: its land is painted once, with all streets.
  World::Get().onLayout.Add(this, [this] {
    if (!isLaid_) Lay();
  });
  Lay();
}

bool CityRoads::IsRoad(vec2 place) const {
  const GridManager* grid = GridManager::Instance;
  if (!grid) return false;
  glm::ivec2 square = grid->FromWorldCoordinatesToGrid({place.x, 0, place.y});
  return roads_.contains({square.x, square.y}) || IsOnSquare(place);
}

// The larger of the two distances makes this a square around the origin, its edge not included.
bool CityRoads::IsOnSquare(vec2 place) const { return std::max(std::abs(place.x), std::abs(place.y)) < squareRadius; }

void CityRoads::Lay() {
  isLaid_ = true;
  GridManager* grid = GridManager::Instance;
  auto* land = World::Get().Find<SceneryView>();
  CityManager* city = CityManager::Instance;
  if (!grid || !land || !city) return;

  // The square is where all streets end; those that stand next to it need none.
  roads_.clear();
  glm::ivec2 count = grid->GetGridSize();
  for (int x = 0; x < count.x; ++x)
    for (int y = 0; y < count.y; ++y)
      if (IsOnSquare(grid->MiddleOf({x, y})) && !grid->GetOccupant(x, y)) roads_.insert({x, y});

  std::vector<std::pair<float, std::vector<glm::ivec2>>> doors;  // nearest first, so that the others join them
  // Gates carry distance 0 to come first, and one outside the grid starts from the nearest square
  // at its edge.
  for (vec2 gate : gates)
    doors.push_back({0, {glm::clamp(grid->FromWorldCoordinatesToGrid({gate.x, 0, gate.y}), glm::ivec2(0), count - 1)}});
  // Collects the neighbours of each occupied square, including squares of the building itself,
  // which the search refuses later.
  std::map<const Object*, std::vector<glm::ivec2>> around;
  for (int x = 0; x < count.x; ++x)
    for (int y = 0; y < count.y; ++y)
      if (Object* stands = grid->GetOccupant(x, y))
        for (glm::ivec2 step : STEPS) around[stands].push_back(glm::ivec2(x, y) + step);
  for (Building* building : city->entities.GetBuildings()) {
    if (building->isHeadQuarter || dynamic_cast<DecorationBuilding*>(building)) continue;
    vec3 at = building->object->Position();
    doors.push_back({glm::length(vec2(at.x, at.z)), around[building->object]});
  }
  // Stable, so doors equally far away keep their order and the streets do not depend on chance.
  std::ranges::stable_sort(doors, {}, [](auto& door) { return door.first; });

  std::vector<Ground::Way> ways;
  // Each path gives two ways: a fainter band of dust 0.25 wider, and the street itself.
  auto wear = [&](std::vector<vec2> path, float width) {
    ways.push_back(
        {.path = path, .radius = width + 0.25f, .soft = 0.6f, .wild = 0.8f, .strength = 0.55f, .colour = "dust"});
    // The path is moved only here, after the dust has taken its copy.
    ways.push_back({.path = std::move(path), .radius = width, .soft = 0.3f, .wild = 0.4f});
  };
  float edge = squareRadius - 1.2f;
  // The first corner is repeated to close the ring. It runs 1.2 inside the edge with a radius of
  // 1.5, so it reaches 0.3 beyond it.
  wear({{-edge, -edge}, {edge, -edge}, {edge, edge}, {-edge, edge}, {-edge, -edge}}, 1.5f);
  for (auto& [distance, door] : doors) {
    auto way = WayToRoad(*grid, door, roads_);
    std::vector<vec2> path;
    for (glm::ivec2 square : way) {
      // Added before the next door is searched, so that later ways can end at this one.
      roads_.insert({square.x, square.y});
      path.push_back(grid->MiddleOf(square));
    }
    // A single square means that the door lies on a road already, and there is nothing to draw.
    if (path.size() > 1) wear(std::move(path), distance == 0 ? 1.05f : 0.8f);
  }
  land->SetWays(std::move(ways));
  // Raised after the land has its ways, so listeners can ask IsRoad about the new streets.
  OnLaid.Raise();
}

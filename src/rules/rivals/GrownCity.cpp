#include "rules/rivals/GrownCity.h"

#include "data/player/GameData.h"
#include "engine/base/random.h"
#include "rules/city/CityConstruction.h"
#include "rules/city/grid/CityObstacle.h"
#include "rules/city/grid/GridManager.h"
#include "rules/city/levels/BuildingTaskProperty.h"

namespace {
constexpr const char* CITY = "scenes/City";
constexpr float FINISHED = 0.7f;     // of the steps that the headquarters' present level has opened
constexpr int MOST_DECORATIONS = 3;  // of a kind

struct Plot {
  glm::ivec2 from{0}, size{1};
  bool Touches(const Plot& other, int street) const {
    return from.x < other.from.x + other.size.x + street && other.from.x < from.x + size.x + street &&
           from.y < other.from.y + other.size.y + street && other.from.y < from.y + size.y + street;
  }
};

// The squares of the city's scene.
class Land {
 public:
  Land() {
    Object* scene = Assets::Template(CITY);
    const GridManager* grid = scene ? scene->GetInChildren<GridManager>() : nullptr;
    if (!grid) return;
    corner_ = grid->object->Position();
    square_ = grid->squareSize;
    count_ = grid->GetGridSize();
    for (CityObstacle* obstacle : scene->GetAllInChildren<CityObstacle>()) obstacles_.push_back(obstacle);
  }

  // As near to the middle as there is room, with a street around it while there is enough land.
  std::optional<vec3> Take(glm::ivec2 size, Random& chance) {
    for (int street : {1, 0}) {
      std::optional<Plot> best;
      float nearest = std::numeric_limits<float>::max();
      for (int x = 0; x + size.x <= count_.x; ++x)
        for (int y = 0; y + size.y <= count_.y; ++y) {
          Plot plot{{x, y}, size};
          if (std::any_of(taken_.begin(), taken_.end(), [&](auto& other) { return plot.Touches(other, street); }))
            continue;
          float distance = glm::length(vec2(plot.from) + vec2(size) * 0.5f - vec2(count_) * 0.5f) +
                           (taken_.empty() ? 0 : chance.Value() * 3);
          if (distance < nearest) nearest = distance, best = plot;
        }
      if (!best) continue;
      taken_.push_back(*best);
      vec2 middle = (vec2(best->from) + vec2(size) * 0.5f) * square_;
      return corner_ + vec3(middle.x, 0, middle.y);
    }
    return std::nullopt;
  }

  // What stood on the plots, and more of the rest the longer somebody has played.
  std::vector<std::string> Cleared(float share, Random& chance) const {
    std::vector<std::string> ids;
    for (CityObstacle* obstacle : obstacles_) {
      vec3 at = (obstacle->object->Position() - corner_) / square_;
      glm::ivec2 size = obstacle->Cells();
      Plot plot{glm::ivec2(glm::round(vec2(at.x, at.z) - vec2(size) * 0.5f)), size};
      bool isInTheWay =
          std::any_of(taken_.begin(), taken_.end(), [&](const Plot& other) { return plot.Touches(other, 0); });
      if (chance.Chance(share) || isInTheWay) ids.push_back(obstacle->GetId());
    }
    return ids;
  }

 private:
  vec3 corner_{-30, 0, -30};
  float square_ = 2;
  glm::ivec2 count_{30, 30};
  std::vector<CityObstacle*> obstacles_;
  std::vector<Plot> taken_;
};

bool IsWanted(const Building& building) {
  const std::string& name = building.GetOriginalPrefabName();
  return building.category != BuildingCategories::SCULPTOR_STATUE && !name.ends_with("Free") &&
         !name.ends_with("TestB") && !name.starts_with("Decoration Statue");
}

int CountOf(const Building& building, int hqLevel, Random& chance) {
  int allowed = building.isHeadQuarter ? 1 : building.GetMaxBuildings(hqLevel);
  return building.category == BuildingCategories::DECORATION ? chance.Range(0, std::min(allowed, MOST_DECORATIONS) + 1)
                                                             : allowed;
}

int LevelFor(const Building& building, int hqLevel, Random& chance) {
  if (building.isHeadQuarter) return hqLevel;
  int level = 0;
  for (auto& step : building.GetBuildTaskProperty()->levels) {
    if (step.hqLevel > hqLevel || (level > 0 && step.hqLevel == hqLevel && !chance.Chance(FINISHED))) break;
    ++level;
  }
  return std::max(level, 1);
}
}  // namespace

void GrownCity::Build(GameData& game, int hqLevel, Random& chance) {
  auto kinds = CityConstruction::LoadTemplates();
  std::erase_if(kinds, [](Building* kind) { return !IsWanted(*kind) || !kind->GetBuildTaskProperty(); });
  std::stable_sort(kinds.begin(), kinds.end(), [](Building* a, Building* b) {
    return std::pair(!a->isHeadQuarter, -a->xSize * a->ySize) < std::pair(!b->isHeadQuarter, -b->xSize * b->ySize);
  });
  Land land;
  for (const Building* kind : kinds) {
    int count = CountOf(*kind, hqLevel, chance);
    for (int i = 0; i < count; ++i) {
      auto place = land.Take(kind->Cells(), chance);
      if (!place) break;
      auto record = std::make_shared<BuildingData>(place->x, place->y, place->z, LevelFor(*kind, hqLevel, chance),
                                                   kind->GetOriginalPrefabName());
      record->id = record->originalPrefab + "_" + std::to_string(i + 1);
      game.AddBuilding(record->id, record);
    }
  }
  constexpr float HIGHEST = 15;
  for (const std::string& id : land.Cleared(float(hqLevel) / HIGHEST, chance)) game.RemoveObstacle(id);
}

int GrownCity::LevelOf(const GameData& game, const std::string& building) {
  int highest = 0;
  for (int level : game.GetBuildingLevels(building)) highest = std::max(highest, level);
  return highest;
}

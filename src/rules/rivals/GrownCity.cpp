/*
 * Makes a city that looks as if somebody had played up to the given levels. Builder first decides,
 * without looking at land, which levels the buildings reach and how much xp they bring. Then Land
 * gives them plots near the middle, and last the obstacles are cleared, which can be judged only
 * when the plots are taken. One Random runs through all these steps, so an added or dropped draw
 * changes what follows.
 */
#include "rules/rivals/GrownCity.h"

#include "core/experience/ExperienceModuleGeneric.h"
#include "data/player/GameData.h"
#include "engine/base/random.h"
#include "rules/city/CityConstruction.h"
#include "rules/city/grid/CityObstacle.h"
#include "rules/city/grid/GridManager.h"
#include "rules/city/levels/BuildingTaskProperty.h"

namespace {
constexpr const char* CITY = "scenes/City";

struct Plot {
  glm::ivec2 from{0}, size{1};
  // The street is the number of squares to keep free between the two. A plot 3 wide at 0 and
  // another at 3 don't touch with a street of 0, since 3 < 3 fails; with 1 they do, and the second
  // has to start at 4.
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
    // Without the scene or its grid the defaults below stay: 30 squares of 2 from -30, so the land
    // reaches to 30 and has no obstacles.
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
          // The first plot has no chance in it and gets the middle: 4 by 4 on 30 by 30 starts at
          // 13, and its own middle is 15. Later ones have a random part added, so they needn't
          // take the nearest place.
          float distance = glm::length(vec2(plot.from) + vec2(size) * 0.5f - vec2(count_) * 0.5f) +
                           (taken_.empty() ? 0 : chance.Value() * 3);
          if (distance < nearest) nearest = distance, best = plot;
        }
      if (!best) continue;
      taken_.push_back(*best);
      // The place returned is the plot's middle, not its corner: 15 squares of 2 from -30 give 0.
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
      // The draw comes first, so there is one for each obstacle, in the way or not.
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

using Kinds = std::vector<Building*>;

// What somebody builds who has played until his city had a level: beds first, then whatever is new, then higher levels
// and more of the same, small things before large ones; and the headquarters as soon as the city is ready for it.
class Builder {
 public:
  Builder(const Kinds& kinds, int hqLevel, Random& chance) : chance_(chance) {
    for (Building* kind : kinds) (kind->isHeadQuarter ? headquarters_ : others_).push_back(kind);
    if (headquarters_.empty()) return;
    auto table = dynamic_cast<const HeadquaterTaskProperty*>(headquarters_[0]->GetBuildTaskProperty());
    if (table) needed_ = table->neededCityLevels;
    BuildHeadquarters();
    highest_ = hqLevel;
  }

  void BuildUntil(int cityLevel) {
    const ExperienceModuleGeneric& levels = *ExperienceModuleGeneric::City();
    constexpr float ON_ITS_WAY = 0.6f;  // to the next level
    float begins = levels.GetLevelTotalExp(cityLevel), next = levels.GetLevelTotalExp(cityLevel + 1);
    // Levels that begin at 100 and 200 give 160. The max keeps the goal from falling below the
    // start when the next level has no higher total.
    int enough = int(std::lerp(begins, std::max(begins, next), ON_ITS_WAY));
    while (true) {
      int wanted = hqLevel_ < int(needed_.size()) ? needed_[size_t(hqLevel_)] : 0;
      // The headquarters may come one city level early: where 6 is wanted, 5 is enough. Beyond the
      // table 0 is wanted, so it is ready at once.
      bool isReady = hqLevel_ < highest_ && levels.GetLevel(float(xp_), false) + 1 >= wanted;
      if (isReady) BuildHeadquarters();
      // Enough xp doesn't end the loop while the headquarters is due. A round that goes on raises
      // one level, bounded by highest_ or by the kind's steps, so it does come to an end.
      if (xp_ >= enough && !isReady) return;
      if (!isReady && !BuildSomething()) return;
    }
  }

  int Xp() const { return xp_; }
  const std::vector<int>& LevelsOf(const Building* kind) { return built_[kind]; }

 private:
  const auto& StepsOf(const Building* kind) { return kind->GetBuildTaskProperty()->levels; }
  void BuildHeadquarters() {
    const auto& steps = StepsOf(headquarters_[0]);
    // Step n leads from level n to n + 1, here and for the other buildings.
    if (hqLevel_ < int(steps.size())) xp_ += steps[size_t(hqLevel_)].xpGain;
    built_[headquarters_[0]] = {++hqLevel_};
  }

  bool BuildSomething() {
    constexpr const char* BEDS = "GladiatorResidence";
    constexpr float NEW = 1000;        // goes before all else
    constexpr float MORE_BEDS = 0.6f;  // of what other steps are worth: nobody lets his school wait for long
    // Points into built_. It stays valid, as map nodes don't move and a kind's list grows before
    // its levels are looked at.
    int* chosen = nullptr;
    int gain = 0;
    float least = std::numeric_limits<float>::max();
    for (const Building* kind : others_) {
      std::vector<int>& levels = built_[kind];
      // The next 0 is added only when the last plot has been built on, so a 0 can stand only at
      // the end of the list. Build relies on that when it stops at the first one.
      if (int(levels.size()) < kind->GetMaxBuildings(hqLevel_) && (levels.empty() || levels.back() > 0))
        levels.push_back(0);  // a plot for the next one
      const auto& steps = StepsOf(kind);
      for (int& level : levels) {
        if (level >= int(steps.size()) || steps[size_t(level)].hqLevel > hqLevel_) continue;
        // Xp stands for effort: a gain of 40 becomes 20 to 60, and for beds 12 to 36.
        float effort = float(steps[size_t(level)].xpGain) * chance_.Range(0.5f, 1.5f);
        bool isBeds = kind->GetOriginalPrefabName() == BEDS;
        if (isBeds) effort *= MORE_BEDS;
        // The first of a kind falls far below those: beds at -1000, one that needs headquarters
        // level 3 at about -997. What needs a lower level thus comes sooner.
        if (levels.size() == 1 && level == 0) effort = isBeds ? -NEW : float(steps[0].hqLevel) - NEW + chance_.Value();
        if (effort < least) least = effort, chosen = &level, gain = steps[size_t(level)].xpGain;
      }
    }
    if (chosen) ++*chosen, xp_ += gain;
    return chosen;
  }

  Random& chance_;
  Kinds headquarters_, others_;
  std::vector<int> needed_;  // city levels, by the headquarters' level
  std::map<const Building*, std::vector<int>> built_;
  int hqLevel_ = 0, highest_ = 0, xp_ = 0;
};

// The more, the longer somebody has played.
std::vector<int> Decorate(const Building& kind, int hqLevel, Random& chance) {
  // Whole-number division: level 10 gives the bounds 10 / 5 = 2 and 10 / 4 + 1 = 3.
  int count = chance.Range(hqLevel / 5, hqLevel / 4 + 1);
  return std::vector<int>(size_t(std::min(count, kind.GetMaxBuildings(hqLevel))), 1);
}
}  // namespace

int GrownCity::Build(GameData& game, int hqLevel, int cityLevel, Random& chance) {
  Kinds kinds = CityConstruction::LoadTemplates();
  // Builder reads the steps of a kind without a check, so those without a task property must go
  // first.
  std::erase_if(kinds, [](Building* kind) { return !IsWanted(*kind) || !kind->GetBuildTaskProperty(); });
  // Areas are negative to put large ones first: 9 squares as -9 come before 4 as -4. The
  // headquarters leads and so gets the middle, and small buildings fill what is left.
  std::stable_sort(kinds.begin(), kinds.end(), [](Building* a, Building* b) {
    return std::pair(!a->isHeadQuarter, -a->xSize * a->ySize) < std::pair(!b->isHeadQuarter, -b->xSize * b->ySize);
  });
  auto isDecoration = [](const Building* kind) { return kind->category == BuildingCategories::DECORATION; };
  Kinds useful;
  std::copy_if(kinds.begin(), kinds.end(), std::back_inserter(useful), std::not_fn(isDecoration));
  Builder builder(useful, hqLevel, chance);
  builder.BuildUntil(cityLevel);
  Land land;
  for (const Building* kind : kinds) {
    int number = 0;
    for (int level : isDecoration(kind) ? Decorate(*kind, hqLevel, chance) : builder.LevelsOf(kind)) {
      auto place = level > 0 ? land.Take(kind->Cells(), chance) : std::nullopt;
      // An unbuilt plot or a lack of room ends this kind only; a smaller one may still fit.
      if (!place) break;
      auto record = std::make_shared<BuildingData>(place->x, place->y, place->z, level, kind->GetOriginalPrefabName());
      record->id = record->originalPrefab + "_" + std::to_string(++number);
      game.AddBuilding(record->id, record);
    }
  }
  constexpr float HIGHEST = 15;
  // Headquarters level 6 gives a share of 6 / 15 = 0.4.
  for (const std::string& id : land.Cleared(float(hqLevel) / HIGHEST, chance)) game.RemoveObstacle(id);
  return builder.Xp();
}

int GrownCity::LevelOf(const GameData& game, const std::string& building) {
  int highest = 0;
  for (int level : game.GetBuildingLevels(building)) highest = std::max(highest, level);
  return highest;
}

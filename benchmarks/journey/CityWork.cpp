/*
 * Plays the city's part of a sitting: collects production, trades surplus for gold, completes
 * finished works and starts the next one. Build makes the choice: FindSteps lists the upgrades and
 * new buildings that are open, FindGoal and FindWanted tell what is saved for and what holds it
 * back, and HowMissed, UsesSurplus and AffordsLater weigh or rule out candidates before Begin
 * starts one. The goal and the chosen step are pointers into the vector of steps, which must stay
 * unchanged while they are in use.
 */
#include "CityWork.h"

#include "core/tasks/TaskManager.h"
#include "data/player/GameData.h"
#include "rules/city/buildings/Alchemist.h"
#include "rules/city/buildings/GladiatorResidence.h"
#include "rules/city/buildings/Infirmary.h"
#include "rules/city/buildings/ProductionBuilding.h"
#include "rules/city/buildings/TrainingBuilding.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "rules/map/MapPlan.h"
#include "windows/city/alchemist/AlchemistWindow.h"
#include "windows/gladiators/GladiatorCity.h"

using Veltrin::TaskManaging::Status;
using Veltrin::TaskManaging::TaskManager;

namespace {
CityManager& City() { return *CityManager::Instance; }

// Ties a resource to the prefab names of the building that stores it and the one that makes it;
// these names are compared with GetOriginalPrefabName.
struct Houses {
  ResourceTypes type;
  const char *store, *maker;
};
constexpr Houses HOUSES[] = {{ResourceTypes::GOLD, "GoldWarehouse", "Marketplace"},
                             {ResourceTypes::WOOD, "WoodWarehouse", "Sawmill"},
                             {ResourceTypes::STONE, "StoneWarehouse", "Quarry"},
                             {ResourceTypes::IRON, "IronWarehouse", "Mine"}};

constexpr float HOLDS_UP = 6;  // how much is missed what keeps him from getting on

// Full begins a little early: with room for 1000, from 950 on.
bool IsFull(ResourceTypes type) { return float(Held(type)) >= 0.95f * float(RoomFor(type)); }
}  // namespace

// Returns whether anything was collected. A building whose warehouses are filled is passed over
// and keeps its goods.
bool CityWork::Harvest() {
  bool took = false;
  for (Building* building : City().entities.GetBuildings())
    if (auto* maker = building->GetProduction();
        maker && maker->IsMinimumCapacityReached() && !maker->AreWarehousesFilled())
      maker->CollectResources("Journey"), took = true;
  return took;
}

void CityWork::Trade() {
  auto alchemists = City().entities.GetEntitiesOfType<Alchemist>();
  if (alchemists.empty() || alchemists[0]->GetLevel() < 1) return;
  constexpr float ENOUGH = 0.8f;  // of a store
  AlchemistTrade trade(*alchemists[0]);
  for (size_t i = 0; i < trade.Piles().size(); ++i) {
    auto& pile = trade.Piles()[i];
    // Only whole packs above four fifths of the room are sold: 950 held with room for 1000 leaves
    // a surplus of 150, which is 3 packs of 40.
    int surplus = Held(pile.resource) - int(ENOUGH * float(RoomFor(pile.resource)));
    if (surplus > 0 && pile.pack > 0) trade.Choose(int(i), surplus / pile.pack);
  }
  if (trade.GetGold() > 0) trade.Convert(nullptr);
}

// Completes what waits for the player's confirmation, except production and statues, and returns
// whether there was any.
bool CityWork::Finish() {
  // Gathered first and completed afterwards, so that completing a task can't disturb the walk over
  // the active ones. The shared pointers keep the tasks alive meanwhile.
  std::vector<std::shared_ptr<Veltrin::TaskManaging::Task>> done;
  for (auto& [id, task] : TaskManager::Instance->GetAllActiveTasks())
    if (task->status == Status::WAITING_MANUAL_COMPLETE && task->type != TaskTypes::PRODUCTION &&
        task->type != TaskTypes::BUILDING_STATUE)
      done.push_back(task);
  for (auto& task : done) diary_.Count("city levels", [&] { task->ChangeStatus(Status::COMPLETED, true); });
  return !done.empty();
}

// With nothing in progress the result is the largest double, so a caller has to limit it before
// using it as a waiting time.
double CityWork::SecondsToReady() {
  double soonest = std::numeric_limits<double>::max();
  for (auto& [id, task] : TaskManager::Instance->GetAllActiveTasks())
    if (task->type != TaskTypes::PRODUCTION && task->type != TaskTypes::TRAINING_LOSS &&
        task->status == Status::PROGRESS)
      soonest = std::min(soonest, double(task->GetRemainingTime()));
  return soonest;
}

int CityWork::Step::Cost(ResourceTypes type) const {
  int sum = 0;
  for (auto& cost : table->resources) sum += cost.type == type ? cost.quantity : 0;
  return sum;
}

// Lists upgrades of placed buildings first, then kinds that may still be built anew. A step's
// level is the one the building has now, or 0 for a new one. Whether the step can be paid for is
// not asked here but in Build.
std::vector<CityWork::Step> CityWork::FindSteps() const {
  std::vector<Step> all;
  auto isUseful = [](const Building& b) {
    const std::string& name = b.GetOriginalPrefabName();
    return b.GetBuildTaskProperty() && !b.GetBuildTaskProperty()->levels.empty() && !name.ends_with("Free") &&
           !name.ends_with("TestB") && b.category != BuildingCategories::DECORATION &&
           b.category != BuildingCategories::SCULPTOR_STATUE;
  };
  for (Building* building : City().entities.GetBuildings()) {
    std::string why;
    int level = building->GetLevel();
    if (isUseful(*building) && building->IsPlaced() && !building->IsAtMaxLevel() && !building->IsUpgradeActive() &&
        building->GetBuildTaskProperty()->CanCreateTask(*building, level, why))
      all.push_back({building, building, level, &building->GetBuildTaskProperty()->levels[size_t(level)]});
  }
  for (Building* kind : City().construction.GetAllAvailableBuildings())
    if (isUseful(*kind) && !kind->isHeadQuarter &&
        City().entities.GetCountBuildingInCity(*kind) < kind->GetMaxBuildings())
      all.push_back({{}, kind, 0, &kind->GetBuildTaskProperty()->levels.front()});
  return all;
}

// He saves up for whatever opens more of the game: the next road where this one ends, or else the headquarters.
const CityWork::Step* CityWork::FindGoal(const std::vector<Step>& steps) {
  // A negative next means that the road goes no further on the map as it is.
  bool hasRoad = MapPlan::Of(Mine().progress).next >= 0;
  const Step* goal = nullptr;
  // With the road at its end the Caravan wins at once, wherever it stands in the list; otherwise
  // the headquarters are the goal. The result is null if neither can be begun now.
  for (auto& step : steps) {
    if (!hasRoad && step.kind->GetOriginalPrefabName() == "Caravan") return &step;
    if (step.kind->isHeadQuarter) goal = &step;
  }
  return goal;
}

// Stores that are too small, or full before they hold enough for the goal, and works that bring too little for it.
std::set<std::string> CityWork::FindWanted(const std::vector<Step>& steps, const Step* goal) {
  std::set<std::string> wanted;
  for (auto& houses : HOUSES) {
    // Without a goal this stays false, so every full store is wanted.
    bool holdsEnough = goal && goal->Cost(houses.type) <= Held(houses.type);
    if (IsFull(houses.type) && !holdsEnough) wanted.insert(houses.store);
    // A step that costs more than the store can hold could never be paid for, however long he
    // saves.
    for (auto& step : steps)
      if (step.Cost(houses.type) > RoomFor(houses.type)) wanted.insert(houses.store);
    // For a goal that costs 1000, the maker is wanted while fewer than 500 are held.
    if (goal && Held(houses.type) < goal->Cost(houses.type) / 2) wanted.insert(houses.maker);
  }
  return wanted;
}

// Gives the weight of a step from the first rule that fits: 12 for the store of a full resource or
// for beds while a statue waits, 6 for whatever holds him up, 3 for a kind the city has none of,
// 1.5 for a producer and 1 for the rest.
float CityWork::HowMissed(const Step& step, const std::set<std::string>& wanted) {
  constexpr float NEVER_HAD = 3, MAKES = 1.5f;
  constexpr size_t TEAMS = 9;  // three of three: one fights while the others heal
  auto& team = Mine().fighters;
  bool holdsUp = wanted.contains(step.kind->GetOriginalPrefabName());
  for (auto& houses : HOUSES)
    if (IsFull(houses.type) && step.kind->GetOriginalPrefabName() == houses.store) return 2 * HOLDS_UP;
  // A text from CanHireFighter means that nobody more can be taken in, and only then do beds count
  // as missed.
  if (dynamic_cast<GladiatorResidence*>(step.kind) && !GladiatorCity::Get().CanHireFighter().empty()) {
    if (HasStatueToOpen()) return 2 * HOLDS_UP;
    holdsUp |= team.size() < TEAMS;
  }
  if (auto* house = dynamic_cast<TrainingBuilding*>(step.kind)) {
    auto* own = dynamic_cast<TrainingBuilding*>(step.standing.Get());
    int most = own && step.level > 0 ? own->GetMaxGladiatorLevel() : 0;
    // A house that trains up to level 10 is missed once a fighter of its type has reached 10, as
    // 10 + 1 > 10. For a house not yet built the limit is 0.
    for (auto& one : team) holdsUp |= one->type == house->type && one->GetMetaLevel(true) + 1 > most;
  }
  if (dynamic_cast<Infirmary*>(step.kind)) holdsUp |= FighterLevels::GetNumberOfHurtGladiators(FighterLevels::FIT) > 2;
  if (holdsUp) return HOLDS_UP;
  if (!step.standing && City().entities.GetCountBuildingInCity(*step.kind) == 0) return NEVER_HAD;
  return step.kind->GetProduction() ? MAKES : 1;
}

// What takes from a store that is nearly full makes room for more.
float CityWork::UsesSurplus(const Step& step) {
  constexpr float NEARLY_FULL = 0.8f, PRESSES = 4;
  float used = 0;
  // With 900 of 1000 held, a step that costs 500 scores 4 * 0.5 = 2, and Build then multiplies its
  // worth by 1 + 2.
  for (ResourceTypes type : BASIC_RESOURCES)
    if (float room = float(RoomFor(type)); float(Held(type)) > NEARLY_FULL * room)
      used += float(step.Cost(type)) / std::max(1.0f, room);
  return PRESSES * used;
}

// Whether the goal is not put off: what the step takes is there again when the step is done and the rest is there.
bool CityWork::AffordsLater(const Step& goal, const Step& step, double seconds) {
  constexpr float HARVESTED = 0.7f;  // of all that is made
  auto secondsUntilThere = [&](ResourceTypes type, int taken) {
    // The goal's cost is capped by the room, since waiting can't bring in more than the store
    // holds.
    float missing = float(std::min(goal.Cost(type), RoomFor(type)) - Held(type) + taken);
    // The production is divided by 3600 to get a rate per second. The floor in the next line turns
    // no production into an immensely long wait instead of a division by zero.
    float makes = HARVESTED * float(City().totals.GetBaseProduction(type)) / 3600;
    return missing <= 0 ? 0.0 : double(missing / std::max(makes, 1e-6f));
  };
  // The goal has to wait for its slowest resource anyway, so the step may use up the others as
  // long as they recover within that time. If 1000 wood are missing at 1000 an hour, the wait is
  // 1000 / 700 hours, about 5143 seconds.
  for (ResourceTypes type : BASIC_RESOURCES) seconds = std::max(seconds, secondsUntilThere(type, 0));
  return std::ranges::all_of(BASIC_RESOURCES, [&](ResourceTypes type) {
    // A resource the step doesn't take can't delay the goal through it.
    return step.Cost(type) == 0 || secondsUntilThere(type, step.Cost(type)) <= seconds;
  });
}

bool CityWork::Build(const Sitting& sitting) {
  if (City().construction.FindTaskInTheWay()) return false;
  std::vector<Step> steps = FindSteps();
  const Step* goal = FindGoal(steps);
  std::set<std::string> wanted = FindWanted(steps, goal);
  const Step* chosen = nullptr;
  double most = 0;
  for (auto& step : steps) {
    if (!QevResourcesManager::Instance->HasEnoughResources(step.table->resources)) continue;
    // A goal that can be paid for goes before everything else, whatever its weight or duration.
    // Comparing addresses works because FindGoal returned an element of this same vector.
    if (&step == goal) {
      chosen = &step;
      break;
    }
    double time = step.kind->GetTimeCostInSeconds(step.level), away = sitting.away;
    bool isSoonDone = !sitting.isLeaving && time <= sitting.Left();
    // Wanted buildings skip this test, because they are what brings the goal nearer.
    if (goal && !wanted.contains(step.kind->GetOriginalPrefabName()) &&
        !AffordsLater(*goal, step, isSoonDone ? time : std::max(time, away)))
      continue;
    double missed = HowMissed(step, wanted);
    bool isWelcome = isSoonDone || (missed >= HOLDS_UP && time <= away);  // though the builder rests afterwards
    // Works fit best when they take as long as he is away. For 8 hours away, both 2 and 32 hours
    // give a quarter and so the root of it, 0.5.
    double fits = isWelcome ? 1 : std::sqrt(std::min(time / away, away / std::max(1.0, time)));
    // Older steps gain 0.3 for each level that their hqLevel lies below the city's: two levels
    // below makes a factor of 1.6.
    double worth =
        fits * missed * (1 + UsesSurplus(step)) * (1 + 0.3 * (CityTotals::GetHqLevel() - step.table->hqLevel));
    if (worth > most) most = worth, chosen = &step;
  }
  return chosen && Begin(*chosen);
}

bool CityWork::Begin(const Step& step) {
  if (step.standing) return step.standing->UpgradeBuilding(step.level, false);
  CityConstruction& works = City().construction;
  Ref<Building> made = works.InstantiateBuilding(*step.kind, vec3(4, 0, 4), false);
  made->CreateNewBuilding();
  works.PlaceNewBuildingIfMoney(*made);
  // The new building is held by a Ref and looked at only after some game time has passed, as it
  // may be gone by then; an empty Ref is reported and counts as not begun.
  game_.Pass(0.1);
  if (!made) diary_.Complain(step.kind->GetOriginalPrefabName() + " could not be placed");
  return bool(made);
}

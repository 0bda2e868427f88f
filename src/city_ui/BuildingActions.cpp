/*
 * Works out what a player may do with a chosen building, from its level, its running tasks and
 * whether he is only a spectator. ActionsOf fills a plain struct, and AddSpecial adds the
 * building's own window to it. The table of doors ties kinds of buildings to windows by type name,
 * both for that and for OpenSpecialBuildingWindow.
 */
#include "city_ui/BuildingActions.h"

#include "city/CityManager.h"
#include "city/buildings/DecorationBuilding.h"
#include "city/buildings/ProductionBuilding.h"
#include "core/tasks/TaskManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "ui/QevWindow.h"

namespace {
using Veltrin::TaskManaging::TaskManager;

// The first that a building is counts.
struct Door {
  const char *building, *window, *icon;
};
// A HeroResidence is also a TrainingBuilding, so it must stand before it, or heroes would get the
// training window.
constexpr Door DOORS[] = {
    {"Armory", "QevArmoryWindow", "sword"},
    {"Sculptor", "QevSculptorWindow", "statue"},
    {"Infirmary", "QevInfirmaryWindow", "heal"},
    {"HeroResidence", "HeroesResidenceWindow", "crown"},
    {"TrainingBuilding", "QevTrainingWindow", "training"},
    {"GladiatorResidence", "QevUserFightersWindow", "helmet"},
    {"Forge", "QevForgeWindow", "anvil"},
    {"Storehouse", "QevStorehouseWindow", "potion"},
    {"ClanBuilding", "ClanWindow", "clan-banner"},
    {"Alchemist", "AlchemistWindow", "orb"},
};

// None if no type has this name or it isn't a QevWindow; the building then offers no special
// button.
const Type* WindowOf(const Door& door) {
  const Type* window = Type::Find(door.window);
  return window && window->Is(QevWindow::StaticType()) ? window : nullptr;
}
const Door* DoorOf(const Building& building) {
  for (const Door& door : DOORS)
    if (const Type* type = Type::Find(door.building); type && building.GetType().Is(*type)) return &door;
  return nullptr;
}

void AddSpecial(const Building& building, BuildingActions& actions) {
  // Relies on the upgrades being filled in already. With canDoActionsWhileUpgrading, a building
  // growing from level 2 can still work, but one at level 0 can't, as it is only being built.
  bool grows = !actions.upgrades.empty();
  bool canWork = building.isSpecial && (!grows || (building.canDoActionsWhileUpgrading && building.GetLevel() >= 1));
  const Door* door = canWork ? DoorOf(building) : nullptr;
  if (!door || !WindowOf(*door)) return;
  actions.window = door->window;
  actions.specialIcon = door->icon;
  // A headquarters that is too low leaves window and icon in place; only the readiness is missing,
  // and neededHq gives the reason.
  actions.specialReady = CityManager::GetHqLevel() >= building.minHQLevelToUse;
  if (!actions.specialReady)
    actions.neededHq = VeltrinLocalization::Get("HQ_LEVEL_REQUIRED", {std::to_string(building.minHQLevelToUse)});
}

std::string LevelOf(const Building& building) {
  bool hasNone = building.category == BuildingCategories::DECORATION || building.GetLevel() < 1;
  return hasNone ? "" : VeltrinLocalization::Get("_LEVEL") + " " + std::to_string(building.GetLevel());
}
}  // namespace

BuildingActions ActionsOf(const Building& building) {
  BuildingActions actions;
  actions.name = building.GetLocalizedName();
  actions.level = LevelOf(building);
  auto* decoration = dynamic_cast<const DecorationBuilding*>(&building);
  // A spectator gets at most the info button, so tasks aren't even asked for.
  if (CurrentGame::isSpectator) {
    actions.info = !decoration;
    return actions;
  }
  if (TaskManager* tasks = TaskManager::Instance) {
    actions.upgrades = tasks->GetActiveTasksFromSource(&building, TaskTypes::UPGRADE);
    // The first type with running tasks wins, so works never mixes two types.
    for (TaskTypes type : {TaskTypes::HEALING, TaskTypes::TRAINING, TaskTypes::LEVELING_UP, TaskTypes::BUILDING_STATUE})
      if (actions.works.empty()) actions.works = tasks->GetActiveTasksFromSource(&building, type);
  }
  bool grows = !actions.upgrades.empty();
  bool isBusy = grows || (!actions.works.empty() && !building.canDoActionsWhileUpgrading);
  if (decoration) {
    actions.info = decoration->m_isGodStatue;
    actions.rotate = decoration->m_canRotate;
  } else if (!isBusy && !building.showOnlyWindowButton) {
    // At the highest level info takes the place of upgrade; a busy building gets neither.
    actions.info = building.IsAtMaxLevel();
    actions.upgrade = !actions.info;
  }
  // Level 0 while growing means the first construction; later upgrades can't be cancelled from
  // here.
  actions.cancel = grows && building.GetLevel() == 0;
  actions.harvest = !grows && building.GetProduction();
  AddSpecial(building, actions);
  return actions;
}

void OpenSpecialBuildingWindow(Building& building) {
  const Door* door = DoorOf(building);
  const Type* type = door ? WindowOf(*door) : nullptr;
  if (!type) return;
  QevWindow& window = QevWindow::Of(*type);
  // Windows that need to know their building are told which one; the others just open.
  if (auto* own = dynamic_cast<OpensForBuilding*>(&window))
    own->OpenFor(building);
  else
    window.Open();
}

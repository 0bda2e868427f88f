/*
 * Works out what the bar over a chosen building offers and opens the windows behind its buttons.
 * ActionsOf gathers the name, the level or gift, the running tasks and then the buttons, with a
 * shorter path for visitors. Two tables tie building types to windows; both the description of a
 * button and its opening go through DoorOf, so they agree on the window. The tasks must be
 * collected before the buttons, which depend on them.
 */
#include "windows/city/BuildingActions.h"

#include "core/tasks/TaskManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "core/trade/OrbManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "online/QevOnlineManager.h"
#include "rules/city/CityManager.h"
#include "rules/city/buildings/ClanBuilding.h"
#include "rules/city/buildings/DecorationBuilding.h"
#include "rules/city/buildings/ProductionBuilding.h"
#include "rules/city/buildings/TrainingBuilding.h"
#include "rules/city/statues/SculptorStatue.h"
#include "rules/city/statues/StatueWorkshop.h"
#include "windows/city/statues/StatueWords.h"
#include "windows/common/QevWindow.h"
#include "windows/common/visits/VisitCityManager.h"

namespace {
using Veltrin::TaskManaging::Status;
using Veltrin::TaskManaging::TaskManager;

// The cast is unchecked, so this test may stand only in a table row whose building is a
// TrainingBuilding. One gladiator of the type trained here is enough.
bool HasPupils(const Building& building) {
  auto& training = static_cast<const TrainingBuilding&>(building);
  auto gladiators = CityManager::Instance->gladiators.GetAllGladiators();
  return std::any_of(gladiators.begin(), gladiators.end(),
                     [&](CityFighter* fighter) { return fighter->Data->type == training.type; });
}
bool HasFighters(const Building&) { return !CurrentGame::ShownGame()->fighters.empty(); }
bool HasGladiators(const Building&) { return !CityManager::Instance->gladiators.GetAllGladiators().empty(); }
bool IsOnline(const Building&) { return QevOnlineManager::IsOnline(); }
bool HasStatue(const Building&) { return StatueWorkshop::GetSculptorStatue(); }

// Without isReady the door is always ready. Without opensToVisitors it stays shut to visitors;
// otherwise that member of VisitCityManager decides.
struct Door {
  const char *building, *window, *icon, *label;
  bool (*isReady)(const Building&) = nullptr;
  bool VisitCityManager::*opensToVisitors = nullptr;
};
// The first that a building is counts.
constexpr Door DOORS[] = {
    {"Armory", "QevArmoryWindow", "sword", "OPEN_EQUIPMENT", nullptr, &VisitCityManager::viewArmory},
    {"Sculptor", "QevSculptorWindow", "statue", "MAX_ORNAMENTS"},
    {"Infirmary", "QevInfirmaryWindow", "heal", "HEAL"},
    {"HeroResidence", "HeroesResidenceWindow", "crown", "OPEN_HEROES"},
    {"TrainingBuilding", "QevTrainingWindow", "training", "TRAIN", HasPupils},
    {"GladiatorResidence", "QevUserFightersWindow", "helmet", "GLADIATORS", HasFighters,
     &VisitCityManager::viewFighters},
    {"Forge", "QevForgeWindow", "anvil", "FORGE"},
    {"Storehouse", "QevStorehouseWindow", "potion", "OPEN_SUPPLIES", nullptr, &VisitCityManager::viewStorehouse},
    {"ClanBuilding", "ClanWindow", "clan-banner", "OPEN_CLAN", IsOnline},
    {"Merchant", "MerchantWindow", "shop", "MERCHANT"},
    {"CustomizationBuilding", "CustomizationSelectWindow", "tint", "OPEN_LOOKS", HasGladiators},
    {"Alchemist", "AlchemistWindow", "gold", "OPEN_TRADE"},
    {"SeasonPass", "SeasonPassWindow", "crown", "SEASON"},
    {"SeasonEventMerchant", "SeasonEventMerchantWindow", "chest", "MERCHANT"},
    {"SeasonEventSpin", "SeasonEventSpinWindow", "ticket-carnival", "CARNIVAL_PLAY"},
};
// Only offered in the player's own city, as ActionsOf returns for visitors before AddDoors.
constexpr Door SECOND_DOORS[] = {
    {"GladiatorResidence", "GladiatorsHiringWindow", "plus", "OPEN_HIRING"},
    {"Sculptor", "QevSculptorDeployWindow", "hand", "OPEN_PLACING", HasStatue},
};

const Type* WindowOf(const Door& door) {
  const Type* window = Type::Find(door.window);
  return window && window->Is(QevWindow::StaticType()) ? window : nullptr;
}
// The search ends at the first matching building type, even if its window doesn't exist; a later
// row is not tried then. Since the first match wins, a more special type has to stand before its
// base in the table.
const Door* DoorOf(const Building& building, std::span<const Door> doors) {
  for (const Door& door : doors)
    if (const Type* type = Type::Find(door.building); type && building.GetType().Is(*type))
      return WindowOf(door) ? &door : nullptr;
  return nullptr;
}

BuildingDoor Describe(const Building& building, std::span<const Door> doors) {
  const Door* door = DoorOf(building, doors);
  if (!door) return {};
  return {door->window, door->icon, door->label, !door->isReady || door->isReady(building)};
}

// Needs actions.upgrades to be filled already. A building at level 0 that is being constructed
// gets no doors; one at level 3 that is being upgraded keeps them only with
// canDoActionsWhileUpgrading.
void AddDoors(const Building& building, BuildingActions& actions) {
  bool grows = !actions.upgrades.empty();
  bool canWork = building.isSpecial && (!grows || (building.canDoActionsWhileUpgrading && building.GetLevel() >= 1));
  if (!canWork) return;
  actions.special = Describe(building, DOORS);
  actions.second = Describe(building, SECOND_DOORS);
  // A headquarters level that is too low closes the first door but still shows it, with the level
  // it needs. The second door isn't touched.
  if (actions.special.window.empty() || building.IsOpenToUse()) return;
  actions.special.ready = false;
  actions.neededHq = VeltrinLocalization::Get("HQ_LEVEL_REQUIRED", {std::to_string(building.minHQLevelToUse)});
}

std::string LevelOf(const Building& building) {
  using enum BuildingCategories;
  bool hasNone = building.category == DECORATION || building.category == NO_CONSTRUIBLE || building.GetLevel() < 1;
  return hasNone ? "" : VeltrinLocalization::Get("_LEVEL") + " " + std::to_string(building.GetLevel());
}

// A statue tells its effect to visitors too, whereas the clan's donation is shown only in the
// player's own city. An empty result lets ActionsOf show the level instead.
std::string GiftOf(const Building& building) {
  if (auto* statue = dynamic_cast<const SculptorStatue*>(&building)) return StatueWords::ShortOf(*statue);
  if (CurrentGame::isSpectator) return "";
  auto gift = building.GetType().Is(ClanBuilding::StaticType()) ? ClanBuilding::GetFirstActiveDonation() : nullptr;
  return gift ? VeltrinLocalization::Get("CLAN_ORB_ACTIVE",
                                         {VeltrinLocalization::Get("_" + EnumName(gift->associatedResource))})
              : "";
}
}  // namespace

BuildingActions ActionsOf(const Building& building) {
  BuildingActions actions;
  actions.name = building.GetLocalizedName();
  actions.gift = GiftOf(building);
  if (actions.gift.empty()) actions.level = LevelOf(building);
  auto* statue = dynamic_cast<const SculptorStatue*>(&building);
  auto* decoration = dynamic_cast<const DecorationBuilding*>(&building);
  if (TaskManager* tasks = TaskManager::Instance) {
    actions.upgrades = tasks->GetActiveTasksFromSource(&building, TaskTypes::UPGRADE);
    // The first type with a task that is really running wins, so works never mixes types. The
    // filter runs inside the loop: if all healing tasks are dropped, training is asked next.
    for (TaskTypes type : {TaskTypes::HEALING, TaskTypes::TRAINING, TaskTypes::LEVELING_UP, TaskTypes::BUILDING_STATUE})
      if (actions.works.empty()) {
        actions.works = tasks->GetActiveTasksFromSource(&building, type);
        // Training waits while the gladiator learns his next level, or until he is fetched.
        std::erase_if(actions.works,
                      [](auto& task) { return task->status != Status::PROGRESS || task->GetProgress() >= 1; });
      }
  }
  // Visitors get no upgrade, cancel, rotate or claim. A door opens to them only if it names a
  // permission, that permission is set and the building stands at level 1 or more.
  if (CurrentGame::isSpectator) {
    actions.info = !decoration || decoration->m_isGodStatue || decoration->m_canRotate;
    const Door* door = DoorOf(building, DOORS);
    bool opens = door && door->opensToVisitors && VisitCityManager::instance && building.GetLevel() > 0;
    if (opens && *VisitCityManager::instance.*door->opensToVisitors) actions.special = Describe(building, DOORS);
    return actions;
  }
  bool grows = !actions.upgrades.empty();
  // Looking at the front task is enough, because works holds a single type.
  bool isServing = !actions.works.empty() && (actions.works.front()->type == TaskTypes::HEALING ||
                                              actions.works.front()->type == TaskTypes::TRAINING);
  bool isBusy = grows || (isServing && !building.canDoActionsWhileUpgrading);
  // Decorations never offer an upgrade here. Other buildings offer info at the top level and the
  // upgrade below it, and neither while busy: running healing hides both unless
  // canDoActionsWhileUpgrading is set.
  if (decoration) {
    actions.info = decoration->m_isGodStatue;
    actions.rotate = decoration->m_canRotate;
  } else if (!isBusy && !building.showOnlyWindowButton) {
    actions.info = building.IsAtMaxLevel();
    actions.upgrade = !actions.info;
  }
  if (statue && !grows)
    actions.claim = OrbManager::GetSprite(statue->GetClaimOrbs().orbColor, statue->GetClaimOrbs().orbSize);
  // Level 0 with an upgrade running is the first construction; later upgrades don't get this
  // button.
  actions.cancel = grows && building.GetLevel() == 0;
  AddDoors(building, actions);
  return actions;
}

// A window that implements OpensForBuilding is told which building it is for; others just open.
// The type check comes before QevWindow::Of, so a name that is no window does nothing.
void OpenBuildingDoor(Building& building, const std::string& name) {
  const Type* type = Type::Find(name);
  if (!type || !type->Is(QevWindow::StaticType())) return;
  QevWindow& window = QevWindow::Of(*type);
  if (auto* own = dynamic_cast<OpensForBuilding*>(&window))
    own->OpenFor(building);
  else
    window.Open();
}
// Whether the door is ready isn't asked here; ActionsOf reports that, and the caller has to heed
// it.
void OpenSpecialBuildingWindow(Building& building) {
  if (const Door* door = DoorOf(building, DOORS)) OpenBuildingDoor(building, door->window);
}
void OpenSecondBuildingWindow(Building& building) {
  if (const Door* door = DoorOf(building, SECOND_DOORS)) OpenBuildingDoor(building, door->window);
}

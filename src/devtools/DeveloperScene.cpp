/*
 * Stands in for the city while the developer's window is open. Once the scene is initialized it
 * works out the stores' capacities and the fighters' power, then opens the window. OnFrame waits
 * until no window is open and no transition runs, and then asks for the city scene.
 */
#include "devtools/DeveloperScene.h"

#include "core/scenes/SceneSignals.h"
#include "data/player/CurrentGame.h"
#include "data/player/DeveloperMode.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "devtools/Cheats.h"
#include "devtools/DeveloperWindow.h"
#include "flow/GameFSM.h"
#include "flow/SceneOperations.h"
#include "rules/city/CityConstruction.h"
#include "rules/city/buildings/Warehouse.h"
#include "rules/gladiators/FighterManager.h"

DESCRIBE(DeveloperScene) { type.Base<Component>(); }

namespace {
// What the city's own scene would find out: how much its stores hold, and how strong its gladiators are by now.
void TakeStockOf(const GameData& city) {
  auto room = std::make_shared<OrderedMap<std::string, int>>();
  QevResourcesManager& resources = *QevResourcesManager::Instance;
  for (const QevResourceOptions& option : resources.GetResourceOptions())
    (*room)[EnumName(option.type)] = option.initialCapacity;
  for (auto& [id, saved] : city.buildings) {
    // Saved levels count from 1, the warehouse's from 0: a store of level 3 is asked for level 2.
    // Level 0 is left out, as it would ask for -1.
    const Building* kind = saved->level > 0 ? CityConstruction::FindTemplate(saved->originalPrefab) : nullptr;
    if (const Warehouse* store = kind ? kind->GetWarehouse() : nullptr)
      for (auto [type, more] : store->GetCapacities(saved->level - 1)) (*room)[EnumName(type)] += more;
  }
  resources.OverwriteCapacities(room);
  for (auto& fighter : city.fighters) FighterManager::RefreshPower(*fighter);
}
}  // namespace

void DeveloperScene::OnCreate() {
  DeveloperMode::HomeScene() = NAME;
  SceneSignals::SceneInitialized.Add(this, [this](const UserInfo&) {
    TakeStockOf(*CurrentGame::gameData);
    QevWindow::Of<DeveloperWindow>().Open();
    hasOpened_ = true;
  });
}

void DeveloperScene::OnFrame() {
  // Without hasOpened_ the frames before the window opens, when none is open yet, would lead
  // straight to the city.
  if (!hasOpened_ || QevWindow::GetOpenedWindows() > 0 || SceneOperations::IsTransitionAcitve()) return;
  // The flag stays set when the change of scene is refused, so the next frame asks again.
  hasOpened_ = !SceneOperations::GoToCityScene();
}

namespace {
CHEAT("Developer scene", "") { GameFSM::Instance->startUp.RestartGame(DeveloperScene::NAME); }
}  // namespace

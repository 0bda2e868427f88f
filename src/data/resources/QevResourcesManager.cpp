/*
 * Loads the balance tables on creation and then runs the shared resources logic directly on the
 * amounts inside a loaded game record. The options have to be filled before LoadPrices, which
 * writes the price steps into them. Initialize or OverwriteResources then bind a record's table,
 * so that changes land in the record without being copied back.
 */
#include "data/resources/QevResourcesManager.h"

#include "data/player/GameData.h"
#include "engine/base/log.h"
#include "engine/files/assets.h"

DESCRIBE(QevResourcesManager) { type.Base<Component>(); }

Ref<QevResourcesManager> QevResourcesManager::Instance;

namespace {
// The record's own table, which lives as long as someone works on it.
ResourcesManager::AmountsPtr AmountsOf(const std::shared_ptr<GameData>& game) { return {game, &game->resources}; }
}  // namespace

void QevResourcesManager::OnCreate() {
  Instance = this;
  resourceOptions = Assets::LoadTable<QevResourceOptions>("Balance/Resources");
  resourcesDefinition.resources = Assets::LoadTable<QevResourcesIcons>("Balance/ResourceIcons");
  LoadPrices();
}

// One table for each resource, named after it, and two for time.
void QevResourcesManager::LoadPrices() {
  // Holds pointers into resourceOptions, so that vector must not grow or be replaced before the
  // rows are read.
  std::map<std::string, ResourcesHCStepEquation*> tables{{"skipTimeCost", &skipTimeCost},
                                                         {"skipTimeCostForChests", &skipTimeCostForChests}};
  for (QevResourceOptions& option : resourceOptions) tables[EnumName(option.type)] = &option.hardCoinConversion;
  // Emptied first, so that loading again doesn't append the same steps twice.
  for (auto& [name, table] : tables) table->steps.clear();
  CsvTable prices = CsvTable::Load("Balance/HardCoinPrices");
  for (size_t row = 0; row < prices.Rows(); ++row) {
    auto table = tables.find(prices.At(row, "table"));
    ResourcesHCStepEquation::Step step;
    if (table == tables.end() || !ValueFromText(step.xValue, prices.At(row, "xValue")) ||
        !ValueFromText(step.gems, prices.At(row, "gems")))
      Log::Error("Balance/HardCoinPrices.csv, row {0}: no price of anything known", row + 2);
    else
      table->second->steps.push_back(step);
  }
}

void QevResourcesManager::Initialize(const std::shared_ptr<GameData>& gameData) {
  // The empty capacities mean unlimited room until ModifyMaxCapacities enters some. The pointer to
  // the amounts shares ownership of the whole record and keeps it alive.
  if (gameData) Initialize(AmountsOf(gameData), std::make_shared<Amounts>());
}

void QevResourcesManager::OverwriteResources(const std::shared_ptr<GameData>& gameData) {
  if (gameData) OverwriteResources(AmountsOf(gameData));
}

int QevResourcesManager::TryAdd(ResourceTypes resource, int quantityToAdd, Object* source, bool isPayment,
                                bool safeMode, bool applyToAchievements) {
  int added = TryAdd(resource, quantityToAdd, source, isPayment, safeMode);
  // Reports what was really added: with room for 30, adding 50 reports 30. The event is raised
  // even when nothing fitted, so listeners must cope with 0 or less.
  if (applyToAchievements) OnResourceGained(resource, added);
  return added;
}

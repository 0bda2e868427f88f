/*
 * Gives the player's two item inventories their places as the armory and storehouse grow. The task
 * property holds how many places each step adds, and applies them to the inventory it stands for
 * when a step is done. On start, a store compares the places present with the sum for its level
 * and adds the difference.
 */
#include "rules/city/buildings/ItemStores.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/log.h"
#include "rules/city/levels/BuildingSheet.h"

DESCRIBE(ArmoryTaskProperty) {
  type.Base<BuildingTaskProperty>();
  FIELDS(maxItemsAllowed, isConsumableStorage);
}
DESCRIBE(ItemStore) { type.Base<Building>(); }
DESCRIBE(Armory) {
  type.Base<ItemStore>();
  FIELDS(baseWeaponsAllowed);
}
DESCRIBE(Storehouse) { type.Base<ItemStore>(); }

namespace {
constexpr int FIRST_PLACES = 5;  // of a new game, in either
}

void ArmoryTaskProperty::OnLoaded() {
  BuildingTaskProperty::OnLoaded();
  // Without a sheet, the values already in the property stay.
  if (!sheet.empty()) maxItemsAllowed = BuildingSheet::Of(sheet).Column("MAX_ITEMS");
}

int ArmoryTaskProperty::GetTotalSlotsForLevel(int level) const {
  int last = int(maxItemsAllowed.size());
  if (level > last)
    Log::Error("[ERROR] Level: {0} can't be major than {1}. Setting it to the max allowed", level, last);
  int slots = FIRST_PLACES;
  // With steps of 5, 3 and 4, level 2 has 5 + 5 + 3 = 13 places. Level 0 has the first 5, and a
  // level past the table gets the total of the last.
  for (int i = 0; i < std::min(level, last); ++i) slots += maxItemsAllowed[size_t(i)];
  return slots;
}

int ArmoryTaskProperty::GetPresentSlots() const {
  const auto& game = CurrentGame::gameData;
  if (!game) return 0;
  return int(isConsumableStorage ? game->inventoryConsumable.standardInventory.size()
                                 : game->armory.standardInventory.size());
}
void ArmoryTaskProperty::AddSlots(int slots) const {
  // What had no room moves in, or the city would go on telling of it.
  auto enlarge = [slots](auto& inventory) {
    inventory.AddSlots(slots);
    // Tries each empty slot, not just the new ones, so even a call with 0 lets waiting items in. A
    // game must be loaded.
    for (auto& slot : inventory.standardInventory)
      if (!slot->itemData) inventory.TryResolveOverflow(*slot);
  };
  if (isConsumableStorage)
    enlarge(CurrentGame::gameData->inventoryConsumable);
  else
    enlarge(CurrentGame::gameData->armory);
}

void ArmoryTaskProperty::DoTaskAction(Veltrin::TaskManaging::Task& task) {
  BuildingTaskProperty::DoTaskAction(task);
  auto* building = dynamic_cast<Building*>(task.target.Get());
  int level = building ? building->GetLevel() : 0;
  // The level must be the one just reached: level 2 adds the second entry. Levels outside the
  // table add nothing.
  if (level >= 1 && level <= int(maxItemsAllowed.size())) AddSlots(maxItemsAllowed[size_t(level - 1)]);
}

void ItemStore::OnStart() {
  Building::OnStart();
  if (CurrentGame::isSpectator || !IsPlaced() || !CurrentGame::gameData) return;
  // With 10 places present and 13 needed, 3 are added; a player who has more keeps them.
  int present = GetItemCapacity(), needed = GetLevelTotalCapacity(GetLevel());
  if (present < needed)
    Log::Info("{0} has {1} places and should have {2} at level {3}", GetOriginalPrefabName(), present, needed,
              GetLevel());
  Table().AddSlots(std::max(0, needed - present));  // earlier games left items waiting beside free places
}

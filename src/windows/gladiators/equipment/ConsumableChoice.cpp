/*
 * Turns the player's consumables into choices for one gladiator, each with the refusal CanBeUsed
 * gives for it, and sorts them.
 */
#include "windows/gladiators/equipment/ConsumableChoice.h"

#include "data/player/BelongingsRecords.h"
#include "data/player/CurrentGame.h"
#include "rules/items/consumables/QevConsumableItemManager.h"

std::vector<ConsumableChoice> ConsumableChoice::GetAll(FighterData& fighter) {
  std::vector<ConsumableChoice> choices;
  for (auto& item : CurrentGame::Belongings().inventoryConsumable.GetAllItems(true))
    if (auto* kind = QevConsumableItemManager::Instance().GetItemPrefabObjectData(item->objPath);
        kind && !kind->GetConsumableItemDefinition().IsBooster())
      choices.push_back({item, kind, kind->CanBeUsed(fighter)});
  // Usable choices compare by type, then lootMetalevel, then rarity. Refused ones all share the
  // key (1, 0, 0, 0), so they go last and the stable sort leaves them in inventory order.
  auto order = [](const ConsumableChoice& choice) {
    auto& info = choice.kind->GetConsumableItemDefinition();
    return choice.refusal.empty() ? std::tuple(0, int(info.type), info.lootMetalevel, int(info.rarity))
                                  : std::tuple(1, 0, 0, 0);
  };
  std::stable_sort(choices.begin(), choices.end(), [&](auto& a, auto& b) { return order(a) < order(b); });
  return choices;
}

/*
 * Switches its own object on or off by comparing the armory with what a gladiator wears.
 * Initialize does so once per call and nothing here listens for changes, so it has to be called
 * again when armory or equipment change.
 */
#include "windows/gladiators/widgets/BetterWeaponAvailableBadge.h"

#include "data/player/BelongingsRecords.h"
#include "data/player/CurrentGame.h"
#include "rules/gladiators/classes/FighterItems.h"
#include "rules/gladiators/stats/FighterStatsSetUp.h"
#include "rules/items/QevEquipableItemManager.h"

DESCRIBE(BetterWeaponAvailableBadge) { type.Base<Component>(); }

void BetterWeaponAvailableBadge::Initialize(const FighterData& fighter, FighterStats& stats, SlotType slot) {
  object->SetActive(IsAvailable(fighter, stats, slot));
}

// Stops at the first item that the fighter can equip, that fits the slot and that scores at least
// 1.
bool BetterWeaponAvailableBadge::IsAvailable(const FighterData& fighter, FighterStats& stats, SlotType slot) {
  if (!CurrentGame::gameData || CurrentGame::isSpectator || fighter.type == FighterTypes::HERO) return false;
  for (auto& item : CurrentGame::Belongings().armory.GetAllItems()) {
    auto* kind = QevEquipableItemManager::Instance().GetItemPrefabObjectData(item->objPath);
    if (!FighterItems::CanEquip(fighter, kind)) continue;
    if (slot != SlotType::Generic && slot != kind->equipmentInfo.slotType) continue;
    if (FighterStatsSetUp::IsFighterBetterEquipped(fighter, stats, kind->equipmentInfo, item) >= 1) return true;
  }
  return false;
}

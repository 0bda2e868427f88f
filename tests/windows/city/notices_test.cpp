/*
 * Follows one weapon through the city's notices: it is counted while a fighter of the city could
 * wear it as an improvement, and the count and the list of new items fall to zero together once it
 * leaves the armory.
 */
#include "rules/gladiators/FighterManager.h"
#include "rules/items/QevEquipableItemManager.h"
#include "rules/rewards/StatueSO.h"
#include "support/in_city.h"
#include "windows/city/QevCityNotifications.h"

namespace {
TEST_F(InCity, WhatIsNewIsCountedWhileItWouldMakeSomebodyStronger) {
  auto& isNew = QevEquipableItemManager::Instance().volatileItems;
  isNew.clear();
  game->armory.AddSlots(5);
  auto fighter = FighterManager::Instance().recruits.GetRandomStatueFighter(
      *Assets::Load<StatueSO>("Statues/Fighter_Statue_Wood"), 1);
  ASSERT_TRUE(fighter);
  game->AddFighter(fighter);
  while (auto worn = fighter->GetItem(SlotType::RightWeapon)) fighter->RemoveItem(worn);
  EXPECT_EQ(CityNotices::Of(CityNotice::Weapon).count, 0);
  // AddArmoryItem puts the weapon into isNew, so the isNew.empty() test lets the loop add just the
  // first one that fits the fighter's class, hand and rank 0.
  for (auto* kind : QevEquipableItemManager::Instance().GetAllWeaponsAndItems())
    if (kind->equipmentInfo.canBeUsedBy == fighter->type && kind->equipmentInfo.slotType == SlotType::RightWeapon &&
        kind->equipmentInfo.minimumRankForEquip == 0 && isNew.empty())
      game->AddArmoryItem(std::make_shared<EquipableItemData>(kind->InfoPrefabPath()), true);
  ASSERT_EQ(isNew.size(), 1u);
  CityNotices found = CityNotices::Of(CityNotice::Weapon);
  EXPECT_EQ(found.count, 1);
  EXPECT_EQ(found.fighter, fighter);
  game->armory.RemoveItem(isNew.front(), false);
  EXPECT_EQ(CityNotices::Of(CityNotice::Weapon).count, 0) << "it is sold, or worn";
  EXPECT_TRUE(isNew.empty());
}
}  // namespace

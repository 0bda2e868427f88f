/*
 * Checks the rules of the armory and the storehouse without their windows: what fits, what is
 * shown in which order, and what a sale and its return cost. Items go into the game's stores
 * first, and StoreShelf, ArmoryTrade or the manager of supplies is then asked about them. Most
 * trades are checked on both sides, the purse and the store, because a refusal must leave both
 * alone. Purses are set to an exact sum before a trade, so any coin too many or too few is seen.
 */
#include "rules/city/buildings/ItemStores.h"
#include "rules/items/ArmoryTrade.h"
#include "rules/items/QevEquipableItemManager.h"
#include "rules/items/consumables/QevConsumableItemManager.h"
#include "support/in_city.h"
#include "windows/items/stores/QevStorehouseConflictWindow.h"
#include "windows/items/stores/StoreShelf.h"

namespace {
class StoresTest : public InCity {
 protected:
  // Overflow is on for both stores, so items can be owned before any store is built or has room.
  StoresTest() {
    RaiseHeadquarters(10);
    Rich();
    game->armory.overflowEnabled = game->inventoryConsumable.overflowEnabled = true;
  }
  template <class T>
  T& Open(const char* name) {
    // A name that doesn't belong to T makes the cast throw std::bad_cast, which fails the test.
    Building* building = Build(name);
    EXPECT_TRUE(building && building->GetLevel() == 1);
    return dynamic_cast<T&>(*building);
  }
  std::shared_ptr<EquipableItemData> Own(const EquipableItemPrefab& kind) {
    auto item = std::make_shared<EquipableItemData>(kind.path);
    EXPECT_TRUE(game->AddArmoryItem(item, false));
    return item;
  }
  const EquipableItemPrefab& AnyWeapon() { return *QevEquipableItemManager::Instance().WeaponsList().front(); }
};

TEST_F(StoresTest, PlacesThatALaterLevelOpensTellWhich) {
  auto& armory = Open<Armory>("Armory");
  // Two places count as filled, so the first entry stands for the third place and place n is found
  // at n - 3. Were there 5 places at level 1 and 8 at level 2, then entry 2 (place 5) is open and
  // says 0, entry 3 (place 6) says 2, and entry 6 (place 9) says 3.
  int now = armory.GetLevelTotalCapacity(1), next = armory.GetLevelTotalCapacity(2);
  std::vector<int> places = StoreShelf::EmptyPlaces(armory, 2);
  ASSERT_EQ(int(places.size()), armory.GetMaxLevelCapacity() - 2);
  EXPECT_EQ(places[size_t(now - 3)], 0) << "the last that is open";
  EXPECT_EQ(places[size_t(now - 2)], 2);
  EXPECT_EQ(places[size_t(next - 2)], 3);
  EXPECT_TRUE(StoreShelf::EmptyPlaces(armory, armory.GetMaxLevelCapacity()).empty());
}

TEST_F(StoresTest, WhatHadNoRoomMovesInAsTheStoreGrows) {
  while (game->armory.GetFreeSlotsCount(SlotType::Generic) > 0) Own(AnyWeapon());
  // The loop above has used up the last free place, so this one has to wait. Building the armory
  // afterwards must move it in without further help.
  auto waiting = Own(AnyWeapon());
  ASSERT_EQ(game->armory.GetAllOverflowItems(), std::vector{waiting});
  Open<Armory>("Armory");
  EXPECT_TRUE(game->armory.GetAllOverflowItems().empty());
  EXPECT_TRUE(game->armory.FindSlot(waiting));
}

TEST_F(StoresTest, EquipmentIsSoldAndHadBackForTheSameGold) {
  Open<Armory>("Armory");
  auto item = Own(AnyWeapon());
  int price = ArmoryTrade::GetPrice(item);
  ASSERT_GT(price, 0);
  // An empty purse makes the gold held afterwards equal to the price.
  Give(R::GOLD, 0);
  item->LockItem();
  EXPECT_FALSE(ArmoryTrade::Sell(item)) << "the player keeps it";
  item->UnlockItem();
  ASSERT_TRUE(ArmoryTrade::Sell(item));
  EXPECT_EQ(Held(R::GOLD), price);
  // A second sale of the same item must not pay again.
  EXPECT_FALSE(ArmoryTrade::Sell(item)) << "it is gone";
  EXPECT_EQ(StoreShelf::GetEquipment(StoreShelf::SOLD).size(), 1u);

  // One gold short: neither the gold nor the item may move.
  Give(R::GOLD, price - 1);
  EXPECT_FALSE(ArmoryTrade::Recover(item));
  EXPECT_EQ(Held(R::GOLD), price - 1);
  EXPECT_FALSE(game->armory.FindItem(item->id));
  Give(R::GOLD, price);
  EXPECT_TRUE(ArmoryTrade::Recover(item));
  EXPECT_EQ(Held(R::GOLD), 0);
  EXPECT_TRUE(game->armory.FindItem(item->id));
  // The money is given once more, so that the refusal can come just from the item being back
  // already and not from an empty purse.
  Give(R::GOLD, price);
  EXPECT_FALSE(ArmoryTrade::Recover(item)) << "once is enough";
}

TEST_F(StoresTest, SuppliesAreSoldAndHadBackForTheSamePrice) {
  auto& supplies = QevConsumableItemManager::Instance();
  // No storehouse is built here, so the places are added by hand.
  game->inventoryConsumable.AddSlots(5);
  auto item = std::make_shared<ConsumableItemData>(supplies.ConsumableList().front()->path);
  game->AddConsumableItem(item, false);
  int price = supplies.GetCosumablePrice(item->objPath);
  ASSERT_GT(price, 0);
  Give(R::HARD_COIN, 0);
  ASSERT_TRUE(supplies.Sell(item));
  EXPECT_EQ(Held(R::HARD_COIN), price);
  EXPECT_FALSE(supplies.Sell(item)) << "it is gone";
  ASSERT_TRUE(supplies.Recover(item));
  EXPECT_EQ(Held(R::HARD_COIN), 0);
  EXPECT_TRUE(game->inventoryConsumable.FindItem(item->id));
  // As with equipment, the price is in hand again, so a lack of coins can't be the reason for the
  // refusal.
  Give(R::HARD_COIN, price);
  EXPECT_FALSE(supplies.Recover(item)) << "once is enough";
}

TEST_F(StoresTest, TheBestEquipmentComesFirstAndWhatIsUnknownStaysOwned) {
  Open<Armory>("Armory");
  for (auto* kind : {QevEquipableItemManager::Instance().WeaponsList().front(),
                     QevEquipableItemManager::Instance().WeaponsList().back(),
                     QevEquipableItemManager::Instance().HelmetsList().front()})
    Own(*kind);
  // Owned, but without a prefab there is no quality to sort it by. So three are shown while four
  // are held.
  game->AddArmoryItem(std::make_shared<EquipableItemData>("EquipableItems/Forgotten"), false);
  auto shown = StoreShelf::GetEquipment(StoreShelf::OWNED);
  ASSERT_EQ(shown.size(), 3u);
  auto quality = [](auto& item) {
    return QevEquipableItemManager::Instance()
        .GetItemPrefabObjectData(item->objPath)
        ->equipmentInfo.GetWeaponQuality(0);
  };
  // Equal quality is allowed, since two of them may be equally good.
  EXPECT_GE(quality(shown[0]), quality(shown[1]));
  EXPECT_GE(quality(shown[1]), quality(shown[2]));
  EXPECT_EQ(game->armory.GetAllItems(true).size(), 4u);
}

TEST_F(StoresTest, FeastsComeBeforeOtherSuppliesAndThoseByRarity) {
  Open<Storehouse>("Storehouse");
  game->inventoryConsumable.AddSlots(50);
  for (auto* kind : QevConsumableItemManager::Instance().ConsumableList())
    game->AddConsumableItem(std::make_shared<ConsumableItemData>(kind->path), false);
  auto shown = StoreShelf::GetSupplies(StoreShelf::OWNED);
  ASSERT_EQ(shown.size(), QevConsumableItemManager::Instance().ConsumableList().size());
  // Comparing neighbours is enough to prove the whole order. As true counts as greater than false,
  // no booster may follow another supply, and rarity is compared just within the same group.
  for (size_t i = 1; i < shown.size(); ++i) {
    auto kindOf = [&](size_t at) -> auto& {
      return QevConsumableItemManager::Instance()
          .GetItemPrefabObjectData(shown[at]->objPath)
          ->GetConsumableItemDefinition();
    };
    auto &before = kindOf(i - 1), &after = kindOf(i);
    EXPECT_GE(before.IsBooster(), after.IsBooster());
    if (before.IsBooster() == after.IsBooster()) EXPECT_GE(before.rarity, after.rarity);
  }
}

TEST_F(StoresTest, TimeThatABoosterHasLeft) {
  // Parts that are zero are left out, and nothing is said when no time is left. So 3725 is 3600 +
  // 120 + 5, or 01h 02m 05s, while 90005 is 86400 + 3600 + 5 and skips the minutes. Days alone
  // have no leading zero.
  const std::pair<float, const char*> cases[] = {
      {0, ""}, {-5, ""}, {59, "59s"}, {3601, "01h 01s"}, {3725, "01h 02m 05s"}, {90005, "1d 01h 05s"}};
  for (auto& [seconds, text] : cases) EXPECT_EQ(QevStorehouseConflictWindow::FormatTime(seconds), text);
}
}  // namespace

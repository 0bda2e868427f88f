#include "data/gladiators/FighterData.h"
#include "engine/base/log.h"

namespace {
using Items = Inventory<EquipableItemData>;

class InventoryTest : public testing::Test {
 protected:
  InventoryTest() {
    Items::slotTypeOf = [](const std::string& path) {
      return path == "helmet" ? SlotType::Head : path == "sword" ? SlotType::RightWeapon : SlotType::Generic;
    };
    armory.Init(2, true);
  }
  ~InventoryTest() override { Items::slotTypeOf = before; }
  // Gives null when the inventory refuses the item. An item that goes to the overflow counts as
  // accepted, so it is returned too.
  std::shared_ptr<EquipableItemData> Add(Items& to, const std::string& path) {
    auto item = std::make_shared<EquipableItemData>(path);
    return to.AddItem(item) ? item : nullptr;
  }
  // Initialised before the constructor body replaces the static function, so the destructor can
  // put the earlier one back for other tests.
  std::function<SlotType(const std::string&)> before = Items::slotTypeOf;
  Items armory;
};

TEST_F(InventoryTest, WhatFindsNoSlotWaitsAndMovesUpOldestFirst) {
  auto first = Add(armory, "sword");
  Add(armory, "sword");
  auto waiting = Add(armory, "helmet"), last = Add(armory, "sword");
  EXPECT_EQ(armory.GetFreeSlotsCount(SlotType::Generic), 0);
  EXPECT_EQ(armory.overflowItems[0]->type, SlotType::Head);
  // The freed slot goes to the helmet, which has waited longest, and the last sword stays in the
  // overflow.
  armory.RemoveItem(first, true);
  EXPECT_EQ(armory.standardInventory[0]->itemData, waiting);
  EXPECT_EQ(armory.GetAllOverflowItems(), std::vector{last});

  // The recovered sword joins the end of the overflow, behind the item already waiting, and leaves
  // the recovery list.
  armory.RecoverItem(first->id);  // no slot is free any more
  EXPECT_EQ(armory.GetAllOverflowItems(), (std::vector{last, first}));
  EXPECT_TRUE(armory.recoverItems.empty());
}

TEST_F(InventoryTest, AnItemOfTheOverflowCanBeRemovedById) {
  Add(armory, "sword"), Add(armory, "sword");
  auto waiting = Add(armory, "sword");
  std::vector<SlotType> removed;
  Scope scope;
  armory.OnItemRemoved.Add(&scope, [&](ItemSlot<EquipableItemData>& slot) { removed.push_back(slot.type); });
  armory.RemoveItem(waiting->id);
  // An unknown id raises no event, so the list below holds just the one removal.
  armory.RemoveItem("nobody");
  EXPECT_EQ(removed, std::vector{SlotType::RightWeapon});
  EXPECT_EQ(armory.GetAllRecoverItems(), std::vector{waiting});
}

TEST_F(InventoryTest, ReservedSlotsCountAsTakenButTakeItems) {
  armory.AddSlots(1);
  for (int i = 0; i < 4; ++i) armory.ReserveSlot(SlotType::Generic);
  // Two slots plus one added make 3. Four reservations bring the free count to 3 - 4 = -1, yet
  // three swords still fit.
  EXPECT_EQ(armory.GetFreeSlotsCount(SlotType::Generic), -1);
  for (int i = 0; i < 3; ++i) Add(armory, "sword");
  EXPECT_TRUE(armory.overflowItems.empty());
}

TEST_F(InventoryTest, AGladiatorWearsOneItemAPlace) {
  FighterData gladiator;
  gladiator.InitializeInventory();
  auto helmet = Add(gladiator.inventory, "helmet");
  Log::Capture log;
  EXPECT_FALSE(Add(gladiator.inventory, "helmet"));
  EXPECT_TRUE(log.Has("'Head'"));
  // A path without a place of its own maps to Generic, which a gladiator doesn't have.
  EXPECT_FALSE(Add(gladiator.inventory, "scrap"));
  EXPECT_EQ(gladiator.GetAllItems(), std::vector{helmet});
}

TEST(EquipableItemData, AForgeLevelBeyondTheHighestBecomesTheHighest) {
  EquipableItemData item("sword");
  item.level = 75;
  Log::Capture log;
  // The stored 75 is first cut to 60 and written back to the item, and the call then returns 60 +
  // 1 = 61.
  EXPECT_EQ(item.GetForgeLevel(true), 61);
  EXPECT_EQ(item.level, 60);
  EXPECT_TRUE(log.Has("can't be major than the maximum"));
}
}  // namespace

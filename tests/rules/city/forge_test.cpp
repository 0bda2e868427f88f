/*
 * Checks how the forge turns items into experience for another item, and what that costs.
 * ForgeWeaponSO holds the tables for experience and stones, while Forge adds up the price, takes
 * the payment, removes the material and raises the level. The fixture makes a city that can afford
 * this and hands out items of a single kind, so that the numbers can be worked out from the
 * tables.
 */
#include "rules/city/buildings/Forge.h"

#include "rules/items/QevEquipableItemManager.h"
#include "support/in_city.h"

namespace {
class ForgeTest : public InCity {
 protected:
  using Item = Forge::Item;
  ForgeTest() {
    Rich();
    Give(R::FORGESTONE, 1000);
    RaiseHeadquarters(9);
    game->InitArmory(20, true);
    forge = dynamic_cast<Forge*>(Build("Forge"));
  }
  Item Own(const std::string& path) {
    auto item = std::make_shared<EquipableItemData>(path);
    // Wildcards are kept apart from the armory, so they have to be added in another way.
    if (path == GameData::FORGE_WILD_CARD_PATH)
      game->AddForgeWildcard(item, SlotType::Generic, false);
    else
      game->AddArmoryItem(item, false);
    return item;
  }
  const ForgeWeaponSO& table = *ForgeWeaponSO::Load();
  const EquipableItemPrefab& kind = *QevEquipableItemManager::Instance().WeaponsList().front();
  std::string path = kind.InfoPrefabPath();
  Forge* forge = nullptr;
};

TEST_F(ForgeTest, OneItemGrowsByOthersThatAreGoneThen) {
  ASSERT_TRUE(forge);
  Item main = Own(path);
  int need = table.GetExpToNextLevelFromWeapon(*main), each = table.GetMeltedExp(*main);
  ASSERT_GT(each, 0);
  Forge::Items others;
  while (int(others.size()) * each < need) others.push_back(Own(path));
  auto cost = forge->GetCostToForgeWeapon(*main, others);
  int gold = Held(R::GOLD), stones = Held(R::FORGESTONE);
  EXPECT_GT(cost[0].quantity, 0);
  ASSERT_TRUE(forge->ForgeWeapon(main, others));
  EXPECT_EQ(main->level, 1);
  // What exceeds the level is kept. If 100 were needed and each item gave 30, four would go in and
  // 20 would remain.
  EXPECT_EQ(main->xp, int(others.size()) * each - need);
  EXPECT_EQ(Held(R::GOLD), gold - cost[0].quantity);
  EXPECT_EQ(Held(R::FORGESTONE), stones - cost[1].quantity);
  EXPECT_EQ(Forge::GetItemListForForgeItems(false), Forge::Items{main});
  // An item that has been forged passes on what was put into it, its own worth included.
  EXPECT_GE(table.GetExpToSumFromWeapon({main}, *Own(path)), int(others.size() + 1) * each) << "all of it goes on";
}

TEST_F(ForgeTest, WhoCannotPayKeepsEverything) {
  Item main = Own(path), other = Own(path);
  Give(R::GOLD, 0);
  EXPECT_FALSE(forge->ForgeWeapon(main, {other}));
  Rich();
  // An item cannot be its own material, even when there is money enough.
  EXPECT_FALSE(forge->ForgeWeapon(main, {main}));
  EXPECT_EQ(game->armory.GetAllItems().size(), 2u);
  EXPECT_EQ(main->xp + main->level, 0);
}

TEST_F(ForgeTest, ALevelIsReachedExactlyAndNeverPassesTheHighest) {
  Item main = Own(path);
  int need = table.GetExpToNextLevelFromWeapon(*main), most = kind.equipmentInfo.maxForgeLevel;
  struct {
    int exp, level, left;
  } cases[] = {{need - 1, 0, need - 1}, {need, 1, 0}, {need + 3, 1, 3}};
  for (auto& c : cases) {
    int exp = c.exp;
    // The experience is passed by reference: it goes in as the total and comes out as what is left
    // after the levels gained.
    EXPECT_EQ(Forge::GetNewLevelFromExp(exp, *main), c.level);
    EXPECT_EQ(exp, c.left);
  }
  int all = table.GetExpRemainToMaxLevel(*main);
  EXPECT_EQ(Forge::GetNewLevelFromExp(all, *main), most);
  Item other = Own(path);
  EXPECT_FALSE(Forge::WillForgeAtMaxLevel(*main, {other}));
  // This much alone does not yet count as too much. One more item tips it over.
  other->xp = table.GetExpRemainToMaxLevel(*main);
  EXPECT_FALSE(Forge::WillForgeAtMaxLevel(*main, {other}));
  EXPECT_TRUE(Forge::WillForgeAtMaxLevel(*main, {other, Own(path)}));
}

TEST_F(ForgeTest, AWildcardGivesAShareOfTheNextLevelAndGoldBeyondAnyStoreIsPaidInStones) {
  Item main = Own(path), wild = Own(GameData::FORGE_WILD_CARD_PATH);
  int need = table.GetExpToNextLevelFromWeapon(*main);
  // Half of the next level, but at least 50: a need of 300 gives 150, a need of 80 gives 50.
  EXPECT_EQ(table.GetExpToSumFromWeapon({wild}, *main), std::max(50, need / 2));
  EXPECT_EQ(forge->GetCostToForgeWeapon(*main, {wild})[1].quantity, 0);
  int most = Forge::GetMaxResourceCapacity(R::GOLD);
  EXPECT_GT(most, resources.GetMaxCapacity(R::GOLD));
  Item dear = Own(path);
  dear->level = 40;
  // The same item a thousand times, which will do because the price is merely asked for. Gold
  // stops at the most that any store could hold, and the rest is added to the stones.
  auto cost = forge->GetCostToForgeWeapon(*main, Forge::Items(1000, dear));
  EXPECT_EQ(cost[0].quantity, most);
  EXPECT_GT(cost[1].quantity, 1000 * table.GetForgeStone(kind.equipmentInfo.metalevel));
}
}  // namespace

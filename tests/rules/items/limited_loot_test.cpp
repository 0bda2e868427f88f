/*
 * Checks how loot is limited and priced. Limiters turn what the player has already had into a
 * number from 0 to 1, and a curve turns that into a smaller chance. Chests are drawn hundreds of
 * times to see which tokens come out and how soon they pay for a hero. The rest covers packs of
 * resources, orbs, the item table read from CSV and the sale price of forged items.
 */
#include "core/trade/OrbManager.h"
#include "rules/gladiators/heroes/HeroFightersUnlocks.h"
#include "rules/gladiators/recruits/DynamicCurveLootTable.h"
#include "rules/items/EquipableItemTable.h"
#include "rules/items/QevEquipableItemManager.h"
#include "rules/rewards/ChestRewardGenerator.h"
#include "rules/rewards/ResourceReward.h"
#include "rules/rewards/ResourcesPackLootItem.h"
#include "rules/rewards/rewards_fixture.h"

namespace {
class LimitedLootTest : public RewardsFixture {};

TEST_F(LimitedLootTest, HardCoinsFromLootCountForADay) {
  LimitedHardCoin limit;
  EXPECT_EQ(limit.GetNormalizedValue(), 0);
  for (auto [earned, value] : {std::pair(40, 0.0f), {60, 0.5f}, {200, 1.0f}}) {
    game->hardCoinEarnedSinceLimiterReset = earned;
    EXPECT_EQ(limit.GetNormalizedValue(), value) << earned;
  }
  // At exactly 24 hours the limit still holds. The query made after it has passed starts a new
  // period and stores the present time.
  DeviceClock::Advance(TimeSpan::Hours(24));
  EXPECT_EQ(limit.GetNormalizedValue(), 1);
  DeviceClock::Advance(TimeSpan::Seconds(61));
  EXPECT_EQ(limit.GetNormalizedValue(), 0);
  EXPECT_EQ(game->timeToInitHardCoinsLimier, CurrentGame::ServerTime());
}

TEST_F(LimitedLootTest, WhoHasHadEnoughGetsNoMore) {
  DynamicCurveLootItem token;
  token.chanceCurve = Curve::Through({{0, 1}});
  EXPECT_EQ(token.GetChance(10, {}), 1);
  LimiterResource limit;
  limit.m_key = ResourceTypes::CORVESSA_TOKEN;
  limit.m_limit = 4;
  CorvessaPermission permission;
  token.limiterLoot.emplace();
  token.limiterLoot->m_limiterBehabiour = AssetRef<AbstractLimiterBehaviour>(&limit);
  // The chance falls as the limit fills: 3 of 4 tokens make 0.75, which the curve turns into 0.25.
  token.limiterLoot->m_curve = Curve::Through({{0, 1}, {1, 0}});
  EXPECT_EQ(token.GetChance(10, {}), 1);
  game->tokensOnLimit[limit.m_key].quantity = 3;
  EXPECT_EQ(token.GetChance(10, {}), 0.25f);
  // A permission that is refused makes the chance 0 whatever the limiter says.
  token.limiterLoot->m_permissionLoot = AssetRef<AbstractPermissionLoot>(&permission);
  EXPECT_EQ(token.GetChance(10, {}), 0);
  game->isCorvessaAvailable = true;
  EXPECT_EQ(token.GetChance(10, {}), 0.25f);
}

TEST_F(LimitedLootTest, ChestsHoldTokensOfHeroesOnceThereIsAHouseForThem) {
  RandomReward chest;
  ASSERT_TRUE(ValueFromText(chest, "LootTables/Resources/Resources 1"));
  // Gathers token names from 300 draws, so that the exact sets expected below have ample chance to
  // be complete; a draw may also yield nothing.
  auto tokensAt = [&](int level) {
    std::set<std::string> tokens;
    for (int i = 0; i < 300; ++i)
      if (auto drawn = chest.GetReward(level); drawn && drawn->reward.rewardType->name.ends_with("Token"))
        tokens.insert(drawn->reward.rewardType->name);
    return tokens;
  };
  EXPECT_EQ(tokensAt(5), std::set<std::string>());
  EXPECT_EQ(tokensAt(20), (std::set<std::string>{"Astoran Token", "Vizudazod Token"}));
  game->isCorvessaAvailable = true;
  EXPECT_TRUE(tokensAt(20).contains("Corvessa Token"));
}

TEST_F(LimitedLootTest, AChestADayCallsTheHeroesWithinMonths) {
  constexpr int DAYS = 900;
  RandomReward chest;
  ASSERT_TRUE(ValueFromText(chest, "LootTables/Resources/Resources 1"));
  game->isCorvessaAvailable = true;
  std::map<ResourceTypes, int> tokens;
  // Steps of 25 hours put each chest outside a 24 hour limit begun at the one before.
  for (int day = 0; day < DAYS; ++day, DeviceClock::Advance(TimeSpan::Hours(25)))
    if (auto drawn = chest.GetReward(20))
      if (auto* kind = dynamic_cast<const ResourceReward*>(drawn->reward.rewardType.Get()))
        tokens[kind->resourceType] += drawn->reward.quantity;
  for (auto [name, most] : {std::pair("ASTORAN_NAME", 90), {"VIZUDAZOD_NAME", 90}, {"CORVESSA_NAME", 150}}) {
    auto& price = HeroFightersUnlocks::Get().GetHeroByName(name)->costToUnlockByResources.front();
    // This is price divided by tokens per day, written without the division so that zero tokens
    // simply fail. A price of 100 with most at 90 would need 1000 tokens in the 900 days.
    EXPECT_LE(price.quantity * DAYS, tokens[price.type] * most) << name;
  }
}

TEST_F(LimitedLootTest, APackGrowsWithTheLevelAndItsRarityWithTheAmount) {
  ResourcesPackLootItem pack;
  pack.lowerClamp = 2;
  pack.upperClamp = 4;
  pack.rarityCurve = Curve::Through({{-1, 1}, {1, 1}});
  // Quantity equals index, so a drawn quantity tells which entry was chosen: level 10 with clamps
  // 2 and 4 gives 8 to 14.
  for (int i = 0; i < 20; ++i) pack.quantities.push_back(i);
  std::map<int, Rarity> seen;
  for (int i = 0; i < 300; ++i) {
    auto drawn = pack.InitRandomReward(10, Rarity::NONE);
    seen[drawn->reward.quantity] = drawn->reward.rarity;
  }
  using enum Rarity;
  EXPECT_EQ(seen, (std::map<int, Rarity>{{8, R1}, {9, R1}, {10, R1}, {11, R1}, {12, R2}, {13, R2}, {14, R4}}));
  EXPECT_EQ(pack.InitRandomReward(10, R3)->reward.quantity, 10);
  // Level 40 is treated as the last index, 19, and the lower clamp allows two less.
  EXPECT_GE(pack.InitRandomReward(40, NONE)->reward.quantity, 17) << "beyond the table";
  EXPECT_EQ(pack.InitRandomReward(40, R5)->reward.quantity, 19);
  pack.quantities.clear();
  EXPECT_FALSE(pack.InitRandomReward(10, NONE));
}

TEST_F(LimitedLootTest, OrbsArePaidWholeOrNotAtAll) {
  std::vector<int> told;
  OrbManager::OnOrbsModified.Add(&resources, [&](const std::string&, int before, int quantity, Object*) {
    told.insert(told.end(), {before, quantity});
  });
  OrbManager::Add("BLUE_BIG", 3);
  EXPECT_EQ(told, (std::vector{0, 3}));
  // The same orb is listed twice: each line needs 2 of the 3, but together they need 4, so nothing
  // may be taken.
  OrbManager::Orbs price = {{OrbColor::BLUE, OrbSize::BIG, 2}, {OrbColor::BLUE, OrbSize::BIG, 2}};
  EXPECT_FALSE(OrbManager::HasEnoughOrbs(price));
  EXPECT_FALSE(OrbManager::Substract(price));
  EXPECT_EQ(OrbManager::GetOrbQuantity(OrbColor::BLUE, OrbSize::BIG), 3);
  price.pop_back();
  EXPECT_TRUE(OrbManager::Substract(price));
  EXPECT_EQ(game->orbs["BLUE_BIG"], 1);
  OrbManager::Add("BLUE_BIG", -1);
  EXPECT_TRUE(log.Has("The Quantity cannot less than 0"));
  EXPECT_EQ(OrbManager::GetOrbColor("PINK_SMALL"), OrbColor::PINK);
}

TEST_F(LimitedLootTest, TheTableOfItemsReads) {
  // The quoted "1,25" is one field with a decimal comma. Crest has two models for two fighters,
  // Torn two models for one.
  constexpr const char* TABLE =
      "NAME,TYPE,SUBTYPE,SKIN,MODEL,CLASS,MODELS,FIGHTERS,METALVL,LOOTMETALEVEL,RANKNEEDED,RARITY,SELL PRICE,MAX FORGE "
      "LEVEL,LOCALIZATIONKEY,DESCRIPTIONKEY,DAMAGE,ARMOR,ATTACK,DEFENSE,CRITICAL CHANCE MULTIPLIER,CRITICAL DAMAGE "
      "MULTIPLIER,HEALTH,BLEED,STUN,ADD HEALTH,POISON,CRIPPLE,BLINDNESS,ARMOR BREAK\n"
      "Axe,ONEHAND,AXE,rust,Axe RK1,,,,3,3,3,2,24,4,A,B,7,0,0,0,\"1,25\",1,0,2,0,0,0,0,0,0\n"
      "Crest,HELMET,NONE,GOLD,,SPEAR,A#B,x#y,3,3,1,1,24,4,A,B,0,5,0,0,1,1,0,0,0,0,0,0,0,0\n"
      "Torn,HELMET,NONE,GOLD,,SPEAR,A#B,x,3,3,1,1,24,4,A,B,0,5,0,0,1,1,0,0,0,0,0,0,0,0\n";
  EquipableItemTable::HelmetModels helmets;
  auto items = EquipableItemTable::ProcessEquipableItemCSV(CSVDictionary(TABLE, "Items"), &helmets);
  // Torn is dropped, so two of the three rows remain.
  ASSERT_EQ(items.size(), 2u);
  EXPECT_EQ(items[0].model, "Weapons/Axe RK1");
  EXPECT_EQ(items[0].rarity, Rarity::R2);
  // The table counts ranks from 1 and the definition from 0, so 3 becomes 2.
  EXPECT_EQ(items[0].minimumRankForEquip, 2);
  EXPECT_EQ(items[0].slotType, SlotType::RightWeapon);
  EXPECT_EQ(items[0].GetMainStat()->baseValue, 7);
  EXPECT_EQ(items[0].stats[4].baseValue, 1.25f);
  ASSERT_EQ(items[0].damageModifiers.size(), 1u);
  // BLEED holds 2, the one effect of this row that isn't zero; zeros make no modifier.
  EXPECT_EQ(items[0].damageModifiers[0].time, 2);
  EXPECT_EQ(items[1].model, "Helmets/SPEAR/A");
  // Fighters and models are paired by position: x with A, y with B.
  EXPECT_EQ(helmets, (EquipableItemTable::HelmetModels{{"x#Helmets/SPEAR/A", "y#Helmets/SPEAR/B"}}));
  EXPECT_TRUE(log.Has("The helmet Torn has fewer gladiators than models"));
}

TEST_F(LimitedLootTest, ForgedItemsAreWorthMore) {
  EquipableItemData sword("EquipableItems/ONEHAND/Sword Gold RK1");
  auto& kind = *QevEquipableItemManager::Instance().GetItemPrefabObjectData(sword.objPath);
  // An unforged sword sells for exactly the price in its definition, the base for the comparison
  // at level 9.
  int price = EquipableItem::GetItemSellValue(sword, kind);
  EXPECT_EQ(price, kind.equipmentInfo.sellPrice);
  sword.level = 9;
  EXPECT_GT(EquipableItem::GetItemSellValue(sword, kind), price * 2);
}
}  // namespace

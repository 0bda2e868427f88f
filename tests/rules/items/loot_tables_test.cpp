/*
 * Exercises how loot tables choose among their entries and how equipable items are sorted by
 * rarity, type and main stat. Some tables are built by hand to pin down exact odds, while others
 * are loaded from the game's assets and sampled many times. A draw may depend on earlier ones
 * through counters kept in CurrentGame::gameData, so the fixture gives each test fresh game data
 * and a fixed random seed. Expected shares are therefore compared within a tolerance but repeat
 * from run to run.
 */
#include <gtest/gtest.h>

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "rules/items/QevEquipableItemManager.h"
#include "rules/items/loot/AutoEquipableLootTables.h"
#include "rules/items/loot/StaticLootTable.h"

namespace {
class LootTablesTest : public testing::Test {
 protected:
  LootTablesTest() {
    CurrentGame::gameData = std::make_shared<GameData>();
    Random::General().Seed(7);
  }
  ~LootTablesTest() override { CurrentGame::gameData = nullptr; }
  // The table's name is the key under which draws are counted, so it must match the "Two" that the
  // tests pass to GameData.
  StaticLootTable Two() {
    StaticLootTable table;
    table.name = "Two";
    table.itemList.resize(2);
    table.itemList[0].ID = "a";
    table.itemList[1].ID = "b";
    return table;
  }
  // Share of draws that gave this entry.
  float Share(GenericLootTable& table, const std::string& id, int draws = 4000) {
    int hits = 0;
    for (int i = 0; i < draws; ++i) {
      // False keeps these draws out of the counters. Otherwise thousands of samples would shift
      // the very odds being measured.
      auto* picked = table.RandomItem(nullptr, false);
      // The null check comes first because a table may yield nothing; such a draw counts as a
      // miss.
      hits += picked && picked->ID == id;
    }
    return float(hits) / float(draws);
  }
};

TEST_F(LootTablesTest, WhatCameUpLessOftenBecomesLikelier) {
  StaticLootTable table = Two();
  EXPECT_NEAR(Share(table, "a"), 0.5f, 0.03f);
  for (int i = 0; i < 3; ++i) CurrentGame::gameData->AddItemChosen("Two", "a");
  // Three counted draws of "a" against none of "b" make "b" four times as likely, which is 4 / (4
  // + 1) = 0.8.
  EXPECT_NEAR(Share(table, "b"), 0.8f, 0.03f);
  // Without this the three draws added by hand would still be in the count compared with
  // drawn["a"] below.
  CurrentGame::gameData->ResetLootTablesCounters();
  std::map<std::string, int> drawn;
  for (int i = 0; i < 40; ++i) ++drawn[table.RandomItem(nullptr, true)->ID];
  EXPECT_EQ(CurrentGame::gameData->FindItemPoppedCount("Two", "a"), drawn["a"]);
  EXPECT_NEAR(drawn["a"], 20, 4);
}

TEST_F(LootTablesTest, ATableThatDecidesTheRarityNeverComesUpEmptyForIt) {
  StaticLootTable table;
  StaticLootItem& sword = table.itemList.emplace_back();
  sword.item = std::string("EquipableItems/ONEHAND/Sword Wood RK1");
  // Only the last chance has any weight, so the table draws a rarity that the sword does not have.
  // It then falls back to the sword and leaves options.rarity at NONE.
  table.rarityChances = {0, 0, 0, 0, 1};
  Log::Capture log;
  RandomItemOptions options;
  // Picks point into itemList itself, so the list must not grow while one is in use.
  EXPECT_EQ(table.RandomItem(options, 1, nullptr, false), &table.itemList[0]);
  EXPECT_EQ(options.rarity, Rarity::NONE);
  EXPECT_TRUE(log.Has("Result protected"));
  options.rarity = Rarity::R5;
  EXPECT_EQ(table.RandomItem(options, 1, nullptr, false), nullptr) << "asked for, not drawn";
}

TEST_F(LootTablesTest, TagsKeepEntriesApart) {
  StaticLootTable table = Two();
  table.itemList[0].tableTag = "feast";
  struct Case {
    const char* tag;
    bool only;
    float a;
  };
  // A tagged entry is left out unless its tag is asked for. With the tag, tagOnly decides whether
  // untagged entries compete too, which gives "a" a share of 1 or of one half.
  for (auto [tag, only, a] : std::initializer_list<Case>{{"", false, 0}, {"feast", true, 1}, {"feast", false, 0.5f}}) {
    table.itemsTag = tag;
    table.tagOnly = only;
    EXPECT_NEAR(Share(table, "a"), a, 0.05f) << tag << only;
  }
}

TEST_F(LootTablesTest, ItemsOfTheLevelAreDrawnForTheClassThatAsks) {
  // Capturing starts before the table is loaded, so errors during loading also count in the check
  // at the end.
  Log::Capture log;
  auto* table = Assets::Load<AutoWeaponLootTable>("LootTables/Gladiators/Weapons");
  ASSERT_TRUE(table);
  auto& items = QevEquipableItemManager::Instance();
  for (int level : {1, 15, 60})
    for (EquipableType type : {EquipableType::ONEHAND, EquipableType::SHIELD, EquipableType::DUAL, EquipableType::SPEAR,
                               EquipableType::TWOHANDS}) {
      RandomItemOptions options;
      auto* picked = table->RandomItem(
          options, float(level),
          [&](const GenericLootInfo& info) {
            // The cast is unchecked and relies on the weapon table holding nothing but
            // EquipableItemPrefab entries.
            return static_cast<const EquipableItemPrefab&>(*info.item).equipmentInfo.type == type;
          },
          false);
      ASSERT_TRUE(picked) << level << EnumName(type);
      // Items may be slightly ahead of the asked level: at level 1 anything up to 4 will do.
      EXPECT_LE(items.GetItemPrefabObjectData(picked->item.Path())->equipmentInfo.lootMetalevel, level + 3);
    }
  EXPECT_EQ(log.Count(LogLevel::Error), 0);
  for (const EquipableItemPrefab* item : items.GetWeapons(FighterTypes::SPEAR, SlotType::Generic))
    EXPECT_EQ(item->equipmentInfo.type, EquipableType::SPEAR);
  EXPECT_GT(items.GetHelmets(FighterTypes::DUAL_WEAPON).size(), 1u);
}

TEST_F(LootTablesTest, WhateverIsWornIsFoundInEveryRarity) {
  for (std::string kind : {"Helmets", "Utils1", "Utils2", "Weapons Sword_Shield", "Weapons Two_Handed",
                           "Weapons Dual_Weapon", "Weapons Spear"}) {
    auto* table = Assets::Load<GenericLootTable>("LootTables/AutoLootTable" + kind);
    ASSERT_TRUE(table);
    std::set<Rarity> found;
    for (int i = 0; i < 1000; ++i) {
      RandomItemOptions options;
      // An empty draw is skipped here; the test fails only if some rarity is missing after all
      // 1000 draws.
      if (auto* picked = table->RandomItem(options, 30, nullptr, false)) found.insert(picked->GetRarity());
    }
    EXPECT_EQ(found.size(), 5u) << kind;
  }
}

TEST_F(LootTablesTest, AnItemIsKnownByItsMainStat) {
  // The return type is spelled out because a deduced one would drop the reference and copy the
  // definition.
  auto stats = [](const char* path) -> const EquipableItemDefinition& {
    return Assets::Load<EquipableItemPrefab>(path)->equipmentInfo;
  };
  EXPECT_EQ(stats("EquipableItems/SHIELD/Shield Wood RK1").GetMainStat()->GetStatType(), StatType::DEFENSE);
  const EquipableItemDefinition& axe = stats("EquipableItems/ONEHAND/Axe Rust RK1");
  EXPECT_EQ(axe.GetMainStat()->GetStatType(), StatType::DAMAGE);
  EXPECT_TRUE(axe.HasMoreThanOneStat());
  EXPECT_EQ(axe.slotType, SlotType::RightWeapon);
  EXPECT_GT(axe.GetWeaponQuality(3), axe.GetWeaponQuality(0));
  // The whole part of the average decides: 8 / 3 is about 2.67 and gives R3, not R4. Values below
  // or above the scale give NONE.
  for (auto [average, rarity] : std::initializer_list<std::pair<float, Rarity>>{{-1, Rarity::NONE},
                                                                                {0, Rarity::R1},
                                                                                {1, Rarity::R2},
                                                                                {8.0f / 3, Rarity::R3},
                                                                                {4.5f, Rarity::R5},
                                                                                {6, Rarity::NONE}})
    EXPECT_EQ(QevEquipableItemManager::AuxGetRarityFromAverage(average), rarity) << average;
}
}  // namespace

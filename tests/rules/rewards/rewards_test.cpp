/*
 * Follows bundles of rewards from their making to the player's stores. A bundle is claimed
 * directly, or stored first and fetched again through RewardsManager; what finds no room goes back
 * among the pending ones. The tests read the result from the game data and count on the fixture's
 * 5 places in the armoury and 1500 of each material.
 */
#include "rewards_fixture.h"
#include "rules/rewards/ItemReward.h"
#include "rules/rewards/ResourceReward.h"
#include "rules/rewards/StatueSO.h"

namespace {
class RewardsTest : public RewardsFixture {
 protected:
  // Makes a new object at each call, so two swords are the same thing by their path and not by
  // their pointer.
  static std::shared_ptr<EquipableReward> Sword() {
    return std::make_shared<EquipableReward>("EquipableItems/ONEHAND/Sword Wood RK1");
  }
};

TEST_F(RewardsTest, EveryKindOfRewardIsGiven) {
  RewardsRegistry rewards = Bundle(
      "Gold Reward 160; Hard Reward 5; Statues/Fighter_Statue_Marble 2; Orbs/Green Medium Orb Reward 3; ForgeStone "
      "Reward 4");
  rewards.RegisterReward(Sword(), 2, Rarity::R1);
  rewards.RegisterReward(std::make_shared<EquipableReward>(GameData::FORGE_WILD_CARD_PATH), 1, Rarity::R3);
  rewards.RegisterReward(
      std::make_shared<ConsumableReward>("EquipableItems/Consumables/HEALING/Consumable Health Small"), 2, Rarity::R1);
  // Asked before the claim: an empty list means that there is room for the whole bundle.
  EXPECT_TRUE(rewards.CheckApplyRewardErrors().empty());
  EXPECT_TRUE(RewardsManager::Claim(rewards, "Test", false));
  EXPECT_EQ(Held("GOLD"), 160);
  EXPECT_EQ(Held("HARD_COIN"), 5);
  EXPECT_EQ(Held("FORGESTONE"), 4);
  EXPECT_EQ(game->GetOwnedStatues("Fighter_Statue_Marble"), 2u);
  EXPECT_EQ(game->orbs["GREEN_MEDIUM"], 3);
  // A quantity of 2 takes two places in the armoury, as it does among the consumables below.
  EXPECT_EQ(Armoury(), 2u);
  EXPECT_EQ(game->forgeWildcards.GetAllItems().size(), 1u);
  EXPECT_EQ(game->inventoryConsumable.GetAllItems().size(), 2u);
  EXPECT_TRUE(game->pendingRewards.empty());
  EXPECT_EQ(log.Count(LogLevel::Error), 0);
}

TEST_F(RewardsTest, EveryKindSaysWhatItIs) {
  for (const char* folder : {"Rewards", "Orbs", "Statues"})
    for (RewardSO* kind : Assets::LoadAll<RewardSO>(folder)) {
      EXPECT_FALSE(kind->GetSprite().empty()) << kind->path;
      EXPECT_TRUE(Assets::Exists("icons/" + kind->GetSprite())) << kind->path << ": " << kind->GetSprite();
      std::string name = kind->GetLocalizedName();
      // An underscore in the name is taken as a sign that a key was shown in place of its text.
      EXPECT_TRUE(!name.empty() && name.find('_') == std::string::npos) << kind->path << ": " << name;
      // Compares pointers: loading by path has to find the same object again and not make a second
      // one.
      EXPECT_EQ(RewardSO::Load(kind->GetResourcesPath()), kind);
    }
}

TEST_F(RewardsTest, WhatHasNoRoomIsNamedAndWaits) {
  // Leaves room for 100 of the 160 gold, and the four items below leave one place for the two
  // swords.
  resources.SetResource(ResourceTypes::GOLD, 1400);
  for (int i = 0; i < 4; ++i) game->AddArmoryItem(std::make_shared<EquipableItemData>("x"), SlotType::Generic, false);
  RewardsRegistry rewards = Bundle("Gold Reward 160; Wood Reward 100");
  rewards.RegisterReward(Sword(), 1, Rarity::R2);
  rewards.RegisterReward(Sword(), 1, Rarity::R1);
  auto errors = rewards.CheckApplyRewardErrors();
  ASSERT_EQ(errors.size(), 2u) << "both swords fit alone, not together";
  // The errors do not follow the order of the lines: the gold was registered first and is named
  // second.
  EXPECT_NE(errors[1].find("Gold"), std::string::npos) << errors[1];
  EXPECT_NE(errors[0].find("Wooden Sword"), std::string::npos) << errors[0];

  EXPECT_TRUE(RewardsManager::Claim(rewards, "Test", false));
  // Without force a line is given whole or not at all. 100 gold would have fitted, but all 160
  // wait, while the wood and one sword are given.
  EXPECT_EQ(Held("GOLD"), 1400);
  EXPECT_EQ(Held("WOOD"), 100);
  EXPECT_EQ(Armoury(), 5u);
  auto waiting = RewardsManager::GetFirstPendingReward();
  ASSERT_TRUE(waiting);
  EXPECT_EQ(waiting->GetAllRewards().size(), 2u);

  // Forced, what fits is given, and the rest waits on.
  EXPECT_TRUE(RewardsManager::Claim(*waiting, "Test", true));
  // With force the line is split: 100 gold fill the store up to 1500, and 160 - 100 = 60 stay in
  // the bundle.
  EXPECT_EQ(Held("GOLD"), 1500);
  waiting = RewardsManager::GetFirstPendingReward();
  ASSERT_TRUE(waiting);
  EXPECT_EQ(waiting->GetRegisteredRewardIfExist<ResourceReward>()[0].second->quantity, 60);

  // Makes room for the last sword, and the emptied gold store for the last 60, so that nothing is
  // left to wait.
  game->RemoveArmoryItem(game->armory.GetAllItems()[0], false);
  resources.SetResource(ResourceTypes::GOLD, 0);
  EXPECT_TRUE(RewardsManager::Claim(*waiting, "Test", false));
  EXPECT_EQ(Held("GOLD"), 60);
  EXPECT_EQ(Armoury(), 5u);
  EXPECT_EQ(RewardsManager::CountPendingRewards(), 0);
}

TEST_F(RewardsTest, WhatHasNoRoomKeepsNothingElseBack) {
  resources.SetResource(ResourceTypes::GOLD, 1500);
  Bundle("Gold Reward 10").StoreInPendingRewards(true);
  EXPECT_EQ(RewardsManager::GetFirstPendingReward()->StoresInNeed(), std::vector<std::string>{"GoldWarehouse"});
  Bundle("Wood Reward 10").StoreInPendingRewards(true);
  // Two claims do for two bundles only if the gold that cannot be given is not fetched both times.
  for (int i = 0; i < 2; ++i)
    EXPECT_TRUE(RewardsManager::Claim(*RewardsManager::GetFirstPendingReward(), "Test", true));
  EXPECT_EQ(Held("WOOD"), 10);
  EXPECT_EQ(RewardsManager::CountPendingRewards(), 1) << "the gold waits on";
}

TEST_F(RewardsTest, ABundleIsGivenOnceHoweverManyWindowsShowIt) {
  Bundle("Gold Reward 10").StoreInPendingRewards(true);
  // Fetched twice before either is claimed, as two open windows would do. The second claim has to
  // fail although its bundle still looks full.
  auto one = RewardsManager::GetFirstPendingReward(), other = RewardsManager::GetFirstPendingReward();
  EXPECT_TRUE(RewardsManager::Claim(*one, "Test", false));
  EXPECT_FALSE(RewardsManager::Claim(*other, "Test", false));
  EXPECT_FALSE(RewardsManager::Claim(*one, "Test", false));
  EXPECT_EQ(Held("GOLD"), 10);
}

TEST_F(RewardsTest, LinesOfOneKindMergeAndStandByRarity) {
  RewardsRegistry rewards = Bundle("Gold Reward 100 R3; Wood Reward 1 R1; Iron Reward 1 R5; Gold Reward 50 R2");
  // With false each line counts, with true the two gold lines count as one.
  EXPECT_EQ(rewards.GetTotalNumberOfRewards(false), 4);
  EXPECT_EQ(rewards.GetTotalNumberOfRewards(true), 3);
  std::string order;
  for (auto& line : rewards.GetAllRewardsInOrder()) order += line->kind->name + std::to_string(line->quantity) + " ";
  // The gold lines become 100 + 50 = 150 and stand between the wood of R1 and the iron of R5.
  EXPECT_EQ(order, "Wood Reward1 Gold Reward150 Iron Reward1 ");

  RewardsRegistry more = Bundle("Gold Reward 1; Gold Reward 1; Stone Reward 0");
  EXPECT_TRUE(log.Has("with a quantity equal o less than 0"));
  rewards.Merge(more);
  // Counts lines and not amounts: two of gold from each bundle. Merge leaves them apart, and the
  // stone with quantity 0 was never taken in.
  EXPECT_EQ(rewards.GetNumberOfRewards(*RewardSO::Load("Gold Reward")), 4);
}

TEST_F(RewardsTest, AStoredBundleComesBackWithWhatIsLeftOfIt) {
  RewardsRegistry rewards = Bundle("Gold Reward 100 R3; Statues/Fighter_Statue_Wood 1");
  rewards.RegisterReward(Sword(), 1, Rarity::R1);
  rewards.RegisterReward(Sword(), 2, Rarity::R1);  // the same thing made twice
  rewards.msg = "Well fought";
  // Gives the gold by itself. A line that has been given is not saved, so the statue and the
  // swords are left.
  rewards.GetAllRewards()[0]->ApplyReward("Test", false);
  SaveableRegistry saved = rewards.Save();
  // Puts in an item that does not exist, as if it had been removed from the game since the save.
  // Loading has to log it and keep the rest.
  saved.saveableRewards["EquipableReward"]["EquipableItems/ONEHAND/Gone"] = std::make_shared<RewardCollection>();
  saved.saveableRewards["EquipableReward"]["EquipableItems/ONEHAND/Gone"]->quantity = 1;
  RewardsRegistry back = RewardsRegistry::LoadRegistry(saved);
  EXPECT_EQ(back.msg, "Well fought");
  ASSERT_EQ(back.GetAllRewards().size(), 2u);
  EXPECT_EQ(back.GetAllRewards()[0]->kind->name, "Fighter_Statue_Wood");
  // The saved lines are keyed by type and path, so both sword lines end up in one entry: 1 + 2 =
  // 3.
  EXPECT_EQ(back.GetAllRewards()[1]->quantity, 3);
  EXPECT_TRUE(log.Has("Error loading RewardCollection"));
}
}  // namespace

/*
 * Checks a single gladiator's record: its identity and defaults, its skills and unlocks, and the
 * copy made of it. Skills and unlocks are changed through the record's methods and read back, and
 * the log shows which calls were refused.
 */
#include "data/gladiators/FighterData.h"
#include "engine/base/log.h"

namespace {
TEST(FighterData, ANewOneIsHealthyAndHasAnIdentity) {
  FighterData gladiator, other;
  // 32 hex digits and 4 hyphens, the usual text form of a UUID.
  EXPECT_EQ(gladiator.id.size(), 36u);
  EXPECT_NE(gladiator.id, other.id);
  EXPECT_TRUE(gladiator.IsHealed());
  gladiator.training = 3;
  EXPECT_FALSE(gladiator.HasTrainingLost());
}

TEST(FighterData, KeepsSkillsInTheOrderOfLearning) {
  FighterData gladiator;
  gladiator.AddNewSkill("Whirlwind", false, 0);
  gladiator.AddNewSkill("Charge", false, 2);
  gladiator.LevelUpSkillByIndex(0, false);
  EXPECT_EQ(gladiator.GetSkillAtIndex(0, false), "Whirlwind");
  // Whirlwind went from 0 to 1, and the last argument counts from one, hence 2. Charge below is
  // asked without it and gives its plain level 2.
  EXPECT_EQ(gladiator.GetSkillLevel("Whirlwind", false, true), 2);
  EXPECT_EQ(gladiator.GetSkillAtIndex(2, false), std::nullopt);
  Log::Capture log;
  gladiator.LevelUpSkillByIndex(2, false);
  gladiator.AddNewSkill("Charge", false, 0);
  EXPECT_EQ(gladiator.GetSkillLevel("Charge", false, false), 2);
  // One line for the index past the end, one for the skill known already, which keeps its level.
  EXPECT_EQ(log.Lines().size(), 2u);
}

TEST(FighterData, AnUnlockIsNewOnlyOnce) {
  FighterData gladiator;
  gladiator.AddOrUpgradeUnlock(UnlockTypes::UtilSlot, 0);
  EXPECT_TRUE(gladiator.IsNewUnlock(UnlockTypes::UtilSlot));
  EXPECT_TRUE(gladiator.HasUnlock(UnlockTypes::UtilSlot));
  EXPECT_FALSE(gladiator.HasUnlock(UnlockTypes::UtilSlot, 1));
  gladiator.ClearNewUnlocksList();
  Log::Capture log;
  gladiator.AddOrUpgradeUnlock(UnlockTypes::UtilSlot, 0);
  EXPECT_TRUE(log.Has("You are unlocked an unlock: UtilSlot"));
  EXPECT_FALSE(gladiator.IsNewUnlock(UnlockTypes::UtilSlot));
}

TEST(FighterData, ACopyKeepsIdentityAndSharesNoItems) {
  FighterData gladiator;
  gladiator.InitializeInventory();
  gladiator.AddItem(std::make_shared<EquipableItemData>("axe"), SlotType::RightWeapon);
  gladiator.lvlData.metaLvl = 12;
  gladiator.newUnlocks = {UnlockTypes::Aura};
  gladiator.m_eloModifier = 1.2f;
  auto copy = gladiator.CreateCopy();
  EXPECT_TRUE(SameFields(*copy, gladiator));
  EXPECT_EQ(copy->m_eloModifier, 1.2f);
  // The news of unlocks stays behind with the original, although SameFields finds the two equal.
  EXPECT_TRUE(copy->newUnlocks.empty());
  // Meta level 12 followed by the item's name.
  EXPECT_EQ(copy->GetCacheThumbnailHash(), "12axe");
  copy->GetItem(SlotType::RightWeapon)->level = 5;
  EXPECT_EQ(gladiator.GetItem(SlotType::RightWeapon)->level, 0);
}
}  // namespace

/*
 * Has GiftManager build gifts from lists of things or of resource amounts and compares their
 * content as text. An entry that cannot be given is logged and left out while the others stay, and
 * an empty list makes no gift.
 */
#include "rules/rewards/gifts/GiftManager.h"
#include "rules/rewards/rewards_fixture.h"

namespace {
class GiftsTest : public RewardsFixture {
 protected:
  // Writes the message and then each line with its quantity. A bundle that is not marked as a gift
  // would read "none" followed by its lines.
  static std::string Content(const GiftManager::Bundle& gift) {
    std::string held = gift && gift->isAGift ? gift->msg + ": " : "none";
    if (gift)
      for (auto& line : gift->GetAllRewards()) held += line->kind->name + " " + std::to_string(line->quantity) + " ";
    return held;
  }
};

TEST_F(GiftsTest, WhatExistsOfAListIsGiven) {
  const GiftManager& gifts = GiftManager::Instance();
  // The shield's 3 does not come back as a quantity, for one shield is held, while the statue's 2
  // does.
  EXPECT_EQ(Content(gifts.CreateGiftRegistry("Thanks", {{"ItemGift", "EquipableItems/SHIELD/Shield Wood RK1", 3, ""},
                                                        {"StatueGift", "Fighter_Statue_Silver", 2, ""},
                                                        {"StatueGift", "Nobody", 1, ""},
                                                        {"HouseGift", "Villa", 1, ""}})),
            "Thanks: Shield Wood RK1 1 Fighter_Statue_Silver 2 ");
  EXPECT_TRUE(log.Has("Can't load reward: Nobody"));
  EXPECT_TRUE(log.Has("Gift: HouseGift not found"));
}

TEST_F(GiftsTest, WhatACityMakesItselfIsNoPresent) {
  using Amounts = QevResourcesCollection::List;
  const GiftManager& gifts = GiftManager::Instance();
  // The message is empty, so the text begins with the bare colon.
  EXPECT_EQ(Content(gifts.CreateGiftRegistry("", Amounts{{ResourceTypes::GOLD, 100}, {ResourceTypes::HARD_COIN, 20}})),
            ": Hard Reward 20 ");
  EXPECT_TRUE(log.Has("Resource type: GOLD not implemented"));
  EXPECT_EQ(Content(gifts.CreateGiftRegistry("", Amounts{})), "none");
}
}  // namespace

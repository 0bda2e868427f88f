/*
 * Sells wood and iron for gold in whole packs, one gold for a pack, and follows the amounts when
 * the gold store is nearly full and when a resource has gone before the exchange.
 */
#include "support/in_city.h"
#include "windows/city/alchemist/AlchemistTrade.h"

namespace {
TEST_F(InCity, TheAlchemistTakesOnlyWhatTheGoldStoresHaveRoomFor) {
  RaiseHeadquarters(10);
  Rich();
  auto& alchemist = dynamic_cast<Alchemist&>(*Build("Alchemist"));
  int storage = resources.GetMaxCapacity(R::GOLD);
  int pack = alchemist.GetReadableConversionRatio(R::WOOD);
  ASSERT_GT(pack, 1);
  // One piece short of a 46th pack. The rest of pack - 1 must still be there after the exchange.
  Give(R::WOOD, 45 * pack + pack - 1);
  Give(R::IRON, 45 * pack);
  Give(R::STONE, 0);
  Give(R::GOLD, storage - 50);
  AlchemistTrade trade(alchemist);
  EXPECT_EQ(trade.Piles()[0].most, 45) << "whole packs";
  // There is room for 50 gold. Wood takes 30, so iron gets 20 of the 30 asked for. When wood falls
  // to 10, iron stays at 20 and doesn't grow into the free room: 10 + 20 makes 30.
  trade.Choose(0, 30);
  trade.Choose(2, 30);
  EXPECT_EQ(trade.Piles()[2].packs, 20);
  EXPECT_EQ(trade.GetGold(), 50);
  trade.Choose(0, 10);
  EXPECT_EQ(trade.GetGold(), 30);
  ASSERT_TRUE(trade.Convert(nullptr));
  EXPECT_EQ(Held(R::GOLD), storage - 20);
  EXPECT_EQ(Held(R::WOOD), 35 * pack + pack - 1);
  EXPECT_EQ(Held(R::IRON), 25 * pack);

  // Spent elsewhere meanwhile: nothing is taken and nothing given.
  Give(R::IRON, 0);
  EXPECT_FALSE(trade.Convert(nullptr));
  EXPECT_EQ(Held(R::GOLD), storage - 20);
  EXPECT_EQ(Held(R::WOOD), 35 * pack + pack - 1);
}
}  // namespace

#pragma once
#include "data/items/ChestReward.h"
#include "data/shop/GameOfferContent.h"

// What a purchase does besides handing out its contents.
ENUM(ShopItemDeed, uint8_t, None, OpensSeasonPass, EmptiesSavings, UnlocksClass)

// A product of the store: a recipe that is paid with real money. What it costs the store knows.
struct TarskShopItem : ChestReward::ChestRewardInfo {
  std::string inGameItemName;  // by which the store knows it too
  std::string title;           // the key of its name
  std::string picture;
  int bonus = 0;  // percent: what a pack gives more than the smallest for the money, or an offer costs less
  bool isSubcription = false;
  ShopItemDeed deed = ShopItemDeed::None;
  std::string chest;  // in which its contents are shown
  // As the server's list of offers wants it shown: what stands in large, and on what ground.
  GameOffersWindowLayout layout = GameOffersWindowLayout::CUSTOMOFFER;
  std::string poster;
  DESCRIBED(TarskShopItem)

  static const std::vector<TarskShopItem>& GetAll();
  static const TarskShopItem* Find(const std::string& inGameItemName);
  // Other contents for some of them, until others are sent. The store's price stays.
  static void SetSentContents(const std::vector<TarskShopItem>& sent);
  static std::vector<const TarskShopItem*> HardCoinPacks();  // the smallest first
  bool IsHardCoinPack() const;
  bool CountsOnce() const { return !IsHardCoinPack(); }  // of two that are paid together, one would bring nothing
  std::string GetName() const;
};

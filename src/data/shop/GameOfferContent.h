#pragma once
#include "data/items/ChestReward.h"

// How an offer is shown, which says what can be in it.
ENUM(GameOffersWindowLayout, uint8_t, HIGHLITEDSTATUECONTENT, HIGHLITEDSTATUEBOOSTER, ITEMSSCROOL,
     ITEMSSCROLLWITHBOOSTER, THREEOFFERS, THREEOFFERSCROLL, UNLOCKCLASS, CUSTOMIZABLE, CUSTOMOFFER)

// What an offer holds, by the server's list for everybody: campaigns sell it, letters give it away.
struct GameOfferContent {
  static constexpr const char* COLLECTION_NAME = "shopOffers";
  static constexpr size_t MOST = 3;
  std::string id, offerName;
  GameOffersWindowLayout windowLayout = GameOffersWindowLayout::HIGHLITEDSTATUECONTENT;
  ChestReward::ChestRewardInfo offer1, offer2, offer3;  // sold one by one
  int percentageOfSavings = 0;
  std::string backgroundImagePath;
  DESCRIBED(GameOfferContent)

  bool HasThree() const;
  size_t Count() const { return HasThree() ? MOST : 1; }
  ChestReward::ChestRewardInfo& At(size_t place) { return place == 0 ? offer1 : place == 1 ? offer2 : offer3; }
  const ChestReward::ChestRewardInfo& At(size_t place) const { return const_cast<GameOfferContent*>(this)->At(place); }
};

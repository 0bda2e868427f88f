#pragma once
#include "data/items/RewardCollection.h"

// The stored form of a bundle of rewards that are received together.
struct SaveableRegistry {
  std::string id;
  std::string analitycsId;
  bool sendAnalitycs = false;
  bool isViewed = false;
  bool isPayment = false;
  bool isAGift = false;
  std::string msg;
  std::string chestPath;
  // By the kind's class name, then by its path.
  OrderedMap<std::string, OrderedMap<std::string, std::shared_ptr<RewardCollection>>> saveableRewards;

  bool HasRewards() const { return !saveableRewards.empty(); }
  DESCRIBED(SaveableRegistry)
};

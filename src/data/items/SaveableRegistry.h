#pragma once
#include "data/items/RewardCollection.h"

// What is known of a bundle of rewards besides its lines.
struct RewardsBundle {
  std::string id;  // among those that wait; empty until it is stored
  std::string analitycsId;
  bool sendAnalitycs = false;
  bool isViewed = false;
  bool isPayment = false;  // it was paid for
  bool isAGift = false;
  std::string msg;        // shown with it
  std::string chestPath;  // the chest that it comes in
  DESCRIBED(RewardsBundle)
};

// The stored form of a bundle of rewards that are received together.
struct SaveableRegistry : RewardsBundle {
  // By the kind's class name, then by its path.
  OrderedMap<std::string, OrderedMap<std::string, std::shared_ptr<RewardCollection>>> saveableRewards;

  bool HasRewards() const { return !saveableRewards.empty(); }
  DESCRIBED(SaveableRegistry)
};

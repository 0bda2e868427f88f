#pragma once
#include "rules/shop/ShopOffersManager.h"

// The offers that whoever runs the game makes to some of the players, through a campaign of the kind "Offer": its
// content is a list of lines such as the table has. They go before those of the table.
class CustomOfferManager : public Component {
 public:
  static inline Ref<CustomOfferManager> Instance;
  DESCRIBED_CLASS(CustomOfferManager)
  // Those of the campaign that the player is in, with its content as a mark of whether they are still the same.
  static std::vector<ShopOfferRule> GetOffers(std::string& content);
  // What they hold stands in the server's list of offers. A copy goes into the player's game, so that he gets what he
  // has paid for also when the server can't be reached.
  void FetchContents();

 protected:
  void OnCreate() override { Instance = this; }

 private:
  void TakeContents(const std::vector<GameOfferContent>& all);
  std::string fetched_;  // the campaign's content with all that is in it
};

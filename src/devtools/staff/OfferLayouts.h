#pragma once
#include "data/shop/GameOfferContent.h"
#include "devtools/Panel.h"

// What the layouts of offers ask of their contents: "Staff/OfferLayouts.csv".
namespace OfferLayouts {
std::vector<std::string> FindFaults(const GameOfferContent& offer);
bool HasDiscount(GameOffersWindowLayout layout);
bool HasPoster(GameOffersWindowLayout layout);

// How many there are of one kind of things, by the column's name, and what the layout says to it.
struct Standing {
  bool isTaken = true;  // there is room for them
  bool isRight = false, isWrong = false;
};
Standing Judge(GameOffersWindowLayout layout, const ChestReward::ChestRewardInfo& recipe, const std::string& kind);

// Each with its picture.
void Choose(GameOffersWindowLayout chosen, std::function<void(GameOffersWindowLayout)> take);
void ChoosePoster(const std::string& chosen, std::function<void(const std::string& picture)> take);
}  // namespace OfferLayouts

#pragma once
#include "data/items/ChestReward.h"
#include "devtools/staff/OfferLayouts.h"

// What a chest, an offer or a present holds for sure, written as a list of things and how many of each.
namespace Recipe {
// Found anew each time: none when the product that it belongs to is gone.
using Finds = std::function<ChestReward::ChestRewardInfo*()>;
// What the offer's layout says to a kind of things that is in it, or isn't.
using Judges = std::function<OfferLayouts::Standing(const std::string& kind)>;
std::vector<Panel::Row> Rows(const Finds& recipe, const std::string& title = "What is in it",
                             const Judges& judges = nullptr);
void LeaveOut(ChestReward::ChestRewardInfo& recipe, const Judges& judges);  // what the layout has no room for
void LeaveOutNone(ChestReward::ChestRewardInfo& recipe);                    // of which there is less than one
// Only what is picked from all boosters and consumables.
std::vector<Panel::Row> SupplyRows(const Finds& recipe);
// Nobody gets an empty one, or less than nothing.
std::vector<std::string> FindFaults(const ChestReward::ChestRewardInfo& recipe);
}  // namespace Recipe

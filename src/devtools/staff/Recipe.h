#pragma once
#include "data/items/ChestReward.h"
#include "devtools/Panel.h"

// What a chest, an offer or a present holds for sure, written as a list of things and how many of each.
namespace Recipe {
// Found anew each time: none when the product that it belongs to is gone.
using Finds = std::function<ChestReward::ChestRewardInfo*()>;
// Whether one of the kinds that layouts of offers know may be in it.
using Takes = std::function<bool(const std::string& kind)>;
std::vector<Panel::Row> Rows(const Finds& recipe, const Takes& takes = nullptr);
// Only what is picked from all boosters and consumables.
std::vector<Panel::Row> SupplyRows(const Finds& recipe);
// Nobody gets an empty one, or less than nothing.
std::vector<std::string> FindFaults(const ChestReward::ChestRewardInfo& recipe);
}  // namespace Recipe

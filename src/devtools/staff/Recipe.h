#pragma once
#include "data/items/ChestReward.h"
#include "devtools/Panel.h"

// What a chest, an offer or a present holds for sure, written as a list of things and how many of each.
namespace Recipe {
using Owner = std::shared_ptr<ChestReward::ChestRewardInfo>;  // it may be a part of what it points into
std::vector<Panel::Row> Rows(const Owner& recipe);
// Nobody gets an empty one, or less than nothing.
std::vector<std::string> FindFaults(const ChestReward::ChestRewardInfo& recipe);
}  // namespace Recipe

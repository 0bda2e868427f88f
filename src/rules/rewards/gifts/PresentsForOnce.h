#pragma once
#include "rules/rewards/RewardsRegistry.h"

// Presents that a player gets once in his life. Mark and present are saved together: a game killed just now gives
// neither twice nor none.
namespace PresentsForOnce {
bool WasGivenForLikingThePage();  // on this device, or to this city on another one
// Both are stored under "Gifts" already; none when he has had his.
std::shared_ptr<RewardsRegistry> ForLikingThePage(int hardCoins);
std::shared_ptr<RewardsRegistry> ForLinkingAnAccount(int hardCoins);
}  // namespace PresentsForOnce

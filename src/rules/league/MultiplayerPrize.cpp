/*
 * Turns the four amounts of a prize into lists to show and into a chest to open. PartsOf picks the
 * kinds that hold something, and both getters read it, so that their entries match by index.
 * AwardPrize builds the chest from the same amounts and stores it among the pending rewards.
 */
#include "rules/league/MultiplayerPrize.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "rules/rewards/ChestRewardGenerator.h"

DESCRIBE(MultiplayerPrize) { FIELDS(m_goldTokens, m_silverTokens, m_woodTokens, m_hardCoins); }

namespace {
constexpr const char* MULTIPLAYERTOKENGOLDPATH = "Multiplayer Gold Token Reward";
constexpr const char* MULTIPLAYERTOKENSILVERPATH = "Multiplayer Silver Token Reward";
constexpr const char* MULTIPLAYERTOKENWOODPATH = "Multiplayer Wood Token Reward";

std::vector<std::pair<ResourceTypes, int>> PartsOf(const MultiplayerPrize& prize) {
  std::vector<std::pair<ResourceTypes, int>> parts{{ResourceTypes::TOKEN_MULTIPLAYER_GOLD, prize.m_goldTokens},
                                                   {ResourceTypes::TOKEN_MULTIPLAYER_SILVER, prize.m_silverTokens},
                                                   {ResourceTypes::TOKEN_MULTIPLAYER_WOOD, prize.m_woodTokens},
                                                   {ResourceTypes::HARD_COIN, prize.m_hardCoins}};
  // Kinds with nothing in them drop out while the order stays: 2 gold, 0 silver, 0 wood and 50
  // hard coins give two entries, 2 and 50. IsEmpty relies on this.
  std::erase_if(parts, [](auto& part) { return part.second <= 0; });
  return parts;
}
}  // namespace

std::vector<ResourceTypes> MultiplayerPrize::GetResourceTypes() const {
  std::vector<ResourceTypes> types;
  for (auto& [type, amount] : PartsOf(*this)) types.push_back(type);
  return types;
}

std::vector<int> MultiplayerPrize::GetAmounts() const {
  std::vector<int> amounts;
  for (auto& [type, amount] : PartsOf(*this)) amounts.push_back(amount);
  return amounts;
}

std::shared_ptr<RewardsRegistry> MultiplayerPrize::AwardPrize() const {
  ChestRewardGenerator::Recipe recipe;
  for (auto [path, amount] : {std::pair{MULTIPLAYERTOKENGOLDPATH, m_goldTokens},
                              {MULTIPLAYERTOKENSILVERPATH, m_silverTokens},
                              {MULTIPLAYERTOKENWOODPATH, m_woodTokens}})
    if (amount > 0) recipe.TryAddResource({amount, path, Rarity::R3});
  // Hard coins have a field of their own in the recipe, while tokens go in as resources found by
  // their path.
  recipe.hardCoinsContent = m_hardCoins;
  auto made = ChestRewardGenerator::GenerateReward(recipe, CurrentGame::Roster().GetFightersTweakedMetalevel(), "",
                                                   false, true);
  // The marks and the text are set before the chest is stored, so it is complete when it goes
  // among the pending rewards.
  made->isAGift = made->sendAnalitycs = true;
  made->analitycsId = "MULTIPLAYER_TOURNAMENT_CHEST";
  made->msg = VeltrinLocalization::Get("TOURNAMENT_ENDED");
  made->StoreInPendingRewards(true);
  return made;
}

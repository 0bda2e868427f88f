/*
 * Hands out what a match brings and keeps the loaded rewards with its result. Give pays the fixed
 * rewards in each case and adds a random chest for a win. The loaded bundles are built from their
 * saved form at the first request and then shared, so a mark set on one, such as a claimed line,
 * is seen by whoever asks for it later.
 */
#include "rules/matches/MatchRewards.h"

#include "rules/items/ItemLooks.h"
#include "rules/matches/definitions/BaseMatch.h"
#include "rules/rewards/ResourceReward.h"
#include "rules/rewards/RewardsManager.h"

namespace {
MatchRewards::Bundle Load(const SaveableRegistry& saved) {
  return std::make_shared<RewardsRegistry>(RewardsRegistry::LoadRegistry(saved));
}

// A clan's fight shows the tokens that it brings. The end of the war pays them.
void LeaveTokensToWar(const MatchResult& result, const RewardsRegistry& won) {
  const BaseMatch* match = BaseMatch::Find(*result.matchSnapshot);
  if (!match || !match->IsForClan()) return;
  // Marks only resource lines whose kind begins with TOKEN; they stay in the bundle and can still
  // be shown.
  for (auto& [kind, line] : won.GetRegisteredRewardIfExist<ResourceReward>())
    if (EnumName(kind->resourceType).starts_with("TOKEN")) line->alreadyClaimed = true;
}
}  // namespace

void MatchRewards::Give(MatchResult& result, const BaseMatch& definition, bool won) {
  // Goes through GetLoadedFixedRewards so that a clan's tokens are marked before anything is
  // given. A defeat gets this bundle too, under another label.
  RewardsManager::Give(*GetLoadedFixedRewards(result), won ? "Single Chest" : "Fixed Rewards Only", false);
  MatchDifficulties difficulty = result.matchSnapshot->difficulty;
  if (!won || !definition.HasRandomRewards(difficulty)) return;
  auto chest = std::make_shared<RewardsRegistry>();
  chest->RegisterRandomRewardsHelper(*definition.GetRandomRewards(difficulty), result.matchSnapshot->lootMetaLevel);
  // A draw may yield nothing; then no chest is stored and the result keeps its random rewards as
  // they were.
  if (!chest->HasRewards()) return;
  // The chest's look follows the best rarity in it, so it can be chosen only after the draw.
  chest->chestPath = ItemLooks::Get().GetChestForRarity(chest->GetBestRarity());
  chest->StoreInPendingRewards(true);
  // The result gets both forms: the saved one to be stored with it, and the loaded one so that
  // GetLoadedRandomRewards answers this very chest.
  result.randomRewardsRegistry = chest->Save();
  result.loadedRandomRewardsRegistry = chest;
}

MatchRewards::Bundle MatchRewards::LoadAllFixedRewards(const MatchSnapshot& match) {
  // A match without fixed rewards gives an empty bundle, not null. Tokens are not marked here, as
  // this works on a match without a result.
  return Load(match.fixedRewardsRegistry.value_or(SaveableRegistry()));
}

MatchRewards::Bundle MatchRewards::GetLoadedFixedRewards(MatchResult& result) {
  if (!result.loadedFixedRewardsRegistry) {
    result.loadedFixedRewardsRegistry = Load(result.fixedRewardsRegistry);
    // Done once, when the bundle is loaded; later requests get the same bundle with its marks.
    LeaveTokensToWar(result, *result.loadedFixedRewardsRegistry);
  }
  return result.loadedFixedRewardsRegistry;
}

MatchRewards::Bundle MatchRewards::GetLoadedRandomRewards(MatchResult& result) {
  if (!result.loadedRandomRewardsRegistry) result.loadedRandomRewardsRegistry = Load(result.randomRewardsRegistry);
  return result.loadedRandomRewardsRegistry;
}

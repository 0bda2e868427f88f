/*
 * Prices and opens a chest of the carnival that was on when the object was made. The getters pick
 * the small or the special half of that record; GetOffer decides whether the chest can be had, and
 * Open generates the loot within that offer.
 */
#include "rules/events/carnival/CarnivalChest.h"

#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "rules/gladiators/levels/FighterLevels.h"

namespace {
// Lets the getters return references even without a carnival: they then point to empty contents
// and paths that live as long as the program.
const SerializableCarnival NONE;
constexpr int RANK_BELOW = 5, RANK_ABOVE = 3;  // levels around the player's that his loot comes from

const SerializableCarnival& RecordOf(const Carnival& carnival) { return carnival ? *carnival.record : NONE; }
QevResourcesCollection FirstOf(const QevResourcesCollection::List& list) {
  return list.empty() ? QevResourcesCollection() : list.front();
}
}  // namespace

const ChestRewardGenerator::Recipe& CarnivalChest::GetContent() const {
  return IsSmall() ? RecordOf(carnival_).m_smallChestContent : RecordOf(carnival_).m_specialChestContent;
}
const std::string& CarnivalChest::GetPath() const {
  return IsSmall() ? RecordOf(carnival_).m_smallChestPrefabPath : RecordOf(carnival_).m_specialChestPrefabPath;
}
// Only the first part of the cost; the offer itself holds the whole list. Once the carnival is
// over the offer has no cost, so the price is empty too.
QevResourcesCollection CarnivalChest::GetPrice() const { return FirstOf(GetOffer().cost); }
QevResourcesCollection CarnivalChest::GetKeys() const {
  return FirstOf(IsSmall() ? RecordOf(carnival_).m_smallChestResourcesToBuy
                           : RecordOf(carnival_).m_specialChestResourcesToBuy);
}

Offer CarnivalChest::GetOffer() const {
  // Asked on each call, because the carnival was fetched once and may have run out since.
  if (!carnival_ || carnival_.GetSecondsLeft() <= 0) return {.refusal = {"CARNIVAL_IS_OVER"}};
  Offer offer{.cost = IsSmall() ? carnival_.record->m_smallChestOpenCost : carnival_.record->m_specialChestOpenCost};
  if (!offer.IsAffordable()) offer.refusal = {"SEASON_MERCHANT_CHEST_NOT_RESOURCES_ERROR_KEY"};
  return offer;
}

CarnivalChest::Bundle CarnivalChest::Open() const {
  Bundle bundle;
  GetOffer().Take("Carnival Chest", [&] {
    bundle = ChestRewardGenerator::GenerateReward(GetContent(), CurrentGame::Roster().GetFightersTweakedMetalevel(),
                                                  GetPath(), true, true);
  });
  return bundle;
}

// Levels are clamped before they become ranks, so the ends of the scale stay valid. If a rank had
// 10 levels, a player at 18 would get 14 / 10 + 1 = 2 and 22 / 10 + 1 = 3, written "2-3"; equal
// ranks are written once.
std::string CarnivalChest::GetRankText(int userMetalevel) {
  int highest = FighterLevels::GetMaxMetalevel(true);
  auto rankAt = [&](int level) {
    return std::clamp(std::clamp(level, 0, highest) / FighterLevels::LEVELS_PER_RANK + 1, 1,
                      FighterLevels::MAX_RANKS_PLAYER);
  };
  int low = rankAt(userMetalevel - RANK_BELOW + 1), high = rankAt(userMetalevel + RANK_ABOVE + 1);
  return std::to_string(low) + (low == high ? "" : "-" + std::to_string(high));
}

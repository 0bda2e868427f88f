/*
 * Keeps a changing offer of tints, one for each entry of SLOTS. LoadOrGenerateOffer returns the
 * saved offer while its time runs and otherwise draws a new one. The offer is saved as places in
 * the catalogue, so its meaning hangs on the catalogue's order. Buying a tint adds one use of it
 * and leaves the offer as it is.
 */
#include "rules/looks/TintOffer.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "rules/rewards/TintsRewardManager.h"

namespace {
const std::vector<TintType> SLOTS[] = {{TintType::Basic}, {TintType::Medium, TintType::Skin}, {TintType::Premium}};

int GetRandomTintOfType(const std::vector<TintType>& types, const std::vector<int>& toAvoid) {
  const auto& all = TintsRewardManager::Get().TintsReward();
  std::vector<int> fitting;
  for (int i = 0; i < int(all.size()); ++i)
    if (std::find(types.begin(), types.end(), all[size_t(i)]->m_tintType) != types.end() &&
        std::find(toAvoid.begin(), toAvoid.end(), i) == toAvoid.end())
      fitting.push_back(i);
  // -1 when the former offer already held whatever fits these types, or nothing fits; Read then
  // puts the first tint there.
  return fitting.empty() ? -1 : Random::General().Pick(fitting);
}

// An unknown place shows the first tint.
TintOffer::Tints Read(std::vector<int>& places) {
  const auto& all = TintsRewardManager::Get().TintsReward();
  TintOffer::Tints tints;
  for (size_t i = 0; i < places.size(); ++i) {
    if (places[i] < 0 || places[i] >= int(all.size())) {
      Log::Error("Unable to generate a valid offer for slot: {0}", i);
      places[i] = 0;
    }
    tints.push_back(all[size_t(places[i])]);
  }
  return tints;
}
}  // namespace

DateTime TintOffer::GetEnd() { return CurrentGame::gameData->nextTintOffer; }

TintOffer::Tints TintOffer::LoadOrGenerateOffer() {
  GameData& game = *CurrentGame::gameData;
  if (TintsRewardManager::Get().TintsReward().empty()) {
    Log::Error("Inventory not ready!");
    return {};
  }
  // An offer still runs at the very moment of its end.
  bool isRunning = game.tintOffer && !game.tintOffer->empty() && game.nextTintOffer >= CurrentGame::ServerTime();
  return isRunning ? Read(*game.tintOffer) : GenerateRandomOffer();
}

TintOffer::Tints TintOffer::GenerateRandomOffer() {
  const TintsRewardManager& catalogue = TintsRewardManager::Get();
  if (catalogue.TintsReward().empty()) return {};
  GameData& game = *CurrentGame::gameData;
  // Read before the offer is replaced, so that the new one avoids what was shown last.
  std::vector<int> before = game.tintOffer.value_or(std::vector<int>());
  std::vector<int> places;
  for (const auto& types : SLOTS) places.push_back(GetRandomTintOfType(types, before));
  // Must come before the places are stored: Read mends them in this list, and a -1 is thus saved
  // as 0.
  Tints tints = Read(places);
  game.tintOffer = places;
  game.nextTintOffer = CurrentGame::ServerTime().AddSeconds(catalogue.OfferDurationHours() * 3600.0);
  SaveSoon();
  return tints;
}

Offer TintOffer::OfferUse(const TintReward& tint) {
  return {.cost = {{ResourceTypes::HARD_COIN, TintsRewardManager::Get().GetCost(tint.m_tintType)}}};
}

bool TintOffer::Buy(const TintReward& tint) {
  return OfferUse(tint).Take("Buy Tint",
                             [&] { CurrentGame::gameData->AddTintToInventory(tint.key, 1, tint.m_tintType); });
}

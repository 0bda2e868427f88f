/*
 * Tells which statues the player can see, what one costs and whether it can be opened, and carries
 * out gifts, purchases and rolls. The kinds are loaded and sorted once for all callers, while
 * ownership, price and the refusal are read from the current city at each call. Rolling doesn't
 * touch the number owned, so whoever opens a statue has to take it away separately.
 */
#include "windows/gladiators/hiring/StatueOffer.h"

#include "data/player/CityRecords.h"
#include "data/player/CurrentGame.h"
#include "data/storage/SaveSoon.h"
#include "engine/files/from_files.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/rewards/StatueSO.h"
#include "windows/gladiators/GladiatorCity.h"

namespace {
std::vector<const StatueSO*> LoadStatues() {
  std::vector<const StatueSO*> statues;
  for (StatueSO* statue : Assets::LoadAll<StatueSO>("Statues")) statues.push_back(statue);
  // Compares equipedStatue first and minRarity only where that is equal. Kinds equal in both stay
  // in the order they were loaded in.
  std::stable_sort(statues.begin(), statues.end(), [](auto* a, auto* b) {
    return std::pair(a->equipedStatue, a->minRarity) < std::pair(b->equipedStatue, b->minRarity);
  });
  return statues;
}
}  // namespace

std::vector<const StatueSO*> StatueOffer::GetStatues() {
  static FromFiles<std::vector<const StatueSO*>> all(LoadStatues);
  // A copy, because the filter below depends on what the player owns now and must not thin out the
  // shared list. Without a game, the kinds that aren't for sale drop out before City is asked.
  std::vector<const StatueSO*> shown = *all;
  std::erase_if(shown, [](const StatueSO* statue) {
    return !statue->IsForSale() && (!CurrentGame::gameData || CurrentGame::City().GetOwnedStatues(statue->id) == 0);
  });
  return shown;
}

StatueOffer StatueOffer::Of(const StatueSO& statue) {
  return {.statue = &statue,
          .owned = int(CurrentGame::City().GetOwnedStatues(statue.id)),
          .price = statue.GetCurrentCost().quantity,
          .refusal = GladiatorCity::Get().WhyNoBed()};
}

void StatueOffer::Add(const StatueSO& statue) {
  CurrentGame::City().AddStatue(statue.id, 1);
  SaveSoon();
}
Offer StatueOffer::OfferOne(const StatueSO& statue) { return {.cost = {statue.GetCurrentCost()}}; }
bool StatueOffer::Buy(const StatueSO& statue) {
  return OfferOne(statue).Take("Buy Statue", [&] { CurrentGame::City().AddStatue(statue.id, 1); });
}

StatueOffer::Gladiator StatueOffer::Roll(const StatueSO& statue) {
  // An HQ level below 1 is rolled as 1.
  return FighterManager::Instance().recruits.GetRandomStatueFighter(statue,
                                                                    std::max(1, CurrentGame::City().GetHqLevel()));
}

Offer StatueOffer::OfferAnother(const StatueSO& statue, const FighterData& instead) {
  // What the gladiator given back is worth is taken off the price: 500 for the statue and 200 for
  // him leave 300. If he is worth 600 the cost is 0, and nothing is paid out.
  int value = FighterClasses::GetFighterPrice(instead, true).front().quantity;
  return {.cost = {{ResourceTypes::HARD_COIN, std::max(0, statue.GetCurrentCost().quantity - value)}}};
}

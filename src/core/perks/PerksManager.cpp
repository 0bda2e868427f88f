/*
 * Finds which perks apply at the clan's level and how much they add. GetBonus and Raise go through
 * GetDataPerk, which picks the asset by type and then the entry for the level. A perk that is
 * absent or not yet reached gives a bonus of 0.
 */
#include "core/perks/PerksManager.h"

#include "data/player/ClanRecords.h"
#include "data/player/CurrentGame.h"

DESCRIBE(Perk::Data) { FIELDS(availableAtLevel, bonusValue); }
DESCRIBE(Perk) {
  type.Base<DataAsset>();
  FIELDS(boosterType, levels, icon, nameKey, descKey);
}

const Perk::Data* Perk::GetDataPerk(int clanLevel) const {
  // Searches from the highest entry down, so levels must be in ascending order. With entries at 1,
  // 5 and 10, clanLevel 4 counts as 5 and gets the second.
  for (auto data = levels.rbegin(); data != levels.rend(); ++data)
    if (clanLevel + 1 >= data->availableAtLevel) return &*data;
  return nullptr;
}

int PerksManager::GetLevelClan() {
  if (ForceClanLevel) return ClanLevelForced;
  return CurrentGame::gameData ? CurrentGame::Clan().clanLevel : 0;
}

std::vector<Perk*> PerksManager::GetAllPerks() {
  std::vector<Perk*> perks = Assets::LoadAll<Perk>("Perks");
  // A perk without levels sorts as 0, ahead of those that begin at 1.
  auto start = [](const Perk* perk) { return perk->levels.empty() ? 0 : perk->levels.front().availableAtLevel; };
  std::stable_sort(perks.begin(), perks.end(), [&](auto* a, auto* b) { return start(a) < start(b); });
  return perks;
}

const Perk* PerksManager::GetPerk(PerkType type) {
  for (const Perk* perk : Assets::LoadAll<Perk>("Perks"))
    if (perk->boosterType == type) return perk;
  return nullptr;
}
const Perk::Data* PerksManager::GetDataPerk(PerkType type) {
  const Perk* perk = GetPerk(type);
  return perk ? perk->GetDataPerk(GetLevelClan()) : nullptr;
}
float PerksManager::GetBonus(PerkType type) {
  const Perk::Data* data = GetDataPerk(type);
  return data ? data->bonusValue : 0;
}
int PerksManager::Raise(PerkType type, int number) {
  // Halves go to the even number in the default rounding mode: 0.25 of 10 is 2.5, which adds 2.
  return number + int(std::nearbyint(GetBonus(type) * float(number)));
}

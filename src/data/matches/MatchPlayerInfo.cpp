/*
 * Describes one side of a match and looks up its fighters and stat bonuses. A missing fighter is
 * logged and gives null, while a missing bonus is normal and counts as 0.
 */
#include "data/matches/MatchPlayerInfo.h"

#include "engine/base/log.h"

DESCRIBE(MatchPlayerInfo) {
  type.Name("MatchSnapshot.MatchPlayerInfo");
  FIELDS(name, id, isHuman, cityLevel, fame, bestThreeFightersPowerSum, division, clanName, clanBanner, clanXP,
         fighters, rounds, fighterStatBonus, clanDonationBonusId, clanDonationResource, fightersCount,
         fightersCountThatCanCombat);
  type.NoneWhenEmpty({"name", "id", "clanName", "clanBanner", "fighterStatBonus", "clanDonationBonusId"});
}

std::shared_ptr<FighterData> MatchPlayerInfo::GetFighter(const std::string& fighterId) const {
  auto found = fighters.find(fighterId);
  // An entry that holds a null pointer counts as missing, so callers have one case to check.
  if (found != fighters.end() && found->second) return found->second;
  Log::Error("[ERROR] Fighter with id: {0} not found for the player: {1}", fighterId, name);
  return nullptr;
}

void MatchPlayerInfo::CleanInfo() {
  // Rounds name their fighters by id, so both are emptied together.
  rounds.clear();
  fighters.clear();
}

float MatchPlayerInfo::GetStatBonus(StatType stat) const {
  auto found = fighterStatBonus.find(stat);
  return found == fighterStatBonus.end() ? 0 : found->second;
}

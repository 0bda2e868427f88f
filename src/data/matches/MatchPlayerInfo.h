#pragma once
#include "data/enums/ResourceTypes.h"
#include "data/enums/StatType.h"
#include "data/gladiators/FighterData.h"
#include "data/matches/RoundSnapshot.h"

// One side of a match, with copies of its gladiators.
struct MatchPlayerInfo {
  using Fighters = OrderedMap<std::string, std::shared_ptr<FighterData>>;
  using StatBonus = OrderedMap<StatType, float>;

  std::string name;
  std::string id;  // "AI" for a computer side
  bool isHuman = false;
  int cityLevel = 0;
  int fame = 0;
  int bestThreeFightersPowerSum = 0;
  int division = 0;
  std::string clanName;
  std::string clanBanner;
  int clanXP = 0;
  Fighters fighters;                  // by their ids, for every round
  std::vector<RoundSnapshot> rounds;  // what a round lists is in fighters
  StatBonus fighterStatBonus;
  std::string clanDonationBonusId;
  ResourceTypes clanDonationResource = ResourceTypes::XP;
  int fightersCount = 0;
  int fightersCountThatCanCombat = 0;

  std::shared_ptr<FighterData> GetFighter(const std::string& fighterId) const;
  void CleanInfo();
  bool ItsMe(const std::string& userId) const { return userId == id; }
  float GetStatBonus(StatType stat) const;
  bool HasClan() const { return !clanName.empty(); }
  bool HasClanDonationActive() const { return !clanDonationBonusId.empty(); }
  DESCRIBED(MatchPlayerInfo)
};

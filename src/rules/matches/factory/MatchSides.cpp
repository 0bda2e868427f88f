/*
 * Describes the two sides of a match as they are when it is made. A player's side is filled from
 * his account and saved game, including the bonuses of city and clan; the computer's has just an
 * id and a name.
 */
#include "rules/matches/factory/MatchSides.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "rules/gladiators/FighterStatsTemplate.h"

namespace {
// The bonuses of city and clan on gladiators' stats, of which every class has the same.
MatchPlayerInfo::StatBonus BonusOf(const GameData& game) {
  // The stats to ask for are read from one class as a sample. If it cannot be loaded, the list
  // stays empty.
  std::vector<std::pair<StatType, std::string>> stats;
  if (auto* example = Assets::Load<FighterStatsTemplate>("Fighters/Stats/SWORD_SHIELD"))
    for (auto& base : example->fighterStats.baseStats)
      if (base.stat) stats.emplace_back(base.stat->statType, base.stat->name);
  return game.GetGlobalAccumulatedStatsBonus(stats);
}
}  // namespace

MatchSides::Side MatchSides::GetUserInfo(const UserInfo& user, const GameData& game) {
  auto side = std::make_shared<MatchPlayerInfo>();
  side->id = user.GetUserId();
  side->name = user.GetUserName();
  side->isHuman = true;
  side->fame = user.GetFame();
  side->bestThreeFightersPowerSum = user.GetPlayerPower();
  side->division = user.GetDivision();
  side->cityLevel = user.GetLevel();
  side->fightersCount = int(game.fighters.size());
  side->clanName = game.clanName;
  side->clanBanner = game.bannerBase64;
  side->clanXP = game.clanXP;
  // Only gladiators without a task can fight; fightersCount above includes the busy ones.
  side->fightersCountThatCanCombat = int(std::count_if(game.fighters.begin(), game.fighters.end(), [&](auto& fighter) {
    return game.GetFighterCurrentTask(*fighter) == TaskTypes::NONE;
  }));
  side->fighterStatBonus = BonusOf(game);
  // The donation is named only when there is a stat bonus too. The first entry is read unchecked,
  // so an active donation must mean that the list has one.
  if (side->fighterStatBonus.empty() || !game.HasSomeDonationActive()) return side;
  const auto& donation = game.clanDonationsBonuses.front();
  side->clanDonationBonusId = donation->bonusId;
  side->clanDonationResource = donation->associatedResource;
  return side;
}

MatchSides::Side MatchSides::GetPlayerInfo() {
  const UserInfo* user = CurrentGame::User();
  if (user && CurrentGame::gameData) return GetUserInfo(*user, *CurrentGame::gameData);
  auto nobody = std::make_shared<MatchPlayerInfo>();
  nobody->isHuman = true;
  return nobody;
}

MatchSides::Side MatchSides::GetEnemyInfoForAI() {
  auto side = std::make_shared<MatchPlayerInfo>();
  side->id = "AI";
  side->name = "AI Enemy";
  return side;
}

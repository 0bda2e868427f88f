/*
 * Adds the clan war's gains to the end of a fight. Each condition is checked before a label is
 * touched; if one fails, nullopt says that there is nothing to play. Otherwise the labels are
 * filled first, and then one timeline takes up the three scores in turn.
 */
#include "windows/clan_wars/EndGameClanWarVictoryPointsAnimation.h"

#include "data/matches/MatchResult.h"
#include "data/player/CurrentGame.h"
#include "engine/base/figures.h"
#include "rules/clan_wars/ClanWarMultiplayerEvent.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "rules/clans/Clan.h"

DESCRIBE(EndGameClanWarVictoryPointsAnimation) {
  type.Base<EndGameWindowAnimationForMatchType>();
  FIELDS(capturePointIcon, clanFameIcon, clanXpIcon, capturePointScoreLabel, clanFameValueLabel, clanXPValueLabel);
}

std::optional<Timeline> EndGameClanWarVictoryPointsAnimation::CustomAnimation(const MatchResult& result) {
  // Null for a match of another kind, which the check below turns into nullopt.
  auto* fight = dynamic_cast<ClanWarMultiplayerEvent*>(BaseMatch::Find(*result.matchSnapshot));
  const ClanWarsManager* wars = ClanWarsManager::Instance;
  bool counts = wars && wars->GetState() == ClanWarState::InWar;  // the war may have ended first
  if (!fight || !counts || !Clan::HasClan() || !result.IsWinner(CurrentGame::UserId())) return std::nullopt;
  capturePointScoreLabel->text = Signed(fight->CalculateMatchScore(result));
  // A clan that has reached the limit sees that instead of a gain.
  clanFameValueLabel->text = wars->HasMostFame() ? Words::Key("_MAX") : Words(Signed(fight->GetClanFameReward()));
  clanXPValueLabel->text = wars->HasMostXp() ? Words::Key("_MAX") : Words(Signed(fight->GetClanXpReward()));
  Timeline line = Appear();
  AnimateScore(*capturePointIcon, *capturePointScoreLabel, line);
  AnimateScore(*clanFameIcon, *clanFameValueLabel, line);
  AnimateScore(*clanXpIcon, *clanXPValueLabel, line);
  Settle(line);
  return line;
}

#include "windows/clan_wars/EndGameClanWarVictoryPointsAnimation.h"

#include "data/matches/MatchResult.h"
#include "data/player/CurrentGame.h"
#include "engine/base/figures.h"
#include "rules/clan_wars/ClanWarMultiplayerEvent.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "rules/clans/Clan.h"
#include "windows/common/prices/ResourceFollower.h"

DESCRIBE(EndGameClanWarVictoryPointsAnimation) {
  type.Base<EndGameWindowAnimationForMatchType>();
  FIELDS(capturePointIcon, clanFameIcon, clanXpIcon, capturePointScoreLabel, clanFameValueLabel, clanXPValueLabel,
         tokenIcon, tokenValueLabel, gains, tooLate);
}

std::optional<Timeline> EndGameClanWarVictoryPointsAnimation::CustomAnimation(const MatchResult& result) {
  auto* fight = dynamic_cast<ClanWarMultiplayerEvent*>(BaseMatch::Find(*result.matchSnapshot));
  if (!fight || !Clan::HasClan() || !result.IsWinner(CurrentGame::UserId())) return std::nullopt;
  const ClanWarsManager* wars = ClanWarsManager::Instance;
  ClanWarsData* war = wars ? ClanWarsManager::Instance->GetClanWarData() : nullptr;
  const ClanWarsRemoteProperties& numbers = ClanWarsRemoteProperties::Get();
  bool hasMostFame = war && war->GetWinningFame() >= numbers.maxFamePerPlayer;
  bool hasMostXp = war && war->GetWinningXP() >= numbers.maxXpPerPlayer;
  bool counts = wars && wars->GetState() == ClanWarState::InWar;
  gains->SetActive(counts);
  tooLate->SetActive(!counts);
  capturePointScoreLabel->text = Signed(fight->CalculateMatchScore(result));
  clanFameValueLabel->text = hasMostFame ? Words::Key("_MAX") : Words(Signed(fight->GetClanFameReward()));
  clanXPValueLabel->text = hasMostXp ? Words::Key("_MAX") : Words(Signed(fight->GetClanXpReward()));
  QevResourcesCollection tokens = fight->GetTokenReward();
  bool hasMostTokens = wars && wars->GetWinningResources(tokens.type) >= wars->GetMaxWinningResources(tokens.type);
  tokenIcon->icon = ResourceFollower::IconOf(tokens.type);
  tokenValueLabel->text = hasMostTokens ? Words::Key("_MAX") : Words(Signed(tokens.quantity));
  Timeline line = Appear();
  if (counts) {
    AnimateScore(*capturePointIcon, *capturePointScoreLabel, line);
    AnimateScore(*clanFameIcon, *clanFameValueLabel, line);
    AnimateScore(*clanXpIcon, *clanXPValueLabel, line);
    AnimateScore(*tokenIcon, *tokenValueLabel, line);
  }
  Settle(line);
  return line;
}

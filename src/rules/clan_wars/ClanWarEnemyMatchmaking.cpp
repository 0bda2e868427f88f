/*
 * Takes an attack on a capture point from the server's consent to the wish for an opponent.
 * LaunchClanWarMatchmaking ties the event to the point and reports the attack. On success
 * FindEnemy asks for players of similar power, or skips that, and Launch raises the wish. These
 * steps share event_, which is therefore set before the first request. A refusal ends the path
 * with an answer of false and the reason.
 */
#include "rules/clan_wars/ClanWarEnemyMatchmaking.h"

#include "core/scenes/SceneSignals.h"
#include "data/enums/MatchDifficulties.h"
#include "data/player/CurrentGame.h"
#include "data/player/MultiplayerRecords.h"
#include "engine/base/log.h"
#include "rules/clan_wars/ClanWarMultiplayerEvent.h"
#include "rules/clan_wars/ClanWarsGraph.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "rules/clans/Clan.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "services/Backend.h"
#include "services/Services.h"

DESCRIBE(ClanWarEnemyMatchmaking) { type.Base<Component>(); }

bool ClanWarEnemyMatchmaking::HasFighters() { return FighterLevels::GetNumberOfAvailableFighters() > 0; }

void ClanWarEnemyMatchmaking::LaunchClanWarMatchmaking(ClanWarMultiplayerEvent& event, ClanWarsCapturePoint& point,
                                                       Clan::Done answer) {
  event_ = event;
  event.SetClanWarCapturePoint(point);
  Log::Info("[ClanWarEnemyMatchmaking] Matchmaking running");
  Services::Get().backend.Ask(ClanWarsAttackStarted{point.GetGraphIndex()},
                              {this, [this, &point, answer](const BackendResult<ClanWarAnswer>& result) {
                                 if (result.IsSuccess()) return FindEnemy(point, answer);
                                 answer(false, ClanWarsManager::Instance->HearRefusal(result.error));
                               }});
}

std::string ClanWarEnemyMatchmaking::Choose(const MultiplayerEvent& event, const std::vector<PlayerProfile>& players) {
  double rest = double(event.secondsToAttackSamePlayer);
  DateTime now = CurrentGame::ServerTime();
  MultiplayerRecords& game = CurrentGame::Multiplayer();
  // Cleared with the same rest and time that the loop uses, before any player is looked up.
  game.ClearLastFights(event.GetName(), rest, now);
  for (const PlayerProfile& player : players) {
    double away = game.CheckLastFight(event.GetName(), player.playerId, now).TotalSeconds();
    Log::Info("[ClanWarEnemyMatchmaking] Enemy {0} Power: {1} CanAttack: {2} Seconds:{3}", player.playerId,
              player.power, away > rest, away);
    // Strictly longer: with a rest of 3600 seconds, a fight exactly 3600 seconds ago still rules
    // the player out.
    if (away > rest) return player.playerId;
  }
  return "";
}

void ClanWarEnemyMatchmaking::FindEnemy(const ClanWarsCapturePoint& point, const Clan::Done& answer) {
  // A score of 0 here needs no particular enemy, so the request for players is skipped.
  if (point.GetScoreOf(false) == 0) return Launch("", answer);
  int power = event_->GetTotalPower(MatchDifficulties::NONE);
  // The second number is the allowed difference: a power of 1000 asks for 200 around it.
  Services::Get().backend.Ask(
      ClanWarsFindEnemyPlayers{power, int(std::nearbyint(float(power) * MAX_POWER_DELTA_PERCENT))},
      {this, [this, answer](const BackendResult<ClanWarsFindEnemyPlayers::Answer>& result) {
         std::string enemy = Choose(*event_, result.answer.players);
         Log::Info(enemy.empty() ? "[ClanWarEnemyMatchmaking] No enemy from other clan found!"
                                 : "[ClanWarEnemyMatchmaking] Enemy from other clan found!");
         Launch(enemy, answer);
       }});
}

void ClanWarEnemyMatchmaking::Launch(const std::string& enemy, const Clan::Done& answer) const {
  // Checked before anything is raised, so a caller who has left is not pulled into a match.
  if (answer.IsForgotten()) return;
  answer(true, "");
  OpponentWish wish;
  wish.eventId = event_->GetName();
  wish.difficulty = MatchDifficulties::NORMAL;
  wish.enemyUserId = enemy;
  wish.firstCandidate = true;
  SceneSignals::WantsOpponent.Raise(wish);
}

#include "rules/clan_wars/ClanWarEnemyMatchmaking.h"

#include "core/scenes/SceneSignals.h"
#include "data/enums/MatchDifficulties.h"
#include "data/player/CurrentGame.h"
#include "data/player/MultiplayerRecords.h"
#include "engine/base/log.h"
#include "rules/clan_wars/ClanWarMultiplayerEvent.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "rules/clans/Clan.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "services/Backend.h"
#include "services/Services.h"

DESCRIBE(ClanWarEnemyMatchmaking) { type.Base<Component>(); }

bool ClanWarEnemyMatchmaking::HasFighters() { return FighterLevels::GetNumberOfAvailableFighters() > 0; }

void ClanWarEnemyMatchmaking::LaunchClanWarMatchmaking(ClanWarsCapturePoint& point, Clan::Done answer) {
  ClanWarMultiplayerEvent* event = ClanWarsManager::Instance->LoadClanWarsMultiplayerEvent();
  if (!event) return answer(false, "");
  event->SetClanWarCapturePoint(point);
  Log::Info("[ClanWarEnemyMatchmaking] Matchmaking running");
  Services::Get().backend.Ask(ClanWarsAttackStarted{point.GetGraphIndex()},
                              {this, [this, &point, answer](const BackendResult<ClanWarAnswer>& result) {
                                 if (result.IsSuccess()) return FindEnemy(point, answer);
                                 answer(false, Clan::ErrorKey(result.error));
                               }});
}

void ClanWarEnemyMatchmaking::FindEnemy(const ClanWarsCapturePoint& point, const Clan::Done& answer) {
  if (point.GetScoreOf(true) > 0) return Launch("", answer);
  ClanWarMultiplayerEvent* event = ClanWarsManager::Instance->LoadClanWarsMultiplayerEvent();
  int power = event->GetTotalPower(MatchDifficulties::NONE);
  Services::Get().backend.Ask(
      ClanWarsFindEnemyPlayers{power},
      {this, [event, power, answer](const BackendResult<ClanWarsFindEnemyPlayers::Answer>& result) {
         DateTime now = CurrentGame::ServerTime();
         MultiplayerRecords& game = CurrentGame::Multiplayer();
         game.ClearLastFights(event->GetName(), double(event->secondsToAttackSamePlayer), now);
         std::string enemy;
         for (const PlayerProfile& player : result.answer.players) {
           double away = game.CheckLastFight(event->GetName(), player.playerId, now).TotalSeconds();
           bool canAttack = away > double(event->secondsToAttackSamePlayer) &&
                            std::abs(player.power - power) <= float(power) * MAX_POWER_DELTA_PERCENT;
           Log::Info("[ClanWarEnemyMatchmaking] Enemy {0} Power: {1} CanAttack: {2} Seconds:{3}", player.playerId,
                     player.power, canAttack, away);
           if (canAttack && enemy.empty()) enemy = player.playerId;
         }
         Log::Info(enemy.empty() ? "[ClanWarEnemyMatchmaking] No enemy from other clan found!"
                                 : "[ClanWarEnemyMatchmaking] Enemy from other clan found!");
         Launch(enemy, answer);
       }});
}

void ClanWarEnemyMatchmaking::Launch(const std::string& enemy, const Clan::Done& answer) {
  if (answer.IsForgotten()) return;
  answer(true, "");
  OpponentWish wish;
  wish.eventId = ClanWarsManager::MULTIPLAYER_EVENT_CLANWARS_NAME;
  wish.difficulty = MatchDifficulties::NORMAL;
  wish.enemyUserId = enemy;
  wish.firstCandidate = true;
  SceneSignals::WantsOpponent.Raise(wish);
}

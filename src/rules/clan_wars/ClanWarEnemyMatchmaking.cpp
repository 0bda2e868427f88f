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
#include "rules/league/server/LeagueRequests.h"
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

std::string ClanWarEnemyMatchmaking::Choose(const MultiplayerEvent& event, const std::vector<PlayerProfile>& players,
                                            int power, int mostApart) {
  double rest = double(event.secondsToAttackSamePlayer);
  DateTime now = CurrentGame::ServerTime();
  MultiplayerRecords& game = CurrentGame::Multiplayer();
  game.ClearLastFights(event.GetName(), rest, now);
  std::vector<const PlayerProfile*> nearest;
  auto distance = [&](const PlayerProfile& player) { return std::abs(player.power - power); };
  for (const PlayerProfile& player : players) {
    double away = game.CheckLastFight(event.GetName(), player.playerId, now).TotalSeconds();
    bool canAttack = away > rest && distance(player) <= mostApart;
    Log::Info("[ClanWarEnemyMatchmaking] Enemy {0} Power: {1} CanAttack: {2} Seconds:{3}", player.playerId,
              player.power, canAttack, away);
    if (canAttack) nearest.push_back(&player);
  }
  if (nearest.empty()) return "";
  constexpr size_t ALIKE = 4;
  std::ranges::stable_sort(nearest, {}, [&](const PlayerProfile* player) { return distance(*player); });
  nearest.resize(std::min(nearest.size(), ALIKE));
  return (*std::ranges::min_element(nearest, {}, [&](auto* player) { return game.TurnOf(player->playerId); }))
      ->playerId;
}

void ClanWarEnemyMatchmaking::FindEnemy(const ClanWarsCapturePoint& point, const Clan::Done& answer) {
  int power = event_->GetTotalPower(MatchDifficulties::NONE);
  if (point.GetScoreOf(false) == 0) return FindAnybody(power, answer);
  Services::Get().backend.Ask(
      ClanWarsFindEnemyPlayers{power},
      {this, [this, power, answer](const BackendResult<ClanWarsFindEnemyPlayers::Answer>& result) {
         int mostApart = int(std::nearbyint(float(power) * MAX_POWER_DELTA_PERCENT));
         std::string enemy = Choose(*event_, result.answer.players, power, mostApart);
         Log::Info(enemy.empty() ? "[ClanWarEnemyMatchmaking] No enemy from other clan found!"
                                 : "[ClanWarEnemyMatchmaking] Enemy from other clan found!");
         enemy.empty() ? FindAnybody(power, answer) : Launch(enemy, answer);
       }});
}

void ClanWarEnemyMatchmaking::FindAnybody(int power, const Clan::Done& answer) {
  FindOpponents request{.power = power};
  if (Clan::HasClan())
    for (const ClanMember& mate : Clan::Current()->members) request.except.push_back(mate.playFabPlayerId);
  Services::Get().backend.Ask(
      request, {this, [this, power, answer](const BackendResult<FindOpponents::Answer>& result) {
                  Launch(Choose(*event_, result.answer.players, power, std::numeric_limits<int>::max()), answer);
                }});
}

void ClanWarEnemyMatchmaking::Launch(const std::string& enemy, const Clan::Done& answer) const {
  if (answer.IsForgotten()) return;
  answer(true, "");
  OpponentWish wish;
  wish.eventId = event_->GetName();
  wish.difficulty = MatchDifficulties::NORMAL;
  wish.enemyUserId = enemy;
  wish.firstCandidate = true;
  SceneSignals::WantsOpponent.Raise(wish);
}

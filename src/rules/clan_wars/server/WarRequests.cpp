/*
 * Answers the game's requests about clan wars by tying each request type to a handler. A handler
 * that changes a war loads it with the caller's place in it, asks ClanWarRules whether the deed is
 * allowed, changes its own copy, hands that to Keep and answers with the state of things
 * afterwards. Refusals are thrown, so a deed that is refused never reaches Keep. Tell looks the
 * war up again instead of taking the handler's copy, which is why Keep has to come first.
 */
#include "rules/clan_wars/server/WarRequests.h"

#include "rules/clan_wars/ClanWarsConfig.h"
#include "rules/clan_wars/server/ClanWarRules.h"
#include "rules/clan_wars/server/ClanWars.h"
#include "rules/league/server/LeagueRequests.h"
#include "services/backend/BackendServer.h"
#include "services/backend/RivalGrowth.h"

DESCRIBE(ClanWarAnswer) { FIELDS(state, war, previous, searchingSince, nextWar, nextOrder, prizes); }
DESCRIBE(GetClanWar) {}
DESCRIBE(StartClanWar) { FIELDS(requestId); }
DESCRIBE(CancelClanWar) {}
DESCRIBE(ClanWarsAttackStarted) { FIELDS(arenaIndex, requestId); }
DESCRIBE(ClanWarsPostAttackResult) { FIELDS(arenaIndex, points, requestId); }
DESCRIBE(ClanWarsPostAttackResult::Answer) { FIELDS(Score, WasClamped, now); }
DESCRIBE(ClanWarsGiveOrder) { FIELDS(targetIndex, orderType, requestId); }
DESCRIBE(ClanWarsFindEnemyPlayers) { FIELDS(playerPower, maxPowerDelta); }
DESCRIBE(ClanWarsFindEnemyPlayers::Answer) { FIELDS(players); }
DESCRIBE(ClanWarsGetMatchHistory) { FIELDS(count); }
DESCRIBE(ClanWarsGetMatchHistory::Answer) { FIELDS(wars); }

namespace {
// The same top as in WarLife's POINTS, so a person's win can bring no more than that of a member
// whom the server plays.
constexpr int MOST_POINTS_OF_A_FIGHT = 3;

// Throws, so the code after a failed check doesn't run and callers need no return of their own.
[[noreturn]] void Refuse(const std::string& why) { throw BackendFailure{BackendErrorCode::FunctionFailed, why}; }

std::string ClanOf(BackendCall& call) {
  std::string clan = ClanBook(call).ClanOf(call.playerId);
  if (clan.empty()) Refuse(WarRefusals::NO_CLAN);
  return clan;
}
void DemandOfficer(BackendCall& call, const char* refusal) {
  // Relies on the order of ClanRole: General and whatever ranks above it pass.
  if (ClanBook(call).RoleOf(call.playerId) < ClanRole::General) Refuse(refusal);
}

ClanWarAnswer Tell(BackendCall& call, ClanWars& wars) {
  ClanWarAnswer answer;
  std::string clan = ClanBook(call).ClanOf(call.playerId);
  DateTime now = call.server.Now();
  // Without a clan the state stays None and the war's fields stay unset; the prizes below belong
  // to the player and are told all the same.
  if (!clan.empty()) {
    auto war = wars.Running(clan);
    answer.searchingSince = wars.SearchingSince(clan);
    answer.nextWar = wars.NextWar(clan);
    for (auto& past : wars.Past(clan, 1)) answer.previous = ClanWarRules::SeenBy(past, clan, call.playerId, now);
    // The first that fits wins: a running war, then a search, then the last war. A clan that has
    // cancelled a search since its last war gets None instead of Ended, though previous is still
    // filled.
    answer.state = war ? now < ClanWarRules::FightsBegin(war->details) ? ClanWarState::InPreview : ClanWarState::InWar
                   : answer.searchingSince.IsSet()                     ? ClanWarState::Searching
                   : answer.previous && !wars.HasCancelledSearch(clan) ? ClanWarState::Ended
                                                                       : ClanWarState::None;
    if (war) {
      answer.nextOrder =
          ClanWarRules::NextOrderOf(war->details, ClanWarRules::TeamOf(war->details, clan), call.playerId);
      answer.war = ClanWarRules::SeenBy(war->details, clan, call.playerId, now);
    }
  }
  answer.prizes = InventoryItem::Of(call.data, call.playerId, InventoryItem::REWARD);
  return answer;
}
ClanWarAnswer Tell(BackendCall& call) {
  ClanWars wars(call);
  return Tell(call, wars);
}

// The caller's war, with him in it.
struct Fight {
  ClanWars wars;
  std::string clan;
  ClanWars::War war;
  Participant* me = nullptr;
  explicit Fight(BackendCall& call) : wars(call), clan(ClanOf(call)) {
    auto running = wars.Running(clan);
    if (!running) Refuse(WarRefusals::NO_WAR);
    // The war must lie in its final place before the search below, because me points into its
    // participants. For the same reason a copy of a Fight would still point into the first one's
    // war.
    war = std::move(*running);
    me = ClanWarRules::FindParticipant(war.details, call.playerId);
    // Being among the participants isn't enough: whoever fought for the other team and has since
    // changed to this clan is a spectator, too.
    if (!me || me->teamIndex != ClanWarRules::TeamOf(war.details, clan)) Refuse(WarRefusals::SPECTATOR);
  }
};

// Reading demands no clan, unlike the deeds below; a player without one is told None.
const BackendRow<GetClanWar> getWar([](BackendCall& call, const GetClanWar&) { return Tell(call); });

const BackendRow<StartClanWar> start([](BackendCall& call, const StartClanWar&) {
  std::string clan = ClanOf(call);
  DemandOfficer(call, WarRefusals::NOT_ALLOWED);
  ClanWars wars(call);
  if (wars.Running(clan)) Refuse(WarRefusals::AT_WAR);
  if (wars.SearchingSince(clan).IsSet()) Refuse(WarRefusals::SEARCHES);
  // An unset NextWar means that the clan may start at once.
  if (call.server.Now() < wars.NextWar(clan)) Refuse(WarRefusals::RESTS);
  wars.Search(clan);
  return Tell(call, wars);
});

const BackendRow<CancelClanWar> cancel([](BackendCall& call, const CancelClanWar&) {
  std::string clan = ClanOf(call);
  DemandOfficer(call, WarRefusals::NOT_ALLOWED);
  ClanWars wars(call);
  if (wars.Running(clan)) Refuse(WarRefusals::AT_WAR);
  wars.CancelSearch(clan);
  return Tell(call, wars);
});

const BackendRow<ClanWarsAttackStarted> attack([](BackendCall& call, const ClanWarsAttackStarted& request) {
  Fight fight(call);
  DateTime now = call.server.Now();
  std::string why = ClanWarRules::WhyNotAttack(fight.war.details, fight.me->teamIndex, request.arenaIndex, now);
  if (!why.empty()) Refuse(why);
  // Notes where he fights. The result is taken later only if IsInArena finds him there, so this
  // has to be kept before the answer goes out.
  ClanWarRules::EnterArena(fight.war.details, *fight.me, request.arenaIndex, now);
  fight.wars.Keep(fight.war);
  return Tell(call, fight.wars);
});

const BackendRow<ClanWarsPostAttackResult> post([](BackendCall& call, const ClanWarsPostAttackResult& request) {
  // Looked at before the war is loaded, so a place or a number of points that can't exist is
  // turned down whatever the state of the war.
  bool isPlace = request.arenaIndex >= 0 && request.arenaIndex < int(ClanWarPoint::All().size());
  if (request.points < 0 || request.points > MOST_POINTS_OF_A_FIGHT || !isPlace)
    throw BackendFailure{BackendErrorCode::InvalidRequest, "No fight ends like that"};
  Fight fight(call);
  if (!ClanWarRules::IsInArena(fight.war.details, *fight.me, request.arenaIndex))
    throw BackendFailure{BackendErrorCode::InvalidRequest, "He does not fight there"};
  ClanWarsPostAttackResult::Answer answer;
  answer.Score =
      ClanWarRules::EndAttack(fight.war.details, *fight.me, request.arenaIndex, request.points, call.server.Now());
  // Score is below 0 when the point moves towards team 1, hence the abs: 3 points that move it by
  // -1 were clamped, while a loss gives 0 < 0 and was not.
  answer.WasClamped = std::abs(answer.Score) < request.points;
  fight.wars.Keep(fight.war);
  answer.now = Tell(call, fight.wars);
  return answer;
});

const BackendRow<ClanWarsGiveOrder> order([](BackendCall& call, const ClanWarsGiveOrder& request) {
  Fight fight(call);
  ClanWarDetails& war = fight.war.details;
  int team = fight.me->teamIndex;
  // Taking back needs no role, so an officer who has lost his rank can still withdraw his own
  // order.
  if (request.orderType == ClanWarsGiveOrder::CANCEL) {
    ClanWarRules::CancelOrder(war, team, call.playerId);
  } else {
    DemandOfficer(call, WarRefusals::NO_OFFICER);
    const auto& places = ClanWarPoint::All();
    bool isPlace = request.targetIndex >= 0 && request.targetIndex < int(places.size());
    // isPlace guards the lookup: for team 1 a valid index is swapped for its mirror, and any other
    // index goes on to WhyNotOrder as it came.
    int place = isPlace && team == 1 ? places[size_t(request.targetIndex)].mirror : request.targetIndex;
    std::string why = ClanWarRules::WhyNotOrder(war, team, call.playerId, place, call.server.Now());
    if (!why.empty()) Refuse(why);
    ClanWarRules::GiveOrder(war, team, call.playerId, place, call.server.Now());
    // back() is meant to be the order just given, so this has to follow GiveOrder.
    fight.wars.TellOrder(war, team, war.extraData->teams[size_t(team)].orders.back());
  }
  fight.wars.Keep(fight.war);
  return Tell(call, fight.wars);
});

const BackendRow<ClanWarsFindEnemyPlayers> enemies([](BackendCall& call, const ClanWarsFindEnemyPlayers& request) {
  Fight fight(call);
  const auto& enemy = fight.war.details.extraData->teams[size_t(1 - fight.me->teamIndex)];
  ClanWarsFindEnemyPlayers::Answer answer;
  for (const ClanMember& member : ClanBook(call).MembersOf(enemy.teamId)) {
    if (member.power <= 0) continue;
    PlayerProfile& player = answer.players.emplace_back(ReadPlayerProfile(call, member.playFabPlayerId));
    // Has to come before the distances are measured, as a rival's power is converted here to the
    // measure that playerPower is compared with.
    if (player.isRival) player.power = RivalGrowth::TeamOfPower(player.power);
  }
  auto distance = [&](const PlayerProfile& player) { return std::abs(player.power - request.playerPower); };
  // The limit itself still counts: for a caller of 1000 and a delta of 100, 1100 stays and 1101
  // goes.
  std::erase_if(answer.players, [&](auto& player) { return distance(player) > request.maxPowerDelta; });
  LeaveOutLastMet(call, answer.players);
  // Stable, so players equally far away keep the order in which the clan's members were read.
  std::stable_sort(answer.players.begin(), answer.players.end(),
                   [&](auto& a, auto& b) { return distance(a) < distance(b); });
  return answer;
});

const BackendRow<ClanWarsGetMatchHistory> history([](BackendCall& call, const ClanWarsGetMatchHistory& request) {
  std::string clan = ClanOf(call);
  ClanWarsGetMatchHistory::Answer answer;
  // A count of -5 gives no wars and 50 gives 10. Past returns its list by value, so the loop may
  // go on after the ClanWars made here is gone.
  for (auto& war : ClanWars(call).Past(clan, std::clamp(request.count, 0, 10)))
    answer.wars.push_back(ClanWarRules::ToHistory(war, clan, call.playerId));
  return answer;
});
}  // namespace

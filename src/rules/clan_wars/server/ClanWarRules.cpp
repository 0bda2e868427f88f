/*
 * Works out a clan war on its stored record: who holds a place, which attacks and orders are
 * allowed, what a fight changes and what the end pays. Begin makes the record, EnterArena and
 * EndAttack move it on, and Finish fixes the points before WinnerOf, GainsOf, PrizeOf and
 * ToHistory are asked. Each place has one signed score, above zero for team 0 and below zero for
 * team 1. Places are stored in team 0's count, so whatever concerns team 1 goes through a place's
 * mirror. The WhyNot functions change nothing, and the functions that act do not repeat their
 * checks.
 */
#include "rules/clan_wars/server/ClanWarRules.h"

#include "engine/base/numbers.h"
#include "rules/clan_wars/ClanWarsConfig.h"
#include "rules/clan_wars/server/WarRequests.h"

namespace {
using Place = ClanWarDetails::WarArenaData;
// Upper bound of a place's heat, which Warm applies for each team separately.
constexpr float MAX_COMBAT_HEAT = 10;

const ClanWarsRemoteProperties& Config() { return ClanWarsRemoteProperties::Get(); }
bool IsPlace(int place) { return place >= 0 && place < int(ClanWarPoint::All().size()); }

// The place's settings as that team has them.
const ClanWarPoint& SettingsOf(int place, int team) {
  // Team 1 looks at the map from the other end, so its values for a place are those of the
  // mirrored one. The place's own base flag, reward and multiplier therefore differ by team.
  const ClanWarPoint& settings = ClanWarPoint::All()[size_t(place)];
  return team == 0 ? settings : ClanWarPoint::All()[size_t(settings.mirror)];
}

// Copies the clan as it is when the war begins. War points and orders are not set here and keep
// the defaults of the record.
ClanWarDetails::WarTeamData ToTeam(const ClanInfoData& clan) {
  ClanWarDetails::WarTeamData team;
  team.teamId = clan.teamId;
  team.teamName = clan.teamName;
  team.bannerBase64 = clan.bannerBase64;
  team.totalRank = clan.leaderboardRank;
  team.totalPrestige = clan.totalPrestige;
  team.memberCount = int(clan.members.size());
  team.xp = clan.xp;
  return team;
}

// Points that the present holder has gathered since the place last changed hands, and which are
// not yet in his team's warPoints. Held for 30 minutes at a multiplier of 2, a place gives 60. It
// is 0 when nobody holds the place or when lastStateChangeTicks is 0, as Finish leaves it. An
// "until" before the change counts as no time.
int EarnedAt(const Place& place, DateTime until) {
  int holder = ClanWarRules::HolderOf(place);
  if (holder < 0 || place.lastStateChangeTicks <= 0) return 0;
  double minutes = std::max(0.0, (until - place.lastStateChange()).TotalMinutes());
  return RoundToEven(minutes * double(holder == 0 ? place.multiplier1 : place.multiplier2));
}

// Heat falls evenly with time and stops at 0: 4 after 10 minutes at a rate of 0.1 a minute is 3. A
// "since" of 0 means that no time is noted, and the heat stays as it is.
float Cooled(float heat, int64_t since, DateTime now) {
  double minutes = since ? (now - DateTime(since, DateKind::Utc)).TotalMinutes() : 0;
  return float(std::max(0.0, double(heat) - minutes * Config().coolingRate));
}

// The old heat is cooled up to now before 1 is added, because the new time stamp wipes out the
// record of how long it has been cooling.
void Warm(float& heat, int64_t& since, DateTime now) {
  heat = std::min(MAX_COMBAT_HEAT, Cooled(heat, since, now) + 1);
  since = now.ticks;
}

constexpr int FIGHTING = 0, AT_REST = 1;  // states of attackers

// Finds the person's entry at this place, or adds one. The reference points into the vector, so it
// must not be kept across another call that may add an entry. In the stored record isYourTeam
// means "of team 0"; SeenBy turns it round for the other clan.
ClanWarDetails::WarAttackerEntry& EntryOf(Place& place, const Participant& who) {
  auto& all = place.attackers;
  auto entry = std::find_if(all.begin(), all.end(), [&](auto& attacker) { return attacker.id == who.id; });
  if (entry != all.end()) return *entry;
  auto& made = all.emplace_back();
  made.id = who.id;
  made.name = who.Name;
  made.isYourTeam = who.teamIndex == 0;
  return made;
}

// Equal scores keep the order they had, so the list does not jump about between two looks.
void SortBest(std::vector<ClanWarDetails::WarAttackerEntry>& attackers) {
  std::stable_sort(attackers.begin(), attackers.end(), [](auto& a, auto& b) { return a.score > b.score; });
}
}  // namespace

// The record starts with all places free and both clans at the same rules. The tier comes from the
// first clan's member count alone and holds for both teams, even where the second clan is of
// another size.
ClanWarDetails ClanWarRules::Begin(const ClanInfoData& first, const ClanInfoData& second, DateTime now) {
  ClanWarDetails war;
  war.isDetailed = true;
  auto& shared = war.extraData.emplace(ClanWarDetails::ExtraData());
  shared.warStartedAtInTicks = now.ticks;
  shared.endDateInTicks = war.timeLeftInTicks = (now + TimeSpan::Hours(Config().clanWarDurationInHours)).ticks;
  shared.tier = int(GetClanTier(int(first.members.size())));
  shared.maxXP = Config().maxXpPerPlayer;
  shared.maxFame = Config().maxFamePerPlayer;
  shared.teams = {ToTeam(first), ToTeam(second)};
  // The lists in the settings need an entry for each tier, as the tier is used as the index
  // without a check.
  auto ofTier = [&](const std::vector<int>& numbers) { return numbers[size_t(shared.tier)]; };
  // The order of the settings becomes the order of the arenas, so an index into one is good for
  // the other. Values ending in 1 are the place's own, those ending in 2 come from its mirror.
  for (int i = 0; i < int(ClanWarPoint::All().size()); ++i) {
    const ClanWarPoint &one = SettingsOf(i, 0), &two = SettingsOf(i, 1);
    Place place;
    place.multiplier1 = one.multiplier, place.multiplier2 = two.multiplier;
    place.deadZone1 = ofTier(one.deadzone), place.deadZone2 = ofTier(two.deadzone);
    place.clamp1 = ofTier(one.scoreClamp), place.clamp2 = ofTier(two.scoreClamp);
    place.fame1 = one.clanFameReward, place.fame2 = two.clanFameReward;
    shared.arenas.push_back(place);
  }
  // The war's general dead zone and clamp are taken from the first place, so the settings must
  // hold at least one.
  shared.deadZone = shared.arenas.front().deadZone1;
  shared.clamp = shared.maxPointsPerArena = shared.arenas.front().clamp1;
  war.participants.emplace();
  // Who may take part is fixed here. Nothing in these rules adds a participant later, so somebody
  // who joins the clan during the war is not found by FindParticipant.
  for (const ClanInfoData* clan : {&first, &second})
    for (const ClanMember& member : clan->members) {
      Participant one;
      one.id = member.playFabPlayerId;
      one.Name = member.name;
      one.teamIndex = clan == &first ? 0 : 1;
      war.participants->push_back(one);
    }
  return war;
}

// The preview is counted from the start of the war and is part of its whole duration: with 48
// hours of war and 12 of preview, 36 are left for fights.
DateTime ClanWarRules::FightsBegin(const ClanWarDetails& war) {
  return war.extraData->warStartedAt() + TimeSpan::Hours(Config().clanWarPreviewDurationInHours);
}
DateTime ClanWarRules::EndOf(const ClanWarDetails& war) { return war.extraData->endDate(); }

int ClanWarRules::TeamOf(const ClanWarDetails& war, const std::string& clan) {
  const auto& teams = war.extraData->teams;
  return teams[0].teamId == clan ? 0 : teams[1].teamId == clan ? 1 : -1;
}

// The pointer leads into the record's own list, so changes through it are changes of the war. It
// is good only as long as that list does not grow or move.
Participant* ClanWarRules::FindParticipant(ClanWarDetails& war, const std::string& player) {
  for (Participant& one : *war.participants)
    if (one.id == player) return &one;
  return nullptr;
}

int ClanWarRules::HolderOf(const Place& place) {
  // A lead has to reach the dead zone to count. With a dead zone of 3, a score of 2 is nobody's, 3
  // is team 0's and -3 is team 1's. The tests against 0 keep an untouched place free even if its
  // dead zone is 0.
  return place.score > 0 && place.score >= place.deadZone1    ? 0
         : place.score < 0 && -place.score >= place.deadZone2 ? 1
                                                              : -1;
}

bool ClanWarRules::HasWonAllOf(const Place& place, int team) {
  // Team 1's lead is the negative score, so its sign is turned before it is compared.
  return team == 0 ? place.score >= place.clamp1 : -place.score >= place.clamp2;
}

int ClanWarRules::PointsOf(const ClanWarDetails& war, int team, DateTime now) {
  // Points stand in two parts: warPoints holds what was booked when places changed hands or at
  // Finish, and each place still held adds what it has earned since. Time after the war's end
  // earns nothing.
  int points = war.extraData->teams[size_t(team)].warPoints;
  for (const Place& place : war.extraData->arenas)
    if (HolderOf(place) == team) points += EarnedAt(place, std::min(now, EndOf(war)));
  return points;
}

// ---- Fights

std::string ClanWarRules::WhyNotAttack(const ClanWarDetails& war, int team, int index, DateTime now) {
  // The index is checked before it is used below. It is in the stored count, so a caller who has
  // it from team 1's view must mirror it first.
  if (now >= EndOf(war) || !IsPlace(index)) return WarRefusals::NO_WAR;
  if (now < FightsBegin(war)) return WarRefusals::IN_PREVIEW;
  const auto& places = war.extraData->arenas;
  const Place& place = places[size_t(index)];
  // Each team has its own waiting time at a place, so an attack by one does not hold up the other.
  if (now.ticks < (team == 0 ? place.nextAttackTicks : place.nextAttackTicks2)) return WarRefusals::TOO_SOON;
  if (HasWonAllOf(place, team)) return WarRefusals::MOST_POINTS;
  // One's own base can be attacked from the start, which gives a team its first foothold. A place
  // already held may be fought for again to strengthen it, up to the clamp.
  if (SettingsOf(index, team).isBase || HolderOf(place) == team) return "";
  // Any other place needs a held neighbour. Neighbours are read from the place itself and not from
  // its mirror, since they are compared with the stored arenas.
  for (int neighbour : ClanWarPoint::All()[size_t(index)].neighbours)
    if (HolderOf(places[size_t(neighbour)]) == team) return "";
  return WarRefusals::OUT_OF_REACH;
}

void ClanWarRules::StartAttack(ClanWarDetails& war, int team, int index, DateTime now) {
  Place& place = war.extraData->arenas[size_t(index)];
  (team == 0 ? place.nextAttackTicks : place.nextAttackTicks2) =
      (now + TimeSpan::Minutes(Config().attackCooldownMins)).ticks;
}

// The wait for the team begins already when the fight does, and the entry marks the person as
// fighting until EndAttack sets it to rest.
void ClanWarRules::EnterArena(ClanWarDetails& war, const Participant& who, int index, DateTime now) {
  StartAttack(war, who.teamIndex, index, now);
  EntryOf(war.extraData->arenas[size_t(index)], who).state = FIGHTING;
}

bool ClanWarRules::IsInArena(const ClanWarDetails& war, const Participant& who, int index) {
  const auto& all = war.extraData->arenas[size_t(index)].attackers;
  return std::any_of(all.begin(), all.end(),
                     [&](auto& attacker) { return attacker.id == who.id && attacker.state == FIGHTING; });
}

int ClanWarRules::EndAttack(ClanWarDetails& war, Participant& who, int index, int points, DateTime now) {
  int team = who.teamIndex;
  // The wait starts anew at the end of the fight, so the team's next attack here is counted from
  // the result and not from the entry.
  StartAttack(war, team, index, now);
  Place& place = war.extraData->arenas[size_t(index)];
  Warm(team == 0 ? place.heat1 : place.heat2, team == 0 ? place.heatTime1InTicks : place.heatTime2InTicks, now);
  // Holder and earnings depend on the score, so they must be taken before it changes. Read
  // afterwards, they would belong to the new holder.
  int before = place.score, holder = HolderOf(place), earned = EarnedAt(place, now);
  // A team can push the score up to its clamp and no further: at 8 with a clamp of 10, 3 points
  // lead to 10. The inner max and min keep a score that is already past the clamp from being
  // pulled back by its own team's fight.
  place.score = team == 0 ? std::min(place.score + points, std::max(place.score, place.clamp1))
                          : std::max(place.score - points, std::min(place.score, -place.clamp2));
  // When the holder changes, also to nobody, the old one's earnings are booked and the clock
  // starts again. Example: team 0 holds at 3 with a dead zone of 3 for 20 minutes at multiplier 1;
  // team 1 wins 2 points, the score is 1, and team 0 gets 20 points for good. If the holder stays,
  // the clock must run on, or his time so far would be lost.
  if (HolderOf(place) != holder) {
    if (holder >= 0) war.extraData->teams[size_t(holder)].warPoints += earned;
    place.lastStateChangeTicks = now.ticks;
  }
  war.extraData->lastEventEpoch = place.lastEventSeen = now.ticks;

  auto& entry = EntryOf(place, who);
  entry.state = AT_REST;
  // The person is credited with the full points of the fight, even where the clamp let the place's
  // score move by less.
  entry.score += points;
  ++entry.attackCount;
  ++who.AttackCount;
  who.WarPoints += points;
  who.NextAttack = (now + TimeSpan::Minutes(Config().participantNextAttack)).ticks;
  // A fight without points counts as an attack but brings no XP, fame or tokens. XP rises by 1 for
  // a fight, whether it brought 1 point or 3, and each kind of gain has its own limit for the war.
  if (points > 0) {
    const ClanWarPoint& settings = SettingsOf(index, team);
    who.warXP = std::min(who.warXP + 1, Config().maxXpPerPlayer);
    who.warFame = std::min(who.warFame + settings.clanFameReward, Config().maxFamePerPlayer);
    // Gold tokens go to Reward3, silver to Reward2 and whatever else the place offers to Reward1.
    // The same number picks the limit from MaxReward.
    int* tokens[] = {&who.Reward1, &who.Reward2, &who.Reward3};
    int kind = settings.reward.type == ResourceTypes::TOKEN_MULTIPLAYER_GOLD     ? 2
               : settings.reward.type == ResourceTypes::TOKEN_MULTIPLAYER_SILVER ? 1
                                                                                 : 0;
    *tokens[kind] = std::min(*tokens[kind] + settings.reward.quantity, Config().MaxReward(kind));
  }
  // The change is signed as the score is: a gain of team 1 is negative, and 0 means that the clamp
  // left no room.
  return place.score - before;
}

// ---- Orders

std::string ClanWarRules::WhyNotOrder(const ClanWarDetails& war, int team, const std::string& player, int index,
                                      DateTime now) {
  // The preview is no obstacle here, unlike for attacks, so orders can be given before the fights
  // begin.
  if (now >= EndOf(war) || !IsPlace(index)) return WarRefusals::NO_WAR;
  const auto& orders = war.extraData->teams[size_t(team)].orders;
  // Cancelled orders have an orderType of 0 and block neither the place nor, further down, the
  // number of orders. They still count for the waiting time of whoever gave them.
  if (std::any_of(orders.begin(), orders.end(),
                  [&](auto& order) { return order.orderType && order.targetIndex == index; }))
    return WarRefusals::HAS_ORDERS;
  if (now < NextOrderOf(war, team, player)) return WarRefusals::ORDERED_LATELY;
  int given = int(std::count_if(orders.begin(), orders.end(), [](auto& order) { return order.orderType != 0; }));
  return given >= Config().maxNumberOfOrders ? WarRefusals::MOST_ORDERS : "";
}

void ClanWarRules::GiveOrder(ClanWarDetails& war, int team, const std::string& player, int index, DateTime now) {
  auto& orders = war.extraData->teams[size_t(team)].orders;
  // A player has one order at most, so the new one takes the place of his last, cancelled or not.
  std::erase_if(orders, [&](auto& order) { return order.playerId == player; });
  orders.push_back({player, ClanWarsGiveOrder::ATTACK, index, "", now, now.ticks});
}

// It stays in the record, so that he gives no new one at once.
void ClanWarRules::CancelOrder(ClanWarDetails& war, int team, const std::string& player) {
  for (auto& order : war.extraData->teams[size_t(team)].orders)
    if (order.playerId == player) order.orderType = ClanWarsGiveOrder::CANCEL;
}

DateTime ClanWarRules::NextOrderOf(const ClanWarDetails& war, int team, const std::string& player) {
  for (auto& order : war.extraData->teams[size_t(team)].orders)
    if (order.playerId == player)
      return DateTime(order.timeInTicks, DateKind::Utc) + TimeSpan::Minutes(Config().clanWarsOrderCooldown);
  // Whoever has no order in the record gets an unset time, which does not make him wait.
  return {};
}

// ---- The end

void ClanWarRules::Finish(ClanWarDetails& war) {
  // Both sums are worked out before either is written, since PointsOf adds to the warPoints that
  // are replaced below.
  int points[] = {PointsOf(war, 0, EndOf(war)), PointsOf(war, 1, EndOf(war))};
  for (int team : {0, 1}) war.extraData->teams[size_t(team)].warPoints = points[team];
  // With the time at 0, EarnedAt gives nothing more, so PointsOf answers the same after Finish as
  // it did at the end. The scores stay, and with them who held what.
  for (Place& place : war.extraData->arenas) place.lastStateChangeTicks = 0;  // they have been paid
}

// Looks at booked points only. Before Finish, those of the places still held would be missing.
int ClanWarRules::WinnerOf(const ClanWarDetails& war) {
  int lead = war.extraData->teams[0].warPoints - war.extraData->teams[1].warPoints;
  return lead > 0 ? 0 : lead < 0 ? 1 : -1;
}

ClanWarRules::Gains ClanWarRules::GainsOf(const ClanWarDetails& war, int team) {
  Gains gains;
  for (const Participant& who : *war.participants)
    if (who.teamIndex == team) gains.xp += who.warXP, gains.fame += who.warFame;
  // The sums of the fights alone are kept before the end of the war adds its share.
  gains.battles = gains.xp;
  gains.fameOfBattles = gains.fame;
  int winner = WinnerOf(war);
  gains.xp += winner == team ? Config().xpForWin : winner < 0 ? Config().xpForDraw : Config().xpForLoss;
  // The bonus is a factor on fame for the winner only, and fractions are dropped: 7 at 1.5 gives
  // 10. XP instead gets a fixed amount for a win, a draw or a loss.
  if (winner == team) gains.fame = int(float(gains.fame) * Config().victoryBonus);
  return gains;
}

ClanRankEntryPoints ClanWarRules::PrizeOf(const ClanWarDetails& war, const Participant& who) {
  int winner = WinnerOf(war);
  float part = winner == who.teamIndex ? 1 : winner < 0 ? Config().rewardWhenDraw : Config().rewardWhenLoss;
  // Parts are rounded up, so a loser who has won a token keeps at least one while his part is
  // above 0: 3 at 0.5 gives 2. War points are handed over whole.
  auto partOf = [&](int amount) { return int(std::ceil(float(amount) * part)); };
  return {who.WarPoints, partOf(who.Reward1), partOf(who.Reward2), partOf(who.Reward3)};
}

// ---- Who looks

ClanWarDetails ClanWarRules::SeenBy(ClanWarDetails war, const std::string& clan, const std::string& player,
                                    DateTime now) {
  // The war comes in by value, so all that follows changes the caller's view and not the stored
  // record. The clan must be one of the two: the team is used as an index at once.
  int team = TeamOf(war, clan);
  auto& shared = *war.extraData;
  shared.ownerTeamId = clan;
  war.yourScore = shared.teams[size_t(team)].warPoints;
  war.enemyScore = shared.teams[size_t(1 - team)].warPoints;
  for (Place& place : shared.arenas) {
    // Entries of those who are in a fight are left out until the result is in.
    std::erase_if(place.attackers, [](auto& attacker) { return attacker.state == FIGHTING; });
    // The stored flag means team 0. For a viewer of team 0 it stays as it is, for one of team 1
    // true and false change places.
    for (auto& attacker : place.attackers) attacker.isYourTeam = attacker.isYourTeam == (team == 0);
    SortBest(place.attackers);
    place.heat1 = Cooled(place.heat1, place.heatTime1InTicks, now);
    place.heat2 = Cooled(place.heat2, place.heatTime2InTicks, now);
  }
  // The enemy's orders are not shown to the viewer. Of his own clan's, those that are cancelled go
  // as well; they are kept in the record for the waiting time alone.
  shared.teams[size_t(1 - team)].orders.clear();
  auto& orders = shared.teams[size_t(team)].orders;
  std::erase_if(orders, [](auto& order) { return order.orderType == ClanWarsGiveOrder::CANCEL; });
  if (team == 1)  // they are given from one's own base
    for (auto& order : orders) order.targetIndex = ClanWarPoint::All()[size_t(order.targetIndex)].mirror;
  for (const Participant& who : *war.participants) {
    // XP and fame are summed over the whole clan, while the lines after the test for the player
    // fill in his own share.
    if (who.teamIndex == team) war.xp += who.warXP, war.fame += who.warFame;
    if (who.id != player) continue;
    war.isParticipant = who.teamIndex == team;
    shared.yourXP = who.warXP;
    shared.yourFame = who.warFame;
    war.reward1 = who.Reward1, war.reward2 = who.Reward2, war.reward3 = who.Reward3;
  }
  return war;
}

// Meant for a war that Finish has closed, since gains and prize ask for the winner. As in SeenBy,
// the clan must be one of the two.
ClanWarHistory ClanWarRules::ToHistory(const ClanWarDetails& war, const std::string& clan, const std::string& player) {
  ClanWarHistory history;
  int team = TeamOf(war, clan);
  history.teams = war.extraData->teams;
  for (auto& side : history.teams) side.orders.clear();
  Gains gains = GainsOf(war, team);
  history.xp = gains.xp;
  history.fame = gains.fame;
  history.xpOfBattles = gains.battles;
  history.fameOfBattles = gains.fameOfBattles;
  history.maxXP = Config().maxXpPerPlayer * ClanInfoData::MAX_MEMBERS;
  history.maxFame = Config().maxFamePerPlayer * ClanInfoData::MAX_MEMBERS;
  history.startDateInTicks = war.extraData->warStartedAtInTicks;
  history.timeInTicks = war.extraData->endDateInTicks;
  // The team is compared too: somebody who fought for the other clan in this war and looks at it
  // from this one gets no share of his own here.
  for (const Participant& who : *war.participants)
    if (who.id == player && who.teamIndex == team)
      history.yourXP = who.warXP, history.yourFame = who.warFame, history.yourPrize = PrizeOf(war, who);
  // Participants of both teams are listed, including those who never attacked, with their totals
  // over all places.
  for (const Participant& who : *war.participants)
    history.attackers.push_back({who.id, who.Name, who.WarPoints, who.AttackCount, 1, who.teamIndex == team, 0});
  SortBest(history.attackers);
  return history;
}

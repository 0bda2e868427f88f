/*
 * Plays the members whom no person plays. Plan works out from seeds alone when they attack within
 * a span of time; LiveThrough runs these attacks in order of time, and Fight picks a goal, may
 * give an order and settles the result. Each fight changes the war that the next one looks at, so
 * spans must follow one another without gap or overlap.
 */
#include "rules/clan_wars/server/WarLife.h"

#include "engine/base/random.h"
#include "rules/clan_wars/ClanWarsConfig.h"
#include "rules/clan_wars/server/ClanWarRules.h"

namespace {
constexpr float ORDERED = 8;  // times as attractive as without an order
constexpr float GIVES_ORDER = 0.5f;
constexpr float WINS = 0.3f;  // the attacker's advantage, as a logit
// 2 stands twice, so a win brings it twice as often as 1 or 3.
constexpr int POINTS[] = {1, 2, 2, 3};

uint32_t SeedOf(const std::string& player, int64_t war) {
  uint64_t hash = 1469598103934665603u ^ uint64_t(war);
  for (char c : player) hash = (hash ^ uint8_t(c)) * 1099511628211u;
  return uint32_t(hash ^ (hash >> 32));
}

// Most attacks come at the peak.
double Triangular(Random& chance, double length, double peak) {
  // Turns an even draw into a time: with length 100 and peak 50, a draw of 0.125 gives sqrt(625) =
  // 25, and 0.5 gives the peak itself.
  double at = double(chance.Value()), turn = peak / length;
  return at < turn ? std::sqrt(at * length * peak) : length - std::sqrt((1 - at) * length * (length - peak));
}
}  // namespace

std::vector<WarLife::Attack> WarLife::Plan(DateTime from, DateTime until) const {
  const auto& numbers = ClanWarsRemoteProperties::Get();
  DateTime start = ClanWarRules::FightsBegin(war_), end = ClanWarRules::EndOf(war_);
  double minutes = (end - start).TotalMinutes();
  std::vector<Attack> plan;
  if (until <= start || from >= end) return plan;
  for (size_t who = 0; who < war_.participants->size(); ++who) {
    const std::string& id = (*war_.participants)[who].id;
    if (std::find(persons_.begin(), persons_.end(), id) != persons_.end()) continue;
    Random chance(SeedOf(id, war_.extraData->warStartedAtInTicks));
    for (int visits = chance.Chance(1 / 3.0f) ? 2 : 3; visits > 0; --visits) {
      double at = Triangular(chance, minutes, minutes * double(numbers.mostAttacksAt));
      int attacks = int(std::lround(chance.Range(1.0f, 3.0f)));
      for (int i = 0; i < attacks; ++i, at += numbers.participantNextAttack) {
        Attack attack{(start + TimeSpan::Minutes(at)).ticks, who, chance.Next()};
        // Checked after chance.Next(), so an attack outside the span still uses up its draw and
        // the later ones stay the same. The span leaves out its start and holds its end, so
        // adjoining spans take no attack twice.
        if (attack.ticks > from.ticks && attack.ticks <= until.ticks && attack.ticks < end.ticks)
          plan.push_back(attack);
      }
    }
  }
  // Equal times go by participant, as std::sort promises no order among equals.
  std::sort(plan.begin(), plan.end(),
            [](const Attack& a, const Attack& b) { return std::tie(a.ticks, a.who) < std::tie(b.ticks, b.who); });
  return plan;
}

int WarLife::LiveThrough(DateTime from, DateTime until) {
  auto plan = Plan(from, until);
  for (const Attack& attack : plan) Fight(attack);
  return int(plan.size());
}

int WarLife::ChooseGoal(int team, DateTime now, Random& chance) const {
  const auto& places = war_.extraData->arenas;
  std::vector<float> weights(places.size());
  float sum = 0;
  for (size_t i = 0; i < places.size(); ++i) {
    if (!ClanWarRules::WhyNotAttack(war_, team, int(i), now).empty()) continue;
    const auto& place = places[i];
    float gain = team == 0 ? place.multiplier1 : place.multiplier2;
    int own = team == 0 ? place.score : -place.score, dead = team == 0 ? place.deadZone1 : place.deadZone2;
    // With gain 1 and dead 3, a score of 0 weighs 1/5 and a score of 2 weighs 1/3; at 3 it drops
    // to 0.3/3 = 0.1.
    float weight = own < dead ? gain / float(dead - own + 2) : 0.3f * gain / float(own - dead + 3);
    for (auto& order : war_.extraData->teams[size_t(team)].orders)
      if (order.orderType && order.targetIndex == int(i)) weight *= ORDERED;
    sum += weights[i] = weight;
  }
  float drawn = chance.Value() * sum;
  // Places that can't be attacked weigh 0 and are passed over, even by a draw of 0.
  for (size_t i = 0; i < weights.size(); ++i)
    if (weights[i] > 0 && (drawn -= weights[i]) <= 0) return int(i);
  return -1;
}

void WarLife::Fight(const Attack& attack) {
  Random chance(attack.seed);
  DateTime now(attack.ticks, DateKind::Utc);
  Participant& who = (*war_.participants)[attack.who];
  int team = who.teamIndex;
  bool leads = ClanWarRules::PointsOf(war_, team, now) > ClanWarRules::PointsOf(war_, 1 - team, now);
  if (leads && chance.Chance(ClanWarsRemoteProperties::Get().leaderLeavesOut)) return;
  int goal = ChooseGoal(team, now, chance);
  if (goal < 0) return;
  if (std::count(officers_.begin(), officers_.end(), who.id) > 0 && chance.Chance(GIVES_ORDER) &&
      ClanWarRules::WhyNotOrder(war_, team, who.id, goal, now).empty())
    ClanWarRules::GiveOrder(war_, team, who.id, goal, now);
  // At equal strength the attacker wins with about 0.57; if team 0 leads by 0.3, its attacks win
  // with about 0.65 and those of team 1 with 0.5.
  bool won = chance.Chance(float(1 / (1 + std::exp(-double(WINS) - (team == 0 ? lead_ : -lead_)))));
  ClanWarRules::EndAttack(war_, who, goal, won ? POINTS[chance.Range(0, 4)] : 0, now);
}

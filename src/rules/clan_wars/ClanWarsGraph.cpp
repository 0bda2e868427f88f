/*
 * Works out how the war's map looks to the player's team. The graph makes one place for each row
 * of the table, and Initialize fills it from the server's arena data: score, times, and the
 * options of both teams, from which the owner follows. Reach, refusals and running war points are
 * then derived from that state, so they mean something only after Initialize.
 */
#include "rules/clan_wars/ClanWarsGraph.h"

#include "data/player/CurrentGame.h"
#include "rules/clan_wars/server/WarRequests.h"

namespace {
// A tier beyond the list takes its last number: with three numbers, tier 3 gets the third, and so
// does CANT_PLAY with its 999. An empty list gives 0.
int OfTier(const std::vector<int>& numbers, int tier) {
  return numbers.empty() ? 0 : numbers[size_t(std::clamp(tier, 0, int(numbers.size()) - 1))];
}
}  // namespace

int ClanWarsCapturePoint::GetDeadZone(ClanTier tier) const { return OfTier(settings_.deadzone, int(tier)); }
int ClanWarsCapturePoint::GetScoreClamp(ClanTier tier) const { return OfTier(settings_.scoreClamp, int(tier)); }

MatchDifficulties ClanWarsCapturePoint::GetDifficulty(float difficulty) {
  const auto& numbers = ClanWarsRemoteProperties::Get();
  // The limits belong to the harder side: with 0.2 and 0.8, a difficulty of 0.2 is HARD and 0.8 is
  // EPIC.
  return difficulty < numbers.maxNormalDifficulty ? MatchDifficulties::NORMAL
         : difficulty < numbers.maxHardDifficulty ? MatchDifficulties::HARD
                                                  : MatchDifficulties::EPIC;
}

ClanWarsCapturePoint::TeamCapturePointOptions ClanWarsCapturePoint::SetTeamOptions(const ClanWarPoint& source,
                                                                                   bool isBase) const {
  TeamCapturePointOptions options;
  // For the second team the source is the mirror, so this becomes the mirror's index. The owner
  // stays NONE until SetOwner.
  options.combatIndex = source.index;
  options.multiplier = source.multiplier;
  options.difficulty = source.difficulty;
  options.deadZone = OfTier(source.deadzone, clanWarTier_);
  options.scoreClamp = OfTier(source.scoreClamp, clanWarTier_);
  options.isBase = isBase;
  options.reward = source.reward;
  options.classRestrictions = source.fighterClassRestrictions;
  options.clanFameReward = source.clanFameReward;
  return options;
}

void ClanWarsCapturePoint::Initialize(ClanWarsGraph& graph, const ClanWarDetails::WarArenaData& arena,
                                      bool myTeamIsTeam1, int tier) {
  graph_ = &graph;
  isTeam1_ = myTeamIsTeam1;
  clanWarTier_ = tier;
  Score = arena.score;
  ConqueredDate = arena.lastStateChange();
  PlayerNextAttackTeam1 = isTeam1_ ? arena.nextAttackTicks : 0;
  PlayerNextAttackTeam2 = isTeam1_ ? 0 : arena.nextAttackTicks2;
  AttackersRanking = arena.attackers;
  heat1 = arena.heat1;
  heat2 = arena.heat2;
  // The mirror has to name a place of the graph, as the result is used unchecked. Its settings are
  // there from construction on, so the order in which places are initialized doesn't matter.
  const ClanWarPoint& mirror = graph.GetCapturePoint(settings_.mirror)->settings_;
  const ClanWarPoint& mine = isTeam1_ ? settings_ : mirror;
  MyTeamOptions = SetTeamOptions(mine, mine.isBase);
  EnemyTeamOptions = SetTeamOptions(isTeam1_ ? mirror : settings_, false);
  // Comes last, because it compares the score with the dead zones set just above.
  SetOwner();
}

// One signed number serves both sides: at a Score of -30 the first team has 0 and the second 30,
// whichever of them is the player's.
int ClanWarsCapturePoint::GetScoreOf(bool mine) const { return std::max(0, mine == isTeam1_ ? Score : -Score); }

void ClanWarsCapturePoint::SetOwner() {
  int mine = GetScoreOf(true), theirs = GetScoreOf(false);
  // The test for more than 0 keeps an untouched place without owner even where the dead zone is 0.
  Owner = mine > 0 && mine >= MyTeamOptions.deadZone          ? CapturePointOwner::MYTEAM
          : theirs > 0 && theirs >= EnemyTeamOptions.deadZone ? CapturePointOwner::ENEMY
                                                              : CapturePointOwner::NONE;
  MyTeamOptions.owner = EnemyTeamOptions.owner = Owner;
}

DateTime ClanWarsCapturePoint::GetNextAttack() const {
  return DateTime(isTeam1_ ? PlayerNextAttackTeam1 : PlayerNextAttackTeam2, DateKind::Utc);
}

float ClanWarsCapturePoint::GetScore(float sampleTime, DateTime serverTime) const {
  constexpr double MOST_DAYS = 10;
  // Nobody's place brings nothing, nor does one whose last change of state lies ten days or more
  // back.
  if (Owner == CapturePointOwner::NONE || ConqueredDate.AddDays(MOST_DAYS) <= serverTime) return 0;
  double seconds = std::max(0.0, (serverTime - ConqueredDate).TotalSeconds());
  // The multiplier counts per sample: 90 seconds at a sample time of 60 and a multiplier of 2 make
  // 3 points.
  return float(seconds / double(sampleTime)) *
         (Owner == CapturePointOwner::ENEMY ? EnemyTeamOptions : MyTeamOptions).multiplier;
}

bool ClanWarsCapturePoint::CanCombat() const {
  std::string error;
  return CanCombatWithErrors(error);
}

// What is told last outweighs the rest.
bool ClanWarsCapturePoint::CanCombatWithErrors(std::string& error) const {
  error.clear();
  // The own base can be attacked even when it is lost, so a team that holds nothing still has a
  // way in.
  bool isReachable = MyTeamOptions.isBase || Owner == CapturePointOwner::MYTEAM;
  for (int neighbour : settings_.neighbours) {
    // Before Initialize there is no graph, and neighbours then open no way.
    const ClanWarsCapturePoint* point = graph_ ? graph_->GetCapturePoint(neighbour) : nullptr;
    isReachable |= point && point->Owner == CapturePointOwner::MYTEAM;
  }
  if (!isReachable) error = WarRefusals::OUT_OF_REACH;
  if (HasWonAll()) error = WarRefusals::MOST_POINTS;
  if (CurrentGame::ServerTime() < GetNextAttack()) error = WarRefusals::TOO_SOON;
  return error.empty();
}

void ClanWarsCapturePoint::SetupUserLatestScore(int score) {
  userLatestScoreWindow_ = userLatestScoreMap_ = score;
  latestScoreTimeStamp_ = CurrentGame::ServerTime();
}

int ClanWarsCapturePoint::GetLatestScoreAndConsume(float limit, bool consumeFromMap, bool consumeFromWindow) {
  // With neither flag this is a mere look at the map's number, whatever its age.
  if (!consumeFromMap && !consumeFromWindow) return userLatestScoreMap_;
  if ((CurrentGame::ServerTime() - latestScoreTimeStamp_).TotalSeconds() > double(limit)) return 0;
  // Map and window each have a copy, so reading one leaves the other to be told. With both flags
  // the map's alone is cleared.
  return std::exchange(consumeFromMap ? userLatestScoreMap_ : userLatestScoreWindow_, 0);
}

ClanWarsGraph::ClanWarsGraph() {
  // Each place keeps a reference to its row, which lives as long as the program. Rows have to
  // stand in the order of their index, since GetCapturePoint looks up by position.
  for (const ClanWarPoint& point : ClanWarPoint::All())
    clanWarsCapturePoints.push_back(std::make_unique<ClanWarsCapturePoint>(point));
}

void ClanWarsGraph::Initialize(ClanWarsData& data, bool myTeamIsTeam1) {
  for (auto& point : clanWarsCapturePoints)
    if (const auto* arena = data.GetArenaData(point->GetGraphIndex()))
      point->Initialize(*this, *arena, myTeamIsTeam1, data.GetCurrentWarTier());
}

ClanWarsCapturePoint* ClanWarsGraph::GetCapturePoint(int index) const {
  return index >= 0 && index < CapturePointsCount() ? clanWarsCapturePoints[size_t(index)].get() : nullptr;
}

ClanWarsCapturePoint* ClanWarsGraph::GetCapturePointSeenAt(int combatIndex) const {
  // The index is set by Initialize and is 0 everywhere before that.
  for (auto& point : clanWarsCapturePoints)
    if (point->MyTeamOptions.combatIndex == combatIndex) return point.get();
  return nullptr;
}

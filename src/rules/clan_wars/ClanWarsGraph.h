#pragma once
#include "data/enums/MatchDifficulties.h"
#include "engine/base/event.h"
#include "rules/clan_wars/ClanWarsConfig.h"
#include "rules/matches/definitions/FighterClassRestrictionsSV.h"

class ClanWarsGraph;
class ScenarioTrapPreset;

ENUM(CapturePointOwner, int32_t, NONE, MYTEAM, ENEMY)

// One place of the war's map. The first team sees it with its own settings, the second with those of its mirror, and
// each counts the places from its own base: combatIndex is where the team sees it.
class ClanWarsCapturePoint : public Mortal {
 public:
  static constexpr double SECONDS_TO_DISCARD_LATEST_SCORE_FEEDBACK = 600;

  struct TeamCapturePointOptions {
    CapturePointOwner owner = CapturePointOwner::NONE;
    int combatIndex = 0;
    float multiplier = 1;  // war points a minute
    float difficulty = 0;
    int deadZone = 0;    // from that score on the team holds it
    int scoreClamp = 0;  // the highest
    bool isBase = false;
    QevResourcesCollection reward;
    std::vector<FighterClassRestrictionsSV> classRestrictions;
    int clanFameReward = 0;
  };

  explicit ClanWarsCapturePoint(const ClanWarPoint& settings) : settings_(settings) {}
  Event<ClanWarsCapturePoint&> OnStateChange;

  CapturePointOwner Owner = CapturePointOwner::NONE;
  int Score = 0;  // above 0 towards the first team
  DateTime ConqueredDate;
  TeamCapturePointOptions MyTeamOptions, EnemyTeamOptions;
  int64_t PlayerNextAttackTeam1 = 0, PlayerNextAttackTeam2 = 0;    // ticks
  std::vector<ClanWarDetails::WarAttackerEntry> AttackersRanking;  // the best first
  float heat1 = 0, heat2 = 0;                                      // of the fights by each team, now

  void Initialize(ClanWarsGraph& graph, const ClanWarDetails::WarArenaData& arena, bool myTeamIsTeam1, int tier);
  void ForceRefresh() { OnStateChange.Raise(*this); }

  // War points that the holder has got from it since he took it.
  float GetScore(float sampleTime, DateTime serverTime) const;
  int GetScoreOf(bool mine) const;                                                 // of that side, from 0 to its clamp
  bool HasWonAll() const { return GetScoreOf(true) >= MyTeamOptions.scoreClamp; }  // the player's own team
  DateTime GetNextAttack() const;                                                  // of the player's own team
  // Whether the map allows an attack now; the error is a text's key.
  bool CanCombat() const;
  bool CanCombat(std::string& error) const { return CanCombatWithErrors(error); }
  bool CanCombatWithErrors(std::string& error) const;

  int GetGraphIndex() const { return settings_.index; }
  int GetMirroredGraphIndex() const { return settings_.mirror; }
  int GetDeadZone(ClanTier tier) const;
  int GetScoreClamp(ClanTier tier) const;
  float GetScoreMultiplier() const { return settings_.multiplier; }
  const std::vector<int>& GetNeighbours() const { return settings_.neighbours; }
  const ClanWarPoint& GetSettings() const { return settings_; }
  static MatchDifficulties GetDifficulty(float difficulty);

  // What the player's last fight here has moved, told once to the map and once to the point's window.
  void SetupUserLatestScore(int score);
  int GetLatestScoreAndConsume(float ignoreAfterThisTimeInSeconds, bool consumeFromMap, bool consumeFromWindow);

 private:
  TeamCapturePointOptions SetTeamOptions(const ClanWarPoint& source, bool isBase) const;
  void SetOwner();
  const ClanWarPoint& settings_;
  ClanWarsGraph* graph_ = nullptr;
  bool isTeam1_ = true;
  int clanWarTier_ = 0;
  int userLatestScoreWindow_ = 0, userLatestScoreMap_ = 0;
  DateTime latestScoreTimeStamp_;
};

// All places of the war, by their graph index.
class ClanWarsGraph {
 public:
  ClanWarsGraph();
  std::vector<std::unique_ptr<ClanWarsCapturePoint>> clanWarsCapturePoints;
  void Initialize(ClanWarsData& data, bool myTeamIsTeam1);
  ClanWarsCapturePoint* GetCapturePoint(int index) const;              // none outside
  ClanWarsCapturePoint* GetCapturePointSeenAt(int combatIndex) const;  // as the player's team counts
  int CapturePointsCount() const { return int(clanWarsCapturePoints.size()); }
};

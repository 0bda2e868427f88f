#pragma once
#include "combat/AbstractFighter.h"
#include "combat/ScenarioTrapPreset.h"
#include "data/matches/MatchResult.h"
#include "matches/CombatTimeController.h"
#include "matches/states/CombatStates.h"

class BaseMatch;
class SkillPointsManager;
class SkillsAIDirector;
class SkillsManager;
class SoftOrderSystem;
class TurnsManager;
struct FighterClassRestrictionsSV;

// Why a combat scene is left.
ENUM(EXIT_REASON, int, SURRENDER_BEFORE_BATTLE, SURRENDER_DURING_BATTLE, TIME_OUT, CONNECTION_LOST, MATCH_ENDED,
     FIND_NEXT, REPLAY_EXIT, ERROR, EXIT, CHAINED_MATCH_GIVE_UP, CHAINED_MATCH_NEXT_COMBAT, MATCH_ENDED_BACK_TO_MAP)

// The director of one combat scene: it takes a snapshot, brings the fighters in, runs the states of the match, answers
// everybody's questions about the fighters, and leaves the scene.
class CombatManager : public Component {
 public:
  using Fighters = std::vector<AbstractFighter*>;
  static inline Ref<CombatManager> Instance;

  std::string playerTag = "Player";
  std::string enemyTag = "Enemy";
  ::AUTO_MODE autoMode = ::AUTO_MODE::DEFINED_BY_STATE;
  float defaultTimeScale = 1;
  float placeFighterSecurityMargin = 5;
  std::string mainMusic;
  static inline std::string localUserId;  // whoever plays on this device
  std::string healthStat = "HealthStat";
  DESCRIBED_CLASS(CombatManager)

  // Of the match being played.
  std::shared_ptr<::MatchSnapshot> MatchSnapshot;
  BaseMatch* Match = nullptr;
  std::shared_ptr<MatchResult> ReplayMatchResult;  // set for a replay
  std::shared_ptr<MatchResult> MatchResults;       // once it has ended
  std::vector<MatchResult::RoundResult> RoundResults;
  int RoundIndex = 0;
  bool IsRoundRetry = false;

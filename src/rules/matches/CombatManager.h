#pragma once
#include "data/matches/MatchResult.h"
#include "rules/fight/Arena.h"
#include "rules/fight/ScenarioTrapPreset.h"
#include "rules/matches/CombatStats.h"
#include "rules/matches/CombatTimeController.h"
#include "rules/matches/states/CombatStates.h"

class BaseMatch;
class MultiplayerEvent;
class SkillPointsManager;
class SkillsAIDirector;
struct FighterClassRestrictionsSV;
struct MatchResultSummary;

// Why a combat scene is left.
ENUM(EXIT_REASON, int, SURRENDER_BEFORE_BATTLE, SURRENDER_DURING_BATTLE, TIME_OUT, CONNECTION_LOST, MATCH_ENDED,
     FIND_NEXT, REPLAY_EXIT, ERROR, EXIT, CHAINED_MATCH_GIVE_UP, CHAINED_MATCH_NEXT_COMBAT, MATCH_ENDED_BACK_TO_MAP)

// The director of one combat scene: it takes a snapshot, brings the fighters into the arena, runs the states of the
// match, and leaves the scene.
class CombatManager : public Component {
 public:
  using Fighters = ::Arena::Fighters;
  static inline Ref<CombatManager> Instance;

  std::string playerTag = "Player";
  std::string enemyTag = "Enemy";
  ::AUTO_MODE autoMode = ::AUTO_MODE::DEFINED_BY_STATE;
  float defaultTimeScale = 1;
  float placeFighterSecurityMargin = 5;
  std::string mainMusic;
  std::string musicForDefensiveConfig;    // while the player places those who defend his city
  static inline std::string localUserId;  // whoever plays on this device
  std::string healthStat = "HealthStat";
  DESCRIBED_CLASS(CombatManager)

  ::Arena Arena;  // what the fight itself knows

  // Of the match being played.
  BaseMatch* Match = nullptr;
  std::shared_ptr<MatchResult> ReplayMatchResult;  // set for a replay
  std::shared_ptr<MatchResult> MatchResults;       // once it has ended
  std::vector<MatchResult::RoundResult> RoundResults;
  CombatStats Stats;
  bool IsRoundRetry = false;
  bool ExploreMode = false;
  std::vector<std::shared_ptr<FighterClassRestrictionsSV>> ClassRestrictions;  // on the player's team
  std::map<std::string, int> deadAttackerFighters;                             // with the round of their death
  std::map<std::string, int> deadDefenderFighters;

  // Of the scene.
  Ref<::CombatTimeController> CombatTimeController;
  Ref<FSM> Fsm;
  Ref<SkillsAIDirector> skillsAIDirector;
  Ref<SkillPointsManager> skillPointsManagerPlayer, skillPointsManagerEnemy;

  CombatStates::IntroState introState;
  CombatStates::IdleState idleState;
  CombatStates::PlaceFighterState placeFighterState;
  CombatStates::LastDeathState lastDeathState;
  CombatStates::ShowingResultsState showingResultsState;
  CombatStates::CombatState combatState;
  CombatStates::ShowingChestState showingChestState;
  CombatStates::NextRoundState nextRoundState;
  CombatStates::SelectPowerUpState selectPowerUpState;

  static Event<CombatManager&> OnCombatStarted;
  static Event<CombatManager&> OnAllEnemiesInitialized;
  Event<CombatManager&> OnPreparingCombat;  // the placement is in the snapshot, nothing is drawn yet
  Event<bool, bool> OnRoundEnded;           // game over, surrender: the round's result is made now
  Event<int> OnNewRound;                    // its enemies are written into the snapshot now
  Event<bool, bool> OnMatchEnded;           // the match's result is made and applied now
  Event<> OnShowingChest;
  Event<> OnShowingMultiChests;  // several to choose from
  Event<EXIT_REASON> OnExit;
  Event<> OnDefenceRefused;         // the server does not have it: the player may try again
  Event<bool> OnAutoModeModified;   // the computer uses the player's skills as well
  Event<bool> OnSkillPointsNeeded;  // for the coming fight; true when only the player's side starts anew

  // To explore: the player looks around before the match is paid for.
  void Initialize(std::shared_ptr<::MatchSnapshot> match, bool exploreMode = false);
  void InitializeForReplay(std::shared_ptr<MatchResult> result);
  bool CanStartCombat() const { return !instantiatingPlayerFighter_; }
  void StartCombat();
  void StartReplay();
  void Surrender();
  void GoToShowingChest() { Fsm->ChangeState(&showingChestState); }  // the results have been read
  void SetSeeds(uint32_t seed);
  void Exit(EXIT_REASON reason);  // once
  // Whoever leads through the scenes: why, and whether back to where the player came from instead of the city.
  static inline std::function<void(EXIT_REASON reason, bool toLastScene)> Leave;
  // Into another match; false where there is no way.
  static inline std::function<bool(MultiplayerEvent& event, MatchDifficulties difficulty)> FindNextEnemy;
  static inline std::function<bool(const MatchResultSummary& summary)> TakeRevenge;
  // Whoever keeps the defence that was placed; answers whether the server has it.
  static inline std::function<void(::MatchSnapshot& match, std::function<void(bool)> answer)> KeepDefence;
  void ExitAndFindNextMultiplayerEnemy();
  void ExitAndRevengeThisCombat(const MatchResultSummary& summary);
  // Those who stand in the arena defend the player's city from now on. Without the server they stay there.
  void UploadDefensiveConfigurationAndExit();

  void ToggleAutoMode(bool on);
  void SwitchAutoMode() { ToggleAutoMode(!autoModeOn_); }
  bool IsAutoModeEnabled() const { return autoModeOn_; }
  void SetControlMode(const Fighters& fighters);
  void TogglePause(bool pause);

  Fighters GetFighters(bool isPlayer, const AbstractFighter* excludeFighter, bool ignoreConditions,
                       bool includeBanners) const {
    return Arena.GetFighters(isPlayer, excludeFighter, ignoreConditions, includeBanners);
  }
  Fighters GetFighters(bool isPlayer) const { return Arena.GetFighters(isPlayer); }
  Fighters GetFighters(bool isPlayer, FighterTypes type) const;
  const Fighters& GetFighters() const { return Arena.GetFighters(); }
  AbstractFighter* GetFighter(const std::string& id, bool includeDeadFighters) const {
    return Arena.GetFighter(id, includeDeadFighters);
  }
  void BuryTheDead();  // they sink, and are still found by their ids
  bool IsFighterDead(const std::string& id, bool isAttacker) const;

  bool IsInCombat() const { return Arena.IsInCombat(); }
  bool IsIn(const FSM::FSMState& state) const { return Fsm && Fsm->GetCurrentState() == &state; }
  bool PlayerIsAttacker() const;
  bool IsReplayAvailable() const { return ReplayMatchResult != nullptr; }
  bool ThereAreMoreRounds(bool offset) const;
  int GetCombatPower() const;
  float GetTeamNormalizeLife(bool isPlayer) const;
  FighterClassRestrictionsSV* GetFighterClassRestriction(FighterTypes type) const;
  float GetReferenceHealth() const;  // of the match's loot level; traps deal shares of it

  // Bringing fighters in.
  void AddPlayerFighterManually(const FighterData& data, vec3 position, quat orientation, bool isPlayer,
                                std::function<void(AbstractFighter&)> added, bool celebration);
  void RemoveFighterFromTempList(const std::string& id);
  AbstractFighter* InstantiateAndInitializeFighter(const FighterData& data, vec3 position, quat orientation,
                                                   float scale, bool isAttacker, float lifeProgress,
                                                   bool clampMaxHealth);
  Routine FightersInitializationForNewRound(bool createNewEnemies);

 protected:
  void OnCreate() override;
  void OnDestroy() override;

 private:
  Routine FightersInitialization();
  // Those of one side in this round, in the order of the snapshot.
  void InitializeFighters(const MatchPlayerInfo& side, bool isLocal);
  void AddToArena(AbstractFighter& fighter);
  void AddSkillRules();
  void StartSkillsAI();
  bool IsConfiguringDefence() const;
  bool instantiatingPlayerFighter_ = false;
  bool autoModeOn_ = false;
  bool isLeaving_ = false;
};

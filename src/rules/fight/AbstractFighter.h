/*
 * Holds what a fighter is and what it is doing: its template settings, its fifteen states, the
 * components beside it and the events it raises. The set-up calls must come first, because the
 * component references and the state machine are empty until then. After that the turn order
 * drives it through the ITurnTarget overrides, while attacks and hits travel as AttackResult and
 * Hit. The ChangeState calls pass what the next state needs, and IsIn tells which one is current.
 * Some questions are answered from caches that const methods refresh.
 */
#pragma once
#include "data/gladiators/FighterData.h"
#include "engine/base/curve.h"
#include "rules/fight/AnimationNotifier.h"
#include "rules/fight/AttackResult.h"
#include "rules/fight/AutoMode.h"
#include "rules/fight/CombatFeedback.h"
#include "rules/fight/FighterRotationMovement.h"
#include "rules/fight/ITurnTarget.h"
#include "rules/fight/LifeModule.h"
#include "rules/fight/QevGrid.h"
#include "rules/fight/conditions/FighterConditions.h"
#include "rules/fight/states/DeathState.h"
#include "rules/fight/states/EndStepState.h"
#include "rules/fight/states/ExecuteManualAction.h"
#include "rules/fight/states/FightingState.h"
#include "rules/fight/states/FleeState.h"
#include "rules/fight/states/GroundedState.h"
#include "rules/fight/states/MovingState.h"
#include "rules/fight/states/PushedState.h"
#include "rules/fight/states/SelectingTarget.h"
#include "rules/fight/states/SimpleStates.h"
#include "rules/fight/stats/FighterStats.h"

class ActionController;
class ActiveSkillSO;
class Arena;
class NewFighterAI;
class PassiveSkillSO;
class SkillScriptableObject;

// One fighter on the arena: a gladiator of either side, a hero, or a banner. It lives in a state machine of fifteen
// states; the kinds differ only in what the successes of an attack mean.
class AbstractFighter : public Component, public ITurnTarget {
 public:
  enum class DIE_ANIMATIONS { Front, Back, Ground, Wall, Spikes, Pushed, Cliff };
  enum class HIT_ANIMATIONS { Front, Back, Pushed, Ground, MoveThrough, Pulled, Dodge };
  enum class IDLE_ANIMATIONS { Normal, Stunned, Blind, Ground, WaitingExecutionWinner, WaitingExecutionLooser, Win };
  enum class MOVE_ANIMATIONS { Normal, MoveThrough, DodgeLeft, DodgeRight, DodgeBack };
  // None lies below zero, which leaves 0 and up for real deaths. Any value but None blocks the
  // snap to a position.
  enum class MEMORABLE_DEATHS { None = -1, FromCounter = 0 };
  struct CombatStatistics {
    int attacksDone = 0;
    int attacksFromFightersReceived = 0;
  };
  static constexpr const char* seedID = "AbstractFighter";
  // Ties the list of active skills to the animator's slots. Raising it needs matching "Skill"
  // states in the animator, as clips are put in by that name and number.
  static constexpr int MAX_ACTIVE_SKILLS = 4;
  static constexpr float SNAP_OFFSET_WHEN_WALL_BORDER = 3.5f;

  AbstractFighter();
  ~AbstractFighter() override;

  // From the fighter's template.
  FighterTypes type = FighterTypes::SWORD_SHIELD;
  // OnLateFrame reads it as a share of the way still left in each frame, and an empty curve as an
  // immediate jump.
  Curve pushCurve;  // seconds of a push to the share of its way; must reach 1
  Curve pushWithDodgeCurve;
  // The template's skills come first; AddSkill appends others behind them and skips those already
  // listed.
  std::vector<AssetRef<PassiveSkillSO>> passiveSkills;
  // Only the first four have a slot of their own. Reordering the list after the set-up would part
  // skills from their clips, which are assigned once by index.
  std::vector<AssetRef<ActiveSkillSO>> activeSkills;  // by animator slot
  bool resetAttackerAttackPointsWhenBlock = false;
  std::string hitAnimatorParameter = "hit";
  std::string animationSelectorParameter = "animationSelection";
  std::string animationSelectionIdleParamater = "animationSelectionIdle";
  std::string animationSelectorDeathParameter = "animationSelectionDeath";
  std::string animationMemorableDeathParameter = "memorableDeath";
  // Must be set before the set-up, which then takes the whole object as the head. Ignore also
  // leaves banners out when it looks for enemies that are after a fighter.
  bool m_isBanner = false;

  // The states are held by value, so each fighter has its own and whatever they store isn't
  // shared. The machine refers to them by address.
  FighterStates::IdleState idleState;
  FighterStates::FightingState fightingState;
  FighterStates::MovingState movingState;
  FighterStates::DeathState deathState;
  FighterStates::SowingResultsState showingResultsState;
  FighterStates::StunnedState stunnedState;
  FighterStates::SelectingTarget selectingTarget;
  FighterStates::EndStepState endStepState;
  FighterStates::PushedState pushedState;
  FighterStates::FleeState fleeState;
  FighterStates::ExecuteManualAction executeManualAction;
  FighterStates::GroundedState groundedState;
  FighterStates::DissapearingState dissapearingState;
  FighterStates::IntroState introState;
  FighterStates::SurrenderState surrenderState;

  // Beside it on its object, found when the state machine is built.
  Ref<LifeModule> MyLifeModule;
  // Questions about clips allow for a missing animator and answer no. The entrance, the taunt and
  // the skill clips use it unchecked.
  Ref<Animator> MyAnimator;
  Ref<FighterRotationMovement> FighterMovementRotation;
  Ref<NewFighterAI> MyAI;
  // Null until ManualAwake has run; IsIn then answers false, but a change of state can't be asked
  // for yet.
  Ref<FSM> Fsm;
  Ref<::AnimationNotifier> AnimationNotifier;
  // Shared with the stats component on the object, so a change made through either is seen by
  // both.
  std::shared_ptr<FighterStats> MyStats;
  // Without it the object's name serves as both name and id, and Initialize loads no stored skills
  // or life progress.
  std::shared_ptr<FighterData> Data;  // none for fighters of the scene
  // Plain pointers to components beside the fighter, which it doesn't own. The gaze and the shadow
  // may be missing and are checked before use.
  FighterFeedback* Fx = nullptr;
  FighterGaze* MyIk = nullptr;
  FighterShadow* Shadow = nullptr;
  CombatStatistics MyCombatStatistics;
  // Bound to this very fighter, which has to outlive it.
  FighterConditions Conditions{*this};
  Ref<QevGrid> MyGrid;
  Ref<Arena> MyArena;

  bool m_canAttackAllies = false;  // confused
  bool AvoidTraps = false;         // jumping or passing through
  bool DidSomethingOnLastTurnStep = false;
  // Counted from 1 for each side, and 0 as long as Initialize hasn't run.
  int AddedIndex = 0;
  bool TargetOfSkillLock = false;
  int Kills = 0;
  // This one marks the fighter who carries out the finishing blow, the next one the fighter who
  // suffers it.
  MEMORABLE_DEATHS MemorableDeathExecuter = MEMORABLE_DEATHS::None;
  MEMORABLE_DEATHS MemorableDeathReceiver = MEMORABLE_DEATHS::None;
  // Measured at the end of Initialize, with equipment already on, so later changes to the stats
  // don't show in it.
  int InitialPower = 0;
  // The goal of the snap. It starts as the snapped position of the set-up and changes when a new
  // snap is accepted.
  vec3 desiredFixedPosition{0};
  std::vector<Ref<AbstractFighter>> otherFightersDoingActions;  // fleeing from this fighter's attack
  bool runAttackFlag = false;                                   // the next hit follows a run

  Event<AbstractFighter*, AttackTypes, float> OnAttackReceived;  // by whom, how, damage
  ValueEvent<AttackResultPtr> OnAttack, OnPreAttack, OnCounterReceived;
  ValueEvent<int, AbstractFighter&> OnSuccesesCalculated;
  Event<AbstractFighter&> OnClickedUp, OnClickedDown;
  Event<ConditionController&, int> OnConditionAdded, OnConditionRemoved;
  Event<const DamageConditionEntry&, bool> OnConditionMiss;
  Event<> OnAttackAbsorved, TrapDodged;
  Event<bool, AbstractFighter&> OnMovementEnded;  // enemies in range
  Event<ActionController*> MovementStarted;
  static Event<AbstractFighter&> OnKilled;
  static Event<AbstractFighter&> OnEquip;               // its weapons add their conditions and skills
  static Event<AbstractFighter&, bool> OnSkillStarted;  // by whom, with immediate effect

  // Set-up.
  void ManualAwake();
  // The object needs its tag beforehand, since the side is read from it for the counter. The last
  // two arguments have an effect only when Data is set.
  virtual void Initialize(QevGrid& grid, float lifeProgress, bool clampMaxHealth);
  void InitializeAsBanner(QevGrid& grid);
  void AddSkill(SkillScriptableObject& skill, bool passive);
  void SetAutoMode(AUTO_MODE mode);
  int GetActiveSkillIndex(const ActiveSkillSO& skill) const;

  // Its steps.
  void DoStartStepActions(bool interrupted) override;
  void EndStep() override;
  void InterruptStep(ITurnTarget* who, const std::string& reason) override;
  Object* GetGameObject() const override { return object; }
  // The side hangs on the tag alone. Changing the tag in the middle of a fight would also change
  // who counts as an enemy in GetEnemiesInRange and Ignore.
  bool IsPlayer() const override { return object->tag == "Player"; }
  bool IsMyTurn() const override;
  // Answers for stun only: a turn given up through SkipNextTurn doesn't show here. CanAttackTo and
  // Ignore go by this answer.
  bool SkipMyTurn() const override { return Conditions.IsConditionActive(DamageTypes::STUN); }
  bool SkipMyTurn(bool shouldIncrement) override;
  float GetInitiative() const override { return GetStatValue(StatType::INITIATIVE); }
  bool ReadyToStartStep() const override;
  // Goes by the tag of the current clip and not by idleState, so the two can disagree while a clip
  // is still playing out.
  bool IsIdle() const override { return IsInIdleAnimation(); }
  // Before the life module is found a fighter counts as not dead.
  bool IsDead() const override { return MyLifeModule && MyLifeModule->IsDead(); }
  bool IsWaitingForPlayer() const override;
  const Mortal& AsMortal() const override { return *this; }
  // Only leaves a note for later; the step that is running isn't touched.
  void SkipNextTurn() { skipMyTurnVolatil_ = true; }
  void SetDelayWhenStepStarts(float delay) { startStepDelayVolatil_ = delay; }
  int GetConsumableStatPoints(StatType stat) const;
  int ModifyConsumableStatPoints(StatType stat, int quantity);  // halved while crippled
  // Written as a change by minus what is left, so it follows whatever rules
  // ModifyConsumableStatPoints applies.
  void ResetConsumableStatPoints(StatType stat) { ModifyConsumableStatPoints(stat, -GetConsumableStatPoints(stat)); }

  // Skills.
  bool InterruptAndExecuteSkill(SkillScriptableObject& skill, ActionController& action, bool duplicated);
  bool IsExecutingASkill() const { return IsIn(executeManualAction); }
  bool IsHeld() const;  // by somebody's skill or in a finishing blow, which alone move him
  bool CanBeInterrupted() const;
  bool IsReadyToExecuteSkill() const;
  // The clip turns the body by its curve "turn"; where the fighter faces is the rules' own.
  void SkillToggleRootMotionRotation(bool on);
  void SkillToggleRootMotion(bool on);

  // Questions.
  float GetStatValue(StatType stat) const;
  // Level 0 means that there are no stats.
  int GetFighterLevel() const { return MyStats ? MyStats->GetLevel() : 0; }
  QevGrid::Fighters GetEnemiesInRange(bool includeBanners) const;
  bool CanAttackTo(const AbstractFighter& target) const;
  HexCoord GetPoint() const;
  // Reads the position directly, without the cache and without the check for death, so unlike
  // GetPoint() it gives a real cell for a dead fighter too.
  HexCoord GetPoint(vec3 offset) const { return QevGrid::GetPoint(object->Position() + offset); }
  // The reference leads into the cache, and its contents change once the fighter has moved and is
  // asked again. Copy it to keep the old neighbours.
  const std::array<HexCoord, 6>& GetNeighbours() const;
  vec3 GetHeadPoint(bool local) const;
  // Gives the fighter's own object when no head was found.
  Object* GetHead() const { return head_ ? head_.Get() : object; }
  Object* GetHips() const;
  std::string GetFighterName() const;
  std::string GetFighterId() const { return Data ? Data->id : object->name; }
  bool HasData() const { return Data != nullptr; }
  bool IsGrounded() const;
  IDLE_ANIMATIONS GetIdleAnimation(bool ignoreGrounded) const;
  bool IsInIdleAnimation() const;
  bool Ignore() const;
  float GetEnemyMissionPower() const;
  bool DodgeTrap() const { return dodgeTrap_ > 0; }
  // A count and not a switch, so that several sources can overlap: on, on, off leaves 1 and the
  // fighter still dodges. An off too many stays at 0 and can't cancel a later on.
  void SetDodgeTrap(bool on) { dodgeTrap_ = std::max(0, dodgeTrap_ + (on ? 1 : -1)); }
  int DodgeTrapCountStack() const { return dodgeTrap_; }
  AbstractFighter* GetSelectedEnemy() const { return selectedEnemy_; }
  void SetSelectedEnemy(AbstractFighter* enemy);
  // Compares addresses, so it must be given this fighter's own state; the same state of another
  // fighter never matches.
  bool IsIn(const FSM::FSMState& state) const { return Fsm && Fsm->GetCurrentState() == &state; }

  // Attacks: what a number of successes means. Kinds fill their rows in, then call the base.
  virtual void CheckDefenseResultTable(AttackResult& result);
  virtual void CheckAttackResultTable(AttackResult& result);
  float CalculateDamage(const AbstractFighter& attacker, AttackTypes type, bool isCritic,
                        float customDamageMultiplier) const;
  bool IsBack(const AbstractFighter& attacker) const;
  HexCoord GetBack() const;
  void RegisterDefenseMultiplierForType(FighterTypes type, float quantity);
  float GetDefenseMultiplierByType(FighterTypes type) const;

  // Damage.
  struct Hit {
    // The defaults describe a plain hit from the front with no attacker and no damage, so a caller
    // fills in only what differs.
    AbstractFighter* attacker = nullptr;
    AttackTypes type = AttackTypes::NORMAL;
    float damage = 0;
    bool isCritic = false;
    bool playHitAnimation = true;
    HIT_ANIMATIONS hitAnimation = HIT_ANIMATIONS::Front;
    DamageTypes damageType = DamageTypes::NONE;
    // Not owned by the hit, so the entry must live at least as long as the hit is in use.
    const DamageConditionEntry* condition = nullptr;  // in place of the attacker's own
  };
  void ApplyDamage(const Hit& hit);
  void ApplyTrapDamage(float damage, const DamageConditionEntry* condition, bool backDamage, AttackTypes type,
                       CellTypes cellType);
  void ModifyDamageMultiplier(float multiplier);
  float DamageMultiplier() const { return currentDamageMultiplier_; }
  HIT_ANIMATIONS GetHitAnimation(const AttackResult& result) const;
  HIT_ANIMATIONS GetHitAnimation(const AbstractFighter& target, AttackTypes type, int pushedCells) const;
  bool IsConditionActive(DamageTypes type) const { return Conditions.IsConditionActive(type); }

  // Body and clips.
  void ToggleSnapToDesiredPosition(bool on, vec3 newDesiredPosition = vec3(0));
  // Also tells whether a request was accepted. It stays true after the fighter has arrived, until
  // the snap is turned off.
  bool IsSnapping() const { return snapToDesiredFixedPosition_; }
  void ArenaEnterAnimation(std::function<void()> callback, bool doTaunt);
  void AddedToArenaCelebration();
  void MarkForMemorableDeath(bool attacker);
  void OnPointerDownDelegate();
  void OnPointerUpDelegate();

  // Changes of state.
  void ChangeStateToIdle();
  void ChangeStateToPush(AttackResultPtr result, float pushAngle = 0);
  // For a push whose end cell is already known. The angle has no default here, which keeps the two
  // forms apart.
  void ChangeStateToPush(AttackResultPtr result, HexCoord targetCell, float pushAngle, bool avoidRotation);
  // Passes no point, while the form below hands a chosen one to the same state.
  void ChangeStateSelectingTarget() { Fsm->ChangeState(&selectingTarget); }
  void ChangeStateSelectingTarget(HexCoord selectedPoint);
  void ChangeStateToFlee(AttackResultPtr result);
  // Goes straight to the machine without asking whether the fighter is dead, which only
  // ChangeStateToIdle does.
  void ChangeStatusToGround() { Fsm->ChangeState(&groundedState); }
  void ChangeStatusToMoving(HexCoord point, bool force);
  void ToDissapearState(bool inmediate);
  void ChangeStatusToIntro() { Fsm->ChangeState(&introState); }
  void ChangeStatusToSurrender() { Fsm->ChangeState(&surrenderState); }
  void ToShowingResults(bool win, vec3 position, quat rotation);
  void ResetForNextRound();

  DESCRIBED_CLASS(AbstractFighter)

 protected:
  void OnLateFrame() override;

 private:
  void HandleOnKill(Object* who);
  void LoadAndConfigureSkillsAnimations();
  void BeginStep(bool interrupted);
  Routine SelectTargetAfter(float delay);
  void PlayHit(HIT_ANIMATIONS clip, AttackTypes type);
  // Tries what the hit brings along; whether some condition stuck.
  bool TryConditions(const Hit& hit);

  Ref<Object> head_;
  // Looked up at the first question and kept, hence mutable. A failed search is repeated at the
  // next call.
  mutable Ref<Object> hips_;
  Ref<AbstractFighter> selectedEnemy_;
  // Never below 0; above 0 the fighter dodges traps.
  int dodgeTrap_ = 0;
  std::map<StatType, int> consumableStatPoints_;
  std::map<FighterTypes, float> defenseMultipliersByType_;
  // Starts at 1, which leaves damage as it is.
  float currentDamageMultiplier_ = 1;
  bool skipMyTurnVolatil_ = false;
  float startStepDelayVolatil_ = 0;
  int skippedTurns_ = 0;
  // Either flag makes the figure follow the clip's "turn" curve, but only the second one below
  // also moves the object.
  bool applyRootMotionRotation_ = false;
  bool applyRootMotion_ = false;
  bool snapToDesiredFixedPosition_ = false;
  // Seconds since the snap was last accepted; the place on pushCurve.
  float snapCurveEvaluationtime_ = 0;
  // Starts at a position that no fighter stands on, so the first GetPoint is sure to fill the
  // cache. The three cached values are only right together and must be updated together.
  mutable vec3 cachedPosition_{std::numeric_limits<float>::max()};
  mutable HexCoord cachedPoint_;
  mutable std::array<HexCoord, 6> cachedNeighbourghs_;
};

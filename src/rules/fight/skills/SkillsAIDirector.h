/*
 * Declares the clockwork that spaces out the computer's skills. Three kinds of counters work
 * together: a timer for each side, a count for each trigger and side, and one count that both
 * sides share. A launch through RunSkillsEvaluation refills the shared count and, unless the timer
 * caused it, the trigger's count; a launch by the timer winds up that side's timer instead.
 */
#pragma once
#include "rules/fight/AttackResult.h"
#include "rules/fight/skills/SkillsAIEvaluator.h"

class Arena;
class ITurnTarget;

// Tells the two evaluators when to look: at moments of the fight and every so many steps. Counts between the uses keep
// the computer from spending everything at once; a side in trouble waits less.
class SkillsAIDirector : public Component {
 public:
  using Trigger = SkillAIEvaluationTrigger;
  // Halves the first wait of a fight; later ones are scaled by the side's remaining life.
  static constexpr float INITIAL_TIMER_MULTIPLIER = 0.5f;
  // Each purpose draws from a stream of its own name, so draws for one timer do not use up those
  // of the other.
  static constexpr const char* AI_DIRECTOR_SEED_ID = "SkillAIDirector";
  static constexpr const char* SEED_ID_ATTACKER_TIMER = "SkillsDirectorAttackerTimer";
  static constexpr const char* SEED_ID_DEFENDER_TIMER = "SkillsDirectorDefenderTimer";

  struct Timer {
    int timerLengthMin = 10;  // steps
    int timerLengthMax = 10;
    int Counter = 0;  // steps left
    std::string seedId;
    void Initialize(std::string stream, int lengthMin, int lengthMax);
    void Reset(float multiplier);
    // Takes effect at the next Evaluate; a value below 1 makes the timer due at once.
    void Force(int newCounterValue) { Counter = newCounterValue; }
    void DecreaseCounter(int delta) { Counter -= delta; }
    bool Evaluate() const { return Counter < 1; }
  };
  int timerLengthMin = 10;
  int timerLengthMax = 10;
  // Bounds for the number of times a trigger has to occur before it leads to a look, before
  // scaling by life.
  int minTicksForTriggers = 2;
  int maxTicksForTriggers = 8;
  int ticksBetweenEvaluations = 2;
  // For fights without a definition; 0 leaves a side to its player.
  float skillsAIDifficultyForPlayer = 0;
  float skillsAIDifficultyForEnemy = 1;
  DESCRIBED_CLASS(SkillsAIDirector)

  Ref<SkillsAIEvaluator> attackerEvaluator, defenderEvaluator;
  Timer attackerTimer, defenderTimer;
  // Goes down with each call of RunSkillsEvaluation, for either side, and may fall below zero;
  // looks pass when it is 0 or less.
  int ticksBetweenEvaluationsCounter = 0;

  void Enter(Arena& arena);
  void Initialize(float difficultyForAttacker, float difficultyForDefender, bool playerIsAttacker);
  void AutoModeModified(bool on);
  void StopAllAndReset();
  bool RunSkillsEvaluation(SkillsAIEvaluator& evaluator, Trigger trigger, AbstractFighter* triggerTarget);
  void TimerSkillsEvaluation();
  void ForceAllSkillEvaluations(SkillsAIEvaluator& evaluator);
  float GetTicksMultiplierBasedOnGameProgress(bool isPlayer) const;
  // Not a mere getter: it draws and stores a count if the trigger has none yet.
  int GetTicksForNextEvaluation(Trigger trigger, bool isPlayer);
  int SetTicksForNextEvaluation(Trigger trigger, bool isPlayer);
  int DecreaseTicks(Trigger trigger, bool isPlayer);
  const std::map<Trigger, int>& GetTriggerDates(bool isPlayer) const { return ticks_[isPlayer]; }

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  SkillsAIEvaluator& Of(bool isPlayer) const;
  Timer& TimerOf(const SkillsAIEvaluator& evaluator);
  void Listen(AbstractFighter& fighter, bool on);
  void StepStarts(ITurnTarget* who);
  void StepEnds(ITurnTarget* who);
  Routine AtEndOfFrame(bool isPlayer, Trigger trigger);
  AttackResultPtr PreAttack(AttackResultPtr result);
  void MovementStarted(ActionController* action);
  void MovementEnded(bool enemiesInRange, AbstractFighter& who);
  void FighterKilled(Object* who);
  Routine ThinkAgain(bool isPlayer);
  void EvaluateWithTimer(SkillsAIEvaluator& evaluator);

  Ref<Arena> MyArena;
  // Indexed by the evaluator's IsPlayer, where false is 0 and true is 1.
  std::map<Trigger, int> ticks_[2];  // enemy, player
  bool playerIsAttacker_ = true;
};

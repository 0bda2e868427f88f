/*
 * Decides when each side's evaluator may look for a skill. Step, movement and attack events lead
 * to RunSkillsEvaluation, which lets a look through only when the trigger's own count and the
 * count shared by both sides have run out. Timers add looks at step starts, and a death goes round
 * the counts. Enter has to come before Initialize, which draws the timers and hooks up the
 * fighters; StopAllAndReset takes the hooks off and clears the trigger counts.
 */
#include "rules/fight/skills/SkillsAIDirector.h"

#include "rules/fight/Arena.h"
#include "rules/fight/CombatRandom.h"
#include "rules/fight/ReplayClock.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/skills/ActionController.h"

DESCRIBE(SkillsAIDirector) {
  type.Base<Component>();
  FIELDS(timerLengthMin, timerLengthMax, minTicksForTriggers, maxTicksForTriggers, ticksBetweenEvaluations,
         skillsAIDifficultyForPlayer, skillsAIDifficultyForEnemy);
}

void SkillsAIDirector::Timer::Initialize(std::string stream, int lengthMin, int lengthMax) {
  timerLengthMin = lengthMin;
  timerLengthMax = lengthMax;
  seedId = std::move(stream);
  Reset(INITIAL_TIMER_MULTIPLIER);
}
void SkillsAIDirector::Timer::Reset(float multiplier) {
  // Both bounds are scaled and rounded down before the draw: a length of 10 with multiplier 0.5
  // becomes 5.
  auto part = [&](int length) { return int(std::floor(float(length) * multiplier)); };
  Counter = CombatRandom::Range(seedId, part(timerLengthMin), part(timerLengthMax), "Reset");
}

void SkillsAIDirector::OnCreate() {
  attackerEvaluator = object->Add<SkillsAIEvaluator>();
  defenderEvaluator = object->Add<SkillsAIEvaluator>();
}
void SkillsAIDirector::Enter(Arena& arena) {
  MyArena = attackerEvaluator->MyArena = defenderEvaluator->MyArena = arena;
  arena.OnLastDeathState.Add(this, [this](bool, bool, bool) { StopAllAndReset(); });
}
void SkillsAIDirector::OnEnable() {
  TurnsManager::OnTurnStepStarts.Add(this, &SkillsAIDirector::StepStarts);
  TurnsManager::OnTurnStepEnds.Add(this, &SkillsAIDirector::StepEnds);
}
void SkillsAIDirector::OnDisable() {
  TurnsManager::OnTurnStepStarts.Remove(this, &SkillsAIDirector::StepStarts);
  TurnsManager::OnTurnStepEnds.Remove(this, &SkillsAIDirector::StepEnds);
}

void SkillsAIDirector::AutoModeModified(bool on) {
  SkillsAIEvaluator& mine = Of(true);
  // Resume uses the 1 only for an evaluator that was never given a difficulty; otherwise the old
  // difficulty stays and it is merely switched on again.
  if (on)
    mine.Resume(1);
  else
    mine.Stop();
}

void SkillsAIDirector::Initialize(float difficultyForAttacker, float difficultyForDefender, bool playerIsAttacker) {
  playerIsAttacker_ = playerIsAttacker;
  // One evaluator gets the player's side and the other its opposite; Of relies on this pairing.
  attackerEvaluator->Initialize(difficultyForAttacker, playerIsAttacker);
  defenderEvaluator->Initialize(difficultyForDefender, !playerIsAttacker);
  attackerTimer.Initialize(SEED_ID_ATTACKER_TIMER, timerLengthMin, timerLengthMax);
  defenderTimer.Initialize(SEED_ID_DEFENDER_TIMER, timerLengthMin, timerLengthMax);
  // Only fighters who are in the arena at this moment are listened to.
  for (AbstractFighter* f : MyArena->GetFighters()) Listen(*f, true);
  ticksBetweenEvaluationsCounter = 0;
}

void SkillsAIDirector::StopAllAndReset() {
  attackerEvaluator->Stop();
  defenderEvaluator->Stop();
  StopRoutines();
  // With the counts gone, the next use of a trigger draws a fresh one.
  for (auto& table : ticks_) table.clear();
  for (AbstractFighter* f : MyArena->GetFighters()) Listen(*f, false);
}

void SkillsAIDirector::Listen(AbstractFighter& f, bool on) {
  if (f.m_isBanner) return;
  // Adding and removing go through the same list of handlers below, so the two cannot drift apart.
  auto each = [&](auto& event, auto handler) {
    if (on)
      event.Add(this, handler);
    else
      event.Remove(this, handler);
  };
  each(f.OnPreAttack, &SkillsAIDirector::PreAttack);
  each(f.MyLifeModule->OnKill, &SkillsAIDirector::FighterKilled);
  each(f.OnMovementEnded, &SkillsAIDirector::MovementEnded);
  each(f.MovementStarted, &SkillsAIDirector::MovementStarted);
}

SkillsAIEvaluator& SkillsAIDirector::Of(bool isPlayer) const {
  return isPlayer == playerIsAttacker_ ? *attackerEvaluator : *defenderEvaluator;
}
SkillsAIDirector::Timer& SkillsAIDirector::TimerOf(const SkillsAIEvaluator& evaluator) {
  return &evaluator == attackerEvaluator ? attackerTimer : defenderTimer;
}

void SkillsAIDirector::StepStarts(ITurnTarget* who) {
  StartRoutine(AtEndOfFrame(who->IsPlayer(), Trigger::OnStepStart));
}
void SkillsAIDirector::StepEnds(ITurnTarget* who) { StartRoutine(AtEndOfFrame(who->IsPlayer(), Trigger::OnStepEnd)); }

Routine SkillsAIDirector::AtEndOfFrame(bool isPlayer, Trigger trigger) {
  co_await EndOfFrame();
  // The fight may have ended while the routine waited for the end of the frame.
  if (!MyArena->IsInCombat()) co_return;
  // Timers move on at the start of a step only, whichever side takes it. Their look may launch a
  // skill, so the fight is checked again before the step's own trigger is handled.
  if (trigger == Trigger::OnStepStart) TimerSkillsEvaluation();
  if (MyArena->IsInCombat()) RunSkillsEvaluation(Of(isPlayer), trigger, nullptr);
}

// Whoever is about to be struck may answer before the blow lands. In a counter the roles are exchanged; where he only
// blocks, the result names them the other way round, too, but it is still he who is struck at.
AttackResultPtr SkillsAIDirector::PreAttack(AttackResultPtr result) {
  bool blocks = result->attackType == AttackTypes::BLOCK && result->successes < 0;
  AbstractFighter &striker = blocks ? *result->target : *result->attacker,
                  &struck = blocks ? *result->attacker : *result->target;
  // The side opposite the striker looks, with the struck fighter as the trigger's target. The
  // result itself is handed on unchanged.
  RunSkillsEvaluation(Of(!striker.IsPlayer()), Trigger::OnEnemyPreAttack, &struck);
  return result;
}

void SkillsAIDirector::MovementEnded(bool, AbstractFighter& who) {
  if (!MyArena->IsInCombat()) return;
  // The attacker's side looks first. If it launches something, the shared count goes to 2 by
  // default, the second call lowers it to 1, and the defender's side is turned away in the same
  // moment.
  RunSkillsEvaluation(*attackerEvaluator, Trigger::OnMovementEnd, &who);
  RunSkillsEvaluation(*defenderEvaluator, Trigger::OnMovementEnd, &who);
}

void SkillsAIDirector::MovementStarted(ActionController* action) {
  if (!action || !action->Executer) return;
  bool mover = action->Executer->IsPlayer();
  for (auto* evaluator : {attackerEvaluator.Get(), defenderEvaluator.Get()})
    RunSkillsEvaluation(*evaluator,
                        evaluator->IsPlayer == mover ? Trigger::OnAllyMovementStarted : Trigger::OnEnemyMovementStarted,
                        action->Executer);
}

// A death is a reason to think again, for the side that suffers it.
void SkillsAIDirector::FighterKilled(Object* who) { StartRoutine(ThinkAgain(who->Get<AbstractFighter>()->IsPlayer())); }

Routine SkillsAIDirector::ThinkAgain(bool isPlayer) {
  co_await EndOfFrame();  // amid the blow or between two steps he would begin two deeds at once
  if (MyArena->IsInCombat()) ForceAllSkillEvaluations(Of(isPlayer));
}

// Asks the evaluator directly and tries one trigger after another until a skill is launched. The
// timer is left due and the shared count at -1, so later looks are not held up by them either.
void SkillsAIDirector::ForceAllSkillEvaluations(SkillsAIEvaluator& evaluator) {
  TimerOf(evaluator).Force(0);
  ticksBetweenEvaluationsCounter = -1;
  for (int t = 0; t <= int(Trigger::OnAllyMovementStarted); ++t) {
    ticks_[evaluator.IsPlayer][Trigger(t)] = -1;
    if (evaluator.SkillsEvaluation(Trigger(t), nullptr)) return;
  }
}

bool SkillsAIDirector::RunSkillsEvaluation(SkillsAIEvaluator& evaluator, Trigger trigger,
                                           AbstractFighter* triggerTarget) {
  // Both counts go down before the tests, even if the look is refused. A trigger count of 3 leaves
  // 2, then 1, then 0, so the third call is the first that can pass. The timer has its own counter
  // and needs no trigger count.
  int left = trigger == Trigger::Timer ? 0 : DecreaseTicks(trigger, evaluator.IsPlayer);
  --ticksBetweenEvaluationsCounter;
  ReplayClock::IncrementTickCount("SkillsEvaluation");
  if (left > 0 || !evaluator.Initialized || ticksBetweenEvaluationsCounter > 0) return false;
  // A look that launches nothing draws no new counts, so the next call of this trigger may try
  // again at once.
  if (!evaluator.SkillsEvaluation(trigger, triggerTarget)) return false;
  ticksBetweenEvaluationsCounter = ticksBetweenEvaluations;
  if (trigger != Trigger::Timer) SetTicksForNextEvaluation(trigger, evaluator.IsPlayer);
  return true;
}

void SkillsAIDirector::TimerSkillsEvaluation() {
  // The timer of a side that is switched off stands still.
  for (auto* evaluator : {attackerEvaluator.Get(), defenderEvaluator.Get()})
    if (evaluator->IsOn()) TimerOf(*evaluator).DecreaseCounter(1);
  bool a = attackerTimer.Evaluate(), b = defenderTimer.Evaluate();
  // When both timers are due, a draw picks one side: 1 means the defender, otherwise the attacker.
  // The loser's counter stays below 1, so it is due again at the next step.
  if (a && b) b = CombatRandom::Range(AI_DIRECTOR_SEED_ID, 0, 2, "[CombatRandom.Range(seedID]") == 1;
  if (a || b) EvaluateWithTimer(b ? *defenderEvaluator : *attackerEvaluator);
}

void SkillsAIDirector::EvaluateWithTimer(SkillsAIEvaluator& evaluator) {
  // The timer is wound up again only after a launch; until then it stays due at each step start.
  if (RunSkillsEvaluation(evaluator, Trigger::Timer, nullptr))
    TimerOf(evaluator).Reset(GetTicksMultiplierBasedOnGameProgress(evaluator.IsPlayer));
}

// Averages the side's life and shortens waits as it falls. Two fighters at 1.0 and 0.2 average
// 0.6, which gives 0.75. An empty side skips the loop, so nothing is divided by zero, and gets
// 0.25.
float SkillsAIDirector::GetTicksMultiplierBasedOnGameProgress(bool isPlayer) const {
  auto side = MyArena->GetFighters(isPlayer);
  float life = 0;
  for (AbstractFighter* f : side) life += f->MyLifeModule->GetPercentage() / float(side.size());
  return life > 0.75f ? 1 : life >= 0.5f ? 0.75f : life > 0.25f ? 0.5f : 0.25f;
}

int SkillsAIDirector::GetTicksForNextEvaluation(Trigger trigger, bool isPlayer) {
  // Uses find because the index operator would insert a 0 for an unknown trigger, and that would
  // pass for a count that has run out.
  auto known = ticks_[isPlayer].find(trigger);
  return known == ticks_[isPlayer].end() ? SetTicksForNextEvaluation(trigger, isPlayer) : known->second;
}
int SkillsAIDirector::DecreaseTicks(Trigger trigger, bool isPlayer) {
  int left = GetTicksForNextEvaluation(trigger, isPlayer) - 1;
  return ticks_[isPlayer][trigger] = left;
}
int SkillsAIDirector::SetTicksForNextEvaluation(Trigger trigger, bool isPlayer) {
  float m = GetTicksMultiplierBasedOnGameProgress(isPlayer);
  // Rounding down can remove the wait altogether: with multiplier 0.25, the default bounds 2 and 8
  // become 0 and 2.
  auto part = [&](int ticks) { return int(std::floor(m * float(ticks))); };
  return ticks_[isPlayer][trigger] = CombatRandom::Range(AI_DIRECTOR_SEED_ID, part(minTicksForTriggers),
                                                         part(maxTicksForTriggers), "TicksForNextEvaluation");
}

/*
 * Plays the steps of a fight one after another. StartNextStep picks a target and, once he is
 * ready, StartStep raises the events and lets him act; EndStep leads to FinishStep, which moves
 * StepIndex on. The lock taken in StartNextStep is held until the step finishes, so an unforced
 * start in between is refused. StepTarget is who acts now and running_ whose own step is open;
 * they part while a skill interrupts, and so the interrupted step can be found again. OnFrame ends
 * steps that have stalled.
 */
#include "rules/fight/TurnsManager.h"

#include "engine/base/log.h"
#include "rules/fight/ReplayClock.h"

// Static, so listeners such as ConditionController subscribe without knowing the manager.
Event<> TurnsManager::OnTurnStart;
Event<ITurnTarget*> TurnsManager::OnTurnStepPreStarts;
Event<ITurnTarget*> TurnsManager::OnTurnStepStarts;
Event<ITurnTarget*> TurnsManager::OnTurnStepEnds;
Event<> TurnsManager::OnTurnEnd;

DESCRIBE(TurnsManager) {
  type.Base<Component>();
  FIELDS(waitToEndOfStep, stepEndDelay, autoStepsIncrease, automaticRecoverFromError, maxIdleTime);
}

// Sorts the new targets among themselves only and puts them behind those already in the list. A
// StepCount of 0 also tells TurnCountdown to work out its steps afresh.
void TurnsManager::Initialize(std::vector<ITurnTarget*> targets) {
  SetInitiatives(targets);
  turnTargets_.insert(turnTargets_.end(), targets.begin(), targets.end());
  StepCount = 0;
}

// The higher initiative goes first, and on a tie the greater name. With a at 5, b at 7 and c at 5
// the order becomes b, c, a.
void TurnsManager::SetInitiatives(std::vector<ITurnTarget*>& targets) {
  // Names are compared byte by byte: a replay must find the same order in every language.
  for (size_t i = 0; i < targets.size(); ++i)
    for (size_t j = i + 1; j < targets.size(); ++j) {
      float a = targets[i]->GetInitiative(), b = targets[j]->GetInitiative();
      if (b > a || (b == a && targets[j]->GetGameObject()->name > targets[i]->GetGameObject()->name))
        std::swap(targets[i], targets[j]);
    }
}

void TurnsManager::StartNextStep(ITurnTarget* forced) {
  if (!IsEnabled()) return;
  // A step that is skipped can finish inside its own start and, with autoStepsIncrease, ask for
  // the next one from there. Such a call only leaves a note, and the loop below takes it up once
  // the current start is done.
  if (starting_) {
    startNext_ = true;
    return;
  }
  starting_ = true;
  do {
    startNext_ = false;
    // A forced start passes the lock.
    if (!forced && lockStep_) {
      Log::Warning("Avoiding new step start because step is locked");
      break;
    }
    lockStep_ = true;
    if (turnTargets_.empty()) {
      Log::Warning(
          "[WARNING] StartNextStep next step ignored because the StepIndex is: {0} and the quantity of fighters is: "
          "{1}",
          StepIndex, turnTargets_.size());
      break;
    }
    // Whoever has been interrupted goes on, though the order may have moved up below him.
    bool resumes = Interrupted && std::ranges::count(turnTargets_, running_) > 0;
    if (!resumes && StepIndex >= int(turnTargets_.size())) StepIndex = 0;  // the last one may have fallen since
    ITurnTarget* target = forced ? forced : resumes ? running_ : turnTargets_[StepIndex];
    // Holds for the first pass only; later passes go by the order again.
    forced = nullptr;
    // Only one target is waited for at a time. Otherwise the former one would still begin a step
    // when he gets ready.
    StopWaiting();
    if (target->ReadyToStartStep()) {
      StartStep(target);
    } else {
      awaited_ = target;
      target->OnReadyToStartStep.Add(this, &TurnsManager::TargetIsReady);
    }
  } while (startNext_);
  starting_ = false;
}

// Stops listening first, so that a target who reports ready again doesn't start a second step.
void TurnsManager::TargetIsReady(ITurnTarget& target) {
  StopWaiting();
  StartStep(&target);
}

void TurnsManager::StopWaiting() {
  // Clearing awaited_ in the same move makes a repeated call harmless.
  if (ITurnTarget* target = std::exchange(awaited_, nullptr))
    target->OnReadyToStartStep.Remove(this, &TurnsManager::TargetIsReady);
}

void TurnsManager::StartStep(ITurnTarget* target) {
  // Must be worked out before running_ and Interrupted are overwritten below.
  bool resumes = Interrupted && target == running_;
  running_ = target;
  lastStepTargetSkippedByError_ = nullptr;
  timeCounter_ = 0;
  StepTarget = target;
  Interrupted = false;
  if (StepIndex == 0) OnTurnStart.Raise();
  // A resumed step is no new one. Raising these events again would make each condition count the
  // same step twice.
  if (!resumes) {
    // Keeps each target once, the latest first, so that his place in the list is the number of
    // others who have begun a step since his last. HasPlayedWithin relies on it.
    std::erase_if(played_, [target](ITurnTarget* one) { return one == target || one->IsDead(); });
    played_.insert(played_.begin(), target);
    OnTurnStepPreStarts.Raise(target);
    OnTurnStepStarts.Raise(target);
  }
  ReplayClock::IncrementTickCount("StepStart");
  if (target != running_) return;  // what begins with his step has killed him
  // Asked after the events, when the conditions have already counted this step. A skipped step
  // finishes at once, without stepEndDelay.
  if (target->SkipMyTurn(true)) {
    FinishStep();
    return;
  }
  target->DoStartStepActions(resumes);
  if (!waitToEndOfStep) EndStep(target);
}

void TurnsManager::EndStep(ITurnTarget* who) {
  // During an interruption StepTarget is the one who interrupted, so the interrupted target can't
  // end the step.
  if (who != StepTarget) {
    Log::Warning("[WARNING] EndStep from{0} who isn't the same as StepTarget: {1}", who->GetGameObject()->name,
                 StepTarget ? StepTarget->GetGameObject()->name : "");
    return;
  }
  // StepTarget keeps his name after FinishStep until the next step starts. Without this check a
  // second call would move StepIndex on twice.
  if (!Interrupted && who != running_) return;  // he has ended it, and only the next one isn't ready yet
  if (stepEndDelay > 0)
    After(stepEndDelay, [this] { FinishStep(); });
  else
    FinishStep();
}

void TurnsManager::FinishStep() {
  // The end of an interruption leaves running_, StepIndex and the flag alone, so that
  // StartNextStep goes back to the interrupted target. StepCount still rises for it.
  if (!Interrupted) {
    running_ = nullptr;
    OnTurnStepEnds.Raise(StepTarget);
    // With three targets and StepIndex 2, the increment gives 3: the turn is counted, the index
    // returns to 0 and OnTurnEnd is raised.
    if (++StepIndex >= int(turnTargets_.size())) {
      ++TurnCounter;
      StepIndex = 0;
      OnTurnEnd.Raise();
    }
  }
  // Has to be released before StartNextStep, which would otherwise refuse the start.
  lockStep_ = false;
  ++StepCount;
  if (autoStepsIncrease) StartNextStep();
}

void TurnsManager::InterruptCurrentStep(ITurnTarget* whoInterrupted, const std::string& reason) {
  if (StepTarget)
    StepTarget->InterruptStep(whoInterrupted, reason);
  else
    Log::Error("[ERROR] Rate error, StepTarget shouldn't be null");
  StopWaiting();                                           // the skill's end asks again whose step is next
  // StepTarget and the flag stay as they are here, so his EndStep finishes the step in the usual
  // way.
  if (whoInterrupted == running_ && !Interrupted) return;  // his own step goes on after it
  StepTarget = whoInterrupted;
  Interrupted = true;
}

// The index stays: who falls takes the step of the next one along.
void TurnsManager::RemoveTurnTarget(ITurnTarget* who) { std::erase(turnTargets_, who); }

// Three cases: who acts has his step ended, who is being waited for frees the lock, and anyone
// else just leaves the order.
void TurnsManager::RemoveTurnTargetAndEndStep(ITurnTarget* who) {
  bool acts = who == StepTarget && (Interrupted || who == running_);
  RemoveTurnTarget(who);
  if (acts) return EndStep(who);
  if (who != awaited_) return;
  StopWaiting();
  // The lock was taken for a step that will now not begin.
  lockStep_ = false;
  if (autoStepsIncrease) StartNextStep();
}

// TurnCounter goes on from its value, and StepCount is kept until Initialize clears it.
void TurnsManager::Reset() {
  StepIndex = 0;
  lockStep_ = false;
  StepTarget = nullptr;
  running_ = nullptr;
  StopWaiting();
  turnTargets_.clear();
  played_.clear();
}

bool TurnsManager::IAmTheNext(const ITurnTarget* who) const {
  int n = int(turnTargets_.size());
  if (n == 0) return false;
  // In an interruption StepIndex still points at the step to be resumed, so the search begins
  // there. Otherwise it begins one further: with four targets and StepIndex 3, start is 4 and
  // wraps to 0.
  int start = StepIndex + (Interrupted ? 0 : 1);
  if (start >= n) start = 0;
  for (int i = 0; i < n; ++i) {
    const ITurnTarget* target = turnTargets_[(start + i) % n];
    if (!target->SkipMyTurn()) return target == who;
  }
  // All would skip, so the first in line counts as next.
  return turnTargets_[start] == who;
}

bool TurnsManager::HasPlayedWithin(int steps, const ITurnTarget* who) const {
  auto found = std::find(played_.begin(), played_.end(), who);
  // With C, B, A in played_ and steps 1, C and B count, but A at distance 2 doesn't.
  return found != played_.end() && found - played_.begin() <= steps;
}

// Runs two clocks, both held at zero while a player is awaited. One measures how long the target
// has been idle or dead, the other how long the replay tick hasn't changed, whatever he seems to
// do. With the default values the step ends after 4 of the first or 8 of the second.
void TurnsManager::OnFrame() {
  if (!automaticRecoverFromError || !StepTarget) return;
  bool waits = StepTarget->IsWaitingForPlayer(), rests = StepTarget->IsIdle() || StepTarget->IsDead();
  int tick = ReplayClock::GetCurrentTick();
  bool goesOn = std::exchange(lastTick_, tick) != tick;
  timeCounter_ = rests && !waits ? timeCounter_ + Step() : 0;
  standstill_ = goesOn || waits ? 0 : standstill_ + Step();
  if (timeCounter_ < maxIdleTime && standstill_ < LONGEST_STANDSTILL) return;
  EndStalledStep();
  timeCounter_ = standstill_ = 0;
}

void TurnsManager::EndStalledStep() {
  Log::Error("[ERROR] Ending current step by security: {0}", StepTarget->GetGameObject()->name);
  // StartStep clears this mark. Meeting the same target again means that no step has begun since
  // the last forced end, so the index is pushed past the one who blocks.
  if (StepTarget == lastStepTargetSkippedByError_ && !turnTargets_.empty()) {
    running_ = nullptr;
    if (StepIndex < int(turnTargets_.size())) {
      Log::Error(
          "[ERROR] Turn manager is in an infinite loop because the next target: {0} can't start the turn. Increasing "
          "manually the StepIndex",
          turnTargets_[StepIndex]->GetGameObject()->name);
      ++StepIndex;
    }
    if (StepIndex >= int(turnTargets_.size())) {
      Log::Error("[ERROR] StepIndex: {0} is out of bounds {1}. This can occur after triying with all fighters",
                 StepIndex, turnTargets_.size());
      StepIndex = 0;
    }
  }
  lastStepTargetSkippedByError_ = StepTarget;
  // EndStep ignores a target whose own step is already closed, so it is opened again for the call
  // below.
  if (!Interrupted) running_ = StepTarget;  // also again, where the next one never gets ready
  StepTarget->EndStep();
}

// The events outlive the component, and listeners of this fight must not be called in the next
// one.
void TurnsManager::OnDestroy() {
  OnTurnStart.Clear();
  OnTurnStepPreStarts.Clear();
  OnTurnStepStarts.Clear();
  OnTurnStepEnds.Clear();
  OnTurnEnd.Clear();
}

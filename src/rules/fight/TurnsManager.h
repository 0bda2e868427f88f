#pragma once
#include "engine/world/component.h"
#include "rules/fight/ITurnTarget.h"

// The order of play of one round: by initiative each target gets one step; after the last the turn ends. A skill may
// interrupt a step, which is resumed afterwards. A guard ends steps that have stalled.
class TurnsManager : public Component {
 public:
  static constexpr float LONGEST_STANDSTILL = 8;  // without a tick of the replay clock, whatever the target seems to do
  bool waitToEndOfStep = true;
  float stepEndDelay = 0;
  bool autoStepsIncrease = false;  // the next step starts by itself
  bool automaticRecoverFromError = true;
  float maxIdleTime = 4;
  DESCRIBED_CLASS(TurnsManager)

  int TurnCounter = 0;
  int StepIndex = 0;
  int StepCount = 0;
  ITurnTarget* StepTarget = nullptr;
  bool Interrupted = false;  // the current step is that of an interrupting skill

  static Event<> OnTurnStart;
  static Event<ITurnTarget*> OnTurnStepPreStarts;
  static Event<ITurnTarget*> OnTurnStepStarts;
  static Event<ITurnTarget*> OnTurnStepEnds;
  static Event<> OnTurnEnd;

  void Initialize(std::vector<ITurnTarget*> targets);
  static void SetInitiatives(std::vector<ITurnTarget*>& targets);
  void StartNextStep(ITurnTarget* forced = nullptr);
  void EndStep(ITurnTarget* who);
  void InterruptCurrentStep(ITurnTarget* whoInterrupted, const std::string& reason);
  void RemoveTurnTargetAndEndStep(ITurnTarget* who);
  void RemoveTurnTarget(ITurnTarget* who);
  void Reset();
  const std::vector<ITurnTarget*>& GetListOfTurnTargets() const { return turnTargets_; }
  bool IAmTheNext(const ITurnTarget* who) const;
  // Has begun a step since that one which so many others have followed, or it was his.
  bool HasPlayedWithin(int steps, const ITurnTarget* who) const;

 protected:
  void OnFrame() override;
  void OnDestroy() override;

 private:
  void TargetIsReady(ITurnTarget& target);
  void StopWaiting();
  void StartStep(ITurnTarget* target);
  void FinishStep();
  void EndStalledStep();

  std::vector<ITurnTarget*> turnTargets_;
  std::vector<ITurnTarget*> played_;  // by their last steps, the latest first
  bool lockStep_ = false;
  bool starting_ = false;  // steps that end at once are played in a loop, not inside each other
  bool startNext_ = false;
  float timeCounter_ = 0;
  float standstill_ = 0;
  int lastTick_ = 0;
  ITurnTarget* running_ = nullptr;  // whose own step has begun and not ended
  ITurnTarget* awaited_ = nullptr;  // whose step begins once he is ready
  ITurnTarget* lastStepTargetSkippedByError_ = nullptr;
};

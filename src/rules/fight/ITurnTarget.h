#pragma once
#include "engine/base/event.h"

class Object;

// Whoever takes steps in the order of play.
class ITurnTarget {
 public:
  virtual ~ITurnTarget() = default;
  Event<ITurnTarget&> OnReadyToStartStep;
  virtual void DoStartStepActions(bool interrupted) = 0;
  virtual void EndStep() = 0;
  virtual void InterruptStep(ITurnTarget* who, const std::string& reason) = 0;
  virtual Object* GetGameObject() const = 0;
  virtual bool IsPlayer() const = 0;
  virtual bool IsMyTurn() const = 0;
  virtual bool SkipMyTurn() const = 0;
  virtual bool SkipMyTurn(bool shouldIncrement) = 0;
  virtual float GetInitiative() const = 0;
  virtual bool ReadyToStartStep() const = 0;
  virtual bool IsIdle() const = 0;
  virtual bool IsDead() const = 0;
  virtual bool IsWaitingForPlayer() const = 0;  // for a tap; such a step does not stall
  virtual const Mortal& AsMortal() const = 0;
};

/*
 * Declares the steps in which a new gladiator is presented, as states of a state machine. The
 * steps share one window through myOwner and end by calling GoOn. The idle state stands between
 * them: it remembers how far the presentation has come in currentProgress, and GoAfter leads from
 * a finished step to the next.
 */
#pragma once
#include "core/FSM.h"
#include "engine/world/tween.h"

class GladiatorPresentationWindow;

ENUM(PresentationProgress, int, NONE, OPEN_STATUE_STATE, FIRST_PART_STATE, SELECT_SKILL_STATE, ADD_OR_RETIRE_STATE,
     SELECT_NAME_STATE, SHOW_OFF_STATE, FINISHED)

// A step of the presentation.
class PresentationState : public FSM::FSMState {
 public:
  void Init() override;

 protected:
  void GoOn();  // to the step that follows
  // A plain pointer, null until it is set; it doesn't keep the window alive.
  GladiatorPresentationWindow* myOwner = nullptr;
};

// Knows the order of the steps.
class GladiatorPresentationWindowIdleState : public PresentationState {
 public:
  PresentationProgress currentProgress = PresentationProgress::NONE;
  GladiatorPresentationWindowIdleState() { recursiveState = true; }
  void Enter(const FSMParameters& given) override;
  void GoToFirstStep() { GoAfter(PresentationProgress::OPEN_STATUE_STATE); }
  // GoAfter is given the step that counts as over, not the one to enter. SELECT_NAME_STATE
  // therefore leads to SHOW_OFF_STATE, the value behind it in PresentationProgress.
  void GoToShowOffState() { GoAfter(PresentationProgress::SELECT_NAME_STATE); }
  void GoAfter(PresentationProgress step);
  // Puts back the progress alone; the machine stays in the state it is in.
  void Reset() { currentProgress = PresentationProgress::NONE; }
};

// The statue turns faster and faster, shakes and breaks.
class GladiatorPresentationWindowOpenStatueState : public PresentationState {
 public:
  float openStatueRotationLength = 3, statueShakeBreakAnimationLength = 2, delayBeforeExit = 1.5f;
  void Enter(const FSMParameters& given) override;
  void Exit(FSMState* nextState) override;

 private:
  Timeline PlayOpening(Object& model);
  Ref<Object> statueModel_;
  // Held by the state and not by a local of Enter, so that Exit can still reach the animation.
  Tween opening_;
};

// The gladiator is there: its name, a star after the other, then all that it can do.
class GladiatorPresentationWindowFirstPartState : public PresentationState {
 public:
  float extraTimeToExit = 1.5f;
  void Enter(const FSMParameters& given) override;
  void Exit(FSMState* nextState) override;

 private:
  void PlayReveal();
  void ShowSkillsOneByOne(Timeline& line);
  void MakeRoomForFacts();
  Tween reveal_, stageMoves_;
};

class GladiatorPresentationWindowSelectSkillState : public PresentationState {
 public:
  void Enter(const FSMParameters& given) override;

 private:
  void Offer();
};

class GladiatorPresentationWindowAddOrRetireState : public PresentationState {
 public:
  void Init() override;
  void Enter(const FSMParameters& given) override;
  void Exit(FSMState* nextState) override;

 private:
  void OnKeep(Object&);
  void OnSell(Object&);
  void OnOpenAgain();
};

class GladiatorPresentationWindowSelectNameState : public PresentationState {
 public:
  void Enter(const FSMParameters& given) override;

 private:
  void OnNameWritten(const std::string& name);
};

class GladiatorPresentationWindowShowOffState : public PresentationState {
 public:
  void Init() override;
  void Enter(const FSMParameters& given) override;
  void Exit(FSMState* nextState) override;

 private:
  Routine Share();
};

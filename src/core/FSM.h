#pragma once
#include "core/FSMParameters.h"
#include "engine/world/component.h"

// The state machine of everything that has states: a component beside its owner, which keeps the states as members,
// hands them over once and then changes between them.
//
// A change runs at once, nested changes included: exit of the old state, enter of the new one, then OnStateChange with
// the previous and current state as they are by then.
class FSM : public Component {
 public:
  class FSMState : public Mortal {
   public:
    Component* owner = nullptr;
    FSM* fsm = nullptr;
    std::vector<Ref<FSM>> subFSMList;  // run while this state is current
    bool initialState = false;         // entered in the machine's first frame; the first such state wins
    bool recursiveState = false;       // may be entered again while it is current
    bool finalState = false;           // never left, but by ResetFSM
    FSMParameters parameters;          // those of the last entry

    // An override that wants the parameters kept and the sub-machines run calls the base operation.
    virtual void Enter(const FSMParameters& parameters);
    virtual void Init() {}
    virtual void OnFrame() {}
    virtual void OnFixedStep() {}
    virtual void OnLateFrame() {}
    virtual void Exit(FSMState* nextState);
    virtual void MyReset(bool nextLevelReset);

    void ChangeState(FSMState* newState, FSMParameters parameters = {});
    template <class State>
    void ChangeState(State* newState, typename State::Entry entry) {
      ChangeState(static_cast<FSMState*>(newState), FSMParameters(std::move(entry)));
    }
    FSM& CreateSubFSM(Component& owner);
    void EnableSubFSM();
    const FSMParameters& GetStateParameters() const { return parameters; }
    std::string GetName() const;  // of its class

    DESCRIBED(FSMState)
  };

  static FSM& CreateFSM(Component& owner);
  void AddFSMState(FSMState& state);
  void AddFSMState(std::initializer_list<FSMState*> added);
  // Forgets the current state without leaving it.
  void ResetFSM(bool nextLevelReset);
  void ChangeState(FSMState* newState, FSMParameters parameters = {});
  // With what the state asks for.
  template <class State>
  void ChangeState(State* newState, typename State::Entry entry) {
    ChangeState(static_cast<FSMState*>(newState), FSMParameters(std::move(entry)));
  }
  void RevertToPreviousState();

  FSMState* GetCurrentState() const { return currentState_; }
  FSMState* GetPreviousState() const { return previousState_; }
  const std::vector<FSMState*>& GetStates() const { return states_; }
  int GetCurrentStateIndex() const;  // -1 without a state
  FSMState* GetStateFromIndex(int index) const;
  bool HasState() const { return currentState_; }
  // Whether a change has happened in this step.
  bool IsGoingToChangeStateAtFrame() const { return nextStateVolatile_; }
  float GetTimeInCurrentState() const { return timeInCurrentState_; }

  // Calls once, when none of these states is the current one any more. OnStateChange alone may not tell that one was
  // left: of several changes in one moment it names the last.
  void OnceOutOf(std::vector<const FSMState*> states, const Mortal& listener, std::function<void()> call);

  Component* Owner = nullptr;
  Event<FSMState*, FSMState*> OnStateChange;  // old, new
  std::string fsmName = "Finite state machine";
  bool m_showDebugLogs = false;

  DESCRIBED_CLASS(FSM)

 protected:
  void OnStart() override;
  void OnFrame() override;
  void OnLateFrame() override;

 private:
  bool Contains(const FSMState* state) const;
  bool IsSubState(const FSMState* state) const;

  std::vector<FSMState*> states_;
  FSMState* currentState_ = nullptr;
  FSMState* previousState_ = nullptr;
  FSMState* nextStateVolatile_ = nullptr;
  float timeInCurrentState_ = 0;
};

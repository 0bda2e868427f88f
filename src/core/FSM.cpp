/*
 * Runs states that belong to others and passes control between them. CreateFSM puts a machine
 * beside its owner, AddFSMState ties each state to both, and ChangeState then does the exit, the
 * entry and the notice in one go. The current state gets the frame calls. States can have machines
 * of their own, which are enabled on entry, and left, reset and disabled on exit.
 */
#include "core/FSM.h"

#include <cxxabi.h>

#include "engine/base/log.h"

DESCRIBE(FSM) {
  type.Base<Component>();
  FIELDS(fsmName, m_showDebugLogs);
}

DESCRIBE(FSM::FSMState) { FIELDS(initialState, recursiveState, finalState); }

FSM& FSM::CreateFSM(Component& owner) {
  FSM& machine = owner.object->Add<FSM>();
  machine.ResetFSM(false);
  machine.Owner = &owner;
  return machine;
}

// The owner is copied here, so the machine's Owner must be set before any state is added. Init
// comes after both pointers, since states use them there. The state must outlive the machine's use
// of it.
void FSM::AddFSMState(FSMState& state) {
  state.owner = Owner;
  state.fsm = this;
  state.Init();
  states_.push_back(&state);
}

void FSM::AddFSMState(std::initializer_list<FSMState*> added) {
  for (FSMState* state : added) AddFSMState(*state);
}

void FSM::ResetFSM(bool nextLevelReset) {
  currentState_ = previousState_ = nextStateVolatile_ = nullptr;
  timeInCurrentState_ = 0;
  for (FSMState* state : states_) state->MyReset(nextLevelReset);
}

bool FSM::Contains(const FSMState* state) const {
  return std::find(states_.begin(), states_.end(), state) != states_.end();
}

// Looks only into the machines directly under the current state, not into those further down.
bool FSM::IsSubState(const FSMState* state) const {
  if (!currentState_) return false;
  return std::any_of(currentState_->subFSMList.begin(), currentState_->subFSMList.end(),
                     [&](const Ref<FSM>& machine) { return machine && machine->Contains(state); });
}

void FSM::ChangeState(FSMState* newState, FSMParameters parameters) {
  // A final state is not left, and the current one is entered again only if it is recursive. A
  // refused change gives no notice to the caller.
  if (currentState_ && (currentState_->finalState || (newState == currentState_ && !newState->recursiveState))) return;
  // Only reported: the change goes on. Null is reported as well and leaves the machine without a
  // state.
  if (!Contains(newState))
    Log::Error("{0} isn't contained in the current FSM: {1} add it before changing state",
               newState ? newState->GetName() : "None", object->name);
  timeInCurrentState_ = 0;
  previousState_ = currentState_;
  // A state that lives in one of the current state's own machines does not end the current state's
  // run, so its Exit is left out.
  if (currentState_ && !IsSubState(newState)) currentState_->Exit(newState);
  if (m_showDebugLogs)
    Log::Info("NewState {0} CurrentState: {1}", newState ? newState->GetName() : "None",
              currentState_ ? currentState_->GetName() : "None");
  currentState_ = newState;
  if (currentState_) currentState_->Enter(parameters);
  // Enter may have changed the state again. If A goes to B and B's Enter goes on to C, listeners
  // hear of B and C twice and never of A and B.
  OnStateChange(previousState_, currentState_);
  nextStateVolatile_ = newState;
}

// Does not look at the current state itself but waits for the next notice that names a state
// outside the list. The scope serves as the key for removing the handler, which keeps it alive
// meanwhile.
void FSM::OnceOutOf(std::vector<const FSMState*> states, const Mortal& listener, std::function<void()> call) {
  auto scope = std::make_shared<Scope>();
  OnStateChange.Add(scope.get(), [this, scope, states = std::move(states), owner = Ref<const Mortal>(&listener),
                                  call = std::move(call)](FSMState*, FSMState* now) mutable {
    if (std::ranges::count(states, now)) return;
    OnStateChange.RemoveAll(scope.get());
    // Taken out before it runs, so that a change made by the call itself cannot run it a second
    // time. Nothing is called for a listener that is gone.
    if (auto due = std::exchange(call, nullptr); due && owner) due();
  });
}

// The change swaps the two, so reverting twice leads back to where it began. The state is entered
// without parameters.
void FSM::RevertToPreviousState() {
  if (previousState_) ChangeState(previousState_);
}

int FSM::GetCurrentStateIndex() const {
  auto found = std::find(states_.begin(), states_.end(), currentState_);
  return currentState_ && found != states_.end() ? int(found - states_.begin()) : -1;
}

FSM::FSMState* FSM::GetStateFromIndex(int index) const {
  if (index >= int(states_.size()))
    Log::Error("_index : {0} out of range for this state machine with: {1} states in: {2}", index, states_.size(),
               object->name);
  // Throws for an index outside the list; a negative one becomes a huge size_t and ends here too,
  // without the message above.
  return states_.at(size_t(index));
}

void FSM::OnStart() {
  auto first = std::find_if(states_.begin(), states_.end(), [](FSMState* state) { return state->initialState; });
  if (first != states_.end()) ChangeState(*first);
}

void FSM::OnFrame() {
  if (currentState_) currentState_->OnFixedStep();
  // Asked again, because the fixed step may have left the machine without a state.
  if (currentState_) currentState_->OnFrame();
  // Cleared after the state's own calls, so they can still see that a change has happened.
  nextStateVolatile_ = nullptr;
  // Counts fixed steps, not measured time.
  timeInCurrentState_ += STAGE_STEP;
}

void FSM::OnLateFrame() {
  if (currentState_) currentState_->OnLateFrame();
}

void FSM::FSMState::Enter(const FSMParameters& given) {
  if (!fsm || !fsm->Contains(this)) Log::Error("[ERROR] You must add the current state: {0}", GetName());
  parameters = given;
  EnableSubFSM();
}

void FSM::FSMState::Exit(FSMState* nextState) {
  for (const Ref<FSM>& machine : subFSMList) {
    if (!machine) continue;
    // The inner state has to be left before the reset, which forgets it without calling Exit.
    if (FSMState* current = machine->GetCurrentState()) current->Exit(nextState);
    machine->ResetFSM(false);
    machine->SetEnabled(false);
  }
}

void FSM::FSMState::MyReset(bool nextLevelReset) {
  for (const Ref<FSM>& machine : subFSMList)
    if (machine) machine->ResetFSM(nextLevelReset);
}

void FSM::FSMState::ChangeState(FSMState* newState, FSMParameters given) {
  if (fsm) fsm->ChangeState(newState, std::move(given));
}

FSM& FSM::FSMState::CreateSubFSM(Component& subOwner) {
  FSM& machine = FSM::CreateFSM(subOwner);
  subFSMList.push_back(&machine);
  return machine;
}

void FSM::FSMState::EnableSubFSM() {
  for (const Ref<FSM>& machine : subFSMList)
    if (machine) machine->SetEnabled(true);
}

std::string FSM::FSMState::GetName() const {
  int status = 0;
  // The demangled name is allocated with malloc and so must go back through free.
  std::unique_ptr<char, void (*)(void*)> full(abi::__cxa_demangle(typeid(*this).name(), nullptr, nullptr, &status),
                                              std::free);
  std::string_view name = status == 0 ? full.get() : typeid(*this).name();
  // Keeps what follows the last colon: "HudStates::CombatState" becomes "CombatState". Without a
  // colon rfind gives npos, which plus 1 is 0, and the whole name stays.
  return std::string(name.substr(name.rfind(':') + 1));
}

/*
 * Checks the state machine by the order of what it does. NotedState writes its entries, exits and
 * frames into one shared diary, and the fixture's listener adds a "(from, to)" line for each
 * change it hears of. A test acts, then compares what Taken() returns, which also empties the
 * diary for the next step. Hooks on entering and leaving start a change in the middle of another
 * one.
 */
#include "core/FSM.h"

#include "engine/base/log.h"
#include "engine/world/world.h"

namespace {
std::vector<std::string> fsmDiary;

struct NotedState : FSM::FSMState {
  // What a change may hand over: ChangeState(&a, {.round = 2}) is read back from the state's
  // parameters as an Entry.
  struct Entry {
    int round = 1;
  };
  std::string label;
  std::function<void()> onEnter, onExit;
  explicit NotedState(std::string label) : label(std::move(label)) {}
  void Note(std::string what) { fsmDiary.push_back(label + what); }
  void Enter(const FSMParameters& given) override {
    FSMState::Enter(given);
    Note(" enters");
    // The hook is emptied before it is called, so it runs once, even if it leads back into this
    // state. The note comes first, so that the lines of a nested change follow it.
    if (onEnter) std::exchange(onEnter, nullptr)();
  }
  void Exit(FSMState* next) override {
    FSMState::Exit(next);
    // The cast is unchecked: each state that these tests put into a machine must be a NotedState.
    Note(" exits to " + (next ? static_cast<NotedState*>(next)->label : "none"));
    if (onExit) std::exchange(onExit, nullptr)();
  }
  void OnFrame() override { Note(" frame"); }
};

struct MachineOwner : Component {
  DESCRIBED_CLASS(MachineOwner)
};
DESCRIBE(MachineOwner) { type.Base<Component>(); }

using Diary = std::vector<std::string>;

class FSMTest : public testing::Test {
 protected:
  FSMTest() {
    fsmDiary.clear();
    fsm.AddFSMState({&a, &b, &c});
    fsm.OnStateChange.Add(&scope, [](FSM::FSMState* from, FSM::FSMState* to) {
      auto label = [](FSM::FSMState* s) { return s ? static_cast<NotedState*>(s)->label : "none"; };
      fsmDiary.push_back("(" + label(from) + ", " + label(to) + ")");
    });
  }
  Diary Taken() { return std::exchange(fsmDiary, {}); }

  World world;
  Scope scope;
  // Members are initialized in the order they are declared: the owner needs the world, and the
  // machine needs the owner.
  MachineOwner& owner = world.Create("owner").Add<MachineOwner>();
  FSM& fsm = FSM::CreateFSM(owner);
  NotedState a{"a"}, b{"b"}, c{"c"};
};

TEST_F(FSMTest, AChangeToTheCurrentStateNeedsItsFlagAndAFinalStateIsOnlyLeftByReset) {
  fsm.ChangeState(&a);
  Taken();
  fsm.ChangeState(&a);
  EXPECT_EQ(Taken(), Diary{});
  a.recursiveState = true;
  fsm.ChangeState(&a, {.round = 2});
  EXPECT_EQ(Taken(), (Diary{"a exits to a", "a enters", "(a, a)"}));
  EXPECT_EQ(a.parameters.Get<NotedState::Entry>().round, 2);
  a.finalState = true;
  fsm.ChangeState(&b);
  fsm.RevertToPreviousState();
  EXPECT_EQ(Taken(), Diary{});
  // The reset leaves no line in the diary: what is read next holds neither an exit of a nor a
  // change to none.
  fsm.ResetFSM(false);
  EXPECT_EQ(fsm.GetCurrentStateIndex(), -1);
  fsm.ChangeState(&b);
  EXPECT_EQ(Taken(), (Diary{"b enters", "(none, b)"}));
}

TEST_F(FSMTest, NestedChangesRunAtOnce) {
  fsm.ChangeState(&a);
  Taken();
  b.onEnter = [this] { fsm.ChangeState(&c); };
  fsm.ChangeState(&b);
  // The change to c is finished inside b's Enter. The outer change reports only afterwards and
  // names the states as they are by then, so "(b, c)" comes twice and "(a, b)" not at all.
  EXPECT_EQ(Taken(), (Diary{"a exits to b", "b enters", "b exits to c", "c enters", "(b, c)", "(b, c)"}));
  EXPECT_TRUE(fsm.IsGoingToChangeStateAtFrame());

  fsm.ChangeState(&a);
  Taken();
  a.onExit = [this] { fsm.ChangeState(&c); };
  fsm.ChangeState(&b);
  // While a is being left it is still the current state, so the inner change leaves it a second
  // time. Then the outer change goes on and enters b without an exit of c, and a counts as the
  // previous state.
  EXPECT_EQ(Taken(), (Diary{"a exits to b", "a exits to c", "c enters", "(a, c)", "b enters", "(a, b)"}));
  fsm.RevertToPreviousState();
  EXPECT_EQ(fsm.GetCurrentState(), &a);
}

TEST_F(FSMTest, WhoeverWaitsForTheEndOfAStateHearsOfItOnceWhateverFollowsAtOnce) {
  int ended = 0;
  fsm.OnceOutOf({&a, &b}, scope, [&] { ++ended; });
  fsm.ChangeState(&a);
  fsm.ChangeState(&b);
  EXPECT_EQ(ended, 0);
  // The way out leads straight back to a, which is among the awaited states, so this is no end.
  c.onEnter = [this] { fsm.ChangeState(&a); };
  fsm.ChangeState(&c);
  EXPECT_EQ(ended, 0) << "it came back at once";
  NotedState d{"d"}, e{"e"};
  fsm.AddFSMState({&d, &e});
  // This time the nested change ends outside a and b. Its listeners may be told twice, as in the
  // test above, yet the end counts once.
  d.onEnter = [&] { fsm.ChangeState(&e); };
  fsm.ChangeState(&d);
  fsm.ChangeState(&a);
  // The hook of c is spent, so a is really left here; the count stays at 1 because the wait was
  // for one end only.
  fsm.ChangeState(&c);
  EXPECT_EQ(ended, 1);
}

TEST_F(FSMTest, TheFirstFrameEntersTheFirstFlaggedStateWhateverWasEnteredBefore) {
  // Two states carry the flag; b wins, as it was added before c.
  b.initialState = c.initialState = true;
  fsm.ChangeState(&a, {.round = 2});
  Taken();
  world.Frame(1.0 / 60);
  EXPECT_EQ(Taken(), (Diary{"a exits to b", "b enters", "(a, b)", "b frame"}));
  EXPECT_TRUE(b.parameters.IsEmpty());
  EXPECT_FALSE(fsm.IsGoingToChangeStateAtFrame());
  for (int i = 0; i < 5; ++i) world.Frame(1.0 / 60);
  // The frame that entered b counts as well: 1 + 5 frames of 1/60 second.
  EXPECT_FLOAT_EQ(fsm.GetTimeInCurrentState(), 6 / 60.0f);
}

TEST_F(FSMTest, SubMachinesRunOnlyWithTheirState) {
  FSM& inner = a.CreateSubFSM(owner);
  NotedState x{"x"};
  inner.AddFSMState(x);
  fsm.ChangeState(&a);
  inner.ChangeState(&x);
  world.Frame(1.0 / 60);
  Taken();
  world.Frame(1.0 / 60);
  EXPECT_EQ(Taken(), (Diary{"a frame", "x frame"}));
  fsm.ChangeState(&b);
  // The inner machine leaves its state first, and x is told the outer machine's next state. The
  // inner change has no "(x, ...)" line, as the fixture listens to the outer machine only.
  EXPECT_EQ(Taken(), (Diary{"x exits to b", "a exits to b", "b enters", "(a, b)"}));
  fsm.ChangeState(&a);
  Taken();
  world.Frame(1.0 / 60);
  EXPECT_EQ(Taken(), Diary{"a frame"}) << "a sub-machine comes back without a state";
  fsm.ChangeState(&x);
  EXPECT_EQ(Taken(), (Diary{"x enters", "(a, x)"})) << "a sub-state is entered without leaving its parent";
}

TEST_F(FSMTest, AStateThatWasNeverAddedIsReportedAndEntered) {
  Log::Capture log;
  NotedState stranger{"stranger"};
  fsm.ChangeState(&stranger);
  EXPECT_EQ(fsm.GetCurrentState(), &stranger);
  EXPECT_TRUE(log.Has("NotedState isn't contained in the current FSM: owner add it before changing state"));
  EXPECT_TRUE(log.Has("[ERROR] You must add the current state: NotedState"));
  // Indices 0 to 2 are a, b and c; entering the stranger did not add it.
  EXPECT_THROW(fsm.GetStateFromIndex(3), std::out_of_range);
}
}  // namespace

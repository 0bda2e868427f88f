/*
 * Holds a finger on a running fight and follows the tactical view through its states, together
 * with the fight's speed and the cells on the floor. A second test opens a question while the
 * speed is changing. The fixture starts the fight for both, as there is no speed to slow before
 * that.
 */
#include "rules/matches/CombatManager.h"
#include "support/in_arena.h"
#include "windows/common/popups/YesNoWindow.h"
#include "windows/fight/playing/TacticViewController.h"

namespace {
using Time = CombatTimeControllerStates;

class TacticViewTest : public InArena {
 protected:
  // Each test begins four seconds after the fight was asked for, with Nero placed and the fight
  // under way.
  TacticViewTest() {
    Place("Nero", {-2, 0});
    GoToFight();
    Pass(4);
  }
  Time Speed() { return Combat().CombatTimeController->GetCurrentState(); }
};

TEST_F(TacticViewTest, PressingHardSlowsTheFightAndShowsItsCellsForAWhile) {
  auto* view = World::Get().Find<TacticViewController>();
  ASSERT_TRUE(view);
  EXPECT_FALSE(World::Get().FindByTag("GridProjector")) << "it is hidden until then";
  // The finger stays down until the release below, so the drag in between is an order given during
  // the slow view.
  EXPECT_EQ(Do("hold 640,300"), "");
  Pass(1.5f);
  EXPECT_EQ(view->CurrentState(), TacticViewStates::ENABLED);
  EXPECT_EQ(Speed(), Time::TACTIC_VIEW);
  // Can only be found now, as the search gave nothing while the cells were hidden. The pointer is
  // kept to see them switched off at the end.
  Object* cells = World::Get().FindByTag("GridProjector");
  ASSERT_TRUE(cells);
  EXPECT_GT(cells->Get<FloorMarks>()->opacity, 0.6f);
  EXPECT_EQ(Do("see \"Tactical view\""), "");
  EXPECT_EQ(Do("drag " + PlaceOf(Combat().GetFighters(true).at(0)->GetPoint()) + " to " + PlaceOf({0, 0})), "");
  EXPECT_EQ(Speed(), Time::TACTIC_VIEW) << "an order meanwhile lets it go on";
  EXPECT_EQ(Do("release"), "");
  Pass(1);
  // Speed and view part here: a second after the release the fight runs normally while the cells
  // remain, and 14 s later they are gone too.
  EXPECT_EQ(Speed(), Time::NORMAL);
  EXPECT_EQ(view->CurrentState(), TacticViewStates::MAINTAIN);
  Pass(14);
  EXPECT_EQ(view->CurrentState(), TacticViewStates::DISABLED);
  EXPECT_FALSE(cells->IsActive());
}

TEST_F(TacticViewTest, AQuestionStopsTheFightAlsoWhileItsSpeedChanges) {
  // No frame runs between this change and the question, so the stop has to win over a change that
  // has only just been asked for.
  Combat().CombatTimeController->ChangeToState(Time::TACTIC_VIEW, false);
  auto& question = QevWindow::Of<YesNoWindow>();
  question.Open(nullptr, "EXIT_TITLE", "EXIT_CONTENT", true);
  Pass(1);
  EXPECT_EQ(World::Get().stageSpeed, 0);
  question.Close(true);
  // Read without a frame in between: closing brings back the slow speed at once, not the normal
  // one.
  EXPECT_EQ(World::Get().stageSpeed, CombatTimeController::TACTIC_VIEW_MULTIPLIER);
}
}  // namespace

/*
 * Lets a test obey the tutorial: it asks the helper where to press, and presses there.
 */
#pragma once
#include "support/running_game.h"
#include "tutorials/Tutorial.h"
#include "tutorials/TutorialHelper.h"

// Whose player does what the trainer asks for.
class TaughtGame : public RunningGame {
 protected:
  static bool IsAsked() {
    return Tutorial::Instance && Tutorial::Instance->ActiveStage() &&
           TutorialHelper::Instance().WhereToPress().has_value();
  }
  // The place is read once, so the release lands where the press did, even if the arrow moves
  // meanwhile.
  void PressWhatIsAskedFor(double seconds = 0.1) {
    auto at = TutorialHelper::Instance().WhereToPress();
    if (!at) return;
    Input::Get().Press(Ui::Get().ToPixel(*at));
    Pass(seconds);
    Input::Get().Release(Ui::Get().ToPixel(*at));
  }
};

#pragma once
#include "tutorials/TutorialStep.h"

// What a lesson does for the player, so that he can do what it asks for.
namespace TutorialDeeds {
// False while the control that the step names can't be found.
bool Do(const TutorialStep& step, const std::string& stage);
}  // namespace TutorialDeeds

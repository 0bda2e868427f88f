#pragma once
#include "tutorials/TutorialStep.h"

// What a lesson does for the player, so that he can do what it asks for.
namespace TutorialDeeds {
bool Knows(const std::string& deed);
void Do(const TutorialStep& step, const std::string& lesson);
bool Afford(const TutorialStep& step);  // false while the control with the price can't be found
}  // namespace TutorialDeeds

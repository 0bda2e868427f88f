#pragma once
#include "engine/world/component.h"

// For windows that could not show what the server has: they ask again by themselves when it can be reached.
namespace AskAgain {
// Once, and only while the owner is to be seen. Whether it is still wanted, the question itself must know.
void WhenOnline(Component& owner, std::function<void()> question);
}  // namespace AskAgain

/*
 * Looks every three seconds whether the server can be reached, asks the question once when it can,
 * and gives up when the owner is no longer active.
 */
#include "windows/common/AskAgain.h"

#include "online/QevOnlineManager.h"

void AskAgain::WhenOnline(Component& owner, std::function<void()> question) {
  if (!owner.object->IsActive()) return;
  constexpr double LOOKS_EVERY = 3;  // seconds
  owner.After(LOOKS_EVERY, [&owner, question = std::move(question)] {
    if (QevOnlineManager::IsOnline()) return question();
    WhenOnline(owner, question);
  });
}

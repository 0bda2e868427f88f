/*
 * Shows on a sign by what percentage the event raises experience, and hides the sign when no event
 * does.
 */
#include "windows/events/SinglePlayerEventExperienceMultiplierModule.h"

#include "engine/ui/display.h"
#include "rules/events/SerializableLiveEvent.h"

DESCRIBE(SinglePlayerEventExperienceMultiplierModule) { type.Base<Component>(); }

void SinglePlayerEventExperienceMultiplierModule::Initialize(const SerializableLiveEvent* event) {
  object->SetActive(event && event->m_modifiedXp);
  if (!event) return;
  // Rounded, as 1.15 gives slightly less than 15 here and a cast would show 14.
  long more = std::lround((event->m_xpMultiplier - 1) * 100);
  Get<::Sign>()->text = Words::Key("EVENT_MORE_XP", {std::to_string(more)});
}

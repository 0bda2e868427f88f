/*
 * Shows a season's progress and description, and its carnival's weapons if there is one. For any
 * other event the whole frame is hidden and its contents are left as they were.
 */
#include "windows/events/SeasonCombatWindowFrame.h"

#include "engine/ui/text.h"
#include "rules/events/LiveEventRun.h"

DESCRIBE(SeasonCombatWindowFrame) {
  type.Base<Component>();
  FIELDS(combatsCounter, eventDescription, itemsName, weapons, ofCarnival);
}

void SeasonCombatWindowFrame::Initialize(const SerializableLiveEvent& event) {
  bool isSeason = event.m_chainedMatch && event.m_chainedMatch->chainedType == ChainedType::SEASON;
  object->SetActive(isSeason);
  if (!isSeason) return;
  combatsCounter->text = Words::Key("EVENT_FIGHTS_OF", {std::to_string(LiveEventRun::StagesPassed()),
                                                        std::to_string(event.m_chainedMatch->GetStagesCount())});
  eventDescription->text = Words::Key(event.m_descKey);
  ofCarnival->SetActive(event.ThereIsACanival());
  // Everything below reads m_carnival, so it must stay behind this check; ofCarnival is already
  // hidden by then.
  if (!event.ThereIsACanival()) return;
  weapons->Show(event.m_carnival.get());
  itemsName->text = Words::Key(event.m_carnival->m_windowItemsNameKey);
}

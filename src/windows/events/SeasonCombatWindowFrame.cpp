#include "windows/events/SeasonCombatWindowFrame.h"

#include "engine/ui/text.h"
#include "rules/events/LiveEventRun.h"

DESCRIBE(SeasonCombatWindowFrame) {
  type.Base<Component>();
  FIELDS(combatsCounter, eventDescription, itemsName, weapons);
}

void SeasonCombatWindowFrame::Initialize(const SerializableLiveEvent& event) {
  bool isSeason = event.m_chainedMatch && event.m_chainedMatch->chainedType == ChainedType::SEASON;
  object->SetActive(isSeason);
  if (!isSeason) return;
  combatsCounter->text = Words::Key("EVENT_FIGHTS_OF", {std::to_string(LiveEventRun::StagesPassed()),
                                                        std::to_string(event.m_chainedMatch->GetStagesCount())});
  eventDescription->text = Words::Key(event.m_descKey);
  weapons->Show(event.m_carnival.get());
  if (event.m_carnival) itemsName->text = Words::Key(event.m_carnival->m_windowItemsNameKey);
}

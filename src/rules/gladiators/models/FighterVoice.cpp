/*
 * Lets two animation events trigger the same shout, played with the figure's voice, or 1 where
 * there is no figure.
 */
#include "rules/gladiators/models/FighterVoice.h"

#include "rules/gladiators/models/FighterFigure.h"

DESCRIBE(FighterVoice) {
  type.Base<Component>();
  FIELDS(shout);
  type.Operation("ShoutEvent", &FighterVoice::Shout);
  type.Operation("TauntEvent", &FighterVoice::Shout);
}

void FighterVoice::Shout() {
  auto* figure = object->GetInChildren<FighterFigure>();
  SoundManager::PlayUI(shout, figure ? figure->voice : 1);
}

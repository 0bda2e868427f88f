/*
 * Gives the fighter among its parents the path of a container of effects and, if there is a
 * figure, the pitch of its voice.
 */
#include "windows/fight/stage/fighter/FighterSoundsConfigurator.h"

#include "rules/gladiators/models/FighterFigure.h"
#include "windows/fight/stage/fighter/AbstractFighterFXAndSound.h"

DESCRIBE(FighterSoundsConfigurator) {
  type.Base<Component>();
  FIELDS(soundsPath, combatSoundsFolderName, combatSoundsContainer);
}

void FighterSoundsConfigurator::InitializeFighter(const std::shared_ptr<FighterData>&, bool) {
  if (auto* target = object->GetInParents<AbstractFighterFXAndSound>()) LoadCombatSounds(*target);
}

void FighterSoundsConfigurator::LoadCombatSounds(AbstractFighterFXAndSound& target) const {
  // Joined as they stand, so each folder has to bring its own slash.
  target.fxContainer = soundsPath + combatSoundsFolderName + combatSoundsContainer;
  if (auto* figure = Get<FighterFigure>()) target.defaultPitchMultiplier = figure->voice;
}

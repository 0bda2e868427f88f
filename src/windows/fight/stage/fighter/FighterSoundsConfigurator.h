#pragma once
#include "engine/world/component.h"
#include "rules/gladiators/models/FighterPart.h"

// On a gladiator's body: which sounds and effects go with it.
class FighterSoundsConfigurator : public Component, public FighterPart {
 public:
  std::string soundsPath = "SoundAndFXContainers/";
  std::string combatSoundsFolderName = "Combat/";
  std::string combatSoundsContainer;
  DESCRIBED_CLASS(FighterSoundsConfigurator)

  void InitializeFighter(const std::shared_ptr<FighterData>& fighter, bool showDefaultItems) override;
  void LoadCombatSounds(class AbstractFighterFXAndSound& target) const;
};

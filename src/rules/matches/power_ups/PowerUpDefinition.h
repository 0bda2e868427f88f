#pragma once
#include "engine/base/colour.h"
#include "engine/files/assets.h"
#include "engine/sound/clip.h"

class PassiveSkillSO;

ENUM(PowerUpTypes, int, None, Health, SkillPoints, StatArmor, StatDefense, StatAttack, StatDamage, StatMovementPoints)

// Something that the player may take into the next round; a file in assets/PowerUps/.
class PowerUpDefinition : public DataAsset {
 public:
  std::string titleKey, descriptionKey;
  PowerUpTypes powerUpType = PowerUpTypes::None;
  std::string sprite, statIcon;  // icons
  Colour backgroundColor;
  float value = 0;                                        // the share of life that is healed, or the points
  AssetRef<PassiveSkillSO> passiveSkillForStatsPowerUps;  // of all others
  AssetRef<SoundClip> powerUpSound;
  DESCRIBED_CLASS(PowerUpDefinition)

  float GetValue() const;
  std::string GetFormattedValue() const;
  std::string GetLocalizedDescription() const;
};

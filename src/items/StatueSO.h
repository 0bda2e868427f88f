#pragma once
#include "data/enums/FighterTypes.h"
#include "data/enums/Rarity.h"
#include "gladiators/classes/FighterTypeUnlockSO.h"
#include "gladiators/recruits/FighterStatueEquipmentOptions.h"

// A statue from which a gladiator is recruited, below "Statues/".
class StatueSO : public DataAsset {
 public:
  std::string id;
  Rarity minRarity = Rarity::R1;
  Rarity maxRarity = Rarity::R5;
  Rarity rewardRarity = Rarity::R1;  // of the statue as a reward
  std::vector<FighterTypes> availableTypes;
  bool equipedStatue = false;  // its gladiators come with equipment
  FighterStatueEquipmentOptions equipmentOptions;

  // The group that opening it unlocks: one just reached or bought; none as a rule.
  virtual const FighterTypeUnlockSO::Group* GetUnlockGroupContent(int hqLevel) const;
  DESCRIBED_CLASS(StatueSO)
};

// Always gives a gladiator of its group, and unlocks the group.
class GroupUnlockStatueSO : public StatueSO {
 public:
  UnlockGroup m_unlockGroup = UnlockGroup::NONE;
  UnlockGroup GetUnlockGroup() const { return m_unlockGroup; }
  const FighterTypeUnlockSO::Group* GetUnlockGroupContent(int hqLevel) const override;
  DESCRIBED_CLASS(GroupUnlockStatueSO)
};

ENUM(UnlockMode, int, NONE, AUTO, RANDOM)

// Chooses by itself which group it unlocks: the next one, or one that stays the same all day.
class AutoGroupUnlockStatueSO : public StatueSO {
 public:
  static constexpr const char* ERROR_KEY = "STATUE_AUTO_FIGHTER_UNLOCK_ERROR";
  UnlockMode m_unlockMode = UnlockMode::NONE;
  const FighterTypeUnlockSO::Group* GetUnlockGroupContent(int hqLevel) const override;
  DESCRIBED_CLASS(AutoGroupUnlockStatueSO)
};

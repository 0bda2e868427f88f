#pragma once
#include "engine/base/event.h"
#include "rules/gladiators/recruits/FighterCustomization.h"

class CharacterInfo;
class FighterSkills;
struct StatueContents;
enum class UnlockGroup : int32_t;

// New gladiators from statues.
class FighterRecruits {
 public:
  static constexpr float MIN_UNIT_FOR_INCREASE_RANK = 7;
  static constexpr float MAX_UNIT_FOR_NOT_INCREASE_RANK = 3;
  static constexpr float MIN_UNIT_FOR_INCREASE_RANK_SPECIAL = 4;

  FighterRecruits(FighterCustomization& customization, FighterSkills& skills)
      : customization_(customization), skills_(skills) {}

  Event<const StatueContents&> OnStatueOpened;  // its gladiator is there

  // None, with an error, when nobody fits. Whether the player keeps the gladiator is up to who asked.
  std::shared_ptr<FighterData> GetRandomStatueFighter(const StatueContents& statue, int hqLevel);
  // Near the mean level of the gladiators in the city.
  static int GetFighterRankForNewFighters(bool isSpecialStatue);

 private:
  static UnlockGroup DrawGroup(int hqLevel);
  static Rarity DrawRarity(const StatueContents& statue);
  static const CharacterInfo* DrawLook(UnlockGroup group, int hqLevel, Rarity& rarity);
  FighterCustomization& customization_;
  FighterSkills& skills_;
};

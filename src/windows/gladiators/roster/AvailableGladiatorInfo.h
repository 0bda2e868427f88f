#pragma once
#include "data/gladiators/FighterData.h"
#include "engine/world/component.h"

class Bar;
class BetterWeaponAvailableBadge;
class Image;
class Text;
class Thumbnail;

// A gladiator in the roster, a bed that is free, or one that a larger residence would have.
class AvailableGladiatorInfo : public Component {
 public:
  using Gladiator = std::shared_ptr<FighterData>;
  DESCRIBED_CLASS(AvailableGladiatorInfo)
  void Open(const Gladiator& shown, bool isAvailableSlot, int unlockAt);  // counted from 1; 0: nobody knows
  const Gladiator& Fighter() const { return fighter; }

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  virtual void DoAction();  // pressed: shows the gladiator

 private:
  void ShowGladiator();
  Ref<Object> availableGrp, emptySlot, levelUpBadge;
  Ref<Text> gladiatorNameTxt, statusTxt, powerTxt, rankLvlTxt, emptyTxt;
  Ref<Image> gladiatorClassImg, statusImg, lock;
  Ref<Thumbnail> gladiatorThumb;
  Ref<Bar> expSlider, healthSlider;
  Ref<BetterWeaponAvailableBadge> weaponBadge;
  Gladiator fighter;
};

#pragma once
#include "windows/gladiators/houses/HouseWork.h"

class Bar;
class Image;
class QevBuyHardButton;
class QevMultiResourceButton;
class Text;
class Thumbnail;
class VeltrinButton;

// A gladiator in the list of a house: what it could do for him, or how far it is.
class QevGladiatorActionInfo : public Component {
 public:
  DESCRIBED_CLASS(QevGladiatorActionInfo)
  void Initialize(CityFighter& gladiator, ActionBuilding& building);
  void UpdateStatus();
  void Highlight();  // the player came for him, or the work on him has just begun or ended
  CityFighter* GetCityFighter() const { return gladiator; }

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  void Show(const HouseWork& work);
  Ref<Thumbnail> iconGladiator;
  Ref<Image> classImg;
  Ref<Text> gladiatorNameTxt, gladiatorLevelTxt, power, extraPower, disabledTxt, doneTxt;
  Ref<Object> powerGrp, runningGrp, levelUpBadge, highlight;
  Ref<Bar> lifeBar, workBar;
  Ref<QevMultiResourceButton> actionButton;
  Ref<QevBuyHardButton> hardButton;
  Ref<VeltrinButton> infoButton;
  Ref<CityFighter> gladiator;
  Ref<ActionBuilding> myBuilding;
  std::shared_ptr<Veltrin::TaskManaging::Task> running;
  float health_ = 0;  // as it is shown
};

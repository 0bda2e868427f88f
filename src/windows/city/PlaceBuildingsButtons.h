#pragma once
#include "engine/ui/button.h"
#include "rules/city/grid/CityObstacle.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/floats/QevUIFloat.h"

class Building;

// Under a new building: it shall stand here, or not be built. While it does not fit there is only the second.
class PlaceBuildingsButtons : public QevUIFloat {
 public:
  using Action = std::function<void()>;
  DESCRIBED_CLASS(PlaceBuildingsButtons)
  void Setup(Building& target, Action okAction, Action noAction);  // ignored while it is open
  void Close() override;

 protected:
  void OnCreate() override;

 private:
  void OKButton(Object&);
  void NoButton(Object&);
  Ref<VeltrinButton> okButton, noButton;
  Action okAction, noAction;
  bool opened = false;
};

// Over a chosen obstacle: its removal.
class ObstacleSelectedButtons : public QevUIFloat {
 public:
  std::string buyTitleKey = "REMOVE_OBSTACLE", buyMessageKey = "REMOVE_OBSTACLE_MESSAGE";
  DESCRIBED_CLASS(ObstacleSelectedButtons)
  void Open(Object* obstacle) override;
  void Close() override;

 protected:
  void OnCreate() override;

 private:
  void RemoveObstacleHandler(Object&);
  Ref<CityObstacle> obstacle;
  Ref<Button> removeButton;
};

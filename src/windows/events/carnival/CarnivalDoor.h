#pragma once
#include "engine/ui/display.h"
#include "windows/common/VeltrinButton.h"

// Around the tile that leads to the carnival. It is there while one is on, and tells how much can be had.
class CarnivalDoor : public Component {
 public:
  DESCRIBED_CLASS(CarnivalDoor)

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  void Refresh();
  static int CountWhatWaits();
  Ref<VeltrinButton> carnival;
  Ref<Badge> carnivalWaits;
};

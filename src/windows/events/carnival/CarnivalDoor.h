#pragma once
#include "engine/ui/display.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/displays/CountingBadge.h"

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

// How many kinds of its chests can be opened, on its badge.
class CarnivalChestsBadge : public CountingBadge {
 public:
  DESCRIBED_CLASS(CarnivalChestsBadge)
  static int CountChests();

 protected:
  int Count() const override { return CountChests(); }
};

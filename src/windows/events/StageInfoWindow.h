#pragma once
#include "windows/common/QevWindow.h"
#include "windows/events/CombatWindowFrames.h"
#include "windows/events/EventPicture.h"

// One stage of an event: against whom, with whom, and what it brings.
class StageInfoWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(StageInfoWindow)
  void Open(int stage);
  using QevWindow::Open;

 private:
  Ref<EventPicture> eventBackground;
  Ref<Image> shield;
  Ref<Text> mode, number, power, rewardsTitle;
  Ref<CombatmWindowFrame> combatFrame;
};

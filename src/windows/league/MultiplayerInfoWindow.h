#pragma once
#include "engine/ui/text.h"
#include "windows/common/QevWindow.h"

// How the league works, in a few sentences.
class MultiplayerInfoWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(MultiplayerInfoWindow)
  MultiplayerInfoWindow() { popUpWindow = true; }
  void Open() override;

 private:
  Ref<Text> points;
};

#pragma once
#include "engine/world/component.h"

// Says what the marks and lights of its object's view lie over: first by layer, then by their order within it.
class SortingRenderLayerChanger : public Component {
 public:
  std::string sortingLayer = "Default";  // or Background, Foreground
  int orderInLayer = 0;
  DESCRIBED_CLASS(SortingRenderLayerChanger)
  void UpdateLayerOptions();  // after a change

 protected:
  void OnCreate() override { UpdateLayerOptions(); }
};

#pragma once
#include "engine/world/component.h"
#include "gladiators/models/FighterPart.h"

// Dresses the figure below it: weapons and helmet of the gladiator, and the colours of its side.
class FighterFigure : public Component, public FighterPart {
 public:
  void InitializeFighter(const std::shared_ptr<FighterData>& fighter, bool showDefaultItems) override;
  DESCRIBED_CLASS(FighterFigure)

 protected:
  void OnStart() override;
};

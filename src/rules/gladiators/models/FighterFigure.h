#pragma once
#include "engine/render/particle_view.h"
#include "rules/gladiators/models/FighterPart.h"

// Dresses the figure below it: weapons, helmet and armour of the gladiator, and the colours of its side. It can be done
// again when the gladiator has changed.
class FighterFigure : public Component, public FighterPart {
 public:
  bool showsItems = true;  // no: neither helmet nor weapons hide his looks
  void InitializeFighter(const std::shared_ptr<FighterData>& fighter, bool showDefaultItems) override;
  DESCRIBED_CLASS(FighterFigure)

 protected:
  void OnStart() override;

 private:
  std::optional<std::string> ownHelmet_, ownSwaps_;  // as its template has them
  Ref<ParticleView> aura_;
};

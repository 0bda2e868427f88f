#pragma once
#include "engine/world/component.h"
#include "rules/gladiators/models/SkinManager.h"

class FigureView;

// Gives a face and colours to a body that stands in a scene and is no gladiator's: a fixed look, or one of chance.
class StandAloneVisualFighterConfiguration : public Component {
 public:
  AssetRef<SkinConfigScriptableObject> fixedConfig;
  DESCRIBED_CLASS(StandAloneVisualFighterConfiguration)
  void UpdateFixedConfig();

 protected:
  void OnStart() override { UpdateFixedConfig(); }

 private:
  static void CheckForHelemtTint(FigureView& figure, const SavableSkinConfig& look);
};

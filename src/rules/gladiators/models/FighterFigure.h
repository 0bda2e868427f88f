#pragma once
#include "engine/render/model_builder.h"
#include "engine/render/particle_view.h"
#include "rules/gladiators/models/FighterPart.h"

class FigureView;

// Dresses the figure below it: weapons, helmet and armour of the gladiator, and the colours of its side. It can be done
// again when the gladiator has changed.
class FighterFigure : public Component, public FighterPart {
 public:
  bool showsHelmet = true;  // it hides his hair, and can be laid down
  float voice = 1;          // pitch
  void InitializeFighter(const std::shared_ptr<FighterData>& fighter, bool showDefaultItems) override;
  void StopParticles();  // those in the air live on
  void HideParticles();
  static void ShowWounds(FigureView& figure, float health);  // a share of the most he can have
  DESCRIBED_CLASS(FighterFigure)

 protected:
  void OnStart() override;

 private:
  std::optional<FigureLook> own_;  // as its template has it
  std::optional<vec3> ownScale_;
  Ref<ParticleView> aura_;
};

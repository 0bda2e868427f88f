#pragma once
#include "engine/world/component.h"

class FigureView;
class ModelView;

// A cape that hangs from the shoulders of the figure above it, in that figure's colours: it trails behind whoever runs
// and swings on when he stops. Stands beside the cape's model, whose named parts hang from each other.
class HeroCape : public Component {
 public:
  vec3 shoulders{0, 0.82f, -0.36f};  // from the joint of the spine
  float rest = 12;                   // degrees that it stands off while nothing moves
  DESCRIBED_CLASS(HeroCape)
  void ActivateCape() { isActive_ = true; }

 protected:
  void OnEnable() override;
  void OnStart() override;
  void OnLateFrame() override;

 private:
  void Hang();  // where the shoulders are now
  void Swing(vec3 speed);
  struct Fold {
    float angle = 0, speed = 0;
  };
  Ref<FigureView> figure_;
  Ref<ModelView> cloth_;
  std::vector<Fold> folds_;  // from the shoulders down
  float aside_ = 0;
  std::optional<vec3> last_;
  bool isActive_ = false;
};

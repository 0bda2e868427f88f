#pragma once
#include "core/utils/MinMax.h"
#include "engine/render/view.h"

// Scatters stains over the floor around it as soon as it is made. They stay when it goes.
class BloodSplat : public Component {
 public:
  std::vector<std::string> bloodSplat;             // templates, any of which may be taken
  MinMax sizeVariation{.min = 0.7f, .max = 1.3f};  // of their own size
  int bloodSplatQuantity = 1;
  DESCRIBED_CLASS(BloodSplat)

 protected:
  void OnStart() override;
};

// A dark, frayed spot on the floor that spreads until it has its size.
class FloorStain : public View {
 public:
  float radius = 0.6f, frayed = 0.3f;  // share of the radius by which its edge comes and goes
  float spreads = 1;                   // seconds
  Colour colour{0.45f, 0.06f, 0.08f, 0.6f};
  DESCRIBED_CLASS(FloorStain)

 protected:
  void OnCreate() override;
  void Draw(DrawList& list) override;

 private:
  double since_ = 0;
  std::vector<float> edge_;  // shares of the radius, around
};

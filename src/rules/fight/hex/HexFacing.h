#pragma once
#include "engine/world/component.h"

// Which of the two follows the other. Passive: the facing, until it is set. Snap: each the other. Enforce: the object.
// Disable: nobody, and the object stays unturned. Independent: nobody.
ENUM(HexRotationMode, int, Passive, Snap, Enforce, Disable, Independent)

// Keeps its object turned to one of twelve directions, counted from that of the first neighbour, counter-clockwise.
class HexFacing : public Component {
 public:
  using RotationMode = HexRotationMode;
  float facing = 0;  // in steps of 60 degrees, halves allowed
  RotationMode rotationMode = RotationMode::Passive;
  DESCRIBED_CLASS(HexFacing)

  int HalfSextant() const { return twelfth_; }
  void SetHalfSextant(int index);
  void SetFacing(float sextants);
  void SetAngle(float degrees);
  void SetRotationMode(RotationMode mode);
  void SetLocalZ(float angle, bool radians);  // about the plane's normal

 protected:
  void OnFrame() override;

 private:
  float LocalZ() const;  // degrees
  void ApplyFacing(bool active);
  void UpdateFacing();
  void Update12th();
  void OnChanged12th() { facing = float(twelfth_) * 0.5f; }
  void OnChangedFacing();
  void OnChangedAngle();
  void OnChangedRotationMode();

  float angle_ = 0;  // as applied or read last
  int twelfth_ = 0;
  RotationMode mode_ = RotationMode::Passive;
};

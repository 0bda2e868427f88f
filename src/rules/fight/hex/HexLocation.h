#pragma once
#include "engine/world/component.h"
#include "rules/fight/hex/HexCoord.h"

// Keeps its object on a cell of the plane: whichever of the two changes, the other follows. Heights are left alone.
class HexLocation : public Component {
 public:
  HexCoord location;
  float gridScale = 1;    // plane units for one of the library's
  bool autoSnap = false;  // to the middle of the cell
  DESCRIBED_CLASS(HexLocation)

  void SetLocation(HexCoord hex);
  void SetPosition(vec3 position);  // not scaled
  void SetAutoSnap(bool on);
  void SetGridScale(float scale);
  void Snap();

 protected:
  void OnFrame() override;

 private:
  void ApplyLocation();
  void UpdateLocation();
  void UpdatePosition();
  void OnChangedLocation() { ApplyLocation(); }
  void OnChangedPosition();
  void OnChangedAutoSnap();
  void OnChangedGridScale();

  // As applied last.
  HexCoord hex_;
  vec3 position_{0};
  float scale_ = 0;
  bool snap_ = false;
};

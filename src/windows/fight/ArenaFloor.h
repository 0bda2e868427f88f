#pragma once
#include "engine/render/floor_marks.h"
#include "rules/fight/hex/HexCoord.h"

// The cells of the arena as they are seen, painted for whoever is to stand or be hit there.
class ArenaFloor : public Component {
 public:
  static inline Ref<ArenaFloor> Instance;
  DESCRIBED_CLASS(ArenaFloor)

  void Paint(HexCoord cell, Colour colour);  // its opacity says how strongly
  void Wipe();
  const std::vector<vec3>& Middles() const { return middles_; }  // of all cells that can be entered

 protected:
  void OnCreate() override;

 private:
  Ref<FloorMarks> marks_;
  std::vector<vec3> middles_;
  std::map<HexCoord, int> cells_;
};

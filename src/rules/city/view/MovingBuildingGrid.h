#pragma once
#include "engine/render/view.h"

// The outline of what a building covers, drawn on the ground below it: one colour where it fits, another where it does
// not.
class MovingBuildingGrid : public View {
 public:
  float DISTANCE_PER_UNIT = 0.5f;  // from the middle to a side, for each square
  Colour notAvailableColor = Colour::Hex(0xd8452f), freeColor = Colour::Hex(0x7ed957);
  bool tintBottom = true;
  DESCRIBED_CLASS(MovingBuildingGrid)

  // Once: where it goes when it is detached, and the side of a square.
  void Setup(Object& home, float gridSquareSize);
  void Attach(Object& parent, int xSize, int ySize, bool isDecoration);
  void Detach();
  void SetAvailablePlace(bool available, bool forced);
  bool IsAvailable() const { return isAvailable; }
  void SetOriginalColor(Colour color) { originalColor = color; }

 protected:
  void Draw(DrawList& list) override;

 private:
  Ref<Object> originalTr;
  Colour originalColor, shown_;
  bool isAvailable = true;
  vec2 halfSize_{0};
};

// The lines between all squares, seen while something is placed.
class GridProjector : public View {
 public:
  float squareSize = 2;
  vec3 origin{0};
  int columns = 0, rows = 0;
  std::string colour = "linen";
  DESCRIBED_CLASS(GridProjector)

 protected:
  void Draw(DrawList& list) override;
};

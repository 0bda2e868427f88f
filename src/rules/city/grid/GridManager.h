#pragma once
#include "engine/render/space.h"
#include "engine/world/component.h"

// The squares that the city stands on, and who stands on each. Sizes are in squares, along x and z; odd ones stand on
// the middle of a square, even ones on a corner.
class GridManager : public Component {
 public:
  static inline Ref<GridManager> Instance;
  float squareSize = 2;
  vec3 size{60, 0, 60};  // of the whole, from the object's own place; that is a multiple of a square's side
  DESCRIBED_CLASS(GridManager)

  void CreateGrid();
  glm::ivec2 GetGridSize() const { return {int(size.x / squareSize), int(size.z / squareSize)}; }
  glm::ivec2 FromWorldCoordinatesToGrid(vec3 position) const;
  vec3 FromGridCoordinatesToWorld(int x, int y) const;
  vec2 MiddleOf(glm::ivec2 square) const;  // x and z

  void SnapToGrid(Object& object, vec2 cells, float yOffset) const;
  // There, or at the nearest free place. False when there is none: it stays where it was.
  bool PlaceObjectInGrid(Object& object, vec2 cells, float yOffset, bool fillSpace);
  bool SearchAndPlaceFreeSpace(Object& object, vec2 cells, bool fillSpace);
  void ToggleGridSlot(Object& object, vec2 cells, bool fill);
  void RemoveObjectFromGrid(Object& object, vec2 cells) { ToggleGridSlot(object, cells, false); }
  bool CheckIntersection(Object& object, vec2 cells) const { return GetIntersectionObject(object, cells); }
  Object* GetIntersectionObject(Object& object, vec2 cells) const;  // itself where it leaves the grid
  std::vector<Object*> GetIntersectionObjects(Object& object, vec2 cells) const;
  Object* GetOccupant(int x, int y) const;
  Event<> OnChanged;  // somebody stands elsewhere, or is gone

 protected:
  void OnCreate() override;
  virtual vec2 GetSize(const Object& object) const = 0;

 private:
  // Columns and rows that a footprint around that square covers, the last one excluded.
  struct Footprint {
    glm::ivec2 from, to;
  };
  static Footprint Around(glm::ivec2 middle, vec2 cells);
  bool IsInside(const Footprint& f) const;
  Object* FindBlocking(const Object& object, glm::ivec2 from, vec2 cells, int& skip) const;
  std::vector<Ref<Object>> gridSlots;
  glm::ivec2 count_{0};
};

// The city's, where buildings and obstacles know how large they are.
class QevGridManager : public GridManager {
 public:
  DESCRIBED_CLASS(QevGridManager)

 protected:
  vec2 GetSize(const Object& object) const override;
};

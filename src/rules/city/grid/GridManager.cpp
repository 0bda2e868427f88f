/*
 * Keeps a flat array of slots, one for each square of the city, pointing to the object that stands
 * there. A world position becomes a square, the footprint is spread around it, and the slots under
 * it are read or filled. PlaceObjectInGrid snaps an object where it is if that is free and inside,
 * and otherwise SearchAndPlaceFreeSpace looks for the nearest gap. Slots are found from the
 * object's present position, so they must be cleared before it is moved.
 */
#include "rules/city/grid/GridManager.h"

#include "core/Footprint.h"

DESCRIBE(GridManager) {
  type.Base<Component>();
  FIELDS(squareSize, size);
}
DESCRIBE(QevGridManager) { type.Base<GridManager>(); }

vec2 QevGridManager::GetSize(const Object& object) const {
  auto* footprint = object.Get<::Footprint>();
  return footprint ? vec2(footprint->Cells()) : vec2(1);
}

void GridManager::OnCreate() {
  if (!Instance) Instance = this;
  CreateGrid();
}
void GridManager::CreateGrid() {
  if (!gridSlots.empty()) return;
  count_ = GetGridSize();
  gridSlots.resize(size_t(count_.x * count_.y));
}

glm::ivec2 GridManager::FromWorldCoordinatesToGrid(vec3 position) const {
  vec3 from = (position - object->Position()) / squareSize;
  // Rounded down and not just cast: -0.5 must become -1, outside the grid, where a cast gives 0.
  return {int(std::floor(from.x)), int(std::floor(from.z))};
}
vec3 GridManager::FromGridCoordinatesToWorld(int x, int y) const {
  return object->Position() + squareSize * vec3(x, 0, y);
}

vec2 GridManager::MiddleOf(glm::ivec2 square) const {
  vec3 corner = FromGridCoordinatesToWorld(square.x, square.y);
  return vec2(corner.x, corner.z) + squareSize / 2;
}

// The end is exclusive. 3 cells around 5 run from 4 to 7 and cover 4, 5 and 6; 2 cells cover 4 and
// 5, so an even size leans to the lower side.
GridManager::Footprint GridManager::Around(glm::ivec2 middle, vec2 cells) {
  glm::ivec2 size(cells), half = size / 2, odd = size % 2;
  return {middle - half, middle + half + odd};
}
bool GridManager::IsInside(const Footprint& f) const {
  return f.from.x >= 0 && f.from.y >= 0 && f.to.x <= count_.x && f.to.y <= count_.y;
}
Object* GridManager::GetOccupant(int x, int y) const {
  bool isThere = x >= 0 && y >= 0 && x < count_.x && y < count_.y;
  return isThere ? gridSlots[size_t(y * count_.x + x)].Get() : nullptr;
}

// An odd size is centred on a square, an even one on a line: with squares of 2, 5.3 becomes 5 for
// 3 cells and 4 for 2.
void GridManager::SnapToGrid(Object& object, vec2 cells, float yOffset) const {
  vec3 at = object.Position();
  glm::ivec2 odd = glm::ivec2(cells) % 2;
  auto snap = [&](float value, int isOdd) {
    return squareSize * std::floor(value / squareSize) + squareSize * 0.5f * float(isOdd);
  };
  object.SetPosition({snap(at.x, odd.x), yOffset, snap(at.z, odd.y)});
}

std::vector<Object*> GridManager::GetIntersectionObjects(Object& object, vec2 cells) const {
  Footprint f = Around(FromWorldCoordinatesToGrid(object.Position()), cells);
  std::vector<Object*> found;
  for (int x = std::max(f.from.x, 0); x < std::min(f.to.x, count_.x); ++x)
    for (int y = std::max(f.from.y, 0); y < std::min(f.to.y, count_.y); ++y) {
      Object* other = GetOccupant(x, y);
      if (other && other != &object && std::find(found.begin(), found.end(), other) == found.end())
        found.push_back(other);
    }
  return found;
}
// Returns the object itself when its footprint leaves the grid, so that callers need only test for
// null.
Object* GridManager::GetIntersectionObject(Object& object, vec2 cells) const {
  if (!IsInside(Around(FromWorldCoordinatesToGrid(object.Position()), cells))) return &object;
  auto others = GetIntersectionObjects(object, cells);
  return others.empty() ? nullptr : others.front();
}

void GridManager::ToggleGridSlot(Object& object, vec2 cells, bool fill) {
  Footprint f = Around(FromWorldCoordinatesToGrid(object.Position()), cells);
  for (int x = std::max(f.from.x, 0); x < std::min(f.to.x, count_.x); ++x)
    for (int y = std::max(f.from.y, 0); y < std::min(f.to.y, count_.y); ++y) {
      // Clearing spares slots held by others, and compares even an ended object, so that one being
      // destroyed still gives up its place.
      Ref<Object>& slot = gridSlots[size_t(y * count_.x + x)];
      if (fill)
        slot = object;
      else if (slot.GetEvenIfEnded() == &object)
        slot = nullptr;
    }
  OnChanged.Raise();
}

bool GridManager::PlaceObjectInGrid(Object& object, vec2 cells, float yOffset, bool fillSpace) {
  if (GetIntersectionObject(object, cells)) return SearchAndPlaceFreeSpace(object, cells, fillSpace);
  SnapToGrid(object, cells, yOffset);
  if (fillSpace) ToggleGridSlot(object, cells, true);
  return true;
}

// The object's own slots count as free, so it may be moved by less than its size.
Object* GridManager::FindBlocking(const Object& object, glm::ivec2 from, vec2 cells, int& skip) const {
  for (int x = 0; x < int(cells.x); ++x)
    for (int y = 0; y < int(cells.y); ++y) {
      Object* other = GetOccupant(from.x + x, from.y + y);
      if (!other || other == &object) continue;
      skip = y;
      return other;
    }
  return nullptr;
}

// The last column and row are never used, so that a way leads around the city.
bool GridManager::SearchAndPlaceFreeSpace(Object& object, vec2 cells, bool fillSpace) {
  glm::ivec2 size(cells), origin = FromWorldCoordinatesToGrid(object.Position());
  std::optional<glm::ivec2> nearest;
  float shortest = 0;
  for (int x = 0; x < count_.x - size.x; ++x)
    for (int y = 0; y < count_.y - size.y; ++y) {
      int skip = 0;
      if (FindBlocking(object, {x, y}, cells, skip)) {
        // Every start up to the blocked square would hit it again: from y 3 with skip 2 square 5
        // is taken, so the loop goes on at 6.
        y += skip;
        continue;
      }
      // Around splits this middle in the same way, so the slots filled later are the ones checked
      // here.
      glm::ivec2 middle = glm::ivec2(x, y) + size / 2;
      float distance = glm::distance(vec2(middle), vec2(origin));
      if (nearest && distance >= shortest) continue;
      nearest = middle;
      shortest = distance;
    }
  // The object has not been moved yet, so a failed search leaves it where it was.
  if (!nearest) return false;
  object.SetPosition(FromGridCoordinatesToWorld(nearest->x, nearest->y));
  SnapToGrid(object, cells, 0);
  if (fillSpace) ToggleGridSlot(object, cells, true);
  return true;
}

/*
 * Draws flat marks on the ground: the outline of one building, coloured by whether it fits, and
 * the lines of the whole grid. The outline hangs on the object it belongs to and so follows it
 * while it is dragged. Setup comes before anything else, because it sets the home that Detach
 * returns to and the scale of the outline.
 */
#include "rules/city/view/MovingBuildingGrid.h"

#include "engine/base/log.h"
#include "engine/render/draw_list.h"
#include "engine/render/palette.h"

DESCRIBE(MovingBuildingGrid) {
  type.Base<View>();
  FIELDS(DISTANCE_PER_UNIT, notAvailableColor, freeColor, tintBottom);
}
DESCRIBE(GridProjector) {
  type.Base<View>();
  FIELDS(squareSize, origin, columns, rows, colour);
}

namespace {
constexpr float ABOVE_GROUND = 0.05f;

void DrawLine(Flats& flats, vec3 from, vec3 to, float width, vec4 colour) {
  // The cross product with the up direction gives the way across the line on the ground. The ends
  // must differ and not lie above each other, or there is no such direction.
  vec3 aside = glm::normalize(glm::cross(to - from, vec3(0, 1, 0))) * (width / 2);
  flats.Strip(from - aside, to - aside, colour, from + aside, to + aside, colour);
}
}  // namespace

void MovingBuildingGrid::Setup(Object& home, float gridSquareSize) {
  // A second call would scale the distance twice.
  if (originalTr) return;
  originalTr = home;
  DISTANCE_PER_UNIT *= gridSquareSize;
  originalColor = freeColor;
  Detach();
}

void MovingBuildingGrid::Attach(Object& parent, int xSize, int ySize, bool) {
  object->SetActive(true);
  object->SetParent(&parent, false);
  object->SetLocalPosition(vec3(0));
  object->SetLocalScale(vec3(1));
  // With squares of 2 the distance is 0.5 * 2 = 1, so a building of 3 by 2 squares gets half sizes
  // 3 and 2 and an outline of 6 by 4.
  halfSize_ = DISTANCE_PER_UNIT * vec2(xSize, ySize);
  // Forced, so that a colour set since the last time is shown even if the place was free before
  // too.
  SetAvailablePlace(true, true);
}

void MovingBuildingGrid::Detach() {
  if (!originalTr) return Log::Error("[ERROR] Detach building with null");
  object->SetParent(originalTr, false);
  object->SetActive(false);
}

void MovingBuildingGrid::SetAvailablePlace(bool available, bool forced) {
  if (available == isAvailable && !forced) return;
  isAvailable = available;
  shown_ = available ? originalColor : notAvailableColor;
}

void MovingBuildingGrid::Draw(DrawList& list) {
  constexpr float WIDTH = 0.22f, BOTTOM = 0.22f, BESIDE = 0.06f;
  vec3 at = object->Position();
  // A fixed height keeps the outline on the ground, however high its parent is. The corners follow
  // the world's axes, whatever way the parent is turned.
  at.y = ABOVE_GROUND;
  vec2 half = halfSize_ + BESIDE;
  std::array corners{at + vec3(-half.x, 0, half.y), at + vec3(half.x, 0, half.y), at + vec3(half.x, 0, -half.y),
                     at + vec3(-half.x, 0, -half.y)};
  vec4 colour(shown_.r, shown_.g, shown_.b, 0.95f);
  vec4 below = tintBottom ? vec4(vec3(colour), BOTTOM) : vec4(1, 1, 1, BOTTOM);
  list.marks.Strip(corners[0], corners[1], below, corners[3], corners[2], below);
  for (size_t i = 0; i < corners.size(); ++i) {
    vec3 a = corners[i], b = corners[(i + 1) % corners.size()];
    // Each line runs on by half its width, 0.11 at both ends, which fills the notches at the
    // corners.
    vec3 past = glm::normalize(b - a) * (WIDTH / 2);
    DrawLine(list.marks, a - past, b + past, WIDTH, colour);
  }
}

void GridProjector::Draw(DrawList& list) {
  constexpr float WIDTH = 0.07f, STRENGTH = 0.34f;
  vec4 line(Palette::Get().Find(colour).colour, STRENGTH);
  // At half the height of the outline, so that a building's outline lies over these lines.
  vec3 start = origin + vec3(0, ABOVE_GROUND / 2, 0);
  vec3 right(squareSize * float(columns), 0, 0), up(0, 0, squareSize * float(rows));
  // One line more than there are columns: 10 columns give 11 lines, with both edges of the grid.
  for (int i = 0; i <= columns; ++i) {
    vec3 from = start + right * (float(i) / float(columns));
    DrawLine(list.marks, from, from + up, WIDTH, line);
  }
  for (int i = 0; i <= rows; ++i) {
    vec3 from = start + up * (float(i) / float(rows));
    DrawLine(list.marks, from, from + right, WIDTH, line);
  }
}

/*
 * Plans the paving once for the whole grid: a turned model of stones on each cell of the square,
 * and an ornament where two of its edges meet. The base class calls Plan when it draws, after it
 * has made sure that there is a grid.
 */
#include "rules/city/view/CitySquare.h"

#include "rules/city/grid/GridManager.h"
#include "rules/city/view/CityRoads.h"

DESCRIBE(CitySquare) {
  type.Base<FreeGroundView>();
  type.MakesObject();
  FIELDS(paving, corner);
}

namespace {
constexpr float ASIDE = 0.5f;  // corners are kept clear for those who walk there
}

void CitySquare::Plan() {
  const GridManager& grid = *GridManager::Instance;
  const CityRoads* roads = CityRoads::Instance;
  const ModelFile* stones = ModelFile::Load(paving);
  const ModelFile* ornament = ModelFile::Load(corner);
  if (!roads || !stones || !ornament) return;
  glm::ivec2 count = grid.GetGridSize();
  for (int x = 0; x < count.x; ++x)
    for (int y = 0; y < count.y; ++y) {
      vec2 middle = grid.MiddleOf({x, y});
      if (!roads->IsOnSquare(middle)) continue;
      // Cell (1, 2) gives 13 % 4 = 1, a quarter turn.
      ModelBuilder::Place place;
      // Each square of stones lies another way round, so that no pattern shows.
      place.at = glm::rotate(glm::translate(mat4(1), {middle.x, 0, middle.y}),
                             glm::half_pi<float>() * float((x * 7 + y * 3) % 4), vec3(0, 1, 0));
      Add(*stones, place);
      // Only corners pass, where both distances from the centre are large. With a radius of 6.2
      // and squares of 2 the limit is 4.2: a middle at (5, 5) gets an ornament, moved out to (5.5,
      // 5.5), and one at (5, 3) does not.
      if (std::min(std::abs(middle.x), std::abs(middle.y)) < roads->squareRadius - grid.squareSize) continue;
      vec2 aside = middle + glm::sign(middle) * ASIDE;
      place.at = glm::translate(mat4(1), {aside.x, 0, aside.y});
      Add(*ornament, place);
    }
}

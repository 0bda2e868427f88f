/*
 * Scatters plants over the green parts of the city's grid and hides them on squares where a road
 * runs. Plan chooses model, place, turn, size and tone by chance and hands them to the base class.
 */
#include "rules/city/view/CityMeadow.h"

#include <sstream>

#include "engine/base/random.h"
#include "rules/city/grid/GridManager.h"
#include "rules/city/people/CityPaths.h"
#include "rules/city/view/CityRoads.h"

DESCRIBE(CityMeadow) {
  type.Base<FreeGroundView>();
  type.MakesObject();
  FIELDS(plants, density);
}

void CityMeadow::Plan() {
  GridManager* grid = GridManager::Instance;
  std::vector<const ModelFile*> files;
  // A path that is written twice is in the list twice and so is picked twice as often.
  std::istringstream words(plants);
  for (std::string path; words >> path;)
    if (const ModelFile* file = ModelFile::Load(path)) files.push_back(file);
  if (files.empty()) return;

  // The fixed seed gives the same meadow each time.
  Random random(17);
  glm::ivec2 count = grid->GetGridSize();
  for (int i = 0, all = int(float(count.x * count.y) * density); i < all; ++i) {
    vec3 at = grid->object->Position() + vec3(random.Range(0.0f, grid->size.x), 0, random.Range(0.0f, grid->size.z));
    float turn = random.Range(0.0f, 360.0f), size = random.Range(0.8f, 1.5f), tone = random.Range(-0.07f, 0.07f);
    const ModelFile* plant = random.Pick(files);
    // Tested only after all the draws, so a refused place does not shift the plants that follow.
    if (!CityPaths::IsGreen({at.x, at.z})) continue;
    ModelBuilder::Place place;
    place.at = glm::scale(glm::rotate(glm::translate(mat4(1), at), glm::radians(turn), vec3(0, 1, 0)), vec3(size));
    place.tone = tone;
    Add(*plant, place);
  }
}

bool CityMeadow::IsShown(glm::ivec2 square) const {
  return !CityRoads::Instance || !CityRoads::Instance->IsRoad(GridManager::Instance->MiddleOf(square));
}

#include "rules/city/view/CityMeadow.h"

#include <sstream>

#include "engine/base/random.h"
#include "engine/render/draw_list.h"
#include "engine/render/model_builder.h"
#include "rules/city/grid/GridManager.h"
#include "rules/city/people/CityPaths.h"
#include "rules/city/view/CityRoads.h"

DESCRIBE(CityMeadow) {
  type.Base<View>();
  type.MakesObject();
  FIELDS(plants, density);
}

void CityMeadow::OnStart() {
  CityRoads::OnLaid.Add(this, &CityMeadow::HandleOnChanged);
  if (GridManager* grid = GridManager::Instance) grid->OnChanged.Add(this, &CityMeadow::HandleOnChanged);
}

void CityMeadow::Plan() {
  GridManager* grid = GridManager::Instance;
  std::vector<const ModelFile*> files;
  std::istringstream words(plants);
  for (std::string path; words >> path;)
    if (const ModelFile* file = ModelFile::Load(path)) files.push_back(file);
  if (!grid || files.empty()) return;

  Random random(17);
  ModelBuilder builder(all_);
  glm::ivec2 count = grid->GetGridSize();
  for (int i = 0, all = int(float(count.x * count.y) * density); i < all; ++i) {
    vec3 at = grid->object->Position() + vec3(random.Range(0.0f, grid->size.x), 0, random.Range(0.0f, grid->size.z));
    float turn = random.Range(0.0f, 360.0f), size = random.Range(0.8f, 1.5f), tone = random.Range(-0.07f, 0.07f);
    const ModelFile* plant = random.Pick(files);
    if (!CityPaths::IsGreen({at.x, at.z})) continue;
    ModelBuilder::Place place;
    place.at = glm::scale(glm::rotate(glm::translate(mat4(1), at), glm::radians(turn), vec3(0, 1, 0)), vec3(size));
    place.tone = tone;
    size_t from = all_.matte.size();
    builder.Add(*plant, place);
    planted_.push_back({grid->FromWorldCoordinatesToGrid(at), from, all_.matte.size()});
  }
}

bool CityMeadow::IsFree(glm::ivec2 square) {
  GridManager* grid = GridManager::Instance;
  if (!grid || grid->GetOccupant(square.x, square.y)) return false;
  vec3 middle = grid->FromGridCoordinatesToWorld(square.x, square.y) + vec3(grid->squareSize / 2);
  return !CityRoads::Instance || !CityRoads::Instance->IsRoad({middle.x, middle.z});
}

std::shared_ptr<const Mesh> CityMeadow::MakeMesh() const {
  constexpr float PART = 12;
  auto mesh = std::make_shared<Mesh>();
  mesh->vertices = all_.vertices;
  mesh->nodes = all_.nodes;
  for (const Plant& plant : planted_)
    if (IsFree(plant.square))
      mesh->matte.insert(mesh->matte.end(), all_.matte.begin() + long(plant.from), all_.matte.begin() + long(plant.to));
  mesh->Measure();
  mesh->Divide(PART);
  return mesh;
}

void CityMeadow::Draw(DrawList& list) {
  if (all_.vertices.empty()) Plan();
  if (!shown_) shown_ = MakeMesh();
  if (shown_->matte.empty()) return;
  DrawList::Body body;
  body.mesh = shown_;
  body.look = GetLook();
  body.owner = this;
  list.bodies.push_back(std::move(body));
}

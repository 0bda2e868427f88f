/*
 * Builds one big mesh of everything that could stand on free ground, then draws a copy without the
 * things whose squares are occupied. Plan fills the big mesh through Add, which notes the stretch
 * each thing takes up. A change of the grid or the roads only drops the copy, and the next Draw
 * makes it again, so many changes between two frames cost one rebuild.
 */
#include "rules/city/view/FreeGroundView.h"

#include "engine/render/draw_list.h"
#include "rules/city/grid/GridManager.h"
#include "rules/city/view/CityRoads.h"

DESCRIBE(FreeGroundView) { type.Base<View>(); }

void FreeGroundView::OnStart() {
  CityRoads::OnLaid.Add(this, &FreeGroundView::HandleOnChanged);
  if (GridManager* grid = GridManager::Instance) grid->OnChanged.Add(this, &FreeGroundView::HandleOnChanged);
}

void FreeGroundView::Add(const ModelFile& model, const ModelBuilder::Place& place) {
  Amount from = Added();
  builder_.Add(model, place);
  things_.push_back({GridManager::Instance->FromWorldCoordinatesToGrid(vec3(place.at[3])), from, Added()});
}

std::shared_ptr<const Mesh> FreeGroundView::MakeMesh() const {
  constexpr float PART = 12;
  auto mesh = std::make_shared<Mesh>();
  // Vertices are copied whole, so the stretches picked below need no renumbering.
  mesh->vertices = all_.vertices;
  mesh->nodes = all_.nodes;
  auto take = [](auto& to, const auto& all, size_t from, size_t end) {
    to.insert(to.end(), all.begin() + long(from), all.begin() + long(end));
  };
  for (const Thing& thing : things_) {
    if (GridManager::Instance->GetOccupant(thing.square.x, thing.square.y) || !IsShown(thing.square)) continue;
    take(mesh->matte, all_.matte, thing.from.matte, thing.to.matte);
    take(mesh->shiny, all_.shiny, thing.from.shiny, thing.to.shiny);
    take(mesh->glows, all_.glows, thing.from.glows, thing.to.glows);
  }
  mesh->Measure();
  mesh->Divide(PART);
  return mesh;
}

void FreeGroundView::Draw(DrawList& list) {
  if (!GridManager::Instance) return;
  // As long as Plan adds nothing, as when the roads are not there yet, it is tried again at each
  // draw.
  if (all_.vertices.empty()) {
    Plan();
    all_.Measure();
  }
  if (!shown_) shown_ = MakeMesh();
  if (shown_->matte.empty()) return;
  DrawList::Body body;
  // The list shares the mesh, so dropping shown_ later does not take it from a list still in use.
  body.mesh = shown_;
  body.look = GetLook();
  body.owner = this;
  list.bodies.push_back(std::move(body));
}

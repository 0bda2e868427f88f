/*
 * Shows a scenery's meshes and painted land, and stands objects on its ground. Each Draw asks for
 * the scenery by name, lists its bodies and, where there is ground, hands over the land with its
 * paint. SetWays replaces that paint: a background job fills next_, and the answer moves it to
 * paint_, which Draw reads.
 */
#include "engine/render/scenery_view.h"

#include "engine/files/background.h"
#include "engine/render/draw_list.h"
#include "engine/render/model_view.h"
#include "engine/render/renderer.h"
#include "engine/world/world.h"

DESCRIBE(SceneryView) {
  type.Base<View>();
  type.MakesObject();
  FIELDS(scenery, camera);
}
DESCRIBE(OnGround) {
  type.Base<Component>();
  FIELDS(above);
}

const Scenery* SceneryView::GetScenery() const { return Scenery::Load(scenery).get(); }

// Before the first Draw has made a paint, the ways are only kept, and Draw makes its paint from
// them.
void SceneryView::SetWays(std::vector<Ground::Way> ways) {
  if (ways == ways_) return;
  ways_ = std::move(ways);
  const Renderer* renderer = Renderer::Get();
  if (!paint_ || !renderer) return;
  next_ = std::make_shared<LandPaint>(LandPaint{paint_->land, ways_});
  std::weak_ptr<const LandPaint> next = next_;  // later ways may take its place
  auto paint = [next, coarse = renderer->quality.coarsePaint] {
    if (auto wanted = next.lock()) wanted->made = wanted->Make(coarse);
  };
  // The land is kept until the answer: it must not end on the other thread.
  Background::Run(paint, [next, view = Ref(this), land = paint_->land] {
    // If a later call has put another paint in next_, the earlier answer changes nothing.
    if (view && view->next_ && view->next_ == next.lock()) view->paint_ = std::move(view->next_);
  });
}

void SceneryView::OnCreate() {
  const Scenery* land = camera ? GetScenery() : nullptr;
  if (land) camera->Look(land->view);
}

float SceneryView::HeightAt(vec2 place) const {
  const Scenery* land = GetScenery();
  return land ? land->HeightAt(place) : 0;
}

Bounds SceneryView::GetBounds() const {
  const Scenery* land = GetScenery();
  return land ? land->still->bounds : Bounds();
}

// Only the height changes, and only once: with above 0.5 over ground at 2, y becomes 2.5.
void OnGround::OnCreate() {
  auto* land = World::Get().Find<SceneryView>();
  vec3 at = object->Position();
  if (land) object->SetPosition({at.x, land->HeightAt({at.x, at.z}) + above, at.z});
}

void SceneryView::Draw(DrawList& list) {
  auto land = Scenery::Load(scenery);
  if (!land) return;
  auto add = [&](const std::shared_ptr<const Mesh>& mesh, std::vector<mat4> nodes) {
    DrawList::Body body;
    body.mesh = mesh;
    body.nodes = std::move(nodes);
    body.look = GetLook();
    body.owner = mesh.get();
    DrawLights(list, body);
    if (!mesh->IsEmpty()) list.bodies.push_back(std::move(body));
  };
  add(land->still, {});
  for (const auto& mesh : land->moving) add(mesh, TurnNodes(*mesh, list.time));
  if (!land->ground) return;
  // Paint belongs to one scenery; for another, a new one starts with the ways kept so far.
  if (!paint_ || paint_->land != land) paint_ = std::make_shared<LandPaint>(LandPaint{land, ways_});
  list.land = {land->land, paint_, land->ground->Size(), land->ground->Water(), land->ground->IsFlat()};
}

/*
 * Shows models on turntables, or a still of a land, in an Image, and writes the models' picture to
 * a file. Show measures the models, lets Turn seat each in a row and opens the shared
 * ObjectRenderer far enough away to see them all. WritePicture uses that same camera, so it needs
 * a picture there already, while ShowLand draws once with a camera of its own under the image.
 * Clear closes the renderer, empties the texture and destroys the image's children.
 */
#include "devtools/Stand.h"

#include "devtools/Cheats.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/render/scenery_view.h"
#include "engine/ui/image.h"
#include "engine/ui/ui.h"
#include "engine/world/world.h"
#include "windows/common/thumbnails/ObjectRenderer.h"

namespace {
constexpr ObjectRenderer::Lens LENS{15, 1, 200};
constexpr float AIR = 1.15f;          // around the models
constexpr float FRONT = 205;          // degrees: it and a little of the side
constexpr float FREE_BETWEEN = 0.8f;  // two of them
constexpr int PICTURE_HEIGHT = 2048;

void Turn(Object& model, Object& all, Bounds space, float x) {
  Object& place = World::Get().Create("turntable", &all);
  place.SetLocalPosition({x, 0, 0});
  model.SetParent(&place, false);
  // Puts the middle of its space on the axis, or it would swing around instead of turning on the
  // spot.
  model.SetLocalPosition(model.LocalPosition() - space.Middle());
  place.SetLocalEuler({0, FRONT, 0});
  auto& turning = place.Add<OrbitalObject>();
  turning.autoRotation = true;
  turning.rotationSpeed = Stand::ROTATION_SPEED;
}
}  // namespace

void Stand::Show(Image& in, const std::vector<Object*>& models, vec3 size) {
  Object& all = World::Get().Create("stand");
  std::vector<Bounds> spaces;
  float width = 0, height = 0;
  for (Object* model : models) {
    Bounds space = BoundsOf(*model);
    if (size != vec3(0)) space = Bounds{-size / 2.0f, size / 2.0f};
    spaces.push_back(space);
    // The larger of width and depth, as a turning model shows both. Footprints of 2 and 3 take 2.8
    // and 3.8, together 6.6, and stand at -1.9 and 1.4.
    width += std::max(space.Size().x, space.Size().z) + FREE_BETWEEN;
    height = std::max(height, space.Size().y);
  }
  float x = -width / 2;
  for (size_t i = 0; i < models.size(); ++i) {
    float own = std::max(spaces[i].Size().x, spaces[i].Size().z) + FREE_BETWEEN;
    Turn(*models[i], all, spaces[i], x + own / 2);
    x += own;
  }
  vec2 shown = glm::max(in.Size(), vec2(1));
  float seen = std::max(height, width * shown.y / shown.x) * AIR;
  // Half of the visible height over the tangent of half the angle; half the row's width is added
  // because its end comes that much nearer when a finger turns the whole row.
  float distance = seen / 2 / std::tan(glm::radians(LENS.field / 2)) + width / 2;
  ObjectRenderer::Instance().OpenInstantiated(all, {0, 0, distance}, vec3(0), in, LENS);
  auto& byHand = all.Add<OrbitalObject>();
  byHand.SetBtn(in.Get<DragButton>());
}

void Stand::Show(Image& in, const std::vector<Object*>& models) { Show(in, models, vec3(0)); }

void Stand::ShowLand(Image& in, const std::string& scenery) {
  Renderer* renderer = Renderer::Get();
  auto land = Scenery::Load(scenery);
  if (!renderer || !land) return;
  Object& place = World::Get().Create("land");
  place.Add<SceneryView>().scenery = scenery;
  // It lives as long as the picture; the land is gone before anybody else draws it.
  CameraView& camera = World::Get().Create("camera", in.object).Add<CameraView>();
  camera.SetEnabled(false);
  camera.only = place;
  vec2 size = glm::max(Ui::Get().ToPixel(in.Size()), vec2(1));
  size.y = std::min(size.y, size.x);
  camera.SetPicture(int(size.x), int(size.y));
  camera.Look(land->view);
  renderer->Draw(camera);
  in.SetTexture(camera.Texture(), size, true);
  place.DestroyNow();
}

void Stand::WritePicture(const std::string& path) {
  CameraView& camera = ObjectRenderer::Instance().Cam();
  Renderer* renderer = Renderer::Get();
  if (!renderer || !camera.HasPicture()) throw Cheats::Fault{"nobody stands there"};
  glm::ivec2 shown = camera.Pixels();
  camera.SetPicture(shown.x * PICTURE_HEIGHT / shown.y, PICTURE_HEIGHT);
  renderer->Draw(camera);
  // Read before the size is set back; then the camera is drawn again, so that the panel goes on
  // with a picture of its own size.
  Picture picture = renderer->Read(camera);
  camera.SetPicture(shown.x, shown.y);
  renderer->Draw(camera);
  std::string error;
  if (!picture.WritePng(path, &error)) throw Cheats::Fault{error};
}

void Stand::Clear(Image& in) {
  ObjectRenderer::Instance().Close(true);
  in.SetTexture(0, vec2(0));
  for (Object* own : std::vector(in.object->Children())) own->Destroy();
}

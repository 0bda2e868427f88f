#include "engine/render/renderer.h"

#include "engine/render/depth_only.h"
#include "engine/render/scene_drawing.h"
#include "engine/render/scenery_view.h"
#include "engine/render/screen.h"
#include "engine/world/world.h"

namespace {
Renderer* current = nullptr;
constexpr float GLARE = 0.8f;  // of halos over white ground: so much is left out
constexpr int PICTURE_SAMPLES = 4, PICTURE_SHADOW = 1024;
constexpr float PICTURE_GROUND = 16;  // units around a model that stands alone
constexpr int KEPT = 120;             // frames, of what only pictures of models need
constexpr float FARTHEST_SHADOW = 120;
constexpr float CORNERS = 1.6f;  // how dark the screen's are

// Corners of the space in which shadows can be seen: what the camera sees between the floor and the height of what
// stands there, or without a land all that is drawn.
std::vector<vec3> ShadowSpace(const DrawList& list, const mat4& toClip, float tallest) {
  std::vector<vec3> corners;
  if (!list.land) {
    Bounds all;
    for (const DrawList::Body& b : list.bodies) all.Add(b.bounds);
    for (int i = 0; i < 8; ++i) corners.push_back(all.IsEmpty() ? vec3(float(i)) : all.Corner(i));
    return corners;
  }
  vec3 eye = list.eye.at;
  mat4 back = glm::inverse(toClip);
  for (int i = 0; i < 4; ++i) {
    vec4 far = back * vec4(i & 1 ? 1 : -1, i & 2 ? 1 : -1, 1, 1);
    vec3 along = glm::normalize(vec3(far) / far.w - eye);
    for (float y : {-0.5f, tallest}) {
      float reach = along.y < -0.05f ? (y - eye.y) / along.y : FARTHEST_SHADOW;
      corners.push_back(eye + along * std::clamp(reach, 0.0f, FARTHEST_SHADOW));
    }
  }
  return corners;
}

// By how many pixels the farthest of these places moves from one view to the other.
float PixelsBetween(const mat4& before, const mat4& now, const std::vector<vec3>& places, vec2 pixels) {
  auto seenAt = [&](const mat4& toClip, vec3 place) {
    vec4 p = toClip * vec4(place, 1);
    return vec2(p) / p.w * 0.5f * pixels;
  };
  float most = 0;
  for (vec3 place : places) most = std::max(most, glm::distance(seenAt(before, place), seenAt(now, place)));
  return most;
}

// Flat things that hide each other are drawn from far to near.
void SortFromFar(Flats& flats, const Eye& eye) {
  constexpr size_t EACH = 6;  // corners
  std::vector<std::pair<float, size_t>> order;
  for (size_t i = 0; i < flats.corners.size(); i += EACH)
    order.push_back({-glm::dot(flats.corners[i].at + flats.corners[i + 2].at, eye.forward), i});
  std::sort(order.begin(), order.end());
  std::vector<Flats::Corner> sorted;
  for (auto& [depth, i] : order) {
    auto first = flats.corners.begin() + std::ptrdiff_t(i);
    sorted.insert(sorted.end(), first, first + EACH);
  }
  flats.corners = std::move(sorted);
}

const Light& LightOf(const CameraView& camera, const World& world) {
  static const Light PLAIN;
  if (camera.light) return camera.light->light;
  if (auto* rig = world.Find<LightRig>()) return rig->light;
  for (auto* view : world.FindAll<SceneryView>())
    if (const Scenery* scenery = view->GetScenery()) return scenery->light;
  return PLAIN;
}
}  // namespace

struct Renderer::Inner {
  Shadows& ShadowsFor(bool isPicture, int texels) {
    std::optional<Shadows>& made = isPicture ? pictureShadows : shadows;
    if (!made || made->Texels() != texels) made.emplace(texels, shadowPrograms);
    return *made;
  }

  struct Own {
    Ref<CameraView> camera;
    Target target;
  };
  Target& TargetOf(CameraView& camera) {
    Own& own = pictures[&camera];
    if (own.camera != &camera) own = {camera, Target()};  // another one stood at the same place in memory
    return own.target;
  }

  // A camera that drifts is followed in steps too small to be seen: between them, what stands still is what it was.
  struct Steady {
    mat4 toClip{1};
    Eye eye;
    int pictures = 0;  // that it has served
  };
  // Whether the view will serve for more pictures than this one.
  bool Hold(mat4& toClip, Eye& eye, const std::vector<vec3>& seen, vec2 pixels) {
    constexpr float LARGEST_STEP = 0.4f;  // pixels
    if (PixelsBetween(steady.toClip, toClip, seen, pixels) < LARGEST_STEP) {
      toClip = steady.toClip, eye = steady.eye;
      ++steady.pictures;
      return true;
    }
    return std::exchange(steady, {toClip, eye, 0}).pictures > 0;
  }

  Steady steady;
  SceneDrawing drawing;
  Shadows::Programs shadowPrograms;
  std::optional<Shadows> shadows, pictureShadows;
  Target screen;
  std::map<const CameraView*, Own> pictures;
  int withoutPictures = 0;  // frames
};

Renderer* Renderer::Get() { return current; }

Renderer::Renderer(World& world) : world_(world) {
  current = this;
  if (Screen::Get()->IsSoftware()) quality.samples = 0;
  inner_ = std::make_unique<Inner>();
  world.onContacts.Add(this, &Renderer::Remember);  // the first fixed place of a stage's step
}

Renderer::~Renderer() {
  if (current == this) current = nullptr;
}

void Renderer::Remember() {
  for (View* view : world_.FindAll<View>()) view->Remember();
}

void Renderer::Draw() {
  std::vector<CameraView*> cameras;
  for (CameraView* c : world_.FindAll<CameraView>())
    if (c->IsActiveAndEnabled()) cameras.push_back(c);
  std::stable_sort(cameras.begin(), cameras.end(), [](CameraView* a, CameraView* b) {
    return std::pair(!a->HasPicture(), a->depth) < std::pair(!b->HasPicture(), b->depth);
  });
  for (CameraView* c : cameras) Draw(*c);
  inner_->withoutPictures = inner_->pictures.empty() ? inner_->withoutPictures + 1 : 0;
  if (inner_->withoutPictures > KEPT) inner_->pictureShadows.reset();
  std::erase_if(inner_->pictures, [](auto& p) { return !p.second.camera || !p.second.camera->HasPicture(); });
  inner_->drawing.meshes.Sweep();
}

DrawList Renderer::Collect(const CameraView& camera) const {
  DrawList list;
  list.time = world_.stage.time;
  list.blend = world_.StageBlend();
  list.halos = 1 - GLARE * LightOf(camera, world_).cover.a;
  list.eye = {camera.object->Position(), camera.object->Right(), camera.object->Up(), camera.object->Forward()};
  std::vector<View*> views = camera.only ? camera.only->GetAllInChildren<View>() : world_.FindAll<View>();
  std::stable_sort(views.begin(), views.end(), [](View* a, View* b) { return a->order < b->order; });
  for (View* view : views)
    if (view->IsActiveAndEnabled() && camera.layers & 1 << view->object->layer) view->Draw(list);
  SortFromFar(list.clouds, list.eye);
  SortFromFar(list.smoke, list.eye);
  for (DrawList::Body& body : list.bodies) body.bounds = body.mesh->BoundsOf(body.place, body.nodes);
  return list;
}

void Renderer::Draw(CameraView& camera) {
  Screen& screen = *Screen::Get();
  bool isPicture = camera.HasPicture(), isSoftware = screen.IsSoftware();
  const Light& light = LightOf(camera, world_);
  DrawList list = Collect(camera);
  mat4 toClip = camera.ToClip() * camera.FromWorld();
  vec2 pixels = isPicture ? camera.Pixels() : vec2(screen.Width(), screen.Height()) * quality.resolution;
  int samples = !isPicture ? quality.samples : quality.smoothPictures ? PICTURE_SAMPLES : 0;
  // Where the processor draws, all surfaces are stored first and each point is lit once.
  auto* depth = camera.object->Get<DrawDepthOnly>();
  bool onlyDepth = depth && depth->IsActiveAndEnabled();
  if (onlyDepth) samples = 0;
  bool stores = onlyDepth || (isSoftware && samples == 0 && list.land);
  std::vector<vec3> seen = ShadowSpace(list, toClip, light.tallest);
  bool rests = stores && !isPicture && inner_->Hold(toClip, list.eye, seen, pixels);
  Shadows& shadows = inner_->ShadowsFor(isPicture, isPicture ? PICTURE_SHADOW : quality.shadowTexels);
  shadows.Update(list, inner_->drawing.meshes, glm::normalize(light.from), seen,
                 list.land ? list.land->size : PICTURE_GROUND, isPicture || (quality.shadows && light.hasShadows));

  Target& target = isPicture ? inner_->TargetOf(camera) : inner_->screen;
  // What has the screen's size goes straight into its picture: a copy would wait until all is drawn.
  bool isDirect = !isPicture && samples == 0 && glm::ivec2(pixels) == glm::ivec2(screen.Width(), screen.Height());
  target.Make({glm::max(glm::ivec2(pixels), 1), samples, stores, isDirect ? screen.PictureTexture() : 0});
  SceneDrawing::Manner manner;
  manner.background = list.land ? vec4(vec3(light.haze.Vec()), 1) : camera.background.Vec();
  manner.corners = isPicture || !quality.corners ? 0 : CORNERS;
  manner.mirrors = quality.mirrors || isPicture;
  manner.coarsePaint = quality.coarsePaint;
  manner.outlines = quality.outlines;
  if (isPicture) manner.thinnest = 2;  // twice as large as it is shown
  manner.softLight = quality.softLight || isPicture;
  manner.flushes = isSoftware;
  manner.rests = rests;
  manner.onlyDepth = onlyDepth;
  inner_->drawing.Draw(list, toClip, light, shadows, target, manner);
  if (isPicture)
    camera.texture_ = target.Texture();
  else if (!isDirect)
    screen.Put(target.Frame(), target.GetForm().size.x, target.GetForm().size.y);
  screen.BindFrame();
}

Picture Renderer::Read(const CameraView& camera) {
  auto found = inner_->pictures.find(&camera);
  if (found == inner_->pictures.end()) return {};
  const Target& target = found->second.target;
  return gl::ReadFrame(target.Frame(), target.GetForm().size.x, target.GetForm().size.y);
}

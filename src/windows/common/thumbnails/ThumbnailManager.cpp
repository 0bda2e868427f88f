/*
 * Photographs models in a studio far below the scenes and shares the textures by id. TakeSnapshot
 * looks for a living texture first; only if there is none does it fit the size to the machine,
 * draw the model alone with one reused camera and enter the result. The dictionary holds weak
 * references, so the users of a texture decide how long it lives.
 */
#include "windows/common/thumbnails/ThumbnailManager.h"

#include "core/Singleton.h"
#include "core/quality/QualitySettingsConfigurator.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "services/Device.h"
#include "services/Services.h"

DESCRIBE(ThumbnailManager) {
  type.Base<Component>();
  FIELDS(framesToWaitBeforeTakingSnapshot);
}

namespace {
const vec3 STUDIO(0, -2000, 0);  // out of sight of every scene
constexpr float FIELD = 15;
}  // namespace

ThumbnailManager& ThumbnailManager::Instance() {
  static Ref<ThumbnailManager> instance;
  if (!instance) {
    FindOrMake(instance, "ThumbnailManager");
    Object& studio = *instance->object;
    studio.SetParent(nullptr);  // with a clock of its own: models move while the game is paused
    studio.staysAcrossScenes = true;
    studio.SetPosition(STUDIO);
    World::Get().PutOnScreenClock(studio);
  }
  return *instance;
}

CameraView& ThumbnailManager::Cam() {
  if (!cam_) {
    CameraView& camera = World::Get().Create("camera", object).Add<CameraView>();
    camera.object->SetLocalPosition(vec3(0));
    camera.field = FIELD;
    camera.nearest = 0.1f;
    camera.farthest = 100;
    camera.light = object->GetInChildren<LightRig>(true);
    // It stays disabled, since TakeSnapshot hands it to the renderer itself.
    camera.SetEnabled(false);
    cam_ = camera;
  }
  return *cam_;
}

ThumbnailManager::Texture ThumbnailManager::Find(const std::string& id) const {
  auto found = texturesDict.find(id);
  // An entry whose last holder has let go locks to null and so counts as not found.
  return found == texturesDict.end() ? nullptr : found->second.lock();
}

ThumbnailManager::Texture ThumbnailManager::Put(const std::string& id, const Picture& picture) {
  // Sweeping at each insertion keeps dead ids from piling up.
  std::erase_if(texturesDict, [](auto& known) { return known.second.expired(); });
  auto texture = std::make_shared<PictureTexture>(picture);
  texturesDict[id] = texture;
  return texture;
}

vec2 ThumbnailManager::CapSize(vec2 size, int memoryMegabytes) {
  float cap = memoryMegabytes > 1500 ? 1500 : memoryMegabytes > 750 ? 1024 : 512;
  float ratio = size.y / std::max(size.x, 1.0f);
  // With 1000 megabytes the cap is 1024, so 2000 by 1000 becomes 1024 by 512. A tall 1000 by 4000
  // under a cap of 512 is cut twice: to 512 by 2048, then to 128 by 512.
  if (size.x > cap) size = {cap, std::round(cap * ratio)};
  if (size.y > cap) size = {std::round(cap / ratio), cap};
  return glm::max(glm::floor(size), vec2(1));
}

ThumbnailManager::Texture ThumbnailManager::TakeSnapshot(const std::string& id, Object& model, vec2 size,
                                                         Picture* picture) {
  Texture texture = Find(id);
  if (!texture) {
    size /= float(1 << QualitySettingsConfigurator::Instance().masterTextureLimit);
    size = CapSize(size, Services::Exist() ? Services::Get().device.GetFacts().memoryMegabytes : 0);
    Picture taken{int(size.x), int(size.y), {}};
    if (Renderer* renderer = Renderer::Get()) {
      CameraView& camera = Cam();
      camera.SetPicture(taken.width, taken.height);
      camera.only = model;
      renderer->Draw(camera);
      taken = renderer->Read(camera);
      camera.SetPicture(0, 0);
    }
    texture = Put(id, taken);
    // Filled only for a new picture: when the id was known, the caller's picture stays untouched.
    if (picture) *picture = std::move(taken);
  }
  // The model goes in either case, even if no picture had to be taken.
  model.Destroy();
  return texture;
}

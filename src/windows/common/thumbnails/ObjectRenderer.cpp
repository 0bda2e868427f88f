/*
 * Keeps one model at a time on a stage of its own and shows it alive in a window's image, which
 * displays the texture of the stage's camera. Opening places the model by a config or by given
 * offsets; from then on OnLateFrame keeps the texture as large as the image asks for, until Close
 * lets go of both. The orbital component turns the object it sits on: the events of a drag button
 * leave a touch state, from which OnFrame makes a speed and then a turn about the chosen centre.
 */
#include "windows/common/thumbnails/ObjectRenderer.h"

#include "core/Singleton.h"
#include "engine/base/log.h"
#include "engine/render/camera.h"
#include "engine/render/figure_view.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "engine/ui/image.h"
#include "engine/ui/ui.h"
#include "windows/common/thumbnails/ThumbnailConfig.h"

DESCRIBE(ObjectRenderer) { type.Base<Component>(); }
DESCRIBE(OrbitalObject) {
  type.Base<Component>();
  FIELDS(autoRotation, rotationSpeed, lerpSpeed, reverseAxis);
}

namespace {
const vec3 STAGE(0, -3000, 0);  // out of sight of every scene
}

ObjectRenderer& ObjectRenderer::Instance() {
  static Ref<ObjectRenderer> instance;
  if (!instance) {
    FindOrMake(instance, "ObjectRenderer");
    Object& stage = *instance->object;
    stage.SetParent(nullptr);  // with a clock of its own: models move while the game is paused
    stage.SetPosition(STAGE);
    World::Get().PutOnScreenClock(stage);
  }
  return *instance;
}

CameraView& ObjectRenderer::Cam() {
  // Made on first use and left disabled, so that nothing is drawn for the stage until Open has a
  // model and an image.
  if (!cam_) {
    CameraView& camera = World::Get().Create("camera", object).Add<CameraView>();
    camera.light = object->GetInChildren<LightRig>(true);
    camera.only = object;  // an empty stage, too, while the next model is being built
    camera.SetEnabled(false);
    cam_ = camera;
  }
  return *cam_;
}

glm::ivec2 ObjectRenderer::TextureSize(vec2 shown, float screenWidth, bool sharper) {
  // An image 400 pixels wide gets a texture of 500 on a screen 1920 wide and of 800 on one of
  // 1280, since the limit itself counts as low. An image without size still gets one pixel.
  float by = !sharper                                ? 1
             : screenWidth > SCREEN_WIDTH_IS_LOW_RES ? RT_RES_MULTIPLIER_HIGHEND_DEVICES_HIGH_RES
                                                     : RT_RES_MULTIPLIER_HIGHEND_DEVICES_LOW_RES;
  return glm::max(glm::ivec2(shown * by), 1);
}

void ObjectRenderer::OpenInstantiated(Object& go, const std::string& configId, Image& in, const Lens& lens,
                                      bool autoIncreaseSharpeness) {
  Open(go, in, lens, autoIncreaseSharpeness);
  // A model without configs is put at the stage's origin; one whose configs lack this id keeps its
  // place, and GetConfig has logged the error.
  auto* configs = go.GetInChildren<ThumbnailConfigsArray>(true);
  ThumbnailConfig* config = configs ? configs->GetConfig(configId) : nullptr;
  if (config) {
    // Both steps follow at once here, whereas a thumbnail may wait some frames between them.
    config->PreApplyConfig(go, Cam());
    config->ApplyConfig(go, Cam());
  } else if (!configs) {
    Log::Warning("ThumbnailConfigsArray not attached to {0}, using default values", go.name);
    go.SetLocalPosition(vec3(0));
    go.SetLocalEuler(vec3(0));
  }
}

void ObjectRenderer::OpenInstantiated(Object& go, vec3 offsetPos, vec3 offsetRot, Image& in, const Lens& lens,
                                      vec3 size) {
  Open(go, in, lens, true);
  go.SetLocalPosition(offsetPos);
  go.SetLocalEuler(offsetRot);
  if (size != vec3(0)) go.SetLocalScale(size);
}

void ObjectRenderer::Open(Object& go, Image& in, const Lens& lens, bool autoIncreaseSharpeness) {
  // Opening the same model again must not destroy it; another one still on the stage goes first.
  if (instantiatedObject && instantiatedObject != &go) DestroyInstantiatedObject();
  CameraView& camera = Cam();
  camera.field = lens.field;
  camera.nearest = lens.nearest;
  camera.farthest = lens.farthest;
  instantiatedObject = go;
  image_ = in;
  sharper_ = autoIncreaseSharpeness && Screen::Get() && !Screen::Get()->IsSoftware();
  // Gives the camera its picture size before OpenInstantiated applies a config, because weapon
  // configs fit the model to the shape of that picture.
  OnLateFrame();
  go.SetParent(object, false);
  camera.SetEnabled(true);
}

// The window may move or grow: the picture follows.
void ObjectRenderer::OnLateFrame() {
  if (!image_) return;
  vec2 shown = Ui::Get().ToPixel(image_->Size());
  glm::ivec2 size = TextureSize(shown, Screen::Size().x, sharper_);
  // A new picture is made only when the size has changed or there is none, not each frame.
  if (vec2(size) != Cam().Pixels() || !Cam().HasPicture()) {
    Cam().SetPicture(size.x, size.y);
    if (Renderer* renderer = Renderer::Get()) renderer->Draw(Cam());  // without an empty frame before
  }
  image_->SetTexture(Cam().Texture(), vec2(size), true);
}

void ObjectRenderer::Close(bool destroyInstantiatedObject) {
  // Without this the model lives on and is the caller's again: the stage merely forgets it.
  if (destroyInstantiatedObject) DestroyInstantiatedObject();
  instantiatedObject = nullptr;
  if (image_) image_->SetTexture(0, vec2(0));
  image_ = nullptr;
  Cam().SetEnabled(false);
  Cam().SetPicture(0, 0);
}
void ObjectRenderer::CloseIn(const Object& window) {
  // With no image open, whatever model is left goes too; otherwise the image must lie within that
  // window.
  if (!image_ || image_->object->IsChildOf(window)) Close(true);
}
void ObjectRenderer::DestroyInstantiatedObject() {
  if (instantiatedObject) instantiatedObject->Destroy();
  instantiatedObject = nullptr;
}

void OrbitalObject::SetBtn(DragButton* button) {
  // The former button must lose its handlers first, or it would go on turning this object.
  if (_btn) {
    _btn->OnPointerPressEvent.Remove(this, &OrbitalObject::OnPress);
    _btn->OnDragEvent.Remove(this, &OrbitalObject::OnDrag);
  }
  _btn = button;
  if (!_btn) return;
  _btn->OnPointerPressEvent.Add(this, &OrbitalObject::OnPress);
  _btn->OnDragEvent.Add(this, &OrbitalObject::OnDrag);
}

void OrbitalObject::OnPress(Object&, bool isPressing) {
  // Letting go leaves canRotate set, which is what makes OnFrame coast. The timer starts again at
  // 0, so each press has to prove itself a drag.
  isTouching = isPressing;
  if (isPressing)
    canRotate = true;
  else
    holdTimer = 0;
}

void OrbitalObject::Rotate(ObjectRotatePivot around) {
  // Centre relies on this check, as it uses the FigureView without asking again.
  if (around == ObjectRotatePivot::CENTER_OF_MASS && !object->GetInChildren<FigureView>()) {
    Log::Error("[ERROR] Only humans have center of mass");
    around = ObjectRotatePivot::PIVOT;
  }
  rotateCenter = around;
  cachedCenter = Centre();
}
vec3 OrbitalObject::Centre() const {
  if (rotateCenter == ObjectRotatePivot::CENTER_OF_MASS) return object->GetInChildren<FigureView>()->PlaceOf("Hip");
  if (rotateCenter == ObjectRotatePivot::PIVOT) return object->Position();
  // For BOUNDS a centre set by hand goes before the middle of the bounds.
  auto* custom = object->GetInChildren<WeaponCustomCenterForObjectRenderer>();
  return custom && custom->HasCenterAssigned() ? custom->GetCustomCenter() : BoundsOf(*object).Middle();
}

void OrbitalObject::OnFrame() {
  constexpr float SLOWEST = 0.01f;
  bool coasts = canRotate && !isTouching;
  // At rest only autoRotation turns the object, at speed 1. It takes over again once coasting has
  // ended.
  if (!canRotate) {
    touchAxis = vec2(0);
    if (!autoRotation) return;
    currentSpeed = 1;
  }
  // The first three frames of a press keep the speed there was; from the fourth the finger sets
  // it. A drag delta of 20 makes a touchAxis of 1, so 60 degrees a second by default.
  if (isTouching && ++holdTimer > FRAMES_TO_RECORD) currentSpeed = reverseAxis ? touchAxis.x : -touchAxis.x;
  if (coasts) {
    // Capped at 1, so that a very long frame stops the object instead of sending it backwards.
    currentSpeed *= 1 - std::min(Step() * lerpSpeed, 1.0f);
    canRotate = std::abs(currentSpeed) > SLOWEST;
  }
  quat turn = FromEuler({0, -currentSpeed * rotationSpeed * Step(), 0});
  // The middle of the bounds stays as Rotate took it; pivot and hip are read anew, so the turn
  // follows an object that moves.
  if (rotateCenter != ObjectRotatePivot::BOUNDS) cachedCenter = Centre();
  object->SetPosition(cachedCenter + turn * (object->Position() - cachedCenter));
  object->SetRotation(turn * object->Rotation());
  // Used up each frame: a finger held still brings no new delta and so stops the object.
  touchAxis = vec2(0);
}

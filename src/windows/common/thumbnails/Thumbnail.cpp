/*
 * Has a model photographed by the shared manager and shows the texture in its slot. TakeSnapshot
 * takes an order and starts a routine, which stages the model, waits if asked, applies the config
 * and hands the result to the callback and the slot. DrawBy keeps a subject with a way to draw it,
 * so that a slot that lost its picture while disabled can ask again.
 */
#include "windows/common/thumbnails/Thumbnail.h"

#include "engine/base/log.h"
#include "engine/render/camera.h"
#include "engine/ui/ui.h"
#include "engine/world/world.h"
#include "windows/common/thumbnails/ThumbnailConfig.h"

DESCRIBE(Thumbnail) {
  type.Base<RenderTextureImage>();
  FIELDS(resolutionMultiplier, autoHideOnDisable);
}

void Thumbnail::TakeSnapshot(std::string id, Object& model, std::string thumbnailType, bool waitEndOfFrame,
                             vec2 frameSize, Taken snapshotTaked) {
  if (!object->IsActiveSelf())
    Log::Error("[ERROR] A thumbnail can't be loaded on a disabled object: {0}", object->name);
  if (!IsActiveAndEnabled()) return model.Destroy();  // its window was closed meanwhile
  DropOrder();
  // The same id keeps the subject and its draw function for later; another id forgets both. A
  // function given to DrawBy should therefore order under its subject's name.
  if (id == subject_)
    Release();
  else
    Hide();
  ShowLoading();
  goToTakeSnapshot = model;
  routine_ = StartRoutine(Take(std::make_shared<Order>(
      Order{std::move(id), std::move(thumbnailType), waitEndOfFrame, frameSize, std::move(snapshotTaked)})));
}

Routine Thumbnail::Take(std::shared_ptr<Order> order) {
  ThumbnailManager& manager = ThumbnailManager::Instance();
  goToTakeSnapshot->SetParent(manager.object, false);
  auto* configs = goToTakeSnapshot->GetInChildren<ThumbnailConfigsArray>(true);
  if (!configs) Log::Warning("ThumbnailConfigsArray not attached to {0}", goToTakeSnapshot->name);
  // The config belongs to this component, so the plain pointer to it is good only while the
  // component lives, which is checked after the wait.
  Ref<Component> configsThere = configs;
  ThumbnailConfig* config = configs ? configs->GetConfig(order->type) : nullptr;
  if (config) config->PreApplyConfig(*goToTakeSnapshot, manager.Cam());
  for (int i = 0; order->waits && i < manager.framesToWaitBeforeTakingSnapshot; ++i) co_await EndOfFrame();
  if (!goToTakeSnapshot || (config && !configsThere)) co_return;

  vec2 size = order->size;
  if (size == vec2(0)) size = PictureSize();
  manager.Cam().SetPicture(std::max(int(size.x), 1), std::max(int(size.y), 1));  // configs fit models to its shape
  if (config) config->ApplyConfig(*goToTakeSnapshot, manager.Cam());
  Picture picture;
  Texture texture = manager.TakeSnapshot(order->id, *goToTakeSnapshot, size, &picture);
  // The manager has the model now. Forgetting it before the callback keeps DropOrder and OnDisable
  // from destroying it.
  goToTakeSnapshot = nullptr;
  if (order->taken) order->taken(texture, picture);
  SetTexture(texture);
}

vec2 Thumbnail::PictureSize() const { return glm::max(Ui::Get().ToPixel(Size()) * resolutionMultiplier, vec2(1)); }

void Thumbnail::DrawBy(std::string subject, std::function<void(Thumbnail&)> draw) {
  if (picture_ && subject == subject_) return;
  if (subject != subject_) {
    DestroyThumbnail();  // the old one may be on its way still
    ShowLoading();
  }
  // Set only after DestroyThumbnail, which clears both. In a disabled slot they wait for OnEnable.
  subject_ = std::move(subject);
  draw_ = std::move(draw);
  if (IsActiveAndEnabled()) Redraw();
}

void Thumbnail::Redraw() {
  if (auto draw = draw_) draw(*this);  // a copy, since drawing may bring another subject
}

bool Thumbnail::ShowKnown(const std::string& id) {
  auto known = ThumbnailManager::Instance().Find(id);
  if (!known) return false;
  DropOrder();
  SetTexture(known);
  return true;
}

void Thumbnail::SetTexture(Texture texture) {
  // A disabled slot takes no picture, though the order's callback has had it by then.
  if (!IsActiveAndEnabled()) return;
  EndLoading();
  picture_ = std::move(texture);
  Image::SetTexture(picture_ ? picture_->Id() : 0, picture_ ? picture_->Size() : vec2(0));
}
void Thumbnail::Release() {
  picture_ = nullptr;
  RenderTextureImage::Hide();
}
void Thumbnail::Hide() {
  subject_.clear();
  draw_ = nullptr;
  Release();
}
void Thumbnail::Remove(bool reset) {
  Hide();
  if (reset) ShowLoading();
}
void Thumbnail::DestroyThumbnail() {
  Hide();
  DropOrder();
}
void Thumbnail::DropOrder() {
  routine_.Stop();
  if (goToTakeSnapshot) goToTakeSnapshot->Destroy();
  goToTakeSnapshot = nullptr;
}

void Thumbnail::OnEnable() {
  if (!picture_) ShowLoading();
  onShow.Raise();
  // Asked again after onShow, since a listener may have brought a picture.
  if (!picture_) Redraw();
}
void Thumbnail::OnDisable() {
  // Without its model the waiting routine ends by itself. Release, unlike Hide, keeps the subject
  // for the next OnEnable.
  if (goToTakeSnapshot) goToTakeSnapshot->Destroy();
  goToTakeSnapshot = nullptr;
  if (autoHideOnDisable) Release();
  onHide.Raise();
}

/*
 * Shows the picture of a model in an image control, and gets such pictures for fighters and items.
 * TakeSnapshot takes over a model and starts Take, which places it under the ThumbnailManager,
 * lets its config prepare it, may wait some frames, and passes the finished texture to SetTexture.
 * As long as goToTakeSnapshot is set, this control owns the model and destroys it when it is
 * disabled or given another order. Fighters are first looked up in the device's cache, items among
 * the pictures the manager knows by path.
 */
#include "ui/thumbnails/Thumbnail.h"

#include "data/gladiators/FighterData.h"
#include "data/player/CurrentGame.h"
#include "data/player/UserLocalData.h"
#include "engine/base/log.h"
#include "engine/paint/painter.h"
#include "engine/render/camera.h"
#include "engine/ui/ui.h"
#include "engine/world/world.h"
#include "gladiators/FighterManager.h"
#include "items/QevEquipableItemManager.h"
#include "items/consumables/QevConsumableItemManager.h"
#include "ui/thumbnails/ThumbnailConfig.h"

DESCRIBE(Thumbnail) {
  type.Base<Image>();
  FIELDS(resolutionMultiplier, autoHideOnDisable);
}

void Thumbnail::TakeSnapshot(std::string id, Object& model, std::string thumbnailType, bool waitEndOfFrame,
                             vec2 frameSize, Taken snapshotTaked) {
  if (!IsActiveAndEnabled()) {
    Log::Error("[ERROR] A thumbnail can't be loaded on a disabled object: {0}", object->name);
    // The caller has given the model away, so it is destroyed here even though no picture is
    // taken. The callback is not run.
    return model.Destroy();
  }
  // Must come before the new model is stored, or it would destroy that one instead of the old. It
  // also clears the loading state, which Remove(true) then sets.
  DestroyThumbnail();
  Remove(true);
  goToTakeSnapshot = model;
  // The routine holds the order through its own shared pointer, so the strings and the callback
  // are still there after this call has returned.
  routine_ = StartRoutine(Take(std::make_shared<Order>(
      Order{std::move(id), std::move(thumbnailType), waitEndOfFrame, frameSize, std::move(snapshotTaked)})));
}

Routine Thumbnail::Take(std::shared_ptr<Order> order) {
  ThumbnailManager& manager = ThumbnailManager::Instance();
  goToTakeSnapshot->SetParent(manager.object, false);
  auto* configs = goToTakeSnapshot->GetInChildren<ThumbnailConfigsArray>(true);
  if (!configs) Log::Warning("ThumbnailConfigsArray not attached to {0}", goToTakeSnapshot->name);
  // Tells after the wait whether the component that config came from still exists; the bare
  // pointer could not.
  Ref<Component> configsThere = configs;
  ThumbnailConfig* config = configs ? configs->GetConfig(order->type) : nullptr;
  if (config) config->PreApplyConfig(*goToTakeSnapshot, manager.Cam());
  for (int i = 0; order->waits && i < manager.framesToWaitBeforeTakingSnapshot; ++i) co_await EndOfFrame();
  // During the wait the model may have been destroyed, or its configs removed, which would leave
  // config pointing at nothing.
  if (!goToTakeSnapshot || (config && !configsThere)) co_return;

  vec2 size = order->size;
  // A size of zero stands for the control's own size in pixels times resolutionMultiplier: 100 by
  // 50 with a multiplier of 2 gives 200 by 100.
  if (size == vec2(0)) size = Ui::Get().ToPixel(Size()) * resolutionMultiplier;
  manager.Cam().SetPicture(std::max(int(size.x), 1), std::max(int(size.y), 1));  // configs fit models to its shape
  if (config) config->ApplyConfig(*goToTakeSnapshot, manager.Cam());
  Picture picture;
  Texture texture = manager.TakeSnapshot(order->id, *goToTakeSnapshot, size, &picture);
  // The model is no longer this control's to destroy, so OnDisable and DestroyThumbnail leave it
  // alone from here on.
  goToTakeSnapshot = nullptr;
  if (order->taken) order->taken(texture, picture);
  SetTexture(texture);
}

void Thumbnail::SetTexture(Texture texture) {
  // A disabled control ignores the texture and keeps what it had.
  if (!IsActiveAndEnabled()) return;
  isLoading_ = false;
  picture_ = std::move(texture);
  Image::SetTexture(picture_ ? picture_->Id() : 0, picture_ ? picture_->Size() : vec2(0));
}
void Thumbnail::Hide() {
  isLoading_ = false;
  picture_ = nullptr;
  Image::SetTexture(0, vec2(0));
}
void Thumbnail::Remove(bool reset) {
  Hide();
  // With reset the turning icon shows until a texture comes; without it this is the same as Hide.
  isLoading_ = reset;
}
void Thumbnail::DestroyThumbnail() {
  Hide();
  // Stopped before its model goes, so that Take does not resume with a model that was replaced.
  routine_.Stop();
  if (goToTakeSnapshot) goToTakeSnapshot->Destroy();
  goToTakeSnapshot = nullptr;
}

void Thumbnail::OnEnable() {
  isLoading_ = !picture_;
  onShow.Raise();
}
void Thumbnail::OnDisable() {
  // A model still waiting for its picture is given up; if Take resumes, it finds none and ends.
  if (goToTakeSnapshot) goToTakeSnapshot->Destroy();
  goToTakeSnapshot = nullptr;
  if (autoHideOnDisable) Hide();
  onHide.Raise();
}

void Thumbnail::Draw(DrawContext& on) {
  if (!isLoading_) return Image::Draw(on);
  constexpr float SIDE = 32, PERIOD = 1.2f;
  float side = std::min({SIDE, on.area.w, on.area.h});
  // The part of the current turn, from 0 to 1. At 1.5 seconds, 1.5 / 1.2 = 1.25 leaves 0.25, so
  // the sector runs from 90 to 360 degrees, and the gap of 90 degrees goes round with it.
  float turn = float(std::fmod(World::Get().screen.time / PERIOD, 1.0));
  on.painter.PushSector(on.area.Middle(), 360 * turn, 360 * turn + 270);
  on.painter.Icon("refresh", Area::Around(on.area.Middle(), side, side), {Colour(1, 1, 1, 0.5f)});
  on.painter.PopSector();
}

void FighterThumbnailsDrawerHelper::DrawThumbnail(Thumbnail& thumbnail, const std::shared_ptr<FighterData>& fighterData,
                                                  const std::string& asyncRequestId) {
  constexpr const char* THUMBNAIL_CONFIG_ID = "COMBAT";
  auto device = CurrentGame::userSaveGame;
  ThumbnailsCache& cache = ThumbnailManager::Instance().CacheSystem();
  if (device && !device->IsCachedThumbnailOutdated(*fighterData)) {
    if (auto texture = cache.GetCachedThumbnail(device->GetThumbnailCacheSlotIndex(*fighterData)))
      return thumbnail.SetTexture(texture);
    Log::Error("[ERROR] The thumbnail wasn't oudated but something went wrong loading it: {0}",
               device->GetThumbnailCacheSlotIndex(*fighterData));
    // Marked as outdated so that the next drawing does not trust the same slot again. This one
    // goes on to make a new picture.
    device->OutdateFighterThumbnail(*fighterData);
  }
  FighterManager& fighters = FighterManager::Instance();
  // A request already under way with this id is left to finish, as a second would build another
  // model.
  if (fighters.IsRequesting(asyncRequestId)) return;
  // Runs once the picture is taken, and keeps the fighter and the settings alive until then
  // through its shared pointers.
  auto store = [fighterData, device](const Thumbnail::Texture&, const Picture& picture) {
    ThumbnailsCache& cache = ThumbnailManager::Instance().CacheSystem();
    if (!device || picture.rgba.empty() || !cache.CacheSystemEnabled()) return;
    std::optional<int> slot = device->GetThumbnailCacheSlotIndex(*fighterData);
    // Below zero means the fighter has no slot yet. One it already has is written over; if none is
    // free, the picture is shown but not cached.
    if (*slot < 0) slot = cache.GetFreeSlot();
    if (!slot) return;
    cache.CacheThumbnailInSlot(picture, *slot);
    device->SetNewThumbnailCacheSlotIndex(*slot, *fighterData);
  };
  auto ready = [shown = Ref(thumbnail), store](Object& model, const std::shared_ptr<FighterData>& fighter) {
    // The control may be gone by the time the model is ready, and then nobody else would destroy
    // it.
    if (!shown) return model.Destroy();
    // The looks belong to the id: another window may still show the old ones.
    shown->TakeSnapshot(fighter->id + fighter->GetCacheThumbnailHash(), model, THUMBNAIL_CONFIG_ID, true, vec2(0),
                        store);
  };
  fighters.InstantiateAsyncFighter(asyncRequestId, fighterData, true, ready, {},
                                   {FIGHTER_PREFABS::VISUAL, FIGHTER_PREFABS::CITY});
}

// The type of the prefab decides: consumables go to their own manager, anything else is tried as
// equipment. Returns null if no item could be made. The configs are added here because Take looks
// for them on the model, by id.
Object* ItemThumbnailsDrawerHelper::MakeModel(const std::string& itemPath) {
  Object* model = nullptr;
  if (dynamic_cast<ConsumableItemPrefab*>(Assets::Load<GenericItemPrefab>(itemPath))) {
    auto* item = QevConsumableItemManager::Instance().CreateItem(std::make_shared<ConsumableItemData>(itemPath));
    model = item ? item->object : nullptr;
  } else if (auto* item =
                 QevEquipableItemManager::Instance().CreateItem(std::make_shared<EquipableItemData>(itemPath))) {
    model = item->object;
  }
  if (!model) return nullptr;
  auto& configs = model->Add<ThumbnailConfigsArray>();
  for (const char* id : {"DEFAULT", "DEFAULT_3D"}) configs.AddConfig(std::make_unique<WeaponThumbnailConfig>(), id);
  return model;
}
void ItemThumbnailsDrawerHelper::DrawThumbnail(Thumbnail& thumbnail, const std::string& itemPath) {
  // Searches by the same id under which the snapshot below is taken, so a picture already known
  // needs no model.
  if (auto known = ThumbnailManager::Instance().Find(itemPath)) return thumbnail.SetTexture(known);
  if (Object* model = MakeModel(itemPath)) thumbnail.TakeSnapshot(itemPath, *model, "DEFAULT");
}

/*
 * Fills thumbnails with pictures of gladiators and of items. For a gladiator the cheapest source
 * comes first: the disk cache, then a picture already known for the same looks, and last a model
 * that is built asynchronously, photographed and stored for later. An item's model is built on the
 * spot and has no place in the disk cache. The work is handed to DrawBy as a callback and may run
 * well after the request, so the code asks again and again whether the thumbnail still awaits the
 * same subject.
 */
#include "data/gladiators/FighterData.h"
#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "data/player/UserLocalData.h"
#include "engine/base/log.h"
#include "engine/render/figure_view.h"
#include "engine/world/world.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/models/FighterFigure.h"
#include "rules/items/QevEquipableItemManager.h"
#include "rules/items/consumables/QevConsumableItemManager.h"
#include "windows/common/thumbnails/Thumbnail.h"
#include "windows/common/thumbnails/ThumbnailConfig.h"

namespace {
constexpr const char* THUMBNAIL_CONFIG_ID = "COMBAT";

// The looks belong to the id: another window may still show the old ones.
std::string SubjectOf(const FighterData& fighter) { return fighter.id + fighter.GetCacheThumbnailHash(); }

// There is room for the player's own gladiators; others come and go.
bool IsKept(const FighterData& fighter) {
  // Without a loaded save and game there is no roster to ask, so nobody counts as kept. The
  // callers use userSaveGame only after this has returned true.
  return CurrentGame::userSaveGame && CurrentGame::gameData && CurrentGame::Roster().GetFighter(fighter.id);
}

bool ShowFromCache(Thumbnail& thumbnail, const FighterData& fighter) {
  auto& device = CurrentGame::userSaveGame;
  if (!IsKept(fighter) || device->IsCachedThumbnailOutdated(fighter)) return false;
  int slot = device->GetThumbnailCacheSlotIndex(fighter);
  if (auto texture = ThumbnailManager::Instance().CacheSystem().GetCachedThumbnail(slot)) {
    thumbnail.SetTexture(texture);
    return true;
  }
  // The record is marked as outdated, and the false result sends DrawFighter on to the next
  // source.
  Log::Error("[ERROR] The thumbnail wasn't oudated but something went wrong loading it: {0}", slot);
  device->OutdateFighterThumbnail(fighter);
  return false;
}

void Store(const FighterData& fighter, const Picture& picture) {
  auto& device = CurrentGame::userSaveGame;
  ThumbnailsCache& cache = ThumbnailManager::Instance().CacheSystem();
  if (!IsKept(fighter) || picture.rgba.empty() || !cache.CacheSystemEnabled()) return;
  std::optional<int> slot = device->GetThumbnailCacheSlotIndex(fighter);
  // A negative index means that the gladiator has no slot yet. One that has a slot writes over its
  // own file, so new looks take no second slot.
  if (*slot < 0) slot = cache.GetFreeSlot();
  if (!slot) return;
  cache.CacheThumbnailInSlot(picture, *slot);
  device->SetNewThumbnailCacheSlotIndex(*slot, fighter);
}

void DrawFighter(Thumbnail& thumbnail, const std::shared_ptr<FighterData>& fighterData, const std::string& requestId) {
  std::string subject = SubjectOf(*fighterData);
  if (!thumbnail.Awaits(subject) || ShowFromCache(thumbnail, *fighterData)) return;
  if (thumbnail.ShowKnown(subject)) return;
  FighterManager& fighters = FighterManager::Instance();
  // A second request under the same id is not started. The slot asks again a little later, from
  // the top, when the first model's picture may already be known.
  if (fighters.models.IsRequesting(requestId)) {  // perhaps for another slot
    constexpr float SOON = 0.1f;
    thumbnail.After(SOON, [&thumbnail, fighterData, requestId, subject] {
      // The other slot's model may have completed the gladiator's looks: then the subject is another.
      if (thumbnail.Awaits(subject)) FighterThumbnailsDrawerHelper::DrawThumbnail(thumbnail, fighterData, requestId);
    });
    return;
  }
  // The model arrives later, when the slot may have gone or may await another subject; this
  // condition covers both.
  auto isWanted = [shown = Ref(thumbnail), subject] { return shown && shown->Awaits(subject); };
  auto ready = [shown = Ref(thumbnail), subject](Object& model, const std::shared_ptr<FighterData>& fighter) {
    if (auto* figure = model.GetInChildren<FighterFigure>(true))
      figure->HideParticles();  // their light has no edge here
    if (auto* body = model.GetInChildren<FigureView>(true)) FighterFigure::ShowWounds(*body, 1);  // they heal, it stays
    constexpr float LEAST_HEIGHT = 256;  // for larger places, which will show the same picture
    // One factor for both sides keeps the shape: 100 by 128 is doubled to 200 by 256, while a
    // height of 512 gives max(1, 0.5) = 1 and stays.
    vec2 size = shown->PictureSize();
    shown->TakeSnapshot(subject, model, THUMBNAIL_CONFIG_ID, true, size * std::max(1.0f, LEAST_HEIGHT / size.y),
                        [fighter](const Thumbnail::Texture&, const Picture& picture) { Store(*fighter, picture); });
  };
  fighters.models.InstantiateAsyncFighter(requestId, fighterData, true, ready, {},
                                          {FIGHTER_PREFABS::VISUAL, FIGHTER_PREFABS::CITY}, isWanted);
}
}  // namespace

void FighterThumbnailsDrawerHelper::DrawThumbnail(Thumbnail& thumbnail, const std::shared_ptr<FighterData>& fighterData,
                                                  const std::string& asyncRequestId) {
  std::string subject = SubjectOf(*fighterData);
  thumbnail.DrawBy(subject, [=](Thumbnail& slot) {
    // The subject was captured with the request, whereas fighterData is shared and may have
    // changed since. If the two differ, the request starts again under the new subject.
    if (SubjectOf(*fighterData) == subject) return DrawFighter(slot, fighterData, asyncRequestId);
    DrawThumbnail(slot, fighterData, asyncRequestId);  // it has changed while the slot was hidden
  });
}

Object* ItemThumbnailsDrawerHelper::MakeModel(const std::string& itemPath) {
  Object* model = nullptr;
  // The type of the prefab decides which manager builds the item. Either may yield nothing, and
  // then DrawThumbnail leaves the slot as it is.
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
  thumbnail.DrawBy(itemPath, [itemPath](Thumbnail& slot) {
    if (slot.ShowKnown(itemPath)) return;
    if (Object* model = MakeModel(itemPath)) slot.TakeSnapshot(itemPath, *model, "DEFAULT");
  });
}

/*
 * Keeps gladiators' pictures as numbered PNG files, one for each slot, and shares the loaded
 * textures while somebody holds them. Which slots are occupied is remembered in memory only, so
 * those used in an earlier run must be reserved again before GetFreeSlot is asked, or it may hand
 * them out anew.
 */
#include "windows/common/thumbnails/ThumbnailsCache.h"

#include "data/player/CurrentGame.h"
#include "engine/base/log.h"
#include "engine/files/files.h"

DESCRIBE(ThumbnailsCache) { type.Base<Component>(); }

void ThumbnailsCache::OnCreate() {
  int64_t free = Files::FreeSpace();
  cacheSystemEnabled = free > MIN_DISK_SPACE;
  if (!cacheSystemEnabled)
    Log::Warning("[WARNING] Thumbnails cache system disabled because the device has low space: {0} ", free / 1024);
}
bool ThumbnailsCache::CacheSystemEnabled() const { return cacheSystemEnabled && !CurrentGame::isSpectator; }

bool ThumbnailsCache::IsSlot(int slot) {
  if (slot >= 0 && slot < AVAILABLE_SLOTS) return true;
  Log::Error("[ERRO] Slot index out of range: {0} max: {1}", slot, AVAILABLE_SLOTS - 1);
  return false;
}
std::string ThumbnailsCache::GetImageLocationPath(int slot) {
  return Files::DataFolder() + "/" + THUMBNAILS_PATH + "/FighterThumbnail_" + std::to_string(slot) + ".png";
}

ThumbnailsCache::Texture ThumbnailsCache::GetCachedThumbnail(int slot) {
  if (!IsSlot(slot) || !CacheSystemEnabled()) return nullptr;
  // While a window still holds the texture, the file is not read again.
  if (Texture loaded = loadedThumbnails[slot].lock()) return loaded;
  auto bytes = Files::Read(GetImageLocationPath(slot));
  auto picture = bytes ? Picture::FromPng(*bytes) : std::nullopt;
  if (!picture) {
    Log::Error("[ERROR] Cached thumbnail not found in disk Slot: {0}", slot);
    return nullptr;
  }
  Texture loaded = std::make_shared<PictureTexture>(*picture);
  loadedThumbnails[slot] = loaded;
  return loaded;
}

void ThumbnailsCache::CacheThumbnailInSlot(const Picture& picture, int slot) {
  if (!CacheSystemEnabled() || !IsSlot(slot)) return;
  std::string fault;
  // The old texture is forgotten, so the next request reads the new file. Windows that hold the
  // old one keep it.
  loadedThumbnails[slot].reset();
  if (!Files::Write(GetImageLocationPath(slot), picture.ToPng(), &fault)) return Log::Error("{0}", fault);
  // Reached only after a successful write; a failed one does not occupy the slot.
  ReserveSlot(slot);
}

std::optional<int> ThumbnailsCache::GetFreeSlot() const {
  auto free = std::find(occupiedSlots.begin(), occupiedSlots.end(), false);
  // The distance from the start is the slot's number: with 0 and 1 occupied, the result is 2.
  if (free != occupiedSlots.end()) return int(free - occupiedSlots.begin());
  Log::Warning(
      "[WARNING] All available slots for thumbnails cache system are occupied. Cache won't work. Consider increasing "
      "the available slots");
  return std::nullopt;
}
void ThumbnailsCache::ReserveSlot(int slot) {
  if (IsSlot(slot)) occupiedSlots[slot] = true;
}
void ThumbnailsCache::FreeSlotRemoveFromDiskAndFreeMemory(int slot) {
  // A negative index, which stands for no slot, returns quietly here; IsSlot would log an error
  // for it.
  if (slot < 0 || !IsSlot(slot)) return;
  Files::Delete(GetImageLocationPath(slot));
  occupiedSlots[slot] = false;
  loadedThumbnails[slot].reset();
}
void ThumbnailsCache::CleanAllSlots() {
  for (int slot = 0; slot < AVAILABLE_SLOTS; ++slot) FreeSlotRemoveFromDiskAndFreeMemory(slot);
}

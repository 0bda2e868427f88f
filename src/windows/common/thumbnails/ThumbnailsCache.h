#pragma once
#include "engine/render/picture.h"
#include "engine/world/component.h"

// Pictures of gladiators, kept as files from run to run: their models are built only when they look different.
class ThumbnailsCache : public Component {
 public:
  static constexpr int AVAILABLE_SLOTS = 20;
  static constexpr const char* THUMBNAILS_PATH = "Thumbnails";
  static constexpr int64_t MIN_DISK_SPACE = 100000000;
  using Texture = std::shared_ptr<const PictureTexture>;
  DESCRIBED_CLASS(ThumbnailsCache)

  bool CacheSystemEnabled() const;  // not in another player's city
  void SetCacheSystemEnabled(bool on) { cacheSystemEnabled = on; }

  Texture GetCachedThumbnail(int slot);  // none when it is missing or does not read
  void CacheThumbnailInSlot(const Picture& picture, int slot);
  std::optional<int> GetFreeSlot() const;
  void ReserveSlot(int slot);
  void FreeSlotRemoveFromDiskAndFreeMemory(int slot);  // its gladiator has gone
  void CleanAllSlots();

 protected:
  void OnCreate() override;

 private:
  static bool IsSlot(int slot);
  static std::string GetImageLocationPath(int slot);
  std::array<bool, AVAILABLE_SLOTS> occupiedSlots{};
  // What windows show just now.
  std::array<std::weak_ptr<const PictureTexture>, AVAILABLE_SLOTS> loadedThumbnails;
  bool cacheSystemEnabled = false;
};

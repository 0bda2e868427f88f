/*
 * Turns a chest path into a live chest drawn into the window's image. Initialize loads the chest,
 * gives it the sound output of the interface and hands it to the shared ObjectRenderer, and Close
 * ends that rendering again.
 */
#include "windows/rewards/RewardsWindowLoadAndRenderChestHelper.h"

#include "engine/base/log.h"
#include "windows/common/floats/QevUIFloat.h"
#include "windows/common/thumbnails/ObjectRenderer.h"

DESCRIBE(RewardsWindowLoadAndRenderChestHelper) {
  type.Base<Component>();
  FIELDS(defaultChest, renderTextureImageForChest);
}

// An empty path quietly gives null, since a bundle may name no chest. A path that is named but not
// found is logged as well.
ChestController* RewardsWindowLoadAndRenderChestHelper::LoadChest(const std::string& chestPath) const {
  const Object* chest = chestPath.empty() ? nullptr : Assets::Template(chestPath);
  if (!chest && !chestPath.empty())
    Log::Error("[ERROR] Can't load the chest because the path: {0} doesn't exist", chestPath);
  return chest ? World::Get().Instantiate(*chest).Get<ChestController>() : nullptr;
}

// Tries the given path, then defaultChest, and throws when neither gives a chest, so the returned
// reference always points to one.
ChestController& RewardsWindowLoadAndRenderChestHelper::Initialize(const std::string& chestPath) {
  QevUIFloat::IgnoreClicks();
  ChestController* chest = LoadChest(chestPath);
  if (!chest) chest = LoadChest(defaultChest);
  if (!chest) throw std::runtime_error("there is no chest at " + defaultChest);
  chest->mixerToOutputSound = SoundMangerAudiomixers::UI;
  ObjectRenderer::Instance().OpenInstantiated(*chest->object, RENDER_TO_TEXTURE_CONFIG, *renderTextureImageForChest,
                                              {.field = 16, .nearest = 1, .farthest = 30}, false);
  return *chest;
}

void RewardsWindowLoadAndRenderChestHelper::Close() { ObjectRenderer::Instance().Close(true); }

/*
 * Fetches the configured packs one at a time and then loads the splash scene, waiting frame by
 * frame instead of blocking.
 */
#include "flow/LoadManager.h"

#include "engine/base/log.h"
#include "engine/world/scenes.h"
#include "services/AssetPacks.h"

DESCRIBE(LoadManager) {
  type.Base<Component>();
  FIELDS(bundles);
}

Routine LoadManager::LoadFastFollowIfNeeded() {
  for (size_t i = 0; i < bundles.size(); ++i) co_await Fetch(bundles[i]);
  Scenes::Load("Splash");
}

Routine LoadManager::Fetch(std::string pack) {
  // Shared with the callback, so neither depends on the other's lifetime. A failure sets it too,
  // and the wait ends either way.
  auto hasCome = std::make_shared<bool>(false);
  AssetPacks::Get().Fetch(pack, {this, [pack, hasCome](bool works) {
                                   if (!works) Log::Warning("[WARNING] The pack {0} could not be fetched", pack);
                                   *hasCome = true;
                                 }});
  bool hasAsked = false;
  while (!*hasCome) {
    if (AssetPacks::Get().waitsForWifi && !std::exchange(hasAsked, true)) AssetPacks::Get().AskForMobileData();
    co_await NextFrame();
  }
}

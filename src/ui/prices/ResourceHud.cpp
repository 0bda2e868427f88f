/*
 * Gathers the resource bars below it once, then listens to QevResourcesManager for as long as it
 * is enabled. Each change goes to the first bar of its type, and a gain may also raise a floating
 * text at its source. Bars of resources that are neither unlocked nor held are hidden.
 */
#include "ui/prices/ResourceHud.h"

#include "core/pools/PoolManager.h"
#include "core/texts/Figures.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/files/assets.h"
#include "engine/ui/canvas.h"

DESCRIBE(ResourceHud) { type.Base<Component>(); }

void ResourceHud::OnCreate() {
  for (QevResourcesBar* bar : object->GetAllInChildren<QevResourcesBar>(true)) commonResources.emplace_back(bar);
}
void ResourceHud::OnEnable() {
  QevResourcesManager* manager = QevResourcesManager::Instance;
  if (!manager) return;
  manager->OnResourcesModified.Add(this, &ResourceHud::HandleOnResourcesModified);
  // Changes made while this was disabled were not heard, so each bar is brought up to date here.
  for (auto& bar : commonResources) {
    bar->ManualUpdate(manager->GetResource(bar->type), true);
    ToggleResourcesBarIfNeeded(*bar);
  }
}
void ResourceHud::OnDisable() {
  if (QevResourcesManager* manager = QevResourcesManager::Instance)
    manager->OnResourcesModified.Remove(this, &ResourceHud::HandleOnResourcesModified);
}

// What the player has not met yet is not counted.
void ResourceHud::ToggleResourcesBarIfNeeded(QevResourcesBar& bar) {
  const auto& game = CurrentGame::gameData;
  bool isUnlocked = game && game->IsResourceUnlocked(bar.type);
  bar.object->SetActive(isUnlocked || QevResourcesManager::Instance->GetResource(bar.type) > 0);
}

void ResourceHud::HandleOnResourcesModified(ResourceTypes type, int last, int now, Object* source) {
  auto counts = [type](auto& bar) { return bar->type == type; };
  auto bar = std::find_if(commonResources.begin(), commonResources.end(), counts);
  // A type without a bar here gets no floating text either.
  if (bar == commonResources.end()) return;
  (*bar)->ManualUpdate(now, false);
  // Only a hidden bar is judged again, so one in view stays when its amount falls to 0.
  if (!(*bar)->object->IsActiveSelf()) ToggleResourcesBarIfNeeded(**bar);
  if (now <= last || !source || source->LivesOnScreen()) return;
  const QevResourcesIcons* icon = QevResourcesManager::Instance->GetResourceIcon(type);
  if (auto* text = PoolManager::Get<FloatingText>(*Assets::Template("layouts/FloatingText"))) {
    text->object->SetParent(object->GetInParents<Canvas>()->object, false);
    // Going from 100 to 350 shows the difference, 250, after a plus sign, in white if the type has
    // no icon.
    text->Setup("+" + Grouped(now - last), icon ? icon->color : Colour(1, 1, 1));
    text->Open(source);
  }
}

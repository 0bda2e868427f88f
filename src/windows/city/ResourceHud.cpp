/*
 * Shows the player's resources and follows their changes. Bars found in the layout serve the
 * common ones; others appear as special counters when the open window asks for them. A gain with a
 * source flies to its bar, and what is in the air is left out of the shown amount until OnArrived
 * calls ShowAmount. OnFrame lifts the wanted counters above the windows or restores the usual
 * bars. OnCreate must run before Init, as it collects the bars and sets flights.
 */
#include "windows/city/ResourceHud.h"

#include "core/pools/PoolManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/figures.h"
#include "engine/ui/ui.h"
#include "rules/shop/ShopManager.h"
#include "windows/common/QevWindow.h"
#include "windows/common/floats/FloatingText.h"
#include "windows/common/prices/ResourceFollower.h"
#include "windows/common/tooltips/QevTooltipButton.h"

DESCRIBE(ResourceHud) {
  type.Base<AbstractHud>();
  FIELDS(addHardCoinsButton, openShopButton, counters, specialResources);
}

namespace {
constexpr int BELOW_WINDOWS = 4, ABOVE_WINDOWS = 150;
}

void ResourceHud::OnCreate() {
  AbstractHud::OnCreate();
  // The XP bar is left out, so a change of XP finds no bar here.
  for (QevResourcesBar* bar : object->GetAllInChildren<QevResourcesBar>(true))
    if (bar->type != ResourceTypes::XP) commonResources.emplace_back(bar);
  flights = object->GetOrAdd<ResourcesParticlesFeedback>();
  flights->OnArrived.Add(this, &ResourceHud::ShowAmount);
  if (addHardCoinsButton) addHardCoinsButton->OnClickEvent.Add(this, &ResourceHud::OpenBuyDiamondsWindow);
  if (openShopButton) openShopButton->OnClickEvent.Add(this, &ResourceHud::OpenShopWindow);
}

void ResourceHud::Init(const UserInfo& user) {
  AbstractHud::Init(user);
  // Feeds the current amounts through the normal handler. With no source and firstTime still true,
  // nothing flies and the bars are set at once.
  for (auto& bar : commonResources)
    HandleOnResourcesModified(bar->type, 0, QevResourcesManager::Instance->GetResource(bar->type), nullptr);
  firstTime = false;
}
void ResourceHud::OnEnable() {
  if (QevResourcesManager* manager = QevResourcesManager::Instance)
    manager->OnResourcesModified.Add(this, &ResourceHud::HandleOnResourcesModified);
}
void ResourceHud::OnDisable() {
  if (QevResourcesManager* manager = QevResourcesManager::Instance)
    manager->OnResourcesModified.Remove(this, &ResourceHud::HandleOnResourcesModified);
}

void ResourceHud::OnFrame() {
  AbstractHud::OnFrame();
  const QevWindow* window = QevWindow::GetCurrentOpenedWindow();
  std::vector<ResourceTypes> asked;
  // Without a window that shows counters the list stays empty, which means the usual bars.
  if (window && window->ShowsCounters()) asked = ResourceFollower::GetSeenCurrencies();
  // Beside the column of crosses: whoever closes one window after the other doesn't buy amethysts. A high window fills
  // the lowest screens: there they stand in its header, and a taller one leaves them their place above it.
  constexpr float CROSS = 576, LOWER = 10, LOWEST = 720, ROOM = 56;
  const vec2 screen = Ui::Get().Screen().size;
  // Half of the height beyond LOWEST. On 1280 by 800 it is 40, less than ROOM, so in a header the
  // counters stand at x 576 - 640 = -64 and y 10 + 40 = 50. At height 900 it is 90, and y stays 0.
  float above = (screen.y - LOWEST) / 2;
  bool isInHeader = ResourcePurse::IsInHeader() && above < ROOM;
  if (counters) counters->at = asked.empty() ? vec2(0) : vec2(CROSS - screen.x / 2, isInHeader ? LOWER + above : 0);
  // This runs each frame, so bars and counters are switched only when the wanted list changes, in
  // content or in order.
  if (asked == purse_) return;
  purse_ = std::move(asked);
  purse_.empty() ? RestoreResources() : EnableSpecificResources(purse_);
}

void ResourceHud::ShowFigures() {
  AbstractHud::ShowFigures();
  for (auto& bar : commonResources) bar->ManualUpdate(bar->CurrentQuantity(), true);
}

Canvas* ResourceHud::GetHudLayerGroup(CanvasLayer layer) const {
  // The enum value is the child's index, so the children must stand in the order of CanvasLayer.
  return object->Children().at(size_t(layer))->Get<Canvas>();
}

QevResourcesBar* ResourceHud::FindBar(ResourceTypes type) const {
  for (auto& bar : commonResources)
    if (bar && bar->type == type) return bar;
  return nullptr;
}

// What the player has not met yet is not counted.
void ResourceHud::ToggleResourcesBarIfNeeded(QevResourcesBar& bar) {
  const auto& game = CurrentGame::gameData;
  bar.object->SetActive(game && game->IsResourceUnlocked(bar.type));
}

std::string ResourceHud::SpecialAmount(ResourceTypes type) {
  return "x" + std::to_string(QevResourcesManager::Instance->GetResource(type));
}

void ResourceHud::HandleOnResourcesModified(ResourceTypes type, int last, int now, Object* source) {
  QevResourcesBar* bar = FindBar(type);
  if (!bar) {
    // Row i shows shownSpecials_[i]. A type that isn't shown needs no update, since
    // EnableSpecificResources reads its amount anew.
    for (size_t i = 0; i < shownSpecials_.size(); ++i)
      if (shownSpecials_[i] == type) specialResources[int(i)].amount = SpecialAmount(type);
    return;
  }
  // A hidden bar is tested again, as its resource may have been unlocked since.
  if (firstTime || !bar->object->IsActiveSelf()) ToggleResourcesBarIfNeeded(*bar);
  bool isGain = !firstTime && now > last && source;
  if (isGain && !source->LivesOnScreen()) ShowGain(type, now - last, *source);
  // When nothing is launched the bar is set directly, less what still flies. With 130 held and 30
  // of it in the air, spending 20 shows 110 - 30 = 80.
  if (!isGain || !flights->Launch(type, *source, *bar, now - last))
    bar->ManualUpdate(now - flights->InTheAir(type), firstTime);
}
// Of what has arrived.
void ResourceHud::ShowAmount(ResourceTypes type) {
  // Read again rather than added up, so that spending during the flight is counted in.
  if (QevResourcesBar* bar = FindBar(type))
    bar->ManualUpdate(QevResourcesManager::Instance->GetResource(type) - flights->InTheAir(type), false);
}

void ResourceHud::ShowGain(ResourceTypes type, int amount, Object& source) {
  const QevResourcesIcons* icon = QevResourcesManager::Instance->GetResourceIcon(type);
  auto* text = PoolManager::Get<FloatingText>(*Assets::Template("layouts/FloatingText"));
  // Only the floating text is lost then; the caller still updates the bar.
  if (!text) return;
  text->object->SetParent(GetHudLayerGroup(CanvasLayer::FLOATING_FRONT)->object, false);
  text->Setup("+" + Grouped(amount), icon ? icon->color : Colour(1, 1, 1));
  text->Open(&source);
}

void ResourceHud::EnableSpecificResources(const std::vector<ResourceTypes>& types) {
  auto isListed = [&](ResourceTypes type) { return std::find(types.begin(), types.end(), type) != types.end(); };
  // Being asked for is not enough: a listed bar still shows only if its resource is unlocked.
  for (auto& bar : commonResources) {
    if (isListed(bar->type))
      ToggleResourcesBarIfNeeded(*bar);
    else
      bar->object->SetActive(false);
  }
  shownSpecials_.clear();
  // What has no bar gets a counter. The list must be complete before Show and stay parallel to its
  // rows for later updates.
  for (ResourceTypes type : types)
    if (!FindBar(type)) shownSpecials_.push_back(type);
  specialResources.Show(shownSpecials_, [](Counter& counter, ResourceTypes type) {
    counter.icon = ResourceFollower::IconOf(type);
    counter.amount = SpecialAmount(type);
    counter.Get<SpecialResourceTooltipButton>()->resourceType = type;
  });
  // At their usual order the counters would lie under the window that asks for them.
  GetHudLayerGroup(CanvasLayer::RESOURCES)->order = ABOVE_WINDOWS;
}
// Undoes EnableSpecificResources: bars, counters and layer order go back together.
void ResourceHud::RestoreResources() {
  for (auto& bar : commonResources) ToggleResourcesBarIfNeeded(*bar);
  shownSpecials_.clear();
  specialResources.Clear();
  GetHudLayerGroup(CanvasLayer::RESOURCES)->order = BELOW_WINDOWS;
}

void ResourceHud::OpenBuyDiamondsWindow(Object&) {
  const std::string source = ResourcePurse::GetShopSource();  // which is gone once the shop covers it
  // Without a source the shop opens at GEMS as from the plus button; with one it opens in REGULAR
  // mode and carries that source along.
  source.empty() ? ShopManager::OpenShopWindows(ShopOpenModes::GEMS, "StorePlusButton")
                 : ShopManager::OpenShopWindows(ShopOpenModes::REGULAR, source);
}
void ResourceHud::OpenShopWindow(Object&) { ShopManager::OpenShopWindows(ShopOpenModes::REGULAR, "StorePlusButton"); }

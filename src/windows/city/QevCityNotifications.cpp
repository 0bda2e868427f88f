/*
 * Counts what waits for the player in the city and shows it on buttons. CityNotificationRound
 * raises OnRound at intervals; each button then asks CityNotices::Of for its count and hides
 * itself at 0. A click counts again and opens the fighter, the season pass or the building
 * concerned, or tells that this building is missing. The count of weapons is kept in statics until
 * items or fighters change.
 */
#include "windows/city/QevCityNotifications.h"

#include "core/tasks/TaskManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/ui/display.h"
#include "rules/city/CityManager.h"
#include "rules/gladiators/classes/FighterItems.h"
#include "rules/gladiators/stats/FighterStatsSetUp.h"
#include "rules/gladiators/stats/GladiatorStats.h"
#include "rules/items/QevEquipableItemManager.h"
#include "rules/season/SeasonPassManager.h"
#include "windows/city/BuildingActions.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/gladiators/GladiatorCity.h"
#include "windows/gladiators/equipment/FighterDetailItemsOverlay.h"
#include "windows/gladiators/fighter/FighterWindow.h"
#include "windows/season/SeasonPassWindow.h"

DESCRIBE(QevCityNotifications) {
  type.Base<Component>();
  FIELDS(notice);
}
Event<> CityNotificationRound::OnRound;

DESCRIBE(CityNotificationRound) { type.Base<Component>(); }

namespace {
bool IsAtWork(const FighterData& fighter) {
  // Without a task manager nobody counts as busy. The game data is used untested, as
  // CityNotices::Of returns early without it.
  auto tasks = Veltrin::TaskManaging::TaskManager::Instance;
  TaskTypes task = CurrentGame::gameData->GetFighterCurrentTask(fighter);
  return tasks && (task == TaskTypes::HEALING || task == TaskTypes::LEVELING_UP);
}

// The first gladiator at home that gains by it, or has nothing in its place.
std::shared_ptr<FighterData> WhomItSuits(const std::shared_ptr<EquipableItemData>& item) {
  const auto* kind = QevEquipableItemManager::Instance().GetItemPrefabObjectData(item->objPath);
  if (!kind) return nullptr;
  // The order of the fighters decides, as the first match is taken. A score of 0 is no gain.
  for (auto& fighter : CurrentGame::gameData->fighters)
    if (FighterItems::CanEquip(*fighter, kind) &&
        (!fighter->GetItem(kind->equipmentInfo.slotType) ||
         FighterStatsSetUp::IsFighterBetterEquipped(*fighter, *GladiatorStats::Of(*fighter), kind->equipmentInfo,
                                                    item) > 0))
      return fighter;
  return nullptr;
}

// What has left the armory is nothing to choose from any more, whoever wears it now.
void ForgetWhatIsGone() {
  // Compared by pointer: an item is gone when its own object is no longer stored, even if an equal
  // one is.
  auto stored = CurrentGame::gameData->armory.GetAllItems(true);
  std::erase_if(QevEquipableItemManager::Instance().volatileItems,
                [&](auto& item) { return std::find(stored.begin(), stored.end(), item) == stored.end(); });
}

// To try them all on takes long: it is done again when something is new, or somebody has changed.
CityNotices CountWeapons() {
  static uint64_t known = 0;
  static CityNotices found;
  ForgetWhatIsGone();
  // A running fingerprint of city, items and powers. Starting from 1, items 2 and 3 give
  // (1*31+2)*31+3 = 1026, in the other order 1056, so order counts too. Overflow just wraps, as
  // the type is unsigned.
  uint64_t now = uintptr_t(CurrentGame::gameData.get());  // another city has other gladiators
  for (auto& item : QevEquipableItemManager::Instance().volatileItems) now = now * 31 + uintptr_t(item.get());
  for (auto& fighter : CurrentGame::gameData->fighters) now = now * 31 + uint64_t(fighter->power);
  // std::exchange stores the new value and returns the old one, so this line both compares and
  // remembers.
  if (std::exchange(known, now) == now) return found;
  found = {};
  bool suitsOne = true;
  for (auto& item : QevEquipableItemManager::Instance().volatileItems) {
    auto fighter = WhomItSuits(item);
    if (!fighter) continue;
    // Must come before fighter and count are updated. Items for A, A leave it true; A, B, B turn
    // it false at the second, and &= keeps it so.
    suitsOne &= found.count == 0 || found.fighter == fighter;
    found.fighter = fighter;
    ++found.count;
  }
  // With several wearers there is no single fighter to open, so OnClick falls back to a residence.
  if (!suitsOne) found.fighter = nullptr;
  return found;
}
}  // namespace

CityNotices CityNotices::Of(CityNotice notice) {
  if (!CityManager::Instance || !CurrentGame::gameData || CurrentGame::isSpectator) return {};
  if (notice == CityNotice::SeasonPass) return {SeasonPassManager::GetSeasonPassNotifications()};
  if (notice == CityNotice::Armory) return {int(CurrentGame::gameData->armory.overflowItems.size())};
  // A copy of the list, so that erase_if drops entries here and not the game's fighters. For
  // Weapon nothing is dropped, and onlyHeroes speaks of all fighters.
  auto those = CurrentGame::gameData->fighters;
  if (notice == CityNotice::Level)
    std::erase_if(those, [](auto& fighter) { return !GladiatorCity::Get().HasEarnedLevel(*fighter); });
  if (notice == CityNotice::Infirmary)
    std::erase_if(those, [](auto& fighter) { return fighter->IsHealed() || IsAtWork(*fighter); });
  CityNotices found = notice == CityNotice::Weapon ? CountWeapons() : CityNotices{int(those.size())};
  // all_of is true for an empty list, so onlyHeroes tells something only beside a count above 0.
  found.onlyHeroes = std::ranges::all_of(those, [](auto& fighter) { return fighter->type == FighterTypes::HERO; });
  return found;
}

void QevCityNotifications::OnStart() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, &QevCityNotifications::OnClick);
  // Refresh hides this object at 0, and nothing here unsubscribes it then: a later round must be
  // able to show it again.
  CityNotificationRound::OnRound.Add(this, &QevCityNotifications::Refresh);
  Refresh();
}

void QevCityNotifications::Refresh() {
  int count = CityNotices::Of(notice).count;
  if (Badge* badge = object->GetInChildren<Badge>(true)) badge->text = std::to_string(count);
  object->SetActive(count > 0);
}

void QevCityNotifications::OnClick(Object&) {
  if (notice == CityNotice::SeasonPass) return QevWindow::Of<SeasonPassWindow>().Open();
  // Counted afresh, since the shown number is from the last round. A fighter comes back only for
  // Weapon.
  CityNotices found = CityNotices::Of(notice);
  if (found.fighter) return QevWindow::Of<FighterWindow>().OpenWithOwnedFighter(found.fighter);
  using enum UniqueBuildingTypes;
  auto [kind, missing] = notice == CityNotice::Armory      ? std::pair(ARMORY, "_BUILD_ARMORY")
                         : notice == CityNotice::Infirmary ? std::pair(INFIRMARY, "_BUILD_INFIRMARY")
                         : found.onlyHeroes                ? std::pair(HEROES_RESIDENCE, "_BUILD_RESIDENCE")
                                                           : std::pair(GLADIATOR_RESIDENCE, "_BUILD_RESIDENCE");
  Building* house = CityManager::Instance->entities.FindBuilding(kind);
  // Level 0 is treated like a building that is not there.
  if (!house || house->GetLevel() < 1) return ErrorMessageManager::Tell({missing});
  OpenSpecialBuildingWindow(*house);
}

// What the player has seen beside the others of its kind is not new.
void CityNotificationRound::OnCreate() {
  FighterDetailItemsOverlay::OnWeaponsViewed.Add(this, [](EquipableType type) {
    // Taking items out changes the fingerprint in CountWeapons, so the next round counts anew. An
    // item without a template is kept.
    std::erase_if(QevEquipableItemManager::Instance().volatileItems, [type](auto& item) {
      const auto* kind = QevEquipableItemManager::Instance().GetItemPrefabObjectData(item->objPath);
      return kind && kind->equipmentInfo.type == type;
    });
  });
}

void CityNotificationRound::OnFrame() {
  // waited_ starts at BETWEEN, so the first frame already makes a round. With frames of 0.25
  // seconds one follows on every second frame.
  if ((waited_ += Step()) < BETWEEN) return;
  waited_ = 0;
  OnRound.Raise();
  auto& buttons = *Get<Rect>();
  auto isShown = [](Rect* button) { return button->object->IsActiveSelf(); };
  // Counted after OnRound, when the buttons have shown or hidden themselves: 5 visible stay in one
  // column, 6 make two.
  buttons.columns = std::ranges::count_if(buttons.Children(), isShown) > MOST_IN_A_COLUMN ? 2 : 1;
}

/*
 * Sorts the equipable prefabs into lists by type, looks them up by path, fighter and slot, and
 * turns owned item data into scene objects. The lists sit in one shared static filled by
 * LoadLists, and the Get methods for weapons, utilities and helmets hand out new vectors picked
 * from them. The first call of Instance builds the manager, whose constructor also installs two
 * hooks on the equipable inventory; until then neither is set from here. A separate static
 * calculation averages the rarity worn by the best fighters, place by place.
 */
#include "rules/items/QevEquipableItemManager.h"

#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "engine/base/log.h"
#include "engine/files/from_files.h"

namespace {
// ALL and Generic act as wildcards in the request only: an asked fighter or slot must equal the
// item's own. The order of the source list is kept.
QevEquipableItemManager::Items Filter(const QevEquipableItemManager::Items& items, FighterTypes fighter,
                                      SlotType slot = SlotType::Generic) {
  QevEquipableItemManager::Items found;
  for (const EquipableItemPrefab* item : items)
    if ((fighter == FighterTypes::ALL || item->equipmentInfo.canBeUsedBy == fighter) &&
        (slot == SlotType::Generic || item->equipmentInfo.slotType == slot))
      found.push_back(item);
  return found;
}
}  // namespace

QevEquipableItemManager& QevEquipableItemManager::Instance() {
  static QevEquipableItemManager manager;
  return manager;
}

QevEquipableItemManager::QevEquipableItemManager() {
  // Lets the inventory learn a slot from a path alone. A path that doesn't load counts as Generic,
  // after the error is logged. The captured pointer stays valid because the manager is a function
  // static.
  Inventory<EquipableItemData>::slotTypeOf = [this](const std::string& path) {
    const EquipableItemPrefab* item = GetItemPrefabObjectData(path);
    return item ? item->equipmentInfo.slotType : SlotType::Generic;
  };
  Inventory<EquipableItemData>::onNewItem = [this](const auto& item) { volatileItems.push_back(item); };
}

QevEquipableItemManager::Lists QevEquipableItemManager::LoadLists() {
  Lists lists;
  for (const EquipableItemPrefab* item : Assets::LoadAll<EquipableItemPrefab>("EquipableItems")) {
    EquipableType type = item->equipmentInfo.type;
    // Rests on the order of EquipableType: whatever comes before HELMET is a weapon, so a new
    // weapon type has to be placed there to be listed.
    if (IsWeapon(type)) lists.weapons.push_back(item);
    if (type == EquipableType::HELMET) lists.helmets.push_back(item);
    if (type == EquipableType::UTIL1) lists.utils1.push_back(item);
    if (type == EquipableType::UTIL2) lists.utils2.push_back(item);
    if (type == EquipableType::SCRAP) lists.scrap.push_back(item);
  }
  return lists;
}

const QevEquipableItemManager::Lists& QevEquipableItemManager::AllItems() {
  static FromFiles<Lists> lists(LoadLists);
  return *lists;
}

const EquipableItemPrefab* QevEquipableItemManager::GetItemPrefabObjectData(const std::string& itemPath) const {
  auto* item = Assets::Load<EquipableItemPrefab>(itemPath);
  if (!item) Log::Error("[ERROR] Item: {0} can't be loaded", itemPath);
  return item;
}

// Needs itemData to be set, as its path is read before anything else. The data is moved only into
// Initialize, once the model exists and carries the component, so a failed lookup creates no
// object.
EquipableItem* QevEquipableItemManager::CreateItem(std::shared_ptr<EquipableItemData> itemData,
                                                   const std::string& model) const {
  const EquipableItemPrefab* kind = GetItemPrefabObjectData(itemData->objPath);
  if (!kind) return nullptr;
  Object& object = kind->InstantiateModel(model, ItemLooks::Get().GetMaterial(kind->equipmentInfo));
  EquipableItem& item = object.Add<EquipableItem>();
  item.Initialize(std::move(itemData));
  return &item;
}

QevEquipableItemManager::Items QevEquipableItemManager::GetWeapons(FighterTypes fighter, SlotType slot) const {
  return Filter(WeaponsList(), fighter, slot);
}

// The slot picks the list, so Filter only has to look at the fighter. Any slot but the two utility
// ones logs an error and gives an empty result.
QevEquipableItemManager::Items QevEquipableItemManager::GetUtils(FighterTypes fighter, SlotType slot) const {
  if (slot == SlotType::Utility1) return Filter(Utils1List(), fighter);
  if (slot == SlotType::Utility2) return Filter(Utils2List(), fighter);
  Log::Error("[ERROR] Slot type {0} not suppoted in this method", EnumName(slot));
  return {};
}

QevEquipableItemManager::Items QevEquipableItemManager::GetHelmets(FighterTypes fighter) const {
  return Filter(HelmetsList(), fighter);
}

QevEquipableItemManager::Items QevEquipableItemManager::GetAllWeaponsAndItems() const {
  // Starts as a copy, so that appending leaves the shared weapons list alone. Scrap is not
  // included.
  Items all = WeaponsList();
  for (const Items* more : {&Utils1List(), &Utils2List(), &HelmetsList()})
    all.insert(all.end(), more->begin(), more->end());
  return all;
}

// Gives one rarity for each entry of places, in that order, so callers can read the result by
// position. Without a loaded game the fighters come from RosterRecords instead of the current
// roster.
std::vector<Rarity> QevEquipableItemManager::GetAverageItemRarityOfBestPlayerFighters() {
  struct Place {
    SlotType slot;
    std::function<bool(const FighterData&)> counts;
  };
  // Each test tells whether a fighter is expected to fill the place: a left weapon counts only for
  // SWORD_SHIELD, the utilities and the helmet only once unlocked.
  static const std::vector<Place> places = {
      {SlotType::RightWeapon, [](const FighterData&) { return true; }},
      {SlotType::LeftWeapon, [](const FighterData& f) { return f.type == FighterTypes::SWORD_SHIELD; }},
      {SlotType::Utility1, [](const FighterData& f) { return f.HasUnlock(UnlockTypes::UtilSlot); }},
      {SlotType::Utility2, [](const FighterData& f) { return f.HasUnlock(UnlockTypes::UtilSlot, 1); }},
      {SlotType::Head, [](const FighterData& f) { return f.HasUnlock(UnlockTypes::Helmet, 0); }}};
  auto best = CurrentGame::gameData ? CurrentGame::Roster().GetBest3Fighters(false) : RosterRecords::Fighters();
  std::vector<Rarity> rarities;
  for (const Place& place : places) {
    float sum = 0, count = 0;
    for (auto& fighter : best) {
      auto worn = fighter->GetItem(place.slot);
      const EquipableItemPrefab* item = worn ? Instance().GetItemPrefabObjectData(worn->objPath) : nullptr;
      if (item && item->equipmentInfo.rarity != Rarity::NONE) sum += float(item->equipmentInfo.rarity) + 1;
      // Adds 1 or 0. A place that is open but empty still counts, and so pulls the average down.
      count += place.counts(*fighter);
    }
    // With fewer than three fighters the sum is still divided by 3: a lone fighter who adds 4 gets
    // 4 / 3 = 1.33, hence R2, where 4 / 1 would give R4.
    if (best.size() != 3 && count > 0) count = 3;
    // When nobody is expected to fill the place, -1 stands for no average and comes back as NONE,
    // which also avoids a division by zero.
    rarities.push_back(best.empty() ? Rarity::NONE : AuxGetRarityFromAverage(count > 0 ? sum / count : -1));
  }
  return rarities;
}

// Each upper bound belongs to the next rarity: exactly 1 gives R2, 2.5 gives R3 and 4.5 gives R5.
// Values below 0 or above 5 give NONE.
Rarity QevEquipableItemManager::AuxGetRarityFromAverage(float average) {
  if (average < 0 || average > 5) return Rarity::NONE;
  return average < 1      ? Rarity::R1
         : average < 2.5f ? Rarity::R2
         : average < 3.5f ? Rarity::R3
         : average < 4.5f ? Rarity::R4
                          : Rarity::R5;
}

// What a gladiator could wear.
#include "data/player/GameData.h"
#include "devtools/FighterDeveloperWindow.h"
#include "devtools/ThePlayer.h"
#include "engine/base/log.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/items/QevEquipableItemManager.h"
#include "windows/common/thumbnails/Thumbnail.h"

namespace {
// Lists what fits one slot of a gladiator and puts the chosen item on him or into the armory. Rows
// asks the item manager for candidates by class and slot, sorts them and has ItemDeveloperInfo
// make a row of each. Equipping goes back through Unequip, so the old item leaves the slot before
// the new one enters, and then closes the page.
struct ItemDeveloperInfo {
  const EquipableItemPrefab& item;

  void AddItemToArmory() const {
    if (!ThePlayer::Game().AddArmoryItem(std::make_shared<EquipableItemData>(item.InfoPrefabPath()), true))
      throw Cheats::Fault{"the armory is full"};
  }
  // A new EquipableItemData is made at each press, so two gladiators given the same item do not
  // share one object.
  void Equip(const ItemsDeveloperWindow& window) const {
    window.Unequip();
    window.fighter->AddItem(std::make_shared<EquipableItemData>(item.InfoPrefabPath()), window.slot);
    Panel::Back();
  }
  // The buttons hold copies of this struct and of the window, because both are gone when a button
  // is pressed. The item itself is held by reference and has to outlive the row.
  Panel::Row Row(const ItemsDeveloperWindow& window) const {
    const EquipableItemDefinition& info = item.equipmentInfo;
    std::string about = Log::Fill("{0} LootLevel: {1} ", {FighterLevels::GetReadableRankAndMetaLevel(info.metalevel),
                                                          std::to_string(info.lootMetalevel)}) +
                        EnumName(info.rarity);
    for (const std::string& stat : SerializableFighterStatModifier::ToTexts(info.stats)) about += ", " + stat;
    return {.label = info.GetLocalizedName() + " --- " + item.name,
            .value = [about] { return about; },
            .buttons = {{"Equip", [own = *this, window] { own.Equip(window); }, "equipButton"},
                        {"To armory", [own = *this] { own.AddItemToArmory(); }, "addItemToArmory"}},
            .picture = ItemsDeveloperWindow::PictureOf(item.InfoPrefabPath()),
            .mark = ItemLooks::GetFillForRarity(info.rarity)};
  }
};
}  // namespace

std::function<void(Thumbnail&)> ItemsDeveloperWindow::PictureOf(const std::string& itemPath) {
  return [itemPath](Thumbnail& place) { ItemThumbnailsDrawerHelper::DrawThumbnail(place, itemPath); };
}

// An empty slot is left as it is, so this can be called before any equipping.
void ItemsDeveloperWindow::Unequip() const {
  if (auto worn = fighter->GetItem(slot)) fighter->RemoveItem(worn);
}

std::vector<Panel::Row> ItemsDeveloperWindow::Rows() const {
  auto& all = QevEquipableItemManager::Instance();
  bool isWeapon = slot == SlotType::LeftWeapon || slot == SlotType::RightWeapon;
  auto items = isWeapon                 ? all.GetWeapons(fighter->type, slot)
               : slot == SlotType::Head ? all.GetHelmets(fighter->type)
                                        : all.GetUtils(fighter->type, slot);
  // Loot level decides first and rarity only between equals: an item of loot level 3 stands before
  // two of level 4, and those two go by rarity. Full ties keep the manager's order.
  std::ranges::stable_sort(items, {},
                           [](auto* item) { return std::pair(item->GetLootMetalevel(), item->GetRarity()); });
  auto takeOff = [own = *this] {
    own.Unequip();
    Panel::Back();
  };
  std::vector<Panel::Row> rows{{.label = "Nothing", .buttons = {{"Unequip", takeOff, "unequipButton"}}}};
  for (auto* item : items) rows.push_back(ItemDeveloperInfo{*item}.Row(*this));
  return rows;
}

// The page keeps a copy of the window, whose fighter pointer is shared, so changes still reach the
// same gladiator.
Panel ItemsDeveloperWindow::Page() const {
  return {EnumName(slot), [own = *this] { return own.Rows(); }};
}

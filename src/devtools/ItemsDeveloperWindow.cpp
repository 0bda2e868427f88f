// What a gladiator could wear, and how well it is forged.
#include "data/player/GameData.h"
#include "devtools/FighterDeveloperWindow.h"
#include "devtools/ThePlayer.h"
#include "devtools/WeaponInfoPanel.h"
#include "engine/base/log.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/items/QevEquipableItemManager.h"
#include "windows/common/thumbnails/Thumbnail.h"

namespace {
struct ItemDeveloperInfo {
  const EquipableItemPrefab& item;

  void AddItemToArmory() const {
    if (!ThePlayer::Game().AddArmoryItem(std::make_shared<EquipableItemData>(item.InfoPrefabPath()), true))
      throw Cheats::Fault{"the armory is full"};
  }
  void Equip(const ItemsDeveloperWindow& window) const {
    window.Unequip();
    window.fighter->AddItem(std::make_shared<EquipableItemData>(item.InfoPrefabPath()), window.slot);
    Panel::Back();
  }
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

void ItemsDeveloperWindow::Unequip() const {
  if (auto worn = fighter->GetItem(slot)) fighter->RemoveItem(worn);
}

Panel ItemsDeveloperWindow::Page() const {
  return {EnumName(slot), [own = *this] {
            auto& all = QevEquipableItemManager::Instance();
            bool isWeapon = own.slot == SlotType::LeftWeapon || own.slot == SlotType::RightWeapon;
            auto items = isWeapon                     ? all.GetWeapons(own.fighter->type, own.slot)
                         : own.slot == SlotType::Head ? all.GetHelmets(own.fighter->type)
                                                      : all.GetUtils(own.fighter->type, own.slot);
            std::stable_sort(items.begin(), items.end(), [](auto* a, auto* b) {
              return std::pair(a->GetLootMetalevel(), a->GetRarity()) <
                     std::pair(b->GetLootMetalevel(), b->GetRarity());
            });
            std::vector<Panel::Row> rows{{"Nothing",
                                          {},
                                          {{"Unequip",
                                            [own] {
                                              own.Unequip();
                                              Panel::Back();
                                            },
                                            "unequipButton"}}}};
            for (auto* item : items) rows.push_back(ItemDeveloperInfo{*item}.Row(own));
            return rows;
          }};
}

void WeaponInfoPanel::Open(const std::shared_ptr<EquipableItemData>& data) {
  auto panel = std::make_shared<WeaponInfoPanel>(WeaponInfoPanel{data, float(data->GetForgeLevel(false))});
  const auto* item = QevEquipableItemManager::Instance().GetItemPrefabObjectData(data->objPath);
  int most = item ? item->equipmentInfo.maxForgeLevel : 0;
  Panel::Open({"Forge level", [panel, most]() -> std::vector<Panel::Row> {
                 return {{.label = panel->m_data->objPath,
                          .value = [panel] { return std::to_string(int(panel->slider)); },
                          .buttons = {{"Save", [panel] { panel->Save(); }}},
                          .name = "slider",
                          .range = {0, float(most), most + 1, [panel] { return panel->slider; },
                                    [panel](float level) { panel->slider = level; }}}};
               }});
}

void WeaponInfoPanel::Save() const {
  m_data->SetLevel(int(slider));
  Panel::Back();
}

/*
 * Lets an item's forge level be chosen on a slider. The row's callbacks share one WeaponInfoPanel,
 * so moving the slider leaves the item alone until Save writes the level.
 */
#include "devtools/WeaponInfoPanel.h"

#include "rules/items/QevEquipableItemManager.h"

void WeaponInfoPanel::Open(const std::shared_ptr<EquipableItemData>& data) {
  auto panel = std::make_shared<WeaponInfoPanel>(WeaponInfoPanel{data, float(data->GetForgeLevel(false))});
  const auto* item = QevEquipableItemManager::Instance().GetItemPrefabObjectData(data->objPath);
  // Without a definition the range ends at 0. A highest level of 5 gives 6 choices, as 0 counts
  // too.
  int most = item ? item->equipmentInfo.maxForgeLevel : 0;
  Panel::Row row{.label = data->objPath,
                 .value = [panel] { return std::to_string(int(panel->slider)); },
                 .buttons = {{"Save", [panel] { panel->Save(); }}},
                 .name = "slider",
                 .range = {0, float(most), most + 1, [panel] { return panel->slider; },
                           [panel](float level) { panel->slider = level; }}};
  Panel::Open({"Forge level", [row] { return std::vector{row}; }});
}

void WeaponInfoPanel::Save() const {
  m_data->SetLevel(int(slider));
  Panel::Back();
}

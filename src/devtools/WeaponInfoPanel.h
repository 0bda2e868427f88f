#pragma once
#include "data/items/EquipableItemData.h"
#include "devtools/Panel.h"

// An item's forge level.
struct WeaponInfoPanel {
  std::shared_ptr<EquipableItemData> m_data;
  float slider = 0;  // what it would become
  static void Open(const std::shared_ptr<EquipableItemData>& data);
  void Save() const;
};

// Leads there from a gladiator's slot.
struct WeaponsDeveloper {
  std::shared_ptr<EquipableItemData> m_data;
  Panel::Button Button() const {
    return {"Forge", [data = m_data] { WeaponInfoPanel::Open(data); }, "WeaponsDeveloper"};
  }
};

#pragma once
#include "core/tables/CSVDictionary.h"
#include "rules/items/EquipableItemDefinition.h"

// Reads equipable items from a table, one a row. Those of the game are files: assets/EquipableItems.
namespace EquipableItemTable {
using Definitions = std::vector<EquipableItemDefinition>;
// For each helmet, its model for each look: "Normal_Visual_0#Helmets/SWORD_SHIELD/Crest".
using HelmetModels = std::vector<std::vector<std::string>>;

// Throws at a row with an unknown kind, skin or class. A helmet with fewer looks than models is left out.
Definitions ProcessEquipableItemCSV(const CSVDictionary& table, HelmetModels* helmetModels = nullptr);
}  // namespace EquipableItemTable

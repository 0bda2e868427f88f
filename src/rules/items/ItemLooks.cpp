/*
 * Chooses the colours, sounds and chests that items are shown with, by skin or by rarity.
 * GetMaterial looks at the item's own material first, then sends utilities to GetUtilMaterial and
 * picks one of the fixed materials for the rest. The lookups by rarity share OfRarity, so they
 * treat gaps in the lists alike.
 */
#include "rules/items/ItemLooks.h"

#include "engine/base/log.h"

DESCRIBE(ItemLooks::SkinTypeMaterialForUtils) { FIELDS(skin, mainMaterial, secondaryMaterial, gemMaterial); }
DESCRIBE(ItemLooks) {
  type.Base<DataAsset>();
  FIELDS(woodMaterial, rustMaterial, goldMaterial, damascusMaterial, cheapHelmetMaterial, helmetSilverMaterial,
         helmetBronzeMaterial, helmetGoldMaterial, skinMaterialsForUtils, colorsByRarity, soundsByRarity,
         chestsByRarity);
}

namespace {
// The models of utilities are painted in these.
constexpr const char* MAIN = "bronze";
constexpr const char* SECONDARY = "gold";
constexpr const char* GEM = "crimson";

// An empty list gives a default value, and NONE counts as the first rarity. A rarity past the end
// is logged and gets the last entry: with three entries, index 4 takes the one at index 2.
template <class T>
T OfRarity(const std::vector<T>& all, Rarity rarity, const char* what) {
  if (all.empty()) return T();
  int index = rarity == Rarity::NONE ? 0 : int(rarity), last = int(all.size()) - 1;
  if (index > last)
    Log::Error("[ERROR] Rarity {0} out of range in available {2} array. Max: {1}", EnumName(rarity), last, what);
  return all[size_t(std::clamp(index, 0, last))];
}
}  // namespace

const ItemLooks& ItemLooks::Get() {
  // Stands in when the asset can't be loaded, so callers have a valid reference with empty lists
  // and materials.
  static const ItemLooks plain;
  const ItemLooks* looks = Assets::Load<ItemLooks>("EquipableItems/Looks");
  return looks ? *looks : plain;
}

Colour ItemLooks::GetColorForRarity(Rarity rarity) const { return OfRarity(colorsByRarity, rarity, "colors"); }
std::string ItemLooks::GetFillForRarity(Rarity rarity) {
  // Counts from 1, with NONE as the lowest: both R1 and NONE give "rarity1".
  return "rarity" + std::to_string(rarity == Rarity::NONE ? 1 : int(rarity) + 1);
}
AssetRef<SoundClip> ItemLooks::GetSoundForRarity(Rarity rarity) const {
  return OfRarity(soundsByRarity, rarity, "sound");
}

std::string ItemLooks::GetChestForRarity(Rarity rarity) const { return OfRarity(chestsByRarity, rarity, "chests"); }

std::string ItemLooks::GetMaterial(const EquipableItemDefinition& item) const {
  if (!item.material.empty()) return item.material;
  // Utilities leave before the switch because their skin sets up to three colours, not one fixed
  // material.
  if (item.type == EquipableType::UTIL1 || item.type == EquipableType::UTIL2) return GetUtilMaterial(item.skin);
  bool isHelmet = item.type == EquipableType::HELMET;
  // Weapons and helmets share the skins but not the materials. A skin made for only one of them,
  // such as WOOD for weapons or SILVER for helmets, leaves the other with the model's own colours.
  switch (item.skin) {
    case Skin::WOOD:
      return isHelmet ? "" : woodMaterial;
    case Skin::RUST:
      return isHelmet ? "" : rustMaterial;
    case Skin::DAMASCUS:
      return isHelmet ? "" : damascusMaterial;
    case Skin::GOLD:
      return isHelmet ? helmetGoldMaterial : goldMaterial;
    case Skin::SILVER:
      return isHelmet ? helmetSilverMaterial : "";
    case Skin::BRONZE:
      return isHelmet ? helmetBronzeMaterial : "";
    case Skin::CHEAP:
      return isHelmet ? cheapHelmetMaterial : "";
    default:
      return "";
  }
}

std::string ItemLooks::GetUtilMaterial(Skin skin) const {
  // These skins mean no repainting, so they must not reach the error for a missing entry.
  if (skin == Skin::NONE || skin == Skin::NORMAL) return "";
  for (const SkinTypeMaterialForUtils& look : skinMaterialsForUtils) {
    if (look.skin != skin) continue;
    std::string swaps;
    for (auto& [from, to] : {std::pair(MAIN, look.mainMaterial), std::pair(SECONDARY, look.secondaryMaterial),
                             std::pair(GEM, look.gemMaterial)})
      if (!to.empty()) swaps += (swaps.empty() ? "" : " ") + std::string(from) + ":" + to;
    return swaps;
  }
  Log::Error("[ERROR] Can't find Util  skin {0}", EnumName(skin));
  return "";
}

#pragma once
#include "data/enums/Rarity.h"
#include "engine/base/colour.h"
#include "engine/files/assets.h"
#include "engine/sound/clip.h"
#include "rules/items/EquipableItemDefinition.h"

// What items are made of, and how rare ones shine: "EquipableItems/Looks". A material is a change of the model's
// colours: "steel:gold gold:marble".
class ItemLooks : public DataAsset {
 public:
  struct SkinTypeMaterialForUtils {
    Skin skin = Skin::NONE;
    std::string mainMaterial, secondaryMaterial, gemMaterial;  // one colour each
    DESCRIBED(SkinTypeMaterialForUtils)
  };
  std::string woodMaterial, rustMaterial, goldMaterial, damascusMaterial;  // of weapons
  std::string cheapHelmetMaterial, helmetSilverMaterial, helmetBronzeMaterial, helmetGoldMaterial;
  std::vector<SkinTypeMaterialForUtils> skinMaterialsForUtils;
  std::vector<Colour> colorsByRarity;  // from R1
  std::vector<AssetRef<SoundClip>> soundsByRarity;
  std::vector<std::string> chestsByRarity;  // in which the best of what a match gives comes

  static const ItemLooks& Get();
  std::string GetMaterial(const EquipableItemDefinition& item) const;  // empty where the model stays as it is
  Colour GetColorForRarity(Rarity rarity) const;                       // NONE is as R1
  static std::string GetFillForRarity(Rarity rarity);                  // the same for buttons and marks
  AssetRef<SoundClip> GetSoundForRarity(Rarity rarity) const;
  std::string GetChestForRarity(Rarity rarity) const;
  DESCRIBED_CLASS(ItemLooks)

 private:
  std::string GetUtilMaterial(Skin skin) const;
};

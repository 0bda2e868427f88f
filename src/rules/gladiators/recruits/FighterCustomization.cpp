/*
 * Completes a gladiator who is only partly described: body, name, unlocks and equipment, in that
 * order. Each step builds on the ones before, as the name follows the look's sex and the slots for
 * equipment depend on the unlocks. What is already there is mostly kept. Rarities that the caller
 * leaves open come from a cached average of the player's best fighters.
 */
#include "rules/gladiators/recruits/FighterCustomization.h"

#include "engine/base/log.h"
#include "engine/base/random.h"
#include "rules/gladiators/FighterSettings.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/gladiators/levels/FighterUnlockTables.h"
#include "rules/items/QevEquipableItemManager.h"
#include "rules/items/loot/AutoEquipableLootTables.h"

DESCRIBE(FighterStatueEquipmentOptions) {
  FIELDS(generateRightItem, generateLeftItem, generateUtil1Item, generateUtil2Item, generateHelmetItem, rightItemRarity,
         leftItemRarity, util1Rarity, util2Rarity, helmetRarity);
}

void FighterCustomization::RandomCustomizationForFighterData(FighterData& fighter, const Customization& wanted) {
  // Has to come before the name, which is chosen by the look's sex.
  ChooseLook(fighter, wanted.removeVisualPrefabsBecauseOfRarity);
  if (fighter.name.empty()) {
    const CharacterInfo* look = FighterClasses::GetFighterInfo(fighter);
    if (!look) Log::Warning("[WARNING] There is no look {0}, its name will be a man's", fighter.visualPrefab);
    fighter.name = FighterClasses::GetRandomName(look && look->isFemale);
  }
  // A reference level, where set, goes before the fighter's own and serves both the unlocks and
  // the loot.
  int lootLevel = fighter.metalevelReference != 0 ? fighter.metalevelReference : fighter.GetMetaLevel(true);
  // A fighter without unlocks gets all kinds. One who has some is touched only on request, and
  // then only his skills are filled in.
  if (fighter.unlocks.empty() || wanted.setSkillsAutomatically) Unlock(fighter, lootLevel, !fighter.unlocks.empty());
  // Heroes get no items here, whatever the options say.
  if (!wanted.forceDefaultWeapons && fighter.type != FighterTypes::HERO) Equip(fighter, lootLevel, wanted);
}

void FighterCustomization::ChooseLook(FighterData& fighter, bool matchRarity) {
  if (!fighter.visualPrefab.empty() && !fighter.cityPrefab.empty() && !fighter.combatPrefab.empty()) return;
  const GladiatorClass* itsClass = FighterClasses::GetFighterClass(fighter.type);
  std::vector<const CharacterInfo*> all, looks;
  // An unknown class leaves the list empty; the fighter then keeps the names he came with.
  if (itsClass) all = itsClass->GetPrefabsCollection();
  for (const CharacterInfo* look : all)
    if (!look->notAvailable && (!matchRarity || look->raritySkinConfigs.contains(fighter.rarity)))
      looks.push_back(look);
  if (looks.empty()) {
    Log::Warning(
        "[WARNING] Something went wrong and no available prefabs woth skins configs for rarity {0} for fighter type: "
        "{1}",
        EnumName(fighter.rarity), EnumName(fighter.type));
    if (all.empty()) return;
    // Better a body of the wrong rarity, or one marked as not available, than none: the first of
    // the class is taken.
    looks.push_back(all.front());
  }
  const CharacterInfo* look = Random::General().Pick(looks);
  if (fighter.visualPrefab.empty()) fighter.visualPrefab = look->visualPrefab;
  fighter.cityPrefab = look->cityPrefab;
  fighter.combatPrefab = look->combatPrefab;
}

void FighterCustomization::Unlock(FighterData& fighter, int levels, bool onlySkills) {
  // Counts from 0 and stops before levels: 3 grants what levels 0, 1 and 2 give, and 0 grants
  // nothing. Going upwards lets a later level's value replace an earlier one of the same type.
  for (int level = 0; level < levels; ++level)
    for (auto [type, value] :
         FighterUnlockTables::GetUnlocks(fighter.initialRank, level, fighter.type == FighterTypes::HERO))
      if (!onlySkills || FighterUnlockTables::IsSkill(type)) {
        // A value that he already has isn't added a second time.
        if (fighter.GetUnlockLevel(type) != value) fighter.AddOrUpgradeUnlock(type, value);
      }
}

void FighterCustomization::Equip(FighterData& fighter, int lootLevel, const Customization& wanted) {
  // Classes that aren't listed here get an empty filter for the right hand, which lets any
  // equipable item of the weapons table through.
  static const std::map<FighterTypes, EquipableType> weapons = {{FighterTypes::SWORD_SHIELD, EquipableType::ONEHAND},
                                                                {FighterTypes::DUAL_WEAPON, EquipableType::DUAL},
                                                                {FighterTypes::SPEAR, EquipableType::SPEAR},
                                                                {FighterTypes::TWO_HANDED, EquipableType::TWOHANDS}};
  const FighterSettings& settings = FighterSettings::Get();
  const FighterStatueEquipmentOptions& options = wanted.options;
  auto itsType = [](EquipableType type) {
    // The type is captured by value because the returned filter outlives this call.
    return [type](const EquipableItemPrefab& item) { return item.equipmentInfo.type == type; };
  };
  // Holds the fighter by reference, so this filter must not be kept beyond Equip.
  auto forItsClass = [&fighter](const EquipableItemPrefab& item) {
    return item.equipmentInfo.canBeUsedBy == fighter.type;
  };
  auto weapon = weapons.find(fighter.type);

  struct Place {
    SlotType slot;
    bool wanted;
    GenericLootTable* table;
    Filter filter;
    Rarity rarity;
    const char* missing;
  };
  // The order matters: place i takes its default rarity from entry i of GetPlayerItemRarities. A
  // shield is for SWORD_SHIELD alone. The first utility needs just the UtilSlot unlock, the second
  // needs it at level 1 or higher.
  const Place places[] = {
      {SlotType::RightWeapon, options.generateRightItem, settings.weaponsLootTable,
       weapon == weapons.end() ? Filter() : itsType(weapon->second), options.rightItemRarity, "right"},
      {SlotType::LeftWeapon, options.generateLeftItem && fighter.type == FighterTypes::SWORD_SHIELD,
       settings.weaponsLootTable, itsType(EquipableType::SHIELD), options.leftItemRarity, "left"},
      {SlotType::Utility1, options.generateUtil1Item && fighter.HasUnlock(UnlockTypes::UtilSlot),
       settings.utils1LootTable, forItsClass, options.util1Rarity, "Armband"},
      {SlotType::Utility2, options.generateUtil2Item && fighter.GetUnlockLevel(UnlockTypes::UtilSlot) >= 1,
       settings.utils2LootTable, forItsClass, options.util2Rarity, "Necklace"},
      {SlotType::Head, options.generateHelmetItem && !wanted.avoidHelmet && fighter.HasUnlock(UnlockTypes::Helmet),
       settings.helmetsLootTable, forItsClass, options.helmetRarity, "helmet"},
  };
  for (size_t i = 0; i < std::size(places); ++i) {
    const Place& place = places[i];
    // An occupied slot is never overwritten, and a table that isn't set leaves its slot empty
    // without a warning.
    if (!place.wanted || !place.table || fighter.GetItem(place.slot)) continue;
    // NONE means that the caller has no wish, so the player's average for this place decides.
    Rarity rarity = place.rarity == Rarity::NONE ? GetPlayerItemRarities()[i] : place.rarity;
    const EquipableItemPrefab* item = GetGuaranteeItem(*place.table, place.filter, lootLevel, rarity);
    if (item)
      fighter.AddItem(std::make_shared<EquipableItemData>(item->InfoPrefabPath()), place.slot);
    else
      Log::Warning("[WARNING] No {2} item found for metaLevel: {0} Rarity: {1}", lootLevel, EnumName(rarity),
                   place.missing);
  }
}

// Tries again with a rising level when nothing comes up: from lootLevel 5 it asks for 5, 6 and so
// on up to 14. Rarity and filter are never relaxed, so the result can still be null.
const EquipableItemPrefab* FighterCustomization::GetGuaranteeItem(GenericLootTable& table, const Filter& filter,
                                                                  int lootLevel, Rarity rarity) {
  constexpr int TRIES = 10;
  for (int i = 0; i < TRIES; ++i) {
    RandomItemOptions options;
    options.rarity = rarity;
    auto* picked = table.RandomItem(
        options, float(lootLevel + i),
        [&](const GenericLootInfo& info) {
          auto* item = dynamic_cast<EquipableItemPrefab*>(info.item.Get());
          // Entries that aren't equipable items are refused before the caller's filter sees them;
          // an empty filter accepts the rest.
          return item && (!filter || filter(*item));
        },
        false);
    if (picked) return dynamic_cast<EquipableItemPrefab*>(picked->item.Get());
  }
  return nullptr;
}

const std::vector<Rarity>& FighterCustomization::GetPlayerItemRarities() {
  // Computed on first use and then kept. Later changes to the player's equipment don't show until
  // UpdatePlayerItemsRaritiesForBotsGeneration is called.
  if (playerAverageRarities_.empty()) UpdatePlayerItemsRaritiesForBotsGeneration();
  return playerAverageRarities_;
}

void FighterCustomization::UpdatePlayerItemsRaritiesForBotsGeneration() {
  // Replaces the whole cache. References handed out by GetPlayerItemRarities see the new values,
  // but iterators or pointers to its entries may no longer hold.
  playerAverageRarities_ = QevEquipableItemManager::GetAverageItemRarityOfBestPlayerFighters();
}

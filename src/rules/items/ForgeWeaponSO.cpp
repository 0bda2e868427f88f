/*
 * Works out what forging costs and yields from one table of levels. Costs rest on StepOf, the
 * experience from one forge level to the next, which the public methods round down for the item
 * being forged and up for an item given away. GetExpToSumFromWeapon adds up what the sacrificed
 * items are worth, and the two ratios set experience against the next step for the progress bar.
 */
#include "rules/items/ForgeWeaponSO.h"

#include "engine/base/log.h"
#include "rules/items/QevEquipableItemManager.h"

DESCRIBE(ForgeWeaponSO::Level) {
  FIELDS(xpMultiplier, statsMultiplier, baseValue, rarityMultiplier, goldMultiplier, forgeStone, sellPriceMultiplier);
}
DESCRIBE(ForgeWeaponSO) {
  type.Base<DataAsset>();
  FIELDS(WEAPON_SECONDARY_XP_MODIFIER, table, levels);
}

void ForgeWeaponSO::OnLoaded() {
  // A named table replaces the levels written in the asset itself; without a name those stay.
  if (!table.empty()) levels = Assets::LoadTable<Level>(table);
}

const ForgeWeaponSO* ForgeWeaponSO::Load() { return Assets::Load<ForgeWeaponSO>("ForgeWeaponsData"); }

// Without levels the plain row answers, whose base value of 0 makes each step cost 0. Otherwise a
// level outside the table is logged and gets the nearest row.
const ForgeWeaponSO::Level& ForgeWeaponSO::AtLevel(int level) const {
  static const Level plain;
  int last = int(levels.size()) - 1;
  if (last < 0) return plain;
  if (level > last)
    Log::Error("[ERROR] The given level {0} is our of range, setting it to the max: {1}", level, last);
  else if (level < 0)
    Log::Error("[ERROR] The given level {0} is our of range, setting it to the min: 0", level);
  return levels[size_t(std::clamp(level, 0, last))];
}

float ForgeWeaponSO::GetStatsMultiplier(int level) const { return AtLevel(level).statsMultiplier; }
float ForgeWeaponSO::GetSellPriceMultiplier(int level) const { return AtLevel(level).sellPriceMultiplier; }
float ForgeWeaponSO::GetGoldMultiplier(int metalevel) const { return AtLevel(metalevel).goldMultiplier; }
int ForgeWeaponSO::GetForgeStone(int metalevel) const { return AtLevel(metalevel).forgeStone; }

// The columns have keys of their own: the forge level, the item's metalevel, and its rarity from 1.
float ForgeWeaponSO::StepOf(const EquipableItemData& item, int level) const {
  const EquipableItemPrefab* kind = QevEquipableItemManager::Instance().GetItemPrefabObjectData(item.objPath);
  if (!kind) return 0;
  const EquipableItemDefinition& info = kind->equipmentInfo;
  // With 1.5 for the forge level, 45 for the metalevel and 1.1 for the rarity, a step is 74.25:
  // GetExpToASelectLevel makes it 74, GetXPForItemAndLevel 75.
  return AtLevel(level).xpMultiplier * float(AtLevel(info.metalevel).baseValue) *
         AtLevel(int(info.rarity) + 1).rarityMultiplier;
}
int ForgeWeaponSO::GetExpToASelectLevel(const EquipableItemData& item, int level) const {
  return int(StepOf(item, level));
}
int ForgeWeaponSO::GetExpToNextLevelFromWeapon(const EquipableItemData& item) const {
  return GetExpToASelectLevel(item, item.level);
}
int ForgeWeaponSO::GetXPForItemAndLevel(const EquipableItemData& item, int level) const {
  return int(std::ceil(StepOf(item, level)));
}
int ForgeWeaponSO::GetExpRemainToMaxLevel(const EquipableItemData& item) const {
  const EquipableItemPrefab* kind = QevEquipableItemManager::Instance().GetItemPrefabObjectData(item.objPath);
  // What the item has already learnt counts against the sum, and the maximum at the end keeps a
  // surplus from turning negative.
  int sum = -item.xp;
  for (int level = item.level; kind && level <= kind->equipmentInfo.maxForgeLevel; ++level)
    sum += GetExpToASelectLevel(item, level);
  return std::max(sum, 0);
}

int ForgeWeaponSO::GetMeltedExp(const EquipableItemData& item) const {
  // Taken from level 0 however far the item is forged: a first step worth 75 gives 50 at a
  // modifier of 1.5.
  return int(std::ceil(float(GetXPForItemAndLevel(item, 0)) / WEAPON_SECONDARY_XP_MODIFIER));
}
int ForgeWeaponSO::GetWildCardExp(const EquipableItemDefinition& wildCard, const EquipableItemData& main) const {
  // A wildcard's worth depends on the item it feeds: 30 percent of a step of 74 is 22, but a
  // minimum of 50 lifts it to 50. Multiplying before dividing matters, as 30 / 100 in whole
  // numbers is 0.
  return std::max(wildCard.minExpToWildCard, GetExpToNextLevelFromWeapon(main) * wildCard.percentageForWildCard / 100);
}
int ForgeWeaponSO::GetExpToSumFromWeapon(const std::vector<Item>& weapons, const EquipableItemData& main) const {
  int sum = 0;
  for (const Item& item : weapons) {
    const EquipableItemPrefab* kind = QevEquipableItemManager::Instance().GetItemPrefabObjectData(item->objPath);
    if (!kind) continue;
    const EquipableItemDefinition& info = kind->equipmentInfo;
    sum += item->xp + (info.isForgeWildCard ? GetWildCardExp(info, main) : GetMeltedExp(*item));
    // The steps already climbed count in full; only the base worth is shrunk by melting. An item
    // at level 2 adds steps 0 and 1, besides its loose experience.
    for (int level = 0; level < item->level; ++level) sum += GetXPForItemAndLevel(*item, level);
  }
  return sum;
}

float ForgeWeaponSO::GetExpBarRatio(const EquipableItemData& item) const {
  int needed = GetExpToNextLevelFromWeapon(item);
  // A step of 0, as for an unknown kind, would divide by zero.
  if (needed > 0) return float(item.xp) / float(needed);
  Log::Error("[ERROR] The exp to next level is equal zero");
  return 0;
}
float ForgeWeaponSO::GetExpGainBarRatio(const EquipableItemData& main, const std::vector<Item>& secondary) const {
  int needed = GetExpToNextLevelFromWeapon(main);
  // With nothing to melt down there is no gain to show, even if the main item has experience of
  // its own.
  if (secondary.empty() || needed <= 0) return 0;
  // With 20 learnt, 30 to come and 100 needed this is 0.5; whatever exceeds the step still fills
  // the bar just once.
  return std::min(float(GetExpToSumFromWeapon(secondary, main) + main.xp) / float(needed), 1.0f);
}

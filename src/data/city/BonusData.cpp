/*
 * Makes and names single bonuses, and keeps groups of them as building ids listed by bonus type. A
 * group holds ids and not the bonuses themselves, so a bonus is found again through its building.
 * Registering and removing leave no type with an empty list, which lets HasBonus and HasSomeBonus
 * look no further than the map's keys.
 */
#include "data/city/BonusData.h"

#include "engine/base/log.h"

DESCRIBE(BonusData::Group) {
  type.Name("BonusData.Group");
  FIELDS(bonuses);
}

DESCRIBE(BonusData) {
  FIELDS(buildingId, bonusId, bonusType, randomIndex, randomProperty, cachedValue, hasExpirationDate,
         associatedResource, expirationDate);
  type.NoneWhenEmpty({"buildingId", "bonusId", "randomProperty"});
}

bool BonusData::Group::RegisterBonus(const BonusData& bonus) {
  // A type that is new gets an empty list here, which the id below is certain to fill.
  auto& ids = bonuses[bonus.bonusType];
  if (std::find(ids.begin(), ids.end(), bonus.buildingId) != ids.end()) return false;
  ids.push_back(bonus.buildingId);
  return true;
}

void BonusData::Group::RemoveBonus(const BonusData* bonus) {
  if (!bonus) return Log::Error("[ERROR] Tryting to remove a null bonus");
  // Without this check the lookup below would add an empty list for a type that has none.
  if (!HasBonus(bonus->bonusType)) return;
  auto& ids = bonuses[bonus->bonusType];
  std::erase(ids, bonus->buildingId);
  if (ids.empty()) bonuses.erase(bonus->bonusType);
}

const std::vector<std::string>* BonusData::Group::GetBuildingsIds(BonusTypes type) const {
  // The pointer leads into the map, so don't keep it past a change to the group.
  auto found = bonuses.find(type);
  return found == bonuses.end() ? nullptr : &found->second;
}

BonusData::BonusData(std::string building, BonusTypes type, int index, std::string property)
    : buildingId(std::move(building)), bonusType(type), randomIndex(index), randomProperty(std::move(property)) {
  // Reads the members, since the parameters have been moved from. Later changes to them don't
  // renew the id.
  bonusId = GenerateBonusId(buildingId, bonusType, randomIndex, randomProperty);
}

std::string BonusData::GenerateBonusId(const std::string& buildingId, BonusTypes type, int randomIndex,
                                       const std::string& randomProperty) {
  return buildingId + "_" + EnumName(type) + "_" + std::to_string(randomIndex) + "_" + randomProperty;
}

void BonusData::SetExpirationDate(DateTime date) {
  expirationDate = date;
  hasExpirationDate = true;
}

std::string BonusData::ToString() const {
  return Log::Fill(
      "Bonus {0} Index:{1} RandomProperty:{2} Building:{3} ExpirationDate:{4}",
      {EnumName(bonusType), std::to_string(randomIndex), randomProperty, buildingId, expirationDate.ToIso()});
}

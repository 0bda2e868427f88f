/*
 * Looks up, adds and removes the city's buildings, statues and bonuses, and folds bonuses into one
 * number. Failed lookups answer with null, 0 or an empty list, so callers have to test the result.
 * Statue bonuses count through a group that tells which buildings belong to a bonus type, while
 * clan donations carry their type themselves; GetGlobalAccumulatedStatsBonus adds both up for
 * fighter stats. Buildings and bonuses are handed out as shared pointers, so a change made through
 * one changes the record too.
 */
#include "data/player/CityRecords.h"

#include "data/player/CurrentGame.h"
#include "engine/base/log.h"

void CityRecords::AddBuilding(const std::string& id, Building building) {
  // The first building under an id stays; a second one is logged and dropped. The message reads
  // the id from the building itself, so it must not be null.
  if (buildings.contains(id))
    return Log::Error("[ERROR] We can't have duplicate entries of buildings added: {0}", building->id);
  buildings[id] = std::move(building);
}

CityRecords::Building CityRecords::GetBuilding(const std::string& id) const {
  auto found = buildings.find(id);
  return found == buildings.end() ? nullptr : found->second;
}

std::vector<CityRecords::Building> CityRecords::GetBuildingsByName(const std::string& prefabName) const {
  std::vector<Building> named;
  for (auto& [id, building] : buildings)
    if (building->originalPrefab == prefabName) named.push_back(building);
  return named;
}

std::vector<int> CityRecords::GetBuildingLevels(const std::string& prefabName) const {
  std::vector<int> levels;
  for (const Building& building : GetBuildingsByName(prefabName)) levels.push_back(building->level);
  return levels;
}

int CityRecords::GetHqLevel() const {
  // Stops at the first headquarters in the order of the map; 0 means that the city has none.
  for (auto& [id, building] : buildings)
    if (building->originalPrefab == HEADQUARTER_NAME) return building->level;
  return 0;
}

bool CityRecords::IsResourceUnlocked(ResourceTypes type) const {
  auto found = unlockedResources.find(EnumName(type));
  // A key that is missing and a key stored as false both count as locked.
  return found != unlockedResources.end() && found->second;
}

void CityRecords::UnlockResource(const std::string& key) {
  if (unlockedResources.contains(key))
    return Log::Error("[ERROR] We can't have duplicate entries of unlocked resources added: {0}", key);
  unlockedResources[key] = true;
}

uint32_t CityRecords::GetOwnedStatues(const std::string& statue) const {
  auto found = statuesOwned.find(statue);
  return found == statuesOwned.end() ? 0 : found->second;
}

void CityRecords::UseStatue(const std::string& statue, uint32_t quantity) {
  // Checked before the subscript below, which would otherwise create an entry of 0 for an unknown
  // statue.
  if (!statuesOwned.contains(statue))
    return Log::Warning("Statue: {0} consumption ignored because isn't contained in the dictionary", statue);
  uint32_t& owned = statuesOwned[statue];
  // All or nothing: with 3 owned, using 5 leaves 3 without a message, and using 3 leaves 0 with
  // the entry still there. The check also keeps the unsigned count from wrapping around.
  if (owned >= quantity) owned -= quantity;
}

void CityRecords::RemoveSculptorStatueBonus(const Bonus& bonus) {
  // Compares pointers, not contents: only the very object that was added is found, and a copy with
  // the same values removes nothing.
  auto found = std::find(sculptorStatuesBonuses.begin(), sculptorStatuesBonuses.end(), bonus);
  if (found != sculptorStatuesBonuses.end()) sculptorStatuesBonuses.erase(found);
}

CityRecords::Bonus CityRecords::GetStatueBonusData(const std::string& statueId) const {
  for (const Bonus& bonus : sculptorStatuesBonuses)
    if (bonus->buildingId == statueId) return bonus;
  // A spectator's lookup may fail without an error in the log; the answer is null either way.
  if (!CurrentGame::isSpectator) Log::Error("[ERROR] No bonus found for statue: {0}", statueId);
  return nullptr;
}

void CityRecords::AddDonationsBonus(Bonus bonus, const std::string& donationId, float value, ResourceTypes resource,
                                    DateTime expirationDate) {
  // Fills in the caller's own object before storing it, so it must not be null, and whoever else
  // holds it sees these values. Ids are not checked for duplicates here: GetDonationBonusData
  // finds the first with an id, RemoveDonation erases all of them.
  bonus->bonusId = donationId;
  bonus->cachedValue = value;
  bonus->associatedResource = resource;
  bonus->SetExpirationDate(expirationDate);
  clanDonationsBonuses.push_back(std::move(bonus));
}

void CityRecords::RemoveDonation(const std::string& bonusId) {
  std::erase_if(clanDonationsBonuses, [&](const Bonus& bonus) { return bonus->bonusId == bonusId; });
}

CityRecords::Bonus CityRecords::GetDonationBonusData(const std::string& bonusId) const {
  for (const Bonus& bonus : clanDonationsBonuses)
    if (bonus->bonusId == bonusId) return bonus;
  return nullptr;
}

void CityRecords::AddGeneralBonus(const GeneralBonusData& bonus) {
  // Only reason and type are compared. A second bonus with the same two is dropped silently, even
  // if its value or source differs, so a new value needs the old bonus removed first.
  if (!GetGeneralBonus(bonus.bonusReason, bonus.bonusType))
    generalBonuses.push_back(std::make_shared<GeneralBonusData>(bonus));
}

void CityRecords::RemoveGeneralBonus(const GeneralBonusData& bonus) {
  auto found = std::find_if(generalBonuses.begin(), generalBonuses.end(),
                            [&](const auto& held) { return held->IsEqualTo(bonus); });
  if (found != generalBonuses.end()) generalBonuses.erase(found);
}

void CityRecords::ForgetLostStatues() {
  std::erase_if(generalBonuses, [&](const auto& bonus) {
    // Only bonuses of decoration statues are tested against the buildings; those with other
    // reasons stay, whatever their source id.
    return bonus->bonusReason == GeneralBonusReason::DECORATION_STATUE && !GetBuilding(bonus->m_bonusSourceId);
  });
}

std::shared_ptr<GeneralBonusData> CityRecords::GetGeneralBonus(GeneralBonusReason reason, BonusTypes type) const {
  for (auto& bonus : generalBonuses)
    if (bonus->bonusReason == reason && bonus->bonusType == type) return bonus;
  return nullptr;
}

std::shared_ptr<GeneralBonusData> CityRecords::GetGeneralBonus(const std::string& sourceId) const {
  for (auto& bonus : generalBonuses)
    if (bonus->m_bonusSourceId == sourceId) return bonus;
  return nullptr;
}

namespace {
// Additive 0.2 and 0.5 give 0 + 0.2 + 0.5 = 0.7. Otherwise each takes its share of what is left: 1
// * 0.8 * 0.5 = 0.4, a factor for the caller to multiply by.
void Accumulate(float& value, float bonus, bool additive) { value = additive ? value + bonus : value * (1 - bonus); }
}  // namespace

float CityRecords::GetAccumulatedBonus(BonusTypes type, const BonusData::Group& statues, bool additive,
                                       const std::string& property) const {
  // The neutral start, which is also the answer when nothing matches: 0 adds nothing, and 1 as a
  // factor changes nothing.
  float value = additive ? 0 : 1;
  const std::vector<std::string>* ids = statues.GetBuildingsIds(type);
  if (!ids) return value;
  for (const Bonus& bonus : sculptorStatuesBonuses)
    if (bonus->randomProperty == property && std::find(ids->begin(), ids->end(), bonus->buildingId) != ids->end())
      Accumulate(value, bonus->cachedValue, additive);
  return value;
}

float CityRecords::GetGlobalAccumulatedBonus(BonusTypes type, bool additive, const std::string& property) const {
  return GetAccumulatedBonus(type, globalStatueBonuses, additive, property);
}

float CityRecords::GetAccumulatedDonationsBonuses(BonusTypes type, bool additive, const std::string& property) const {
  float value = additive ? 0 : 1;
  for (const Bonus& bonus : clanDonationsBonuses)
    if (bonus->bonusType == type && (property.empty() || bonus->randomProperty == property))
      Accumulate(value, bonus->cachedValue, additive);
  return value;
}

OrderedMap<StatType, float> CityRecords::GetGlobalAccumulatedStatsBonus(
    const std::vector<std::pair<StatType, std::string>>& stats) const {
  OrderedMap<StatType, float> bonuses;
  for (auto& [stat, name] : stats) {
    float bonus = GetGlobalAccumulatedBonus(BonusTypes::FIGHTER_STATS, true, name) +
                  GetAccumulatedDonationsBonuses(BonusTypes::FIGHTER_STATS, true, name);
    // Stats whose sum is 0 get no entry, so callers must not expect every requested stat in the
    // result.
    if (bonus != 0) bonuses[stat] = bonus;
  }
  return bonuses;
}

void CityRecords::AddCacheBonusData(Bonus bonus) {
  // Null is ignored here; emptying the cache takes RemoveCacheBonusData.
  if (bonus) buildingStatueCacheBonusData = std::move(bonus);
}

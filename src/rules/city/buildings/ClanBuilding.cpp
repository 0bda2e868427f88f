/*
 * Turns donated orbs into bonuses with an end and spreads their effect through the city.
 * RegisterDonation finds the orb's row in the donations table, writes records into the city's data
 * under one shared id, and then refreshes what the bonus touches. RemoveDonation goes the same way
 * back. Records that have run out are dropped when the building is initialized in the player's own
 * city.
 */
#include "rules/city/buildings/ClanBuilding.h"

#include "core/perks/PerksManager.h"
#include "data/player/CityRecords.h"
#include "data/player/CurrentGame.h"
#include "engine/base/log.h"
#include "rules/city/CityManager.h"
#include "rules/city/levels/BuildingSheet.h"

DESCRIBE(ClanBuilding::DonationsParameters) {
  FIELDS(associatedResource, bonusType, bonusLevelValues, bonusDurationInHours, fighterStats);
}
DESCRIBE(ClanBuilding) { type.Base<Building>(); }

int ClanBuilding::GetMaxCapacity(int row) const {
  return BuildingSheet::Of(GetOriginalPrefabName()).Whole("MAX_CAPACITY", row, "Clan building capacity");
}
int ClanBuilding::GetActivationCost(int donationLevel) const {
  return BuildingSheet::Of(GetOriginalPrefabName())
      .Whole("orbsActivationCostByLevel", donationLevel, "Clan building activation cost");
}

// The perk is applied to the base of 15 at each call, so a change of perk shows at once.
int ClanBuilding::GetCalculatedMaxRequestOrbs() {
  return PerksManager::Raise(PerkType::MAX_ORBS_PETITION, MAX_REQUEST_ORBS);
}

float ClanBuilding::DonationsParameters::GetValueAtLevel(int level) const {
  // Has to come before the clamp, whose upper bound would be -1 without values. With three values,
  // level 5 is logged and read as 2.
  if (bonusLevelValues.empty()) return 0;
  int valid = std::clamp(level, 0, int(bonusLevelValues.size()) - 1);
  if (valid != level)
    Log::Error("[ERROR] Fixing given level: {0} to a valid level: {1}. Modify levelValues[] to avoid this error.",
               level, valid);
  return bonusLevelValues[size_t(valid)];
}
// The level and the fighter stat aren't part of it, so all records of one donation share it, such
// as CLAN_BLUE_ORB_PRODUCTION.
std::string ClanBuilding::DonationsParameters::GenerateFakeIdForBonusData() const {
  return EnumName(associatedResource) + "_" + EnumName(bonusType);
}

const ClanBuilding::DonationsParameters* ClanBuilding::SearchDonationParameters(ResourceTypes resource) {
  // Loaded at the first call and kept, so the pointers handed out stay valid. If two rows name the
  // same resource, the first wins.
  static const auto table = Assets::LoadTable<DonationsParameters>("Balance/ClanDonations");
  for (const DonationsParameters& row : table)
    if (row.associatedResource == resource) return &row;
  Log::Error("[ERROR] No entry found in donationsParametersTable with the resourceType: {0}", EnumName(resource));
  return nullptr;
}
float ClanBuilding::GetDonationBonusValue(ResourceTypes resource, int level) {
  const DonationsParameters* row = SearchDonationParameters(resource);
  return row ? row->GetValueAtLevel(level) : 0;
}

bool ClanBuilding::IsSomeDonationActive() {
  return CurrentGame::gameData && CurrentGame::City().HasSomeDonationActive();
}
ClanBuilding::Bonus ClanBuilding::GetFirstActiveDonation() {
  return IsSomeDonationActive() ? CurrentGame::City().clanDonationsBonuses.front() : nullptr;
}
double ClanBuilding::GetBonusRemainingSeconds(const BonusData& bonus) {
  return (bonus.expirationDate - CurrentGame::ServerTime()).TotalSeconds();
}
// Both outputs are set in every case, to 0 and null without a record. The time left plays no part
// in the result.
bool ClanBuilding::IsDonationActive(ResourceTypes resource, double& timeLeftInSeconds, Bonus& activeBonus) {
  const DonationsParameters* row = SearchDonationParameters(resource);
  activeBonus = row ? CurrentGame::City().GetDonationBonusData(row->GenerateFakeIdForBonusData()) : nullptr;
  timeLeftInSeconds = activeBonus ? GetBonusRemainingSeconds(*activeBonus) : 0;
  return activeBonus != nullptr;
}

void ClanBuilding::RegisterDonation(ResourceTypes resource, int donationLevel) {
  const DonationsParameters* row = SearchDonationParameters(resource);
  if (!row) return;
  // Hours become seconds: 8 give 28800.
  DateTime expiry = CurrentGame::ServerTime() + TimeSpan::Seconds(row->bonusDurationInHours * 3600);
  // A bonus on fighters gets one record for each stat, so three stats make three records with the
  // same id and end. Others get a single entry, which lets the loop run once.
  std::vector<std::string> properties = row->AffectsFighter() ? row->fighterStats : std::vector<std::string>{""};
  for (const std::string& property : properties)
    CurrentGame::City().AddDonationsBonus(
        std::make_shared<BonusData>(BONUS_DATA_BUILDING_ID, row->bonusType, donationLevel, property),
        row->GenerateFakeIdForBonusData(), row->GetValueAtLevel(donationLevel), resource, expiry);
  RefreshCityAfterDonationRegister(row->bonusType);
}
void ClanBuilding::RemoveDonation(const std::string& bonusId) {
  // This pointer keeps the record alive after its removal, as its type is still needed for the
  // refresh.
  Bonus bonus = CurrentGame::City().GetDonationBonusData(bonusId);
  if (!bonus) return;
  CurrentGame::City().RemoveDonation(bonusId);
  RefreshCityAfterDonationRegister(bonus->bonusType);
}

// What it doesn't help goes on as it began, perhaps with a bonus that has run out since.
void ClanBuilding::RefreshCityAfterDonationRegister(BonusTypes type) {
  CityManager* city = CityManager::Instance;
  if (!city) return;
  // Fighter bonuses renew the stats of gladiators. A production bonus refreshes only buildings
  // that produce, and any other type only those that don't.
  if (type == BonusTypes::FIGHTER_STATS)
    for (CityFighter* fighter : city->gladiators.GetAllFighters()) fighter->RefreshStats();
  else
    for (Building* building : city->entities.GetBuildings())
      if (bool(building->GetProduction()) == (type == BonusTypes::PRODUCTION)) building->RefreshActions();
}

// What has run out counts until the city is entered again.
void ClanBuilding::InitializeBuilding(std::shared_ptr<::BuildingData> record) {
  Building::InitializeBuilding(std::move(record));
  // While a host's city is shown, nothing is deleted from the records.
  if (CurrentGame::isSpectator || !CurrentGame::gameData) return;
  // A record with exactly 0 seconds left goes too.
  std::erase_if(CurrentGame::City().clanDonationsBonuses, [](const Bonus& bonus) {
    if (GetBonusRemainingSeconds(*bonus) > 0) return false;
    Log::Info("Donation bonus: {0} expired. Deleting it.", bonus->ToString());
    return true;
  });
}

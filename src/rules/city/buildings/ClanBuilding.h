#pragma once
#include "rules/city/Building.h"

// The clan's hall. What clan mates give, orbs of four colours, is spent here on bonuses that last some hours. Rows
// count from 0, which is the first level.
class ClanBuilding : public Building {
 public:
  static constexpr const char* BONUS_DATA_BUILDING_ID = "ClanBuilding";
  static constexpr int MAX_REQUEST_ORBS = 15;  // that the clan can be asked for at once
  // What the orbs of one colour do, from assets/Balance/ClanDonations.csv.
  struct DonationsParameters {
    ResourceTypes associatedResource = ResourceTypes::CLAN_BLUE_ORB;
    BonusTypes bonusType = BonusTypes::PRODUCTION;
    std::vector<float> bonusLevelValues;
    int bonusDurationInHours = 0;
    std::vector<std::string> fighterStats;  // of assets/Fighter Stats, for FIGHTER_STATS
    float GetValueAtLevel(int level) const;
    bool AffectsFighter() const { return bonusType == BonusTypes::FIGHTER_STATS; }
    std::string GenerateFakeIdForBonusData() const;  // of all records of one donation
    DESCRIBED(DonationsParameters)
  };
  using Bonus = std::shared_ptr<BonusData>;
  DESCRIBED_CLASS(ClanBuilding)

  int GetMaxCapacity(int row) const;
  int GetMaxCapacity() const { return GetMaxCapacity(GetLevel() - 1); }
  int GetMaxOfferAllowed() const { return GetActivationCost(GetLevel() - 1); }
  int GetActivationCost(int donationLevel) const;  // in orbs of one colour

  static const DonationsParameters* SearchDonationParameters(ResourceTypes resource);  // none, with an error
  static float GetDonationBonusValue(ResourceTypes resource, int level);
  static bool IsSomeDonationActive();
  static Bonus GetFirstActiveDonation();
  static bool IsDonationActive(ResourceTypes resource, double& timeLeftInSeconds, Bonus& activeBonus);
  static double GetBonusRemainingSeconds(const BonusData& bonus);  // below 0: it has run out

  static int GetCalculatedMaxRequestOrbs();  // with the clan's perk

  // Whoever asks has paid for it.
  static void RegisterDonation(ResourceTypes resource, int donationLevel);
  static void RemoveDonation(const std::string& bonusId);
  void InitializeBuilding(std::shared_ptr<::BuildingData> record) override;

 private:
  static void RefreshCityAfterDonationRegister(BonusTypes type);
};

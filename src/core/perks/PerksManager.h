#pragma once
#include "data/player/PlayersOwn.h"
#include "engine/files/assets.h"

ENUM(PerkType, int32_t, HEALING, TRAINING_TIME, MAX_DONATION_ORBS, DONATION_ORBS_TIME, MAX_ORBS_PETITION)

// What a clan's level brings its members: one entry of assets/Perks/.
class Perk : public DataAsset {
 public:
  struct Data {
    int availableAtLevel = 1;  // of the clan, counted from 1
    float bonusValue = 0;
    DESCRIBED(Data)
  };
  PerkType boosterType = PerkType::HEALING;
  std::vector<Data> levels;  // the higher ones last
  std::string icon, nameKey, descKey;
  DESCRIBED_CLASS(Perk)
  const Data* GetDataPerk(int clanLevel) const;  // that holds there, from 0; none yet
};

// Which perks the player has. They are those of the highest clan that he was in last.
class PerksManager {
 public:
  static inline PlayersOwn<bool> ForceClanLevel;  // for developers
  static inline int ClanLevelForced = 0;

  static int GetLevelClan();                // from 0
  static std::vector<Perk*> GetAllPerks();  // in the order in which they begin
  static const Perk* GetPerk(PerkType type);
  static const Perk::Data* GetDataPerk(PerkType type);
  static bool ThisPerkIsActive(PerkType type) { return GetDataPerk(type) != nullptr; }
  static float GetBonus(PerkType type);         // 0 without that perk
  static int Raise(PerkType type, int number);  // by the perk's share of it
};

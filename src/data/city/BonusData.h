#pragma once
#include "data/enums/BonusTypes.h"
#include "data/enums/ResourceTypes.h"
#include "engine/base/date.h"

// The bonus of one statue, or of a clan donation for as long as it lasts.
struct BonusData {
  // The statues whose bonus reaches somewhere, by what they improve; each once, and no type without any.
  struct Group {
    OrderedMap<BonusTypes, std::vector<std::string>> bonuses;

    bool RegisterBonus(const BonusData& bonus);  // false when it was there already
    void RemoveBonus(const BonusData* bonus);
    bool HasBonus(BonusTypes type) const { return bonuses.contains(type); }
    const std::vector<std::string>* GetBuildingsIds(BonusTypes type) const;  // none without any
    bool HasSomeBonus() const { return !bonuses.empty(); }
    DESCRIBED(Group)
  };

  std::string buildingId;  // who grants it
  std::string bonusId;
  BonusTypes bonusType = BonusTypes::PRODUCTION;
  int randomIndex = 0;         // the step that was rolled, or the donation's level
  std::string randomProperty;  // the stat that a fighters' bonus raises
  float cachedValue = 0;       // 0.1 is a tenth
  bool hasExpirationDate = false;
  ResourceTypes associatedResource = ResourceTypes::XP;  // of a donation; XP is none
  DateTime expirationDate;

  BonusData() = default;
  BonusData(std::string buildingId, BonusTypes type, int randomIndex, std::string randomProperty);
  static std::string GenerateBonusId(const std::string& buildingId, BonusTypes type, int randomIndex,
                                     const std::string& randomProperty);
  void SetExpirationDate(DateTime date);
  std::string ToString() const;
  DESCRIBED(BonusData)
};

#pragma once
#include "data/enums/FighterTypes.h"
#include "data/resources/QevResourcesCollection.h"
#include "engine/base/event.h"
#include "rules/gladiators/FighterStatsTemplate.h"

class FighterPresetSO;
struct FighterData;

// A hero, below "Fighters/Heroes/". The player owns it as an ordinary gladiator of class HERO with its name key.
class HeroFigtherSO : public DataAsset {
 public:
  FighterTypes figtherType = FighterTypes::HERO;
  ResourceTypes heroResource = ResourceTypes::ASTORAN_HERO_TOKEN;  // that its ascensions are paid in
  QevResourcesCollection::List costToUnlockByResources;            // the first also says to which group it belongs
  AssetRef<FighterStatsTemplate> stats;
  std::string fullBodyPath;
  std::string backgroundPath;
  std::string desc_key;
  bool comingSoon = false;
  bool notAvailable = false;
  std::string m_name;
  AssetRef<FighterPresetSO> heroPreset;
  float previewLifeStat = 0;  // bars, 0 to 1
  float previewAgility = 0;
  float previewOffensive = 0;
  float previewDefensive = 0;
  std::string bestStatSprite, bestStatKey, worstStatSprite, worstStatKey;
  std::string m_heroDemoFullImagePath, m_heroDemoIconPath, m_heroDemoCityIconPath;

  // The player has it now. Windows close for it and present it.
  static Event<const std::shared_ptr<FighterData>&> OnUnlocked;

  const std::string& GetName() const { return m_name; }
  bool isUnlocked() const;
  bool IsAvailable() const;  // one hero waits for a switch in the saved game
  ResourceTypes GetGroup() const;
  std::shared_ptr<FighterData> GetFighterData() const;  // a new one
  void Unlock() const;
  DESCRIBED_CLASS(HeroFigtherSO)
};

#pragma once
#include "rules/matches/definitions/SerializableChainedMatch.h"
#include "rules/matches/definitions/SinglePlayerEventMatch.h"

class SkinConfigScriptableObject;

class CurveScriptableObject : public DataAsset {
 public:
  Curve curve;
  DESCRIBED_CLASS(CurveScriptableObject)
};

// Makes playable matches from the stages of an event. They name assets; whatever can't be found is logged, and then the
// whole event can't be played.
class LiveMatchesFixedConfigurator : public DataAsset {
 public:
  // What all stages take from their event.
  struct Source {
    std::string id;  // of the player's record
    std::string titleKey;
    float eloModifier = 1;
    std::string skin;                                                  // of enemies without their own
    std::vector<FighterClassRestrictionsSV> fighterClassRestrictions;  // of stages without their own
  };
  AssetRef<DataAsset> m_defaultTable;  // of stages that name no loot table
  Curve m_defaultDifficultyCurveForRonds;
  // Where names are looked for; a folder ends in "/".
  std::string lootTablesFolder, combatPresetsFolder, trapPresetsFolder, fighterPresetsFolder, skinConfigsFolder,
      difficultyCurvesFolder;
  DESCRIBED_CLASS(LiveMatchesFixedConfigurator)

  static const LiveMatchesFixedConfigurator& Get();
  // For a headquarters of that level.
  bool ConfigureEvent(SerializableChainedMatch& chain, const Source& source, int hqLevel) const;

 private:
  using Stage = SerializableChainedMatch::Stage;
  using StageCombat = SerializableChainedMatch::StageCombat;
  using StageFighter = SerializableChainedMatch::StageFighter;
  bool ConfigureBaseMatch(SinglePlayerEventMatch& match, const Stage& stage, const Source& source) const;
  bool ConfigureRandomMatch(SinglePlayerEventMatch& match, const Stage& stage, const Source& source, int hqLevel) const;
  bool ConfigureRoundsMatch(SinglePlayerEventMatch& match, const Stage& stage, const Source& source, int hqLevel) const;
  // None for enemies that are up to chance.
  CombatLevelPreset* LoadAndConfigureCombatLevelPreset(SinglePlayerEventMatch& match, const StageCombat& combat,
                                                       const std::string& skin, bool& success) const;
  bool Override(CombatLevelPreset::FighterPosition& position, const StageFighter& fighter) const;
  template <class T>
  static T* Load(const std::string& folder, const std::string& name);
};

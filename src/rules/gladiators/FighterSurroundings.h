#pragma once
#include "data/enums/CampaignTypes.h"
#include "data/gladiators/FighterData.h"

// What the gladiators' rules ask of higher rooms. Those plug in when they start; until then nothing runs, nobody lives
// in the city, and every feature is off.
class FighterSurroundings {
 public:
  using Gladiator = std::shared_ptr<FighterData>;
  static inline std::function<std::string()> activeTutorialStage;  // its class, empty when no tutorial runs
  static inline std::function<bool(CampaignTypes)> isFeatureActive;
  static inline std::function<std::vector<Gladiator>()> gladiatorsInCity;
  static inline std::function<void(Gladiator, bool isNew)> addGladiatorToCity;

  static std::string ActiveTutorialStage() { return activeTutorialStage ? activeTutorialStage() : ""; }
  static bool IsTutorialActive() { return !ActiveTutorialStage().empty(); }
  static bool IsAbFeatureActive(CampaignTypes feature) { return isFeatureActive && isFeatureActive(feature); }
  // Whom the player's gladiators attack is his to say, unless a trial of his takes that away.
  static bool HasOrders() { return !isFeatureActive || IsAbFeatureActive(CampaignTypes::Targeting); }
  static std::vector<Gladiator> GladiatorsInCity() {
    return gladiatorsInCity ? gladiatorsInCity() : std::vector<Gladiator>();
  }
};

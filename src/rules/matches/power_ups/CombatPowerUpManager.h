#pragma once
#include "core/trade/Offer.h"
#include "engine/world/component.h"
#include "rules/matches/power_ups/PowerUpDefinition.h"

// What the player is offered between the rounds of a match: the first of each round is free. Stands beside the
// director. Rounds are those about to be played, from 1.
class CombatPowerUpManager : public Component {
 public:
  using PowerUpDefinition = ::PowerUpDefinition;
  static constexpr int RANDOM_POWER_UPS = 1;
  static constexpr const char* ALL_FIGHTERS_MAX_HEALTH_ERROR = "ALL_FIGHTERS_MAX_HEALTH_ERROR";

  QevResourcesCollection powerUpPriceWhenBuying{ResourceTypes::HARD_COIN, 0};
  std::vector<AssetRef<PowerUpDefinition>> fixedPowerUps;
  std::vector<AssetRef<PowerUpDefinition>> randomPowerUps;  // one of them joins the offer
  DESCRIBED_CLASS(CombatPowerUpManager)

  std::vector<PowerUpDefinition*> GetPowerUps() const;
  bool IsPowerUpFree(int roundIndex) const { return int(powerUpsBuyLog.size()) < roundIndex; }
  std::optional<QevResourcesCollection> GetPowerUpPrice(int roundIndex) const;  // none when free
  std::string CanApplyPowerUp(const PowerUpDefinition& powerUp) const;  // the text key of what speaks against it
  bool CanApplyHealthPowerUp() const;
  void ApplyPowerUp(int roundIndex, const PowerUpDefinition& powerUp);
  Offer OfferPowerUp(int roundIndex, const PowerUpDefinition& powerUp) const;
  bool TakePowerUp(int roundIndex, const PowerUpDefinition& powerUp);

 private:
  std::vector<std::vector<PowerUpTypes>> powerUpsBuyLog;  // by round
};

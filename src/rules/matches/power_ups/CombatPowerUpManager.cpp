/*
 * Draws up the power-ups offered between rounds, prices them and applies the chosen one to the
 * player's side. TakePowerUp builds its offer with OfferPowerUp, which gathers refusal and price,
 * and hands it ApplyPowerUp as the deed to be done. ApplyPowerUp extends the log that
 * IsPowerUpFree reads, so the first power-up applied in a round is what puts a price on the next.
 * A running CombatManager is needed for health checks and for applying.
 */
#include "rules/matches/power_ups/CombatPowerUpManager.h"

#include "core/sound/SoundManager.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "rules/fight/skills/SkillsManager.h"
#include "rules/matches/CombatManager.h"

DESCRIBE(CombatPowerUpManager) {
  type.Base<Component>();
  FIELDS(powerUpPriceWhenBuying, fixedPowerUps, randomPowerUps);
}

// The random part is drawn anew at each call, so whoever shows the list and later acts on it
// should keep the one it got.
std::vector<PowerUpDefinition*> CombatPowerUpManager::GetPowerUps() const {
  std::vector<PowerUpDefinition*> offered(fixedPowerUps.begin(), fixedPowerUps.end());
  for (int i = 0; i < RANDOM_POWER_UPS && !randomPowerUps.empty(); ++i)
    offered.push_back(randomPowerUps[size_t(Random::General().Range(0, int(randomPowerUps.size())))]);
  // Empty entries go only after the draw: drawing one makes the offer shorter, it isn't drawn
  // again.
  std::erase(offered, nullptr);
  return offered;
}

std::optional<QevResourcesCollection> CombatPowerUpManager::GetPowerUpPrice(int roundIndex) const {
  // With one round in the log, round 2 is free (1 < 2); once something is applied the log has two
  // and the price holds.
  return IsPowerUpFree(roundIndex) ? std::nullopt : std::optional(powerUpPriceWhenBuying);
}

bool CombatPowerUpManager::CanApplyHealthPowerUp() const {
  // One hurt fighter is enough. With no fighters at all the answer is false, so healing is
  // refused.
  auto fighters = CombatManager::Instance->GetFighters(true);
  return std::any_of(fighters.begin(), fighters.end(),
                     [](AbstractFighter* f) { return !f->MyLifeModule->LifeIsMax(); });
}

std::string CombatPowerUpManager::CanApplyPowerUp(const PowerUpDefinition& powerUp) const {
  bool isRefused = powerUp.powerUpType == PowerUpTypes::Health && !CanApplyHealthPowerUp();
  return isRefused ? ALL_FIGHTERS_MAX_HEALTH_ERROR : "";
}

Offer CombatPowerUpManager::OfferPowerUp(int roundIndex, const PowerUpDefinition& powerUp) const {
  Offer offer{.refusal = {CanApplyPowerUp(powerUp)}};
  if (auto price = GetPowerUpPrice(roundIndex)) offer.cost = {*price};
  return offer;
}
bool CombatPowerUpManager::TakePowerUp(int roundIndex, const PowerUpDefinition& powerUp) {
  return OfferPowerUp(roundIndex, powerUp).Take("Power-Up", [&] { ApplyPowerUp(roundIndex, powerUp); });
}

void CombatPowerUpManager::ApplyPowerUp(int roundIndex, const PowerUpDefinition& powerUp) {
  CombatManager& combat = *CombatManager::Instance;
  PowerUpTypes type = powerUp.powerUpType;
  // Leaves before the log is touched, so an unknown kind doesn't use up the round's free one.
  if (type == PowerUpTypes::None) return Log::Error("[ERROR] Unknown type for PowerUp definition: {0}", EnumName(type));
  if (type == PowerUpTypes::SkillPoints)
    combat.skillPointsManagerPlayer->AddSkillPoints(int(powerUp.GetValue()), false);
  else
    for (AbstractFighter* f : combat.GetFighters(true)) {
      if (type == PowerUpTypes::Health)
        f->MyLifeModule->AddLifePercentage(powerUp.GetValue());
      else if (powerUp.passiveSkillForStatsPowerUps)
        combat.Arena.SkillsManager->ApplyPassiveSkill(*powerUp.passiveSkillForStatsPowerUps, *f, 0, f, true, false);
    }
  SoundManager::PlayUI(powerUp.powerUpSound);
  // Rounds in which nothing was taken get empty lists: a log of 1 grows to 3 for round 3, whose
  // slot is 2. Rounds below 1 have no slot.
  if (int(powerUpsBuyLog.size()) < roundIndex) powerUpsBuyLog.resize(size_t(roundIndex));
  auto& bought = powerUpsBuyLog[size_t(roundIndex - 1)];
  if (std::find(bought.begin(), bought.end(), type) == bought.end()) bought.push_back(type);
}

/*
 * Shows an amount of orbs as an icon with a count, and colours the count as a loss when
 * checkEnoughOrbs is set and the player holds too few.
 */
#include "ui/prices/QevOrbIconPair.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "rewards/OrbReward.h"

DESCRIBE(QevOrbIconPair) {
  type.Base<Component>();
  FIELDS(checkEnoughOrbs, icon, label);
}

namespace {
// Without game data, or without an entry for this orb, the player holds 0.
int Held(const OrbCollection& orb) {
  if (!CurrentGame::gameData) return 0;
  auto found = CurrentGame::gameData->orbs.find(orb.GetKey());
  return found == CurrentGame::gameData->orbs.end() ? 0 : found->second;
}
}  // namespace

void QevOrbIconPair::Set(const OrbCollection& orb) {
  orbCost = orb;
  label->text = "x" + std::to_string(orb.quantity);
  const OrbReward* kind = OrbReward::Find(orb.orbColor, orb.orbSize);
  icon->icon = kind ? kind->GetSprite() : "orb";
  // Holding exactly the price is enough: at a price of 3, holding 2 gives Loss and holding 3 stays
  // Plain.
  label->tone = checkEnoughOrbs && Held(orb) < orb.quantity ? Tone::Loss : Tone::Plain;
  object->SetActive(true);
}

/*
 * Works out how a hero stands with the player, and unlocks it. The state for display is read from
 * the roster and the resources at each call, so a HeroOffer is a snapshot that has to be made anew
 * after a change. Unlocking goes through an Offer, which carries the whole cost, while the
 * snapshot counts just the first resource of it.
 */
#include "windows/gladiators/heroes/HeroOffer.h"

#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "data/resources/QevResourcesManager.h"
#include "rules/gladiators/heroes/HeroFightersUnlocks.h"

HeroOffer HeroOffer::Of(const HeroFigtherSO& hero) {
  HeroOffer offer;
  for (auto& fighter : CurrentGame::Roster().fighters)
    if (fighter->type == FighterTypes::HERO && fighter->name == hero.m_name) offer.owned = fighter;
  if (!hero.costToUnlockByResources.empty()) {
    auto& token = hero.costToUnlockByResources.front();
    offer.held = QevResourcesManager::Instance->GetResource(token.type);
    offer.price = token.quantity;
    if (auto* known = QevResourcesManager::Instance->GetResourceIcon(token.type)) offer.icon = known->sprite;
  }
  // The order matters: an owned hero stays Owned even if it is marked as coming soon. Without a
  // cost, held and price are both 0, which gives Affordable.
  offer.state = offer.owned                 ? State::Owned
                : hero.comingSoon           ? State::ComingSoon
                : offer.held >= offer.price ? State::Affordable
                                            : State::Short;
  return offer;
}

std::vector<const HeroFigtherSO*> HeroOffer::GetHeroes() {
  auto heroes = HeroFightersUnlocks::Get().heroes;
  std::erase_if(heroes, [](auto* hero) { return !hero->IsAvailable(); });
  return heroes;
}

Offer HeroOffer::OfferUnlock(const HeroFigtherSO& hero) {
  if (hero.comingSoon || hero.isUnlocked()) return {.refusal = {"NO_LONGER_AVAILABLE"}};
  return {.cost = hero.costToUnlockByResources};
}
// The offer is built afresh here, so a hero that has been unlocked since the button was drawn is
// refused.
bool HeroOffer::Unlock(const HeroFigtherSO& hero) {
  return OfferUnlock(hero).Take("Unlock Hero", [&] { hero.Unlock(); });
}

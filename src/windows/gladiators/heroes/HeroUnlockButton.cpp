#include "windows/gladiators/heroes/HeroUnlockButton.h"

#include "rules/gladiators/heroes/HeroFigtherSO.h"
#include "windows/common/prices/QevMultiResourceButton.h"
#include "windows/gladiators/heroes/HeroOffer.h"

DESCRIBE(HeroUnlockButton) { type.Base<Component>(); }

void HeroUnlockButton::Show(const HeroFigtherSO& hero) {
  auto state = HeroOffer::Of(hero).state;
  bool canPay = state == HeroOffer::State::Affordable;
  object->SetActive(canPay || state == HeroOffer::State::Short);
  Get<QevMultiResourceButton>()->Initialize(HeroOffer::OfferUnlock(hero), canPay ? "UNLOCK_HERO" : "GET_HERO_NOW",
                                            [&hero] { HeroOffer::Unlock(hero); });
}

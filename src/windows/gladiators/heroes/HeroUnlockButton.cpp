/*
 * Fills the two parts of a hero's display that deal with its price: the unlock button and the
 * count of tokens. Each asks HeroOffer anew when shown, so Show() has to be called again after the
 * tokens or the owner change.
 */
#include "windows/gladiators/heroes/HeroUnlockButton.h"

#include "engine/base/figures.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "rules/gladiators/heroes/HeroFigtherSO.h"
#include "windows/common/prices/QevMultiResourceButton.h"
#include "windows/common/tooltips/QevTooltipButton.h"
#include "windows/gladiators/heroes/HeroOffer.h"

DESCRIBE(HeroUnlockButton) { type.Base<Component>(); }
DESCRIBE(HeroTokens) {
  type.Base<Component>();
  FIELDS(icon, count);
}

void HeroUnlockButton::Show(const HeroFigtherSO& hero) {
  auto state = HeroOffer::Of(hero).state;
  bool canPay = state == HeroOffer::State::Affordable;
  // Owned heroes and those coming soon have nothing to buy, so the button goes away. With too few
  // tokens it stays, under another caption.
  object->SetActive(canPay || state == HeroOffer::State::Short);
  // The click keeps a reference to the hero, which must outlive the button's use of it.
  Get<QevMultiResourceButton>()->Initialize(HeroOffer::OfferUnlock(hero), canPay ? "UNLOCK_HERO" : "GET_HERO_NOW",
                                            [&hero] { HeroOffer::Unlock(hero); });
}

void HeroTokens::Show(const HeroFigtherSO& hero) {
  HeroOffer offer = HeroOffer::Of(hero);
  // Asks for the owned fighter and not for the state, so a hero that is coming soon still shows
  // its tokens.
  object->SetActive(!offer.owned);
  icon->icon = offer.icon;
  count->text = Grouped(offer.held) + "/" + Grouped(offer.price);
  count->tone = offer.held >= offer.price ? Tone::Gain : Tone::Plain;
  object->GetInChildren<HeroesTokensTooltipButton>(true)->Initialize(hero);
}

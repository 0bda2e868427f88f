#include "windows/gladiators/heroes/HeroUnlockButton.h"

#include "core/texts/VeltrinLocalization.h"
#include "rules/gladiators/heroes/HeroFigtherSO.h"
#include "windows/common/prices/QevBuySellWindow.h"
#include "windows/common/prices/QevMultiResourceButton.h"
#include "windows/gladiators/heroes/HeroOffer.h"

DESCRIBE(HeroUnlockButton) { type.Base<Component>(); }

void HeroUnlockButton::Show(const HeroFigtherSO& hero) {
  auto state = HeroOffer::Of(hero).state;
  bool canPay = state == HeroOffer::State::Affordable;
  object->SetActive(canPay || state == HeroOffer::State::Short);
  auto unlock = [&hero] { HeroOffer::Unlock(hero); };
  // Some heroes are paid with the same tokens, which take months to win. Missing ones are asked about anyway.
  auto ask = [&hero, unlock] {
    QevBuySellWindow::Instance().Open(VeltrinLocalization::Get("ARE_YOU_SURE"), VeltrinLocalization::Get(hero.m_name),
                                      HeroOffer::OfferUnlock(hero), unlock);
  };
  Get<QevMultiResourceButton>()->Initialize(HeroOffer::OfferUnlock(hero), canPay ? "UNLOCK_HERO" : "GET_HERO_NOW",
                                            canPay ? std::function<void()>(ask) : unlock);
}

#include "windows/gladiators/heroes/HeroUnlockButton.h"

#include "data/resources/QevResourcesManager.h"
#include "rules/gladiators/heroes/HeroFigtherSO.h"
#include "windows/common/prices/QevBuyHardWindow.h"
#include "windows/common/prices/QevMultiResourceButton.h"
#include "windows/gladiators/heroes/HeroOffer.h"

DESCRIBE(HeroUnlockButton) { type.Base<Component>(); }

void HeroUnlockButton::Show(const HeroFigtherSO& shown) {
  hero = &shown;
  auto state = HeroOffer::Of(shown).state;
  bool canPay = state == HeroOffer::State::Affordable;
  object->SetActive(canPay || state == HeroOffer::State::Short);
  Get<QevMultiResourceButton>()->Initialize(
      shown.costToUnlockByResources, 0, [this](bool affordable) { OnHeroUnlock(affordable); },
      canPay ? "UNLOCK_HERO" : "GET_HERO_NOW");
}

void HeroUnlockButton::OnHeroUnlock(bool affordable) {
  if (affordable) return void(HeroOffer::Unlock(*hero));
  auto missing = QevResourcesManager::Instance->GetResourcesDiff(hero->costToUnlockByResources);
  auto bought = [wanted = hero](bool paid) {
    if (paid) HeroOffer::Unlock(*wanted);
  };
  QevBuyHardWindow::Instance().Open("BUY_RESOURCES_SIMPLE_MESSAGE", bought, {}, missing);
}

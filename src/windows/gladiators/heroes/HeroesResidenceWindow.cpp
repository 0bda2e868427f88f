/*
 * Shows the hall of heroes as a row of cards, filled anew from the heroes on offer each time the
 * window opens. A card gets its general look from a fresh HeroOffer, and one for an owned hero
 * then adds the fighter's power, rank, growth, health and status. Token count and unlock button
 * are handed the hero and work out their own state. A click leads to the fighter's page for an
 * owned hero and to a preview for others.
 */
#include "windows/gladiators/heroes/HeroesResidenceWindow.h"

#include "engine/base/figures.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "rules/gladiators/heroes/HeroFigtherSO.h"
#include "rules/gladiators/stats/GladiatorStats.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/thumbnails/Thumbnail.h"
#include "windows/gladiators/GladiatorCity.h"
#include "windows/gladiators/fighter/FighterWindow.h"
#include "windows/gladiators/fighter/GladiatorPage.h"
#include "windows/gladiators/heroes/HeroOffer.h"
#include "windows/gladiators/heroes/HeroUnlockButton.h"
#include "windows/gladiators/hiring/PreviewGladiatorWindow.h"

DESCRIBE(HeroesResidenceTemplate) {
  type.Base<Component>();
  FIELDS(fullBody, heroName, powerTxt, rankTxt, comingSoon, expIcon, statusImg, statusTxt, expSlider, healthSlider,
         unlockGameObject, lockGameObject, levelUpBadge, lockImage, heroResources, unlockButton);
}
DESCRIBE(HeroesTutorialWindow) { type.Base<QevWindow>(); }
DESCRIBE(HeroesResidenceWindow) {
  type.Base<QevWindow>();
  FIELDS(heroes);
}

void HeroesResidenceWindow::Open() {
  QevWindow::Open();
  heroes.Show(HeroOffer::GetHeroes(),
              [](HeroesResidenceTemplate& card, const HeroFigtherSO* hero) { card.Initialize(*hero); });
}

void HeroesResidenceTemplate::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, &HeroesResidenceTemplate::OnClickHero);
}

void HeroesResidenceTemplate::OnClickHero(Object&) {
  // Ownership is looked up at the click and not kept from Initialize(), so a hero won since the
  // card was filled opens its own page.
  if (auto owned = HeroOffer::Of(*hero).owned) return QevWindow::Of<FighterWindow>().OpenWithOwnedFighter(owned);
  QevWindow::Of<PreviewGladiatorWindow>().Open(*hero);
}

void HeroesResidenceTemplate::Initialize(const HeroFigtherSO& shown) {
  // Set first, because OnClickHero() reads it and has no other way to know which hero the card
  // shows.
  hero = &shown;
  HeroOffer offer = HeroOffer::Of(shown);
  bool isOwned = offer.state == HeroOffer::State::Owned, isSoon = offer.state == HeroOffer::State::ComingSoon;
  heroName->text = Words::Key(shown.m_name);
  unlockGameObject->SetActive(isOwned);
  lockGameObject->SetActive(!isOwned);
  lockImage->SetActive(!isOwned);
  comingSoon->object->SetActive(isSoon);
  heroResources->Show(shown);
  unlockButton->Show(shown);
  // A hero that is coming soon cannot be pressed, so its card opens no preview.
  Get<VeltrinButton>()->SetInteractable(!isSoon);
  // Colour marks what the player has or can pay for in tokens now; heroes with too few tokens or
  // still to come are grey.
  fullBody->grey = isOwned || offer.state == HeroOffer::State::Affordable ? 0 : 1;
  PreviewGladiatorWindow::DrawExample(*fullBody, PreviewGladiatorWindow::MakeExample(shown), "HERO");
  // Cleared for all, since UnlockMode() sets the badge for owned heroes alone and a card may have
  // shown another hero before.
  levelUpBadge->SetActive(false);
  if (isOwned) UnlockMode(offer);
}

// Needs offer.owned to be set. State::Owned guarantees that, as HeroOffer::Of() gives this state
// just when it has found the fighter in the roster.
void HeroesResidenceTemplate::UnlockMode(const HeroOffer& offer) {
  FighterData& fighter = *offer.owned;
  auto stats = GladiatorStats::Of(fighter);
  GladiatorPage page = GladiatorPage::Of(fighter, *stats);
  powerTxt->text = Grouped(stats->GetPower(false));
  rankTxt->text = GladiatorWords::RankAndLevel(fighter.lvlData.metaLvl);
  // The icon tells what the bar below it measures: a star while the hero is ascending, experience
  // otherwise.
  expIcon->icon = page.isAscending ? "star" : "xp";
  expSlider->value = page.growth.value;
  healthSlider->value = page.health.value;
  levelUpBadge->SetActive(GladiatorCity::Get().HasEarnedLevel(fighter));
  GladiatorStatus status = GladiatorStatus::Of(fighter);
  statusImg->icon = status.icon;
  statusTxt->text = Words::Key(status.key);
}

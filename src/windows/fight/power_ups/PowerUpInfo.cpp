/*
 * Fills one power-up card and lets the player take it. ConfigureBuyButtons asks the manager for
 * the current offer and shows a refusal, the free button or the paid one; both buttons lead to
 * Take. Initialize has to run before the rest, because it sets the manager and the definition that
 * they use.
 */
#include "windows/fight/power_ups/PowerUpInfo.h"

#include "engine/ui/surface.h"
#include "rules/matches/power_ups/CombatPowerUpManager.h"

DESCRIBE(PowerUpInfo) {
  type.Base<Component>();
  FIELDS(titleWithValueLabel, description, errorMsg, background, tooltip, icon, statIcon, freeButton, buyHardButton);
}

void PowerUpInfo::OnCreate() { freeButton->OnClickEvent.Add(this, &PowerUpInfo::FreeButton_OnClickEvent); }

void PowerUpInfo::Initialize(int round, CombatPowerUpManager& manager, const PowerUpDefinition& powerUp,
                             BuyCallback callback) {
  roundIndex = round;
  powerUpManager = manager;
  // Only the address is kept, so the definition has to outlive the card's use of it.
  powerUpDefinition = &powerUp;
  buyCallback = std::move(callback);
  // Cleared before the buttons are set up, as ConfigureBuyButtons leaves a closed card untouched.
  isBought = false;
  titleWithValueLabel->text = powerUp.GetFormattedValue();
  description->text = powerUp.GetLocalizedDescription();
  tooltip->titleKey = powerUp.titleKey;
  tooltip->descriptionKey = powerUp.GetLocalizedDescription();
  background->tint = powerUp.backgroundColor;
  icon->icon = powerUp.sprite;
  statIcon->icon = powerUp.statIcon;
  background->grey = icon->grey = statIcon->grey = 0;
  Get<Surface>()->look = SurfaceLook::Card;
  ConfigureBuyButtons();
}

void PowerUpInfo::ConfigureBuyButtons() {
  if (isBought) return;
  Offer offer = powerUpManager->OfferPowerUp(roundIndex, *powerUpDefinition);
  errorMsg->object->SetActive(bool(offer.refusal));
  if (offer.refusal) {
    errorMsg->text = Words::Key(offer.refusal.key);
    errorMsg->tone = Tone::Loss;
    // A refusal closes the card as a purchase does: CanBeTaken turns false, and later refreshes
    // keep the message.
    return SetAsBought();
  }
  bool isFree = offer.cost.empty();
  freeButton->object->SetActive(isFree);
  buyHardButton->object->SetActive(!isFree);
  if (!isFree)
    buyHardButton->Initialize(
        powerUpDefinition->titleKey, [this] { return powerUpManager->OfferPowerUp(roundIndex, *powerUpDefinition); },
        [this] { Take(); });
}

void PowerUpInfo::SetAsBought() {
  isBought = true;
  background->grey = icon->grey = statIcon->grey = 1;
  Get<Surface>()->look = SurfaceLook::Locked;
  freeButton->object->SetActive(false);
  buyHardButton->object->SetActive(false);
}

void PowerUpInfo::Take() {
  if (isBought || !powerUpManager->TakePowerUp(roundIndex, *powerUpDefinition)) return;
  // Marked before the callback, which refreshes the cards, this one included; unmarked, it would
  // be put on offer again.
  SetAsBought();
  errorMsg->text = Words::Key("REWARD_CLAIMED");
  errorMsg->tone = Tone::Gain;
  errorMsg->object->SetActive(true);
  buyCallback(*powerUpDefinition);
}

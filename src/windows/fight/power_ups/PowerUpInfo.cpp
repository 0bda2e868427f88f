#include "windows/fight/power_ups/PowerUpInfo.h"

#include "engine/ui/surface.h"
#include "rules/matches/power_ups/CombatPowerUpManager.h"

DESCRIBE(PowerUpInfo) {
  type.Base<Component>();
  FIELDS(titleWithValueLabel, description, errorMsg, background, icon, freeButton, buyHardButton);
}

void PowerUpInfo::OnCreate() { freeButton->OnClickEvent.Add(this, &PowerUpInfo::FreeButton_OnClickEvent); }

void PowerUpInfo::Initialize(int round, CombatPowerUpManager& manager, const PowerUpDefinition& powerUp,
                             BuyCallback callback) {
  roundIndex = round;
  powerUpManager = manager;
  powerUpDefinition = &powerUp;
  buyCallback = std::move(callback);
  isBought = false;
  titleWithValueLabel->text = powerUp.GetFormattedValue();
  description->text = powerUp.GetLocalizedDescription();
  background->tint = powerUp.backgroundColor;
  icon->icon = powerUp.sprite;
  background->grey = icon->grey = 0;
  Get<Surface>()->look = SurfaceLook::Card;
  ConfigureBuyButtons();
}

void PowerUpInfo::ConfigureBuyButtons() {
  if (isBought) return;
  std::string error = powerUpManager->CanApplyPowerUp(*powerUpDefinition);
  errorMsg->object->SetActive(!error.empty());
  if (!error.empty()) {
    errorMsg->text = Words::Key(error);
    errorMsg->tone = Tone::Loss;
    return SetAsBought();
  }
  auto price = powerUpManager->GetPowerUpPrice(roundIndex);
  freeButton->object->SetActive(!price);
  buyHardButton->object->SetActive(price.has_value());
  if (price)
    buyHardButton->Initialize(
        powerUpDefinition->titleKey, "", [this] { Take(); }, price->quantity);
}

void PowerUpInfo::SetAsBought() {
  isBought = true;
  background->grey = icon->grey = 1;
  Get<Surface>()->look = SurfaceLook::Locked;
  freeButton->object->SetActive(false);
  buyHardButton->object->SetActive(false);
}

void PowerUpInfo::Take() {
  if (isBought) return;
  SetAsBought();
  background->grey = icon->grey = 0;
  errorMsg->text = Words::Key("REWARD_CLAIMED");
  errorMsg->tone = Tone::Gain;
  errorMsg->object->SetActive(true);
  buyCallback(*powerUpDefinition);
}

/*
 * Counts down how many fighters a button can still put into the arena and shows the rest.
 */
#include "windows/fight/placing/SelectFighterButton.h"

#include "engine/ui/text.h"
#include "windows/common/VeltrinButton.h"

DESCRIBE(SelectFighterButton) {
  type.Base<Component>();
  FIELDS(fighterQuantity, fighter, fighterType, currentFighterQuantity);
}

void SelectFighterButton::Refresh() {
  if (fighterQuantity) fighterQuantity->text = "x" + std::to_string(currentFighterQuantity);
}

void SelectFighterButton::FighterInstantiated() {
  --currentFighterQuantity;
  Refresh();
  // Starting from 3, the third call reaches 0 and switches the button off.
  if (auto* button = Get<VeltrinButton>(); button && !AreEnoughFighters()) button->SetInteractable(false);
}

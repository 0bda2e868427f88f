/*
 * Offers a round's power-ups as cards and lets the player go on to combat. Open fills the cards,
 * sets button and hint by what can still be taken, and slides the cards in. A purchase comes back
 * through BuyPowerupCallback, which updates the row and raises OnPowerUpPurchase.
 */
#include "windows/fight/power_ups/SelectPowerUpWindow.h"

#include "core/sound/SoundManager.h"
#include "engine/ui/motion.h"
#include "rules/matches/power_ups/CombatPowerUpManager.h"

DESCRIBE(SelectPowerUpWindow) {
  type.Base<Component>();
  FIELDS(animationEndSound, hint, powerUps, toCombatButton);
}

void SelectPowerUpWindow::OnCreate() {
  toCombatButton->OnClickEvent.Add(this, &SelectPowerUpWindow::ToCombatButton_OnClickEvent);
  object->SetActive(false);
}

void SelectPowerUpWindow::Open(CombatPowerUpManager& manager, int round) {
  powerUpsManager = manager;
  roundIndex = round;
  object->SetActive(true);
  powerUps.Show(manager.GetPowerUps(), [&](PowerUpInfo& card, const PowerUpDefinition* powerUp) {
    card.Initialize(round, manager, *powerUp, [this](const PowerUpDefinition& taken) { BuyPowerupCallback(taken); });
  });
  // Asked only after the cards are filled, because Initialize is what closes the refused ones.
  ToggleCombatButton(!IsAnyLeft());
  ShowHint();
  ShowCards();
}

bool SelectPowerUpWindow::IsAnyLeft() {
  for (int i = 0; i < powerUps.Count(); ++i)
    if (powerUps[i].CanBeTaken()) return true;
  return false;
}

void SelectPowerUpWindow::ShowHint() {
  hint->object->SetActive(IsAnyLeft());
  hint->text = Words::Key(powerUpsManager->IsPowerUpFree(roundIndex) ? "CHOOSE_POWER_UP" : "MORE_POWER_UPS");
}

// One after the other they rise into their places.
void SelectPowerUpWindow::ShowCards() {
  constexpr float APART = 0.15f, SLIDE = 0.35f, FADE = 0.3f, DEPTH = 200;
  for (int i = 0; i < powerUps.Count(); ++i) {
    Rect& card = *powerUps[i].Get<Rect>();
    // The third card starts at 0.3 s and arrives at 0.65 s; its fade begins at 0.6 s, near the end
    // of the slide.
    float start = float(i) * APART;
    card.alpha = 0;
    card.object->SetLocalPosition({0, DEPTH, 0});
    Tweens::MoveLocal(*card.object, vec3(0), SLIDE).Easing(Ease::InCubic).Delay(start).OnComplete([this] {
      SoundManager::PlayUI(animationEndSound);
    });
    Motion::Fade(card, 1, FADE).Delay(start + FADE);
  }
}

void SelectPowerUpWindow::BuyPowerupCallback(const PowerUpDefinition& powerUp) {
  // One purchase may change the other offers, and ShowHint then counts the cards still open.
  for (int i = 0; i < powerUps.Count(); ++i) powerUps[i].Refresh();
  ShowHint();
  OnPowerUpPurchase.Raise(powerUp);
  ToggleCombatButton(true);
}

void SelectPowerUpWindow::Close() {
  object->SetActive(false);
  powerUps.Clear();
}

/*
 * Shows the savings pot twice: in a window that tells how full it is and sells it, and on a button
 * that counts along. Both listen to the controller's OnSavingsChangeValue, and the window also
 * fills itself on opening. The button remembers the last quantity to tell a rise from a fall, and
 * hides while the pot is empty or not activated.
 */
#include "windows/shop/HardCoinsSavingsWindow.h"

#include "core/scenes/QevSceneLoader.h"
#include "engine/base/figures.h"
#include "engine/ui/display.h"
#include "engine/ui/motion.h"
#include "engine/ui/token.h"
#include "engine/world/tween.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/shop/HardCoinsSavingsController.h"

DESCRIBE(HardCoinsSavingsWindow) {
  type.Base<QevWindow>();
  FIELDS(filled, state, buy);
}
DESCRIBE(HardCoinsSavingsButton) {
  type.Base<Component>();
  FIELDS(labelInfo);
}

void HardCoinsSavingsWindow::OnCreate() {
  QevWindow::OnCreate();
  HardCoinsSavingsController::OnSavingsChangeValue.Add(this, &HardCoinsSavingsWindow::Show);
  buy->OnPurchaseSuccesfull.Add(this, [this] {
    if (IsOpened()) Close(true);
  });
}

void HardCoinsSavingsWindow::Open() {
  QevWindow::Open();
  if (auto* controller = HardCoinsSavingsController::Instance.Get()) Show(controller->GetSavings());
}

void HardCoinsSavingsWindow::Show(int savings) {
  auto* controller = HardCoinsSavingsController::Instance.Get();
  if (!controller) return;
  // Savings above the full amount still draw a bar that is just full.
  filled->value = std::min(1.0f, float(savings) / float(controller->fullSavings));
  filled->text = Grouped(savings) + (controller->IsFull() ? "" : " / " + Grouped(controller->fullSavings));
  state->text = Words::Key(controller->IsFull() ? "SAVINGS_FULL" : "SAVINGS_FILL");
  buy->Get<VeltrinButton>()->SetInteractable(controller->IsFull());
}

void HardCoinsSavingsButton::OnCreate() {
  HardCoinsSavingsController::onDataRecivedFromDelta.Add(this, [this](bool) { TryToEnableButton(); });
  HardCoinsSavingsController::OnSavingsChangeValue.Add(this, &HardCoinsSavingsButton::UpdateSavings);
  Get<VeltrinButton>()->OnClickEvent.Add(this, [](Object&) {
    if (!FighterSurroundings::IsTutorialActive()) QevWindow::Of<HardCoinsSavingsWindow>().Open();
  });
  // Taken before the first change arrives, so that a pot already holding 120 does not announce all
  // of it as new.
  if (auto* controller = HardCoinsSavingsController::Instance.Get()) currentQuantity = controller->GetSavings();
  Get<Counter>()->amount = Grouped(currentQuantity);
  ResetLabel();
  TryToEnableButton();
}

void HardCoinsSavingsButton::TryToEnableButton() {
  auto* controller = HardCoinsSavingsController::Instance.Get();
  object->SetActive(controller && HardCoinsSavingsController::_activatedFromDelta && controller->GetSavings() > 0);
}

void HardCoinsSavingsButton::UpdateSavings(int quantity) {
  // The exchange stores the new quantity and returns the old one: 120 followed by 150 gives 30.
  int delta = quantity - std::exchange(currentQuantity, quantity);
  TryToEnableButton();
  Get<Counter>()->amount = Grouped(quantity);
  ResetLabel();
  if (delta > 0 && object->IsActive() && !QevSceneLoader::ScemeTransitionRunning()) ShowRise(delta);
}

void HardCoinsSavingsButton::ShowRise(int delta) {
  Tweens::Kill(*object, true);
  Tweens::Scale(*object, vec3(1.2f), 0.15f).Loops(2, true);
  // A rise can follow while the last label is still fading; left running, that fade would end in
  // ResetLabel and hide the new number.
  Tweens::Kill(*labelInfo);
  labelInfo->text = "+" + Grouped(delta);
  labelInfo->alpha = 1;
  labelInfo->object->SetActive(true);
  Motion::SlideIn(*labelInfo, {0, -20}, 0.5f).Easing(Ease::OutQuint);
  // The fade waits out the half second of the slide, so the label is gone after one second.
  Motion::Fade(*labelInfo, 0, 0.5f).Delay(0.5f).Easing(Ease::OutCubic).OnComplete([this] { ResetLabel(); });
}

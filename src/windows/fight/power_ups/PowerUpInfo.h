/*
 * Keeps what one card needs between being filled and being taken: round, manager, definition and
 * callback. Its owner calls Initialize first, then Refresh whenever the offers may have changed.
 */
#pragma once
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "windows/common/prices/QevBuyHardButton.h"
#include "windows/common/tooltips/QevTooltipButton.h"

class CombatPowerUpManager;
class PowerUpDefinition;

// One power-up that is offered: free, for hard coins, taken, or refused with a reason.
class PowerUpInfo : public Component {
 public:
  using BuyCallback = std::function<void(const PowerUpDefinition&)>;
  DESCRIBED_CLASS(PowerUpInfo)

  void Initialize(int round, CombatPowerUpManager& manager, const PowerUpDefinition& powerUp, BuyCallback callback);
  // Does nothing once the card is closed; only Initialize opens it again.
  void Refresh() { ConfigureBuyButtons(); }
  bool CanBeTaken() const { return !isBought; }

 protected:
  void OnCreate() override;

 private:
  void ConfigureBuyButtons();
  void SetAsBought();
  void FreeButton_OnClickEvent(Object&) { Take(); }
  void Take();

  Ref<Text> titleWithValueLabel, description, errorMsg;
  Ref<Image> background, icon, statIcon;
  Ref<GeneralTitleAndDescriptionTooltipButton> tooltip;
  Ref<VeltrinButton> freeButton;
  Ref<QevBuyHardButton> buyHardButton;
  Ref<CombatPowerUpManager> powerUpManager;
  // Not owned; null until Initialize.
  const PowerUpDefinition* powerUpDefinition = nullptr;
  BuyCallback buyCallback;
  int roundIndex = 0;
  // Also true after a refusal, so it means that the card is closed, not that it was paid for.
  bool isBought = false;
};

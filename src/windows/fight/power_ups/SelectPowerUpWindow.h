#pragma once
#include "engine/ui/display.h"
#include "engine/ui/rows.h"
#include "windows/fight/power_ups/PowerUpInfo.h"

// What the player may take into the next round. The fight goes on once something has been taken, or nothing can be.
class SelectPowerUpWindow : public Component {
 public:
  Event<const PowerUpDefinition&> OnPowerUpPurchase;
  Event<> OnCombatButtonClicked;
  AssetRef<SoundClip> animationEndSound;
  DESCRIBED_CLASS(SelectPowerUpWindow)

  void Open(CombatPowerUpManager& manager, int round);
  void Close();
  void ToggleCombatButton(bool toggle) { toCombatButton->object->SetActive(toggle); }

 protected:
  void OnCreate() override;

 private:
  void BuyPowerupCallback(const PowerUpDefinition& powerUp);
  void ToCombatButton_OnClickEvent(Object&) { OnCombatButtonClicked.Raise(); }
  void ShowCards();
  bool IsAnyLeft();
  void ShowHint();
  Notice* hint = nullptr;
  RowList<PowerUpInfo> powerUps;
  Ref<VeltrinButton> toCombatButton;
  Ref<CombatPowerUpManager> powerUpsManager;
  int roundIndex = 0;
};

#pragma once
#include "engine/ui/text.h"
#include "windows/common/QevWindow.h"
#include "windows/shop/CarvalonShopItemButton.h"

class Bar;
class Counter;
class Text;

// What was put aside while playing. A full pot can be had for a small price.
class HardCoinsSavingsWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(HardCoinsSavingsWindow)
  void Open() override;

 protected:
  void OnCreate() override;

 private:
  void Show(int savings);
  Ref<Bar> filled;
  Ref<Text> state;
  Ref<CarvalonShopItemButton> buy;
};

// The pot at the edge of the screen, with what is in it. It shows itself once there is something.
class HardCoinsSavingsButton : public Component {
 public:
  DESCRIBED_CLASS(HardCoinsSavingsButton)
  void TryToEnableButton();
  void UpdateSavings(int quantity);

 protected:
  void OnCreate() override;

 private:
  void ShowRise(int delta);
  void ResetLabel() { labelInfo->object->SetActive(false); }
  Ref<Text> labelInfo;  // what has just come
  int currentQuantity = 0;
};

#pragma once
#include "engine/base/colour.h"
#include "engine/ui/words.h"
#include "windows/common/VeltrinButton.h"

// Acts on the second press only; until then it asks whether the player is sure, for a moment.
class SurrenderButton : public VeltrinButton {
 public:
  std::string sureFill = "red";
  std::string sureLocalizationKey = "_SURE";
  float timeToReset = 1;
  DESCRIBED_CLASS(SurrenderButton)

  void OnClickFromBackButton() { OnClick(); }
  void SetLabel(const std::string& key);  // also while it asks

 protected:
  void OnClick() override;
  void OnFrame() override;
  void OnDisable() override;

 private:
  void StopAsking();
  int clicksCounter = 0;
  Words oldLabel;
  std::string oldFill;
  float timeCounter = 0;
};

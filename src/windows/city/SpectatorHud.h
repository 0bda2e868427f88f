#pragma once
#include "windows/city/AbstractHud.h"
#include "windows/common/VeltrinButton.h"

// Over another player's city: whose it is, and the way home.
class SpectatorHud : public AbstractHud {
 public:
  static inline Ref<SpectatorHud> Instance;
  DESCRIBED_CLASS(SpectatorHud)
  SpectatorHud() { isSpectatorHud = true; }

 protected:
  void OnCreate() override;

 private:
  void OnGoBack(Object&);
  void HandleOnWindowsOpen() { goBackButton->object->SetActive(false); }
  void HandleOnWindowsClose() { goBackButton->object->SetActive(true); }
  Ref<VeltrinButton> goBackButton;
};

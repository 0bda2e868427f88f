#pragma once
#include "rules/gladiators/classes/FighterTypeUnlockSO.h"
#include "windows/common/QevWindow.h"
#include "windows/shop/CarvalonShopItemButton.h"

class Text;
class Thumbnail;

// Sells a class before its headquarters' level; a first gladiator of it comes with it and is presented at once.
class UnlockGladiatorClassWindow : public QevWindow {
 public:
  using Group = FighterTypeUnlockSO::Group;
  static constexpr const char* PRODUCT = "UnlockNewClass";
  DESCRIBED_CLASS(UnlockGladiatorClassWindow)
  void Open(const Group& group);
  using QevWindow::Open;
  // Its way is open, but it is not there yet.
  static bool IsForSale(const Group& group);
  // The first gladiator of the class that was just bought, out of the statue that came with it: also without a bed.
  // While another recruit waits for the player's word, it stays among the statues, which are shown.
  static void PresentRecruit(const TarskShopItem& bought);
  // The same of a class that came when nobody could show it: late, or before the game ended. Another statue would give
  // a weaker gladiator in his place.
  static bool PresentWaiting();

 protected:
  void OnCreate() override;

 private:
  Ref<Thumbnail> fighterImage;
  Ref<Text> className, unlockText;
  Ref<CarvalonShopItemButton> buy;
  const Group* group_ = nullptr;
};

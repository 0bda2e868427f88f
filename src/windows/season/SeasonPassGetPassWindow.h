#pragma once
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "windows/common/QevWindow.h"

class CarvalonShopItemButton;
class FighterDetailSkill;

// Sells what opens the season's second row of presents. It closes before whoever has it, or could no longer gain by it.
class SeasonPassGetPassWindow : public QevWindow {
 public:
  void Open() override;
  DESCRIBED_CLASS(SeasonPassGetPassWindow)

 protected:
  void OnCreate() override;

 private:
  void ShowWhatItBrings();
  void CloseIfOpened();
  Ref<Image> m_premiumWeaponSprite, weaponIcon;
  Ref<FighterDetailSkill> m_premiumWeaponSkill;
  Ref<Chip> m_premiumWeaponClassSprite;
  Ref<Text> weaponName, weaponRank, skillName, m_multiplierText, gifts, endText;
  Ref<Object> points, weapon, weaponCard, timeLeft;
  Ref<VeltrinButton> m_vipShopAdButton;
  Ref<CarvalonShopItemButton> m_inAppButton;
};

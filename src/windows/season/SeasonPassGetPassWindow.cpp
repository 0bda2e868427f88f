#include "windows/season/SeasonPassGetPassWindow.h"

#include "rules/fight/skills/SkillScriptableObject.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/items/EquipableItemPrefab.h"
#include "rules/season/SeasonPassManager.h"
#include "windows/shop/CarvalonShopItemButton.h"

DESCRIBE(SeasonPassGetPassWindow) {
  type.Base<QevWindow>();
  FIELDS(m_premiumWeaponSprite, weaponIcon, skillIcon, m_premiumWeaponClassSprite, weaponName, skillName,
         m_multiplierText, m_vipShopAdButton, m_inAppButton);
}

void SeasonPassGetPassWindow::OnCreate() {
  QevWindow::OnCreate();
  m_inAppButton->OnPurchaseSuccesfull.Add(this, &SeasonPassGetPassWindow::CloseIfOpened);
  ShopManager::OnShopCloseEvent.Add(this, &SeasonPassGetPassWindow::CloseIfOpened);
  m_vipShopAdButton->OnClickEvent.Add(
      this, [](Object&) { ShopManager::OpenShopWindows(ShopOpenModes::VIP, "Season Pass Get Pass Window"); });
}

void SeasonPassGetPassWindow::CloseIfOpened() {
  if (IsOpened() && SeasonPassManager::UserHasAccessToPremiumContent()) Close(true);
}

void SeasonPassGetPassWindow::Open() {
  const SeasonPassDefinitionSO* season = SeasonPassManager::GetCurrentDefinition();
  if (!season) return;
  QevWindow::Open();
  m_premiumWeaponSprite->icon = weaponIcon->icon = season->seasonPassSpecialWeaponIconPath;
  m_multiplierText->text = "x" + std::to_string(SeasonPassManager::GetScoreMultiplier(true));
  if (const TarskShopItem* item = TarskShopItem::Find(season->m_seasonPassPremiumItem)) m_inAppButton->Init(*item);
  auto* weapon = Assets::Load<EquipableItemPrefab>(season->seasonPassSpecialWeaponPrefabPath);
  if (!weapon) return;
  weaponName->text = Words::Key(weapon->equipmentInfo.itemKey);
  m_premiumWeaponClassSprite->icon = FighterClasses::GetClassSprite(weapon->equipmentInfo.canBeUsedBy);
  if (weapon->equipmentInfo.m_passiveSkills.empty()) return;
  const PassiveSkillSO& skill = *weapon->equipmentInfo.m_passiveSkills.front();
  skillIcon->icon = skill.spriteIcon;
  skillName->text = Words::Key(skill.nameKey);
}

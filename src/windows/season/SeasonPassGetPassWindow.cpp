/*
 * Offers the season pass with its weapon, its multiplier and the time that is left. Open fills in
 * what stays the same and has ShowWhatItBrings repeat each second for what changes when the season
 * ends. That repeat, a purchase and the closing shop all lead to CloseIfOpened, which closes the
 * window once the pass brings nothing more.
 */
#include "windows/season/SeasonPassGetPassWindow.h"

#include "data/player/CurrentGame.h"
#include "engine/ui/surface.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/items/EquipableItemPrefab.h"
#include "rules/season/SeasonPassManager.h"
#include "windows/gladiators/skills/FighterDetailSkill.h"
#include "windows/shop/CarvalonShopItemButton.h"

DESCRIBE(SeasonPassGetPassWindow) {
  type.Base<QevWindow>();
  FIELDS(m_premiumWeaponSprite, weaponIcon, m_premiumWeaponSkill, m_premiumWeaponClassSprite, weaponName, weaponRank,
         skillName, m_multiplierText, gifts, points, weapon, weaponCard, m_vipShopAdButton, m_inAppButton, timeLeft,
         endText);
}

void SeasonPassGetPassWindow::OnCreate() {
  QevWindow::OnCreate();
  m_inAppButton->OnPurchaseSuccesfull.Add(this, &SeasonPassGetPassWindow::CloseIfOpened);
  ShopManager::OnShopCloseEvent.Add(this, &SeasonPassGetPassWindow::CloseIfOpened);
  m_vipShopAdButton->OnClickEvent.Add(
      this, [](Object&) { ShopManager::OpenShopWindows(ShopOpenModes::VIP, "Season Pass Get Pass Window"); });
}

// The shop's events also come while this window is closed, so that is asked first.
void SeasonPassGetPassWindow::CloseIfOpened() {
  if (IsOpened() && !SeasonPassManager::DoesPassBringMore()) Close(true);
}

// The season may end while the player thinks about its pass.
void SeasonPassGetPassWindow::ShowWhatItBrings() {
  const SeasonPassDefinitionSO* season = SeasonPassManager::GetCurrentDefinition();
  gifts->text = Words::Key(SeasonPassManager::IsOver() ? "SEASON_PASS_GIFTS_REACHED" : "SEASON_PASS_GIFTS");
  // IsOver and HasEnded are two questions: a season can be over because it is complete, and its
  // time still runs then.
  points->SetActive(!SeasonPassManager::IsOver());
  timeLeft->SetActive(!SeasonPassManager::HasEnded());
  endText->text = CurrentGame::TimeUntil(SeasonPassManager::GetEndDateUtc());
  // After the end the weapon is shown only to those who completed the last stage. Stages count
  // from 0, so with 30 of them that is index 29.
  bool canWinWeapon =
      !SeasonPassManager::HasEnded() || (season && SeasonPassManager::IsStageCompleted(season->GetStageCount() - 1));
  for (Object* shown : {weapon.Get(), weaponCard.Get()}) shown->SetActive(canWinWeapon);
  CloseIfOpened();
}

void SeasonPassGetPassWindow::Open() {
  const SeasonPassDefinitionSO* season = SeasonPassManager::GetCurrentDefinition();
  // Checked before the base class opens anything, so a refused call leaves no half-filled window.
  if (!season || !SeasonPassManager::DoesPassBringMore()) return;
  QevWindow::Open();
  Get<Panel>()->title = Words::Key(season->m_seasonPassNameKey);
  Every(1, [this] { ShowWhatItBrings(); });
  m_premiumWeaponSprite->icon = weaponIcon->icon = season->seasonPassSpecialWeaponIconPath;
  m_multiplierText->text = "x" + std::to_string(SeasonPassManager::GetScoreMultiplier(true));
  if (const TarskShopItem* pass = TarskShopItem::Find(season->m_seasonPassPremiumItem)) m_inAppButton->Init(*pass);
  auto* item = Assets::Load<EquipableItemPrefab>(season->seasonPassSpecialWeaponPrefabPath);
  // The window is open by now and can sell the pass without these details; a weapon that can't be
  // loaded only leaves them as they were.
  if (!item) return;
  weaponName->text = Words::Key(item->equipmentInfo.itemKey);
  // Ranks count from 0 in the data: a minimum of 2 reads as 3.
  weaponRank->text =
      Words::Key("FIGHTER_WEAPON_RANK_INFO", {std::to_string(item->equipmentInfo.minimumRankForEquip + 1)});
  m_premiumWeaponClassSprite->icon = FighterClasses::GetClassSprite(item->equipmentInfo.canBeUsedBy);
  // Only the first passive skill is shown, and front() needs the list not to be empty.
  if (item->equipmentInfo.m_passiveSkills.empty()) return;
  PassiveSkillSO& skill = *item->equipmentInfo.m_passiveSkills.front();
  m_premiumWeaponSkill->Initialize(skill, 0);
  skillName->text = Words::Key(skill.nameKey);
}

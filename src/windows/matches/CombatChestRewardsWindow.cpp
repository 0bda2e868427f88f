/*
 * Shows the random rewards of a match beside their opened chest and lets the player claim them
 * with one button. Open loads the chest, slides both panels in and hands the rewards to the inner
 * window. Close takes all of that down and then leaves the combat, whether or not the button was
 * used.
 */
#include "windows/matches/CombatChestRewardsWindow.h"

#include "engine/ui/button.h"
#include "engine/ui/motion.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/MatchRewards.h"

DESCRIBE(CombatChestRewardsWindow) {
  type.Base<QevWindow>();
  FIELDS(takeBtn, upperTr, lowerTr, chestLoaderHelper, chestRewardsWindowInstance);
}

CombatChestRewardsWindow::CombatChestRewardsWindow() {
  closeIfBackgroundIsClicked = false;
  m_lowFrameRate = false;
}

void CombatChestRewardsWindow::OnCreate() {
  QevWindow::OnCreate();
  takeBtn->OnClickEvent.Add(this, &CombatChestRewardsWindow::OnClaim);
}

void CombatChestRewardsWindow::Open(MatchResult& result) {
  constexpr float SLIDE = 0.5f;
  MatchRewards::Bundle rewards = MatchRewards::GetLoadedRandomRewards(result);
  QevWindow::Open();
  ChestController& chest = chestLoaderHelper->Initialize(rewards->chestPath);
  chest.SetChestOnMute(true);
  chest.ShowOpen();
  // Laid out first, because the slide below starts from its height.
  upperTr->LayOut();
  Motion::SlideIn(*upperTr, {0, -upperTr->Size().y}, SLIDE).Easing(Ease::OutCubic);
  Motion::SlideIn(*lowerTr, {0, lowerTr->Size().y}, SLIDE).Easing(Ease::OutCubic);
  chestRewardsWindowInstance->showClaimButtons = false;
  // The rewards are moved away here, so the chest path has to be read before.
  chestRewardsWindowInstance->OpenAndShowAll(std::move(rewards), GetType().name, 0.4f, false);
  takeBtn->Get<Button>()->label = chestRewardsWindowInstance->ClaimLabel();
}

void CombatChestRewardsWindow::OnClaim(Object&) {
  // Claimed before closing, since Close also closes the inner window that does the claiming.
  chestRewardsWindowInstance->TryToClaim(false);
  Close(false);
}

void CombatChestRewardsWindow::Close(bool withAnimation) {
  QevWindow::Close(withAnimation);
  chestRewardsWindowInstance->Close();
  chestLoaderHelper->Close();
  if (CombatManager* combat = CombatManager::Instance) combat->Exit(EXIT_REASON::MATCH_ENDED);
}

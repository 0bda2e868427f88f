/*
 * Joins a chest, an inner rewards window and a claim button for the end of a match; Open fills
 * them from the result.
 */
#pragma once
#include "data/matches/MatchResult.h"
#include "windows/common/QevWindow.h"
#include "windows/rewards/ChestRewardsWindow.h"
#include "windows/rewards/RewardsWindowLoadAndRenderChestHelper.h"

// What was in the chest of a match. Closing it leaves the arena.
class CombatChestRewardsWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(CombatChestRewardsWindow)
  CombatChestRewardsWindow();
  void Open(MatchResult& result);
  // Closes the inner window and the chest too, then exits the combat if there is one.
  void Close(bool withAnimation) override;

 protected:
  void OnCreate() override;

 private:
  void OnClaim(Object&);
  Ref<VeltrinButton> takeBtn;
  Ref<Rect> upperTr, lowerTr;
  Ref<RewardsWindowLoadAndRenderChestHelper> chestLoaderHelper;
  Ref<ChestRewardsWindow> chestRewardsWindowInstance;
};

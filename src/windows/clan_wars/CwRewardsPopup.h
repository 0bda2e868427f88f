#pragma once
#include "engine/ui/fight.h"
#include "engine/ui/token.h"
#include "windows/clan_wars/ClanWarsScore.h"
#include "windows/common/QevWindow.h"

// How a war has ended, and what the player has won in it.
class CwRewardsPopup : public QevWindow {
 public:
  // What the end of a war has added to the clan's XP and fame.
  struct Bonus {
    Words xp, fame;
    static Bonus Of(ClanWarsManager::Result result);
  };
  DESCRIBED_CLASS(CwRewardsPopup)
  void Open() override;
  static bool OpenAutomaticallyIfNeeded();  // whether there was something to tell

 protected:
  void OnCreate() override;

 private:
  void ClaimReward(Object&);
  void ShowShare(const ClanWarsData& war);
  void ShowPrize(const ClanRankEntryPoints& prize);
  void ShowNote(bool hasPrize, bool hasFought, ClanWarsManager::Result result);
  Ref<Banner> won, lost;
  Ref<ClanWarsScore> score;
  Ref<Object> rewards, share, ownPlace;
  Ref<Text> noRewards, note, clanXp, xpBonus, clanFame, fameBonus, place;
  Ref<RewardCard> reward1, reward2, reward3;
  Ref<VeltrinButton> rankingButton, claimButton;
};

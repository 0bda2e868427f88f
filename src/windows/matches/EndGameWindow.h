#pragma once
#include "data/matches/MatchResult.h"
#include "engine/ui/button.h"
#include "engine/ui/fight.h"
#include "engine/ui/rows.h"
#include "windows/common/QevWindow.h"
#include "windows/events/SinglePlayerEventExperienceMultiplierModule.h"
#include "windows/matches/EndGameFighterInfo.h"
#include "windows/matches/EndGameRoundsResultsScroll.h"
#include "windows/matches/GainedReward.h"

// Over the arena when a match has ended: who won, what each gladiator takes home, and what there is to gain. The first
// press anywhere shows the end of all that moves.
class EndGameWindow : public QevWindow {
 public:
  static inline bool Skipped = false;  // what is still shown makes no sound
  static void PlaySound(const AssetRef<SoundClip>& clip);

  float delayBetweenFighters = 0.2f;
  DESCRIBED_CLASS(EndGameWindow)
  EndGameWindow();

  void Open(std::shared_ptr<MatchResult> matchResult, bool isReplay);
  void Close(bool withAnimation) override;
  bool Skip();
  void OnNextTouch(Object&);
  void EnableRevengeIfPossible();

 protected:
  void OnCreate() override;
  void OnFrame() override;
  void OnLateFrame() override;
  void OnDestroy() override;

 private:
  bool HasWon() const;
  void EndMatchAnimation();
  void EndMatchAnimationReplay();
  void ShowOutcome(Timeline& line);
  Timeline FixedRewardsSequence();
  void ShowFixedRewards();
  void FitRewards();
  void FixedRewardAppear(GainedReward& entry, int number, Timeline& line);
  void FightersSequence(Timeline& line, bool isReplay);
  void PlaceFighters();
  void SwordsArrive(Timeline& line);
  void WinJingleLoop();

  void OnRevenge(Object&);

  Ref<Button> skipBtn;
  Ref<VeltrinButton> revengeButton;
  Ref<Banner> winnerShield, loserShield;
  Ref<Rect> winParent, winnerGlow, loserParent, loserGlow, footer, fixedRewardsParent;
  Ref<GainedReward> fame;
  RowList<GainedReward> fixedRewards;
  RowList<EndGameFighterInfo> fighters;
  Ref<EndGameRoundsResultsScroll> endGameRoundsResultsScroll;
  Ref<SinglePlayerEventExperienceMultiplierModule> m_liveEventXpGameObject;
  AssetRef<SoundClip> winnerJingle, winnerJingleLoop, loserJingle, winnerShieldAppearSound, loserShieldAppearSound,
      swordSound, appearSound;

  std::shared_ptr<MatchResult> result_;
  std::optional<Timeline> globalSequence;
  float fittedTo_ = 0;  // the width for what was won
};

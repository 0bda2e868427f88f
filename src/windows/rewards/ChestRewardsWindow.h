#pragma once
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "engine/world/tween.h"
#include "windows/common/VeltrinButton.h"
#include "windows/rewards/RewardInfoTemplates.h"

// The cards of one bundle of rewards, and the choice to take them now or later.
// A part of the windows that show a chest. However it is closed, a bundle that
// was not claimed waits in the saved game.
class ChestRewardsWindow : public Component {
 public:
  using Bundle = std::shared_ptr<RewardsRegistry>;
  Event<> OnClose;
  bool showClaimButtons = true;
  float quickAppearTime = 1.5f;  // in which a card fades in or away
  float oneByOneMoveTime = 1;    // in which a single one arrives
  float timeBetweenRewards = 0.5f;
  DESCRIBED_CLASS(ChestRewardsWindow)

  // All of them in a row, turned over one after another.
  void OpenAndShowAll(Bundle rewards, const std::string& context, float delay, bool quick);
  // One at a time. Each call answers how many are still hidden.
  int OpenOneByOne(Bundle rewards, const std::string& context);
  int ShowNextReward();
  void HideLastReward();
  bool IsAnimationStillPlaying() const { return currentSequence && currentSequence->IsActive(); }
  bool PlayingAnimationIsSpecial() const { return IsAnimationStillPlaying() && currentAnimationIsSpecial; }
  void FinishCurrentAnimation();
  int GetRewardsLeftToOpen(bool includeQuantities) const;
  Words ClaimLabel() const;  // of the button that takes what is shown

  void ClearAllRewards();  // the cards; it stays open

  void TryToClaim(bool showErrorsWindow);
  void Close();
  bool IsOpen() const { return object->IsActiveSelf(); }

 protected:
  void OnCreate() override;

 private:
  void CommonOpen(Bundle rewards, const std::string& context);
  void BuildCards(bool checkForErrors);
  void Reveal(ChestRewardInfo& card, bool quick, Timeline& line);
  void RevealAlone(ChestRewardInfo& card, Timeline& line);
  void TurnOver(ChestRewardInfo& card, Timeline& line, std::function<void()> half);
  void ShowCount(int count);
  void Claim();
  void OnClaim(Object&);
  void OnNotNow(Object&);

  Ref<VeltrinButton> claimBtn, notNowBtn;
  Ref<ScrollView> scroll;
  Ref<Rect> cards, oneByOneCardSpawnPoint, countIcon;
  Ref<Text> shownCount;
  Ref<RewardInfoTemplates> rewardInfos;

  Bundle rewardsRegistry;
  std::vector<Ref<ChestRewardInfo>> rewardsList;
  std::string openFrom;
  int showedRewardIndex = 0;
  bool claiming = false, currentAnimationIsSpecial = false, animationSkipped = false;
  std::optional<Timeline> currentSequence, canvasGroupSequence;
};

#pragma once
#include "engine/ui/image.h"
#include "engine/ui/rows.h"
#include "engine/ui/text.h"
#include "windows/common/QevWindow.h"
#include "windows/common/prices/QevMultiResourceButton.h"
#include "windows/events/carnival/SpinCharacterController.h"
#include "windows/events/carnival/SpinMinigameFsm.h"

class MerchantResourcesBarUpdate;
class QevBuyHardButton;
class Slot;
class SparkBurst;

// A round in the strip above the bag.
class SpinRoundComponent : public Component {
 public:
  void ConfigureComponent(int index, int currentRound, bool isSpecial);
  void Greet(int newRound);
  DESCRIBED_CLASS(SpinRoundComponent)

 private:
  Ref<Text> roundNumber, nextNumber;
  Ref<Object> checkImage, indicator, place, specialMark;
  int roundIndex = 0;
};

// A place in the bag, for a prize.
class SpinRewardsComponent : public Component {
 public:
  void ConfigureRewardComponent(const RewardLine* reward);  // none: it is free
  DESCRIBED_CLASS(SpinRewardsComponent)

 private:
  Ref<Slot> prize;
};

// The carnival's wheel: what a game costs, how far it has come, what is in the bag, and what the next spin risks.
class SeasonEventSpinWindow : public QevWindow {
 public:
  void Open() override;
  void OpenFromStack() override;
  void Close(bool withAnimation) override;  // takes the bag home
  DESCRIBED_CLASS(SeasonEventSpinWindow)

 protected:
  void OnCreate() override;

 private:
  enum class Phase { NO_GAME, WAITING, BUSY, DEAD, ALL_WON };
  Phase GetPhase() const;
  SpinController& Game() const { return spinMinigameFsm->GetController(); }
  void Show();
  void Refresh();
  void ShowRounds();
  void ShowBag();
  void ShowAdvice(Phase phase);
  void Speak(bool on);  // until the next press, or for a while
  void ShowActions(Phase phase);
  void ShowTime();
  void StartSpinTry();
  void TryAgain();
  void AddRewardToList(const SpinPiece& piece);
  void PutInBag();
  void Celebrate();
  void ResetMinigame(Object&);

  Ref<SpinMinigameFsm> spinMinigameFsm;
  Ref<SpinCharacterController> spinCharacterController;
  RowList<SpinRoundComponent> roundsContent;
  RowList<SpinRewardsComponent> rewardsContent;
  Ref<Rect> dialog;
  Ref<Text> roundText, adviceText, skullText, timeText;
  Ref<Object> skullRisk, tutorialHand;
  Ref<MerchantResourcesBarUpdate> tickets;
  Ref<QevMultiResourceButton> startSpinButton;
  Ref<QevBuyHardButton> retryButton;
  Ref<VeltrinButton> collectButton, finishButton;
  Ref<Image> selectedRewardImage;
  Ref<SparkBurst> confetti;
  AssetRef<SoundClip> rewardAnimationClip, confettiSound;
  bool flies_ = false;   // a prize is on its way into the bag
  bool greets_ = false;  // the next round; nobody leaves meanwhile
  DateTime end_;         // of the carnival that is shown
  RoutineHandle timer_, closing_, greeting_;
};

#pragma once
#include "rules/events/LiveEventRun.h"
#include "windows/common/QevWindow.h"
#include "windows/events/ChainedModule.h"
#include "windows/events/StagePrize.h"

class Chip;
class EventLives;
class EventPicture;
class Image;
class Text;

// The live event on the map, and what the player may do there now.
class SinglePlayerEventWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(SinglePlayerEventWindow)
  // The one that fits the event; what is over is paid out at once.
  static void OpenForCurrentEvent();
  void Open() override;

 protected:
  using Mode = LiveEventRun::Mode;
  void OnCreate() override;
  virtual void Show(Mode mode);
  static void CollectReward();
  Mode mode_ = Mode::None;
  Ref<Object> stageCard, infoCard;

 private:
  void End();
  void SetTimer();
  void ShowStage(Mode mode);
  void ShowFrame(Mode mode);
  void ShowCombatButton(Mode mode);
  void OnAttack();
  void OnContinue();
  bool comesAgain_ = false;  // with new fights, another day
  std::string shownEvent_;

  Ref<ChainedModule> m_chainedModule;
  Ref<EventPicture> eventBackground;
  Ref<Chip> timeLeft;
  Ref<Text> stageTitle, power, infoText;
  RowList<StagePrize> prizes;  // of the next stage
  Ref<VeltrinButton> combatButton, infoButton;
};

// One in which the player may lose a few times. He takes what he has won as soon as he has no life left, or is through
// with it; without lives it waits for the event's end.
class SinglePlayerEventWithLivesWindow : public SinglePlayerEventWindow {
 public:
  DESCRIBED_CLASS(SinglePlayerEventWithLivesWindow)

 protected:
  void OnCreate() override;
  void Show(Mode mode) override;

 private:
  void ShowRewards();
  void OnClaimReward();
  Ref<EventLives> m_livesModule;
  RowList<StagePrizes> m_rewards;
  Ref<VeltrinButton> claimButton;
};

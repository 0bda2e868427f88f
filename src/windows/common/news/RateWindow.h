#pragma once
#include "windows/common/QevWindow.h"

// Asks whoever has just won a fight to say in the store how the game is: three times on a device at most.
class RateWindow : public QevWindow {
 public:
  static constexpr int MAX_TIMES_TO_SHOW = 3;
  static constexpr double DAYS_BETWEEN_OPENS_FIRST_TIME = 2, DAYS_BETWEEN_OPENS = 8;
  DESCRIBED_CLASS(RateWindow)
  static bool CanShow();
  static bool OpenAutomaticallyIfNeeded();
  void Open() override;

 protected:
  void OnCreate() override;

 private:
  Ref<VeltrinButton> rateBtn, noBtn;
};

// Whoever would rather not is asked what he misses.
class SendUsFeedbackWindow : public QevWindow {
 public:
  std::string supportMail;
  DESCRIBED_CLASS(SendUsFeedbackWindow)

 protected:
  void OnCreate() override;

 private:
  Ref<VeltrinButton> m_sendUsFeedBackButton, noBtn;
};

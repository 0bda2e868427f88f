#pragma once
#include "data/player/UserLocalData.h"
#include "windows/common/QevWindow.h"

void SlideUp(QevWindow& window);  // as those come that nobody has asked for

// Whoever has won his last fight is in the mood to be asked for something, a few times on a device at most.
struct Invitation {
  static constexpr int MAX_TIMES_TO_SHOW = 3;
  bool isAccepted;
  int& timesShown;
  DateTime& lastShown;  // at first the day on which the device's record was made

  std::optional<double> DaysSince() const;  // none: not now
  // After so many days since the device's first, or since the last time; exactly as many may do or not.
  bool IsDue(double daysAtFirst, double daysBetween, bool mayBeExact) const;
  void Register() const;  // it is shown now
};

// Asks the player to say in the store how the game is.
class RateWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(RateWindow)
  static bool OpenAutomaticallyIfNeeded();
  void Open() override;

 protected:
  void OnCreate() override;

 private:
  static Invitation Asked();
  Ref<VeltrinButton> rateBtn, noBtn;
};

// Whoever would rather not is asked what he misses.
class SendUsFeedbackWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(SendUsFeedbackWindow)

 protected:
  void OnCreate() override;

 private:
  Ref<VeltrinButton> m_sendUsFeedBackButton, noBtn;
};

#pragma once
#include "windows/common/VeltrinButton.h"
#include "windows/common/displays/CountingBadge.h"

// The city's door to the Arena: there from the city level on that opens it. Without the server it says so.
class InteligentMultiplayerButton : public Component {
 public:
  static constexpr const char* MP_BUTTON_CONNECTION_ERROR_KEY = "MP_BUTTON_CONNECTION_ERROR";
  int fromLevel = 0;  // counted from 1
  DESCRIBED_CLASS(InteligentMultiplayerButton)
  static int FirstLevel();
  static bool HasArena();
  void Refresh();

 protected:
  void OnStart() override;

 private:
  static bool IsKnownOrOpen();
  void MpButton_OnClickEvent(Object&);
  bool available_ = true;
};

// On that door: defences to place anew, and a season that has ended or a prize that is reached.
class MultiplayerEventsNotificationBadge : public CountingBadge {
 public:
  DESCRIBED_CLASS(MultiplayerEventsNotificationBadge)

 protected:
  int Count() const override;
};

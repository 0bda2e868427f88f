#pragma once
#include "windows/common/VeltrinButton.h"
#include "windows/common/displays/CountingBadge.h"

// The city's door to the Arena, where there is one. Without the server it says so.
class InteligentMultiplayerButton : public Component {
 public:
  static constexpr const char* MP_BUTTON_CONNECTION_ERROR_KEY = "MP_BUTTON_CONNECTION_ERROR";
  DESCRIBED_CLASS(InteligentMultiplayerButton)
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

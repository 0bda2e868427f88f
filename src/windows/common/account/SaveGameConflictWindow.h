#pragma once
#include "windows/common/popups/YesNoWindow.h"

struct UserInfo;

// Two cities of one player side by side: the one on this device and the one that the server keeps. No key closes the
// question; the answer that gives a city up is asked for twice.
class SaveGameConflictWindow : public YesNoWindow {
 public:
  DESCRIBED_CLASS(SaveGameConflictWindow)
  // Yes: the city on the server.
  void Open(Callback callback, const UserInfo& onlineUserInfo);
  void BuyCallbackWrapper(bool answer) override;

 protected:
  void OnFrame() override {}
  struct Question {
    const char *title, *body;
    bool givesUp;  // the answer that is asked for twice
    const char *sureTitle, *sureBody;
  };
  virtual const Question& Words() const;
  Ref<Text> localDate, onlineDate, localDevice, onlineDevice, localCityLevel, onlineCityLevel, localPower, onlinePower;
};

// The same after signing in with an account that has a city of its own.
class SaveGameSocialConflictWindow : public SaveGameConflictWindow {
 public:
  DESCRIBED_CLASS(SaveGameSocialConflictWindow)

 protected:
  const Question& Words() const override;
};

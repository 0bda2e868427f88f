#pragma once
#include "services/Reply.h"

// Messages that the device shows by itself while the game is not in front.
class LocalNotifications {
 public:
  virtual ~LocalNotifications() = default;
  virtual void AskPermission(Reply<bool> allowed) = 0;
  // Whether he would see any, as far as is known by now.
  virtual bool ReachThePlayer() = 0;
  virtual int Schedule(double inSeconds, std::string title, std::string body) = 0;  // its id, for Cancel
  virtual void Cancel(int id) = 0;
  virtual void CancelDisplayed() = 0;  // whatever the player still has before him
};

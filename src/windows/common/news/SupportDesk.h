#pragma once
#include "windows/common/VeltrinButton.h"

// The people behind the game. They learn by itself who writes to them.
namespace SupportDesk {
void TellWhoPlays();
void ShowConversation();
}  // namespace SupportDesk

// Leads to them when the button beside it is pressed.
class SupportDoor : public Component {
 public:
  DESCRIBED_CLASS(SupportDoor)

 protected:
  void OnStart() override;
};

// How many of their answers the player has not read.
class UnreadAnswersBadge : public Component {
 public:
  DESCRIBED_CLASS(UnreadAnswersBadge)
  void UpdateBadge(const std::string& unreadMessages);  // "0" hides it; a new one pops in with a sound

 protected:
  void OnEnable() override;
};

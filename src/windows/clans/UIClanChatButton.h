#pragma once
#include "windows/common/VeltrinButton.h"

struct OnlineMessage;

// The way to the talk, for members of a clan, with what they have not read. City, map and war have one each: hidden or
// not, it also tells of the clan's orbs and decisions, and answers the ranking's "Clan" and "Invite".
class UIClanChatButton : public Component {
 public:
  DESCRIBED_CLASS(UIClanChatButton)

 protected:
  void OnCreate() override;

 private:
  void Refresh();
  void TellOfOrbs();
  void TellDecisions();
  void TellDecision(const OnlineMessage& letter);  // of somebody in the clan about the player
  void ShowClanOf(const std::string& playerId, Object& pressed);
  void Invite(const std::string& playerId, Object& pressed);
  std::optional<int> told_;  // how many lines he had not seen
};

#pragma once
#include "data/clans/ClanInfoData.h"
#include "windows/common/VeltrinButton.h"

// What the player can do about a clan: join it, ask, wait, or look at it as his own.
class ClanJoinButton : public Component {
 public:
  enum class joinButtonStates { JOIN, SENDREQUEST, NOTREQUIREMENTS, PENDING, YOURCLAN, HASCLAN, FULL };
  bool saysMore = true;  // what a press would do, and to a press why not; otherwise it only takes one or none
  DESCRIBED_CLASS(ClanJoinButton)
  void Initialize(const ClanInfoData& clan);
  static joinButtonStates StateOf(const ClanInfoData& clan, const ClanInfoData* own, int fame);
  static bool WantsMoreFame(const ClanInfoData& clan);  // than the player has

 protected:
  void OnCreate() override;

 private:
  void OnClick(Object&);
  void Show();
  static joinButtonStates StateNow(const ClanInfoData& clan);
  ClanInfoData clanData, pressed_;
  std::string invitingFill_;
};

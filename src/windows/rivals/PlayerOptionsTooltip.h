#pragma once
#include "windows/common/VeltrinButton.h"
#include "windows/common/tooltips/QevTooltip.h"

// What can be done with another player who was touched in a list: look at his city or his clan, or invite him.
class PlayerOptionsTooltip : public QevTooltip {
 public:
  // Wherever there are clans: shows that of the player, whose row is told, too. Its button is there once somebody
  // listens.
  static Event<const std::string&, Object&> WantsClan;
  static Event<const std::string&, Object&> WantsToInvite;  // him into the player's own clan; likewise

  // The place says where he was met, such as "Ranking". Asked again from the same row, they go.
  static void Open(const std::string& userId, Rect& beside, const std::string& place);
  DESCRIBED_CLASS(PlayerOptionsTooltip)

 protected:
  void OnCreate() override;
  bool Fill(Object& target) override;
  bool Keeps(const Object& touched) const override;

 private:
  std::string userId, place_;
  Ref<VeltrinButton> visitCity, viewClan, invite;
  Ref<Rect> row_;
};

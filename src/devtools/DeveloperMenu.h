#pragma once
#include "engine/world/component.h"

struct MatchSnapshot;

// Opens the developer's menu with F1, wherever the game is, and takes up the switches of the last run. Made by the game
// like every other manager, where it exists.
class DeveloperMenu : public Component {
 public:
  static constexpr const char* LAST_FIGHT = "Fight_Last";  // as it was recorded, to be seen again
  DESCRIBED_CLASS(DeveloperMenu)
  static std::shared_ptr<MatchSnapshot> FightAsItBegan();  // a copy, that costs nothing; none without a fight

 protected:
  void OnCreate() override;
  void OnLateFrame() override;
};

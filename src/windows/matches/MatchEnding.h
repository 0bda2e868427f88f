#pragma once
#include "engine/ui/rect.h"
#include "windows/rewards/ChestController.h"

// Leads the player from the end of a match to the way home: results, then the chest. Part of the fight's HUD.
class MatchEnding : public Component {
 public:
  std::string chestPositionAnchorTag = "ShowingChestPositionAnchor";
  std::string chestPrefab = "Chests/Wood";
  std::string levelUpParticles = "confetti";
  DESCRIBED_CLASS(MatchEnding)

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  void OnShowingResults();
  void OnLevelUp(const std::string& fighterId);
  void ShowChest();
  void OnShowingMultiChests() { StartRoutine(ShowMultiChests()); }
  Routine ShowMultiChests();
  static ChestController* PlaceChest(const Object& original, Object& place);
  void OnChestOpened(ChestController&);
  void ShowRewards();
  Ref<Rect> tapToOpen;
  Ref<ChestController> singleChest;
};

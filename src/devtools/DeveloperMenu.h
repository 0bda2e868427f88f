#pragma once
#include "devtools/Panel.h"
#include "engine/world/component.h"

struct MatchSnapshot;

// Opens the developer's menu with F1, wherever the game is, and takes up the switches of the last run. Made by the game
// like every other manager, where it exists.
class DeveloperMenu : public Component {
 public:
  static constexpr const char* LAST_FIGHT =
      "Fight_DevelopmentLastCombatResult";  // as it was recorded, to be seen again
  // Its switches; the preferences keep the last two for the next start.
  static inline bool VideoMode = false;  // nothing of the tools is in the picture
  static inline bool SaveGameEnabled = true, TutorialEnabled = true;

  std::vector<Panel> unsent;  // pages of the last scene's window that hold something

  DESCRIBED_CLASS(DeveloperMenu)
  static std::shared_ptr<MatchSnapshot> FightAsItBegan();  // a copy, that costs nothing; none without a fight

  // Hands the switches to the game, before anything leads on to a scene.
  static void ConfigureGameFSMBeforeExitting();
  static void ToCity();
  static void ToWorldMap();
  static void ToSplash();
  static void SaveGame();  // with the next frame, and online
  static void DeleteLocalSavegames();
  static void ConfirmationMessage(const std::string& text);

 protected:
  void OnCreate() override;
  void OnLateFrame() override;
};

#pragma once
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "windows/city/RadialXpBar.h"

struct UserInfo;

// The base of every screen that shows the player: name, fame, prestige and the ring of the city's experience. It hides
// until the scene has been made ready, and then shows whose it is.
class AbstractHud : public Component {
 public:
  bool isSpectatorHud = false;  // over another player's city; whoever opens it hands it the profile
  bool hasBeenInitialized = false;
  DESCRIBED_CLASS(AbstractHud)

  virtual void Init(const UserInfo& user);
  static bool PrestigeShouldBeEnabled(const UserInfo& user);
  void RefreshFame();  // of the player
  RadialXpBar* XpBar() const { return xpBar; }

 protected:
  void OnCreate() override;
  void OnStart() override;
  void OnFrame() override;
  virtual void ShowFigures();  // again, as another language writes them
  Ref<RadialXpBar> xpBar;
  Ref<Text> userName, fame, prestige;
  Ref<Object> prestigeParent;
  Ref<Image> divisionIcon;  // of the league

 private:
  void HandleSceneInitialized(const UserInfo& user) { Init(user); }
  void ShowName(const UserInfo& user);
  void ShowFame(const UserInfo& user);
  std::string shownName_;
  uint32_t language_ = 0;
};

#pragma once
#include "engine/ui/display.h"
#include "engine/ui/follow.h"
#include "windows/clan_wars/ClanWarsCapturePointWindows.h"
#include "windows/clan_wars/ClanWarsMap.h"

// Over an arena: who holds it, and swords where it can be attacked; the clan's target has the largest ones.
class ClanWarsPointSign : public Component {
 public:
  static Event<ClanWarsCapturePointVisual&> OnVisualCapturePointClicked;
  DESCRIBED_CLASS(ClanWarsPointSign)
  void Initialize(ClanWarsCapturePointVisual& visual);
  void Refresh();

 protected:
  void OnCreate() override;

 private:
  Ref<ClanWarsCapturePointVisual> visual_;
  Ref<Rect> attack;
  Ref<UIClanBanner> banner;
  Ref<Object> target;
  Ref<Sign> number;
  Ref<Chip> perMinute;
};

// What the player has won in the war so far, of what there is.
class ClanWarsRewardSection : public Component {
 public:
  DESCRIBED_CLASS(ClanWarsRewardSection)
  void Initialize();

 private:
  Ref<Text> bronzeRewardText, silverRewardText, goldRewardText;
};

// The screen over the map of a war.
class ClanWarsHud : public Component {
 public:
  static inline Ref<ClanWarsHud> Instance;
  DESCRIBED_CLASS(ClanWarsHud)

 protected:
  void OnCreate() override;
  void OnStart() override;

 private:
  void Refresh();
  void OpenArena(ClanWarsCapturePointVisual& visual);
  void ArenaClosed();
  void ShowOrder();
  void CheckIfClanWarsHasEnded();
  Ref<VeltrinButton> cityBtn, infoButton, rankingButton;
  Ref<ClanWarsCapturePointWindows> capturePointWindow;
  Ref<ClanWarsRewardSection> rewards;
  Ref<Object> spectatorMode, besideArena;
  Ref<Notice> order;
  Ref<Rect> signs;
  std::vector<Ref<ClanWarsPointSign>> signs_;
  ClanWarState toldState_ = ClanWarState::InWar;
};

// Lays the HUD over the map of its scene.
class ClanWarsHudFactory : public Component {
 public:
  DESCRIBED_CLASS(ClanWarsHudFactory)

 protected:
  void OnCreate() override;
};

#pragma once
#include "engine/ui/display.h"
#include "engine/ui/rows.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/surface.h"
#include "windows/common/QevWindow.h"
#include "windows/common/displays/DivisionLogo.h"
#include "windows/common/displays/UIClanBanner.h"
#include "windows/matches/MultiplayerResultEnemyInfo.h"

class MultiplayerEvent;

// One part of an event's details. The layout says which events have it.
class MultiplayerEventDetailWindowModuleBase : public Component {
 public:
  std::vector<std::string> events;  // classes of events; none: all
  DESCRIBED_CLASS(MultiplayerEventDetailWindowModuleBase)
  virtual void Initialize(MultiplayerEvent& event) {}
  virtual void Close() {}
};

class MultiplayerEventDetailWindowDescriptionModule : public MultiplayerEventDetailWindowModuleBase {
 public:
  DESCRIBED_CLASS(MultiplayerEventDetailWindowDescriptionModule)
  void Initialize(MultiplayerEvent& event) override;

 private:
  Ref<Text> eventInformation;
};

// A gladiator of the defence.
class MultiplayerEventDetailWindowFighterInfo : public Component {
 public:
  DESCRIBED_CLASS(MultiplayerEventDetailWindowFighterInfo)
  void Initialize(const std::shared_ptr<FighterData>& fighter);  // or a free place

 private:
  Ref<MultiplayerResultEnemyInfo> gladiator;
  Ref<Object> powerObject;
  Ref<Text> fighterName, powerTxt;
};

// Who defends the player's city in the event, and the way to change that.
class MultiplayerEventDetailWindowCurrentTeamModule : public MultiplayerEventDetailWindowModuleBase {
 public:
  DESCRIBED_CLASS(MultiplayerEventDetailWindowCurrentTeamModule)
  void Initialize(MultiplayerEvent& event) override;
  void Close() override { ticks_.Stop(); }

 protected:
  void OnCreate() override;

 private:
  void ShowStanding();  // the event may begin or end while he looks
  RowList<MultiplayerEventDetailWindowFighterInfo> fightersInfo;
  Ref<Text> noDefence, totalPower;
  Ref<Object> OutDatedInfo;
  Ref<Chip> rewardChangeTeam;
  Ref<VeltrinButton> changeTeam;
  Ref<MultiplayerEvent> event_;
  RoutineHandle ticks_;
};

// A step of the league's ladder.
class MultiplayerEventDetailWindowDivision : public Component {
 public:
  DESCRIBED_CLASS(MultiplayerEventDetailWindowDivision)
  void Initialize(int division, bool isOwn);

 private:
  Ref<DivisionLogo> logo;
  Ref<Text> fame;
};
class MultiplayerEventDetailWindowDivisionsModule : public MultiplayerEventDetailWindowModuleBase {
 public:
  DESCRIBED_CLASS(MultiplayerEventDetailWindowDivisionsModule)
  void Initialize(MultiplayerEvent& event) override;

 private:
  RowList<MultiplayerEventDetailWindowDivision> divisions;
};

// Where fights are held, and for how long.
class MultiplayerEventDetailWindowEventFinalModule : public MultiplayerEventDetailWindowModuleBase {
 public:
  DESCRIBED_CLASS(MultiplayerEventDetailWindowEventFinalModule)
  void Initialize(MultiplayerEvent& event) override;
  void Close() override { ticks_.Stop(); }

 private:
  Ref<Text> currentArenaTxt, currentSeasonTimer;
  Ref<Image> currentArenaImg;
  Ref<Object> timer;
  RoutineHandle ticks_;
};

// The player's place in the week's table and his clan's among all. Each leads to its ranking.
class MultiplayerEventDetailWindowRankingModule : public MultiplayerEventDetailWindowModuleBase {
 public:
  DESCRIBED_CLASS(MultiplayerEventDetailWindowRankingModule)
  void Initialize(MultiplayerEvent& event) override;

 protected:
  void OnCreate() override;

 private:
  Ref<DivisionLogo> divisionLogo;
  Ref<UIClanBanner> clanLogo;
  Ref<Image> emptyClanImage;  // in its place while he has no clan
  Ref<Text> position, clanPosition;
  Ref<VeltrinButton> ranking, clanRanking;
};

// All about one event.
class MultiplayerEventDetailWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(MultiplayerEventDetailWindow)
  void Open(MultiplayerEvent& event);
  void OpenFromStack() override;
  using QevWindow::Open;
  void Close(bool withAnimation) override;

 private:
  Ref<MultiplayerEvent> event_;
};

#pragma once
#include "engine/ui/surface.h"
#include "engine/ui/tab.h"
#include "rules/clans/Clan.h"
#include "windows/common/QevWindow.h"

class ClanWindow;

// What one tab of the clan window shows.
class ClanWindowBaseContent : public Component {
 public:
  DESCRIBED_CLASS(ClanWindowBaseContent)
  virtual void Initialize(ClanWindow& window) { mainWindow = window; }  // also what the window's foot has for it
  virtual void Show() {}                                                // filled anew each time it is turned to

 protected:
  Ref<ClanWindow> mainWindow;
};

// Everything about clans: others to join, the player's own, what its orbs and its level bring.
class ClanWindow : public QevWindow {
 public:
  enum class WindowState {
    NONE,  // closed, or opened without a connection
    FINDCLANSTATE,
    FINDCLANSTATEASMEMBER,
    CREATESTATE,
    EDITSTATE,
    MYCLANSTATE,
    MYCLANSTATEASVISITOR,
    ORBSSTATE,
    PERKSSTATE,
    CLANWARSVISITOR,  // a clan alone, without tabs
    RANKINGSTATE
  };
  DESCRIBED_CLASS(ClanWindow)

  void Open() override;
  void OpenFromStack() override;
  void Close(bool withAnimation) override;
  void Turn(WindowState state);
  void FinClanState();
  void RankingState();
  void MyClanState();                                   // a second later
  void MyClanStateAsVisitor(const ClanInfoData& clan);  // asks for its members
  void ClanWarsVisitor(const ClanInfoData& clan);
  void LeaveClan();  // comes back without it

  WindowState State() const { return windowState; }
  bool ShowsOwnPage() const;          // with what its members can do there
  const ClanInfoData* Shown() const;  // that, or the player's own; none without one

 protected:
  void OnCreate() override;

 private:
  enum Tabs { JOIN, CREATE, MY_CLAN, ORBS, PERKS, TABS };
  Tabs ChosenTab() const;               // TABS: none
  ClanWindowBaseContent* Page() const;  // none while there is nothing to show
  void ShowFor(const ClanInfoData& clan, WindowState state);
  void OnTab(Tabs tab);
  void HandleClanChanged();
  void ShowTabs();
  void ShowContent();
  std::string TitleKey() const;
  Tab& TabAt(int index) const;

  Ref<Tab> joinButton, createButton, myClanButton, orbsButton, perksButton;
  Ref<ClanWindowBaseContent> joinContent, createContent, myClanContent, orbsContent, perksContent;
  Ref<Object> tabs, error, createFoot, memberFoot, visitorFoot, orbsFoot;
  WindowState windowState = WindowState::NONE;
  double nextClanCheck = 0;  // by the time of the screen
  RoutineHandle opensSoon_;  // his own clan's page
  bool hadClan_ = false;
  std::vector<WindowState> below_;  // where the ranking, and a clan of it, lead back to
  ClanInfoData visited_;
};

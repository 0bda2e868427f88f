#pragma once
#include "core/scenes/SceneSignals.h"
#include "engine/ui/rows.h"
#include "engine/ui/tab.h"
#include "windows/common/QevWindow.h"
#include "windows/league/MultiplayerEventInfo.h"

// The head of one event, where there are several.
class EventTab : public Component {
 public:
  Ref<VeltrinButton> button;
  DESCRIBED_CLASS(EventTab)

 protected:
  void OnCreate() override { button = Get<VeltrinButton>(); }
};

// The Arena: every event in which players fight each other, and the ways on from there.
class MultiplayerEventsWindow : public QevWindow {
 public:
  static constexpr const char* ALL_FIGHTERS_BUSY_ERROR_KEY = "ALL_FIGHTERS_BUSY_ERROR";
  static constexpr const char* EVENT_RANKING = "duelsButton";  // a tab of the rankings
  static inline std::string rankedEvent;                       // from whose page the rankings were opened last
  DESCRIBED_CLASS(MultiplayerEventsWindow)
  void Open() override;
  void Close(bool withAnimation) override;

  // The lowest order first; those that nobody may see yet are left out.
  static std::vector<MultiplayerEvent*> ListEvents();
  static Refusal WhyNoCombat();
  // Away from all windows, to an opponent or to the player's own defence.
  static void EnterCombat(const OpponentWish& wish);
  static void ConfigureCombat(MultiplayerEvent& event);
  static void OpenClanRanking();

 protected:
  void OnCreate() override;

 private:
  void AskServer();
  void CreateMultiplayerEvents();
  void ShowEvent(MultiplayerEvent& event);
  RowList<EventTab> events;
  MultiplayerEventInfo& PanelOf(const MultiplayerEvent& event) const;
  Ref<MultiplayerEventInfo> league, clanWar, other;
  Ref<EventFoot> foot;
  Ref<Object> syncronizingParent;  // while the server is asked which events there are
  Ref<MultiplayerEvent> shown_;
  RoutineHandle timer_;
};

/*
 * Lists the events open to the player and shows the page of the chosen one. Opening asks the
 * server and at once draws what is already known; the answer, or a refresh of the manager, builds
 * the list again while the window is open. shown_ carries the choice across these rebuilds, and
 * PanelOf picks one of three panels by the event's class. The ways into combat close all windows
 * first and then raise a signal with the wish or the match.
 */
#include "windows/league/MultiplayerEventsWindow.h"

#include "data/player/CurrentGame.h"
#include "online/PlayFabCore.h"
#include "online/QevOnlineManager.h"
#include "rules/clan_wars/ClanWarMultiplayerEvent.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "rules/league/LeagueEvent.h"
#include "rules/league/MultiplayerEventsController.h"
#include "rules/league/MultiplayerManager.h"
#include "rules/league/OnlineMatches.h"
#include "windows/clans/ClanWindow.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/league/LeagueDoor.h"
#include "windows/rivals/QevRankingWindow.h"

DESCRIBE(EventTab) { type.Base<Component>(); }
DESCRIBE(MultiplayerEventsWindow) {
  type.Base<QevWindow>();
  FIELDS(events, syncronizingParent, league, clanWar, other, foot);
}

namespace {
// Then no other event is shown beside it.
bool IsLessonAboutLeague() {
  const std::string lesson = FighterSurroundings::ActiveTutorialStage();
  return lesson == "MultiplayerCity1Tutorial" || lesson == "MultiplayerCity2Tutorial";
}
}  // namespace

void MultiplayerEventsWindow::OnCreate() {
  QevWindow::OnCreate();
  foot->rankingButton->OnClickEvent.Add(this, [this](Object&) {
    if (dynamic_cast<ClanWarMultiplayerEvent*>(shown_.Get())) return OpenClanRanking();
    // Stored before the rankings open, so that the name is already there while their Open runs.
    rankedEvent = shown_->GetName();
    QevWindow::Of<QevRankingWindow>().Open(dynamic_cast<LeagueEvent*>(shown_.Get()) ? "" : EVENT_RANKING);
  });
  MultiplayerManager::OnRefresh.Add(this, [this] {
    if (IsOpened()) CreateMultiplayerEvents();
  });
}

void MultiplayerEventsWindow::OpenClanRanking() {
  QevWindow::Of<ClanWindow>().Open();
  QevWindow::Of<ClanWindow>().RankingState();
}

void MultiplayerEventsWindow::Open() {
  constexpr float SECONDS_BETWEEN_LOOKS = 5;
  QevWindow::Open();
  AskServer();
  // Stopped first, so that opening the window twice doesn't leave two timers asking.
  timer_.Stop();
  timer_ = Every(SECONDS_BETWEEN_LOOKS, [this] {
    const MultiplayerManager* manager = MultiplayerManager::Instance;
    if (manager && manager->IsOutdated()) AskServer();
  });
  CreateMultiplayerEvents();
}

void MultiplayerEventsWindow::AskServer() {
  MultiplayerManager* manager = MultiplayerManager::Instance;
  // A request still under way is not doubled; the timer comes by again in five seconds.
  if (manager && !manager->WaitingForServer()) manager->RefreshServerData();
  MultiplayerEventsController* known = MultiplayerEventsController::Instance;
  if (!known) return;
  if (QevOnlineManager::IsOnline()) known->CheckForNewMultiplayerResults();  // whoever comes back finds them at once
  // During the lesson ListEvents leaves out the server's events, so there is no wait to show.
  syncronizingParent->SetActive(!IsLessonAboutLeague());
  known->RetrieveMultiplayerEventsBoardEntries({this, [this](const auto&) {
                                                  // The answer may come after the window was closed;
                                                  // then only the sign is taken away.
                                                  syncronizingParent->SetActive(false);
                                                  if (IsOpened()) CreateMultiplayerEvents();
                                                }});
}

void MultiplayerEventsWindow::Close(bool withAnimation) {
  QevWindow::Close(withAnimation);
  for (MultiplayerEventInfo* panel : {league.Get(), clanWar.Get(), other.Get()}) panel->OnClose();
}

// Joins the local events with those cached from the server, drops the ones that can't be shown
// now, and sorts the rest. The pointers don't own their events.
std::vector<MultiplayerEvent*> MultiplayerEventsWindow::ListEvents() {
  const MultiplayerEventsController* known = MultiplayerEventsController::Instance;
  if (!known) return {};
  std::vector<MultiplayerEvent*> all = known->GetAllLocalEvents();
  if (!IsLessonAboutLeague())
    for (auto& event : known->GetCachedEventsFromServer()) all.push_back(event.get());
  DateTime now = CurrentGame::ServerTime();
  std::erase_if(all, [&](const MultiplayerEvent* event) {
    return !event->isAvailable || event->HasExpired(now) || event->IsGeoRestricted() ||
           EventStanding::Of(*event, now).phase == EventStanding::Phase::Hidden;
  });
  // Stable, so that of two events with the same orderIndex the local one stays before the
  // server's. The clan war is added after sorting and so stands last, whatever its index.
  std::stable_sort(all.begin(), all.end(), [](auto* a, auto* b) { return a->orderIndex < b->orderIndex; });
  const ClanWarsManager* wars = ClanWarsManager::Instance;  // knows by itself when there is a war
  if (auto* war = wars && wars->IsAvailable() ? wars->LoadClanWarsMultiplayerEvent() : nullptr) all.push_back(war);
  return all;
}

void MultiplayerEventsWindow::CreateMultiplayerEvents() {
  auto all = ListEvents();
  if (all.empty()) return Close(false);
  // The choice survives a rebuild as long as its event is still listed; otherwise the first event
  // takes over.
  if (std::find(all.begin(), all.end(), shown_.Get()) == all.end()) shown_ = all.front();
  events.Show(all, [this](EventTab& head, MultiplayerEvent* event) {
    auto& tab = *head.Get<Tab>();
    tab.label = Words::Key(event->eventNameKey);
    tab.icon = event->posterName;
    tab.chosen = event == shown_;
    // A head may have served another event before; without this a press would open that one too.
    head.button->OnClickEvent.Clear();
    // Held as a Ref and tested on the press, because the event may be gone by then.
    head.button->OnClickEvent.Add(this, [this, event = Ref(event)](Object&) {
      if (event) ShowEvent(*event);
    });
  });
  // A single event needs no heads to choose from.
  static_cast<Rows*>(events)->object->SetActive(all.size() > 1);
  ShowEvent(*shown_);
}

void MultiplayerEventsWindow::ShowEvent(MultiplayerEvent& event) {
  shown_ = event;
  MultiplayerEventInfo& shown = PanelOf(event);
  for (MultiplayerEventInfo* panel : {league.Get(), clanWar.Get(), other.Get()})
    panel->object->SetActive(panel == &shown);
  shown.Initialize(event, *foot);
}

MultiplayerEventInfo& MultiplayerEventsWindow::PanelOf(const MultiplayerEvent& event) const {
  if (dynamic_cast<const LeagueEvent*>(&event)) return *league;
  // Whatever is neither league nor clan war lands in the common panel, so a new class of event
  // needs its own test here only if it has its own panel.
  return dynamic_cast<const ClanWarMultiplayerEvent*>(&event) ? *clanWar : *other;
}

Refusal MultiplayerEventsWindow::WhyNoCombat() {
  // Busy gladiators are named before a missing connection. The empty refusal at the end counts as
  // false in EnterCombat and lets the player through.
  if (FighterLevels::GetNumberOfAvailableFighters() == 0) return {ALL_FIGHTERS_BUSY_ERROR_KEY};
  if (!QevOnlineManager::IsOnline()) return {InteligentMultiplayerButton::MP_BUTTON_CONNECTION_ERROR_KEY};
  return {};
}

void MultiplayerEventsWindow::EnterCombat(const OpponentWish& wish) {
  if (Refusal refusal = WhyNoCombat()) return ErrorMessageManager::Tell(refusal);
  PlayFabCore::SendEvent("SearchForBattleClicked", {{"UserID", CurrentGame::UserId()}});
  QevWindow::CloseAll();
  SceneSignals::WantsOpponent.Raise(wish);
}

void MultiplayerEventsWindow::ConfigureCombat(MultiplayerEvent& event) {
  auto match = OnlineMatches::GenerateMultiplayerEventConfigMatch(event, CurrentGame::ServerTime());
  QevWindow::CloseAll();
  SceneSignals::WantsCombat.Raise(match);
}
